/*
 * Has a worker read an FBX file, then builds three.js objects from its packed answer. `readFbx`
 * settles with that answer or fails with a sentence; `unpackFbx` turns the flat list into a tree
 * in steps, with a helper each for geometry, material and texture. Parents must come before their
 * children in the list, as a child names its parent by place.
 */
import { BufferAttribute, BufferGeometry, Mesh, MeshLambertMaterial, Object3D, SRGBColorSpace, Texture } from 'three';
import { remembered } from '../../../basics/remembered';
import { eachInSteps, type Steps } from '../../../basics/steps';
import { missingFileNote } from '../../../platform/missing-files';
import type { FbxAnswer } from './fbx.worker';
import type { PackedFbx, PackedGeometry, PackedMaterial, PackedTexture } from './pack-fbx';

/** Other work, such as saving, waits for the load. */
const longestWaitMs = 300_000;

/** The FBX reader cannot pause and holds on to the last file that it read, so each file gets a worker of its own. */
export function readFbx(file: ArrayBuffer): Promise<PackedFbx> {
  const worker = new Worker(new URL('./fbx.worker.ts', import.meta.url), { type: 'module' });
  let watch: ReturnType<typeof setTimeout>;
  return new Promise<PackedFbx>((resolve, reject) => {
    const fail = (sentence: string) => reject(new Error(sentence));
    watch = setTimeout(fail, longestWaitMs, 'The FBX reader is stuck in this file. Export it again.');
    worker.onmessage = ({ data }: MessageEvent<FbxAnswer>) => ('failure' in data ? fail(data.failure) : resolve(data));
    worker.onerror = (event) => {
      event.preventDefault();
      fail(`The FBX reader could not be started. ${missingFileNote}`);
    };
    // Without a transfer list the worker gets a copy, so the caller's buffer stays usable.
    worker.postMessage(file);
  }).finally(() => {
    // Runs after an answer, a failure or the timeout alike; a stuck worker would otherwise keep
    // running.
    clearTimeout(watch);
    worker.terminate();
  });
}

/** The tree of objects again. */
export function* unpackFbx({ objects }: PackedFbx): Steps<Object3D> {
  const geometryOf = remembered(unpackGeometry);
  const materialOf = remembered(unpackMaterial);
  const made: Object3D[] = [];
  yield* eachInSteps(objects, ({ parent, name, matrix, mesh }) => {
    const material = mesh && (Array.isArray(mesh.material) ? mesh.material.map(materialOf) : materialOf(mesh.material));
    const object = mesh ? new Mesh(geometryOf(mesh.geometry), material) : new Object3D();
    object.name = name;
    // Otherwise three.js would rebuild the matrix from position, rotation and scale, which keep
    // their defaults here.
    object.matrixAutoUpdate = false;
    object.matrix.fromArray(matrix);
    // Place 0 is a valid parent, so a plain truth test would lose the children of the first
    // object.
    if (parent !== undefined) made[parent].add(object);
    made.push(object);
  });
  return made[0];
}

function unpackGeometry({ attributes, groups }: PackedGeometry): BufferGeometry {
  const geometry = new BufferGeometry();
  for (const { name, array, itemSize } of attributes) geometry.setAttribute(name, new BufferAttribute(array, itemSize));
  geometry.groups = groups;
  return geometry;
}

function unpackMaterial({ name, color, map }: PackedMaterial): MeshLambertMaterial {
  return new MeshLambertMaterial({ name, color, map: map && unpackTexture(map) });
}

function unpackTexture({ picture, wrapS, wrapT, offset, repeat }: PackedTexture): Texture {
  // Setting `needsUpdate` raises the texture's version, without which three.js would not upload
  // the picture.
  const texture = Object.assign(new Texture(picture), { wrapS, wrapT, colorSpace: SRGBColorSpace, needsUpdate: true });
  texture.offset.fromArray(offset);
  texture.repeat.fromArray(repeat);
  return texture;
}
