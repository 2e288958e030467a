import type { Group, LoadingManager } from 'three';
import { FBXLoader } from 'three/addons/loaders/FBXLoader.js';
import { closedManager } from './closed-manager';

/** The objects of an FBX file with the pictures that it holds, and the length of its unit in metres. */
export async function readFbx(file: ArrayBuffer): Promise<{ root: Group; unit: number | undefined }> {
  const manager = closedManager(() => 'data:,');
  const addresses: string[] = [];
  const picturesEnded = new Promise<void>((resolve) => {
    manager.onLoad = resolve;
  });
  manager.onProgress = (address) => addresses.push(address);
  // Counted as an item itself, so that the manager also ends for a file without pictures.
  manager.itemStart('');
  const root = parse(file, manager);
  manager.itemEnd('');
  await picturesEnded;
  // The reader never gives back the addresses that it makes for pictures.
  for (const address of addresses) if (address.startsWith('blob:')) URL.revokeObjectURL(address);

  const centimetres = Number(root.userData.unitScaleFactor);
  root.traverse((object) => {
    // The reader's own notes are no properties of an element. Its names have lost their spaces and dots.
    const { originalName, transformData: _transform, unitScaleFactor: _unit, ...userData } = object.userData;
    if (typeof originalName === 'string') object.name = originalName;
    object.userData = userData;
  });
  return { root, unit: centimetres > 0 && Number.isFinite(centimetres) ? centimetres / 100 : undefined };
}

function parse(file: ArrayBuffer, manager: LoadingManager): Group {
  try {
    return new FBXLoader(manager).parse(file, '');
  } catch (cause) {
    const isOld = cause instanceof Error && cause.message.includes('version not supported');
    const message = isOld
      ? 'The file is in a version of FBX that is too old; export it as FBX 2011 or later.'
      : 'The file is cut off, damaged or not in the format FBX.';
    throw new Error(message, { cause });
  }
}
