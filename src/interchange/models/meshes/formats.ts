import type { Object3D } from 'three';
import type { Steps } from '../../../basics/steps';
import { readObj } from './obj';
import { readStl } from './stl';

/** What the reader of a format makes of a file. */
export interface MeshFile {
  root: Object3D;
  /** The length of the file's unit in metres, if it states one. */
  unit?: number | undefined;
}

/** Reads a mesh file by the extension of its name. Readers that work in steps are handed to `run`. */
export async function loadMeshFormat(
  name: string,
  bytes: Uint8Array,
  run: (steps: Steps<Object3D>) => Promise<Object3D>,
): Promise<MeshFile> {
  const extension = extensionOf(name);
  if (!['glb', 'gltf', 'fbx', 'obj', 'stl'].includes(extension)) throw new Error(`Unsupported 3D format: ${name}`);
  if (bytes.length === 0) throw new Error('The file is empty.');
  if (extension === 'obj') return { root: await run(readObj(bytes)) };
  if (extension === 'stl') return { root: await run(readStl(bytes, name.slice(0, -'.stl'.length))) };
  if (extension === 'fbx') return (await import('./fbx')).readFbx(wholeBuffer(bytes));
  return { root: await (await import('./gltf')).readGltf(wholeBuffer(bytes), extension) };
}

/** In lower case, without the dot. */
export function extensionOf(name: string): string {
  return name.slice(name.lastIndexOf('.') + 1).toLowerCase();
}

function wholeBuffer(bytes: Uint8Array): ArrayBuffer {
  return (bytes.byteLength === bytes.buffer.byteLength ? bytes : new Uint8Array(bytes)).buffer as ArrayBuffer;
}
