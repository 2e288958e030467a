import { type PackedFbx, packFbx } from './pack-fbx';

export type FbxAnswer = PackedFbx | { failure: string };

// For the cameras in a file, the reader asks the window for its size.
Object.assign(globalThis, { window: { innerWidth: 1, innerHeight: 1 } });

self.onmessage = ({ data }: MessageEvent<ArrayBuffer>) =>
  packFbx(data)
    .then((packed) => postMessage(packed satisfies FbxAnswer))
    .catch(({ message }: Error) => postMessage({ failure: message } satisfies FbxAnswer));
