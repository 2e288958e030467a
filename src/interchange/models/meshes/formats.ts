import type { Object3D } from 'three';
import { runInSteps } from '../../../ui/timing';
import { modelFilePattern } from '../mesh-model';
import { readFbx, unpackFbx } from './fbx';
import { readObj } from './obj';
import { readStl } from './stl';

/** What the reader of a format makes of a file. */
interface MeshFile {
  /** With y pointing up. */
  root: Object3D;
  /** The length of the file's unit in metres, if it states one. */
  unit?: number | undefined;
}

/** Reads a mesh file by the extension of its name, and tells on the way what share is done. */
export async function loadMeshFormat(
  name: string,
  bytes: Uint8Array,
  onProgress: (share: number) => void,
): Promise<MeshFile> {
  if (!modelFilePattern.test(name)) throw new Error(`Unsupported 3D format: ${name}`);
  if (bytes.length === 0) throw new Error('The file is empty.');
  const extension = extensionOf(name);
  if (extension === 'obj') return { root: await runInSteps(readObj(bytes), onProgress) };
  if (extension === 'stl') return { root: await runInSteps(readStl(bytes, name.slice(0, -'.stl'.length)), onProgress) };
  if (extension === 'fbx') {
    const packed = await readFbx(wholeBuffer(bytes));
    return { root: await runInSteps(unpackFbx(packed), onProgress), unit: packed.unit };
  }
  return { root: await (await import('./gltf')).readGltf(wholeBuffer(bytes), extension, onProgress) };
}

/** In lower case, without the dot. */
export function extensionOf(name: string): string {
  return name.slice(name.lastIndexOf('.') + 1).toLowerCase();
}

function wholeBuffer(bytes: Uint8Array): ArrayBuffer {
  return (bytes.byteLength === bytes.buffer.byteLength ? bytes : new Uint8Array(bytes)).buffer as ArrayBuffer;
}
