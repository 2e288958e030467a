import type { Steps } from '../../../basics/steps';
import type { ModelIssue } from '../../../core/model/records';
import { missingFileNote } from '../../../platform/missing-files';
import { runInSteps } from '../../../ui/timing';
import type { MeshModel, ModelProgress } from '../mesh-model';
import type { MeshingNews } from './mesh-products';
import { type Mesher, readIfc } from './read-ifc';

/** The elements and shapes of an IFC file, or one sentence on why there are none. The page stays usable meanwhile. */
export function loadIfc(
  bytes: Uint8Array,
  progress: ModelProgress = () => {},
  kept: ModelIssue | null = null,
): Promise<MeshModel> {
  return readIfc(bytes, meshInWorker, progress, kept);
}

/** The IFC library can go round in circles on a faulty solid, and other work, such as saving, waits for the load. */
const longestSilenceMs = 300_000;

/**
 * The IFC library cannot be interrupted and its memory never shrinks, so each file gets a worker of its own. With its
 * end all memory is given back, and a library that one file has broken never meets the next.
 */
const meshInWorker: Mesher = (bytes, tell) => {
  const worker = new Worker(new URL('./meshing.worker.ts', import.meta.url), { type: 'module' });
  const giveUp = () => tell({ failure: 'The IFC reader is stuck in the geometry of this file. Export it again.' });
  let watch = setTimeout(giveUp, longestSilenceMs);
  worker.onmessage = ({ data }: MessageEvent<MeshingNews>) => {
    clearTimeout(watch);
    watch = setTimeout(giveUp, longestSilenceMs);
    tell(data);
  };
  worker.onerror = (event) => {
    event.preventDefault();
    console.error(event.message);
    tell({ failure: `The IFC reader could not be started. ${missingFileNote}` });
  };
  runInSteps(copyOf(bytes), () => {}).then(
    (copy) => worker.postMessage(copy, [copy.buffer]),
    () => tell({ failure: 'The IFC file is too large for the memory.' }),
  );
  return () => {
    clearTimeout(watch);
    worker.terminate();
  };
};

const bytesInStep = 1_000_000;

/** The page goes on reading the file, so the worker needs its own. Copied at once, a large one would stall the page. */
function* copyOf(bytes: Uint8Array): Steps<Uint8Array<ArrayBuffer>> {
  const copy = new Uint8Array(bytes.length);
  for (let at = 0; at < bytes.length; at += bytesInStep) {
    copy.set(bytes.subarray(at, at + bytesInStep), at);
    yield at / bytes.length;
  }
  return copy;
}
