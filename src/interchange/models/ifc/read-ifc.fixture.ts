/*
 * Runs `meshProducts` and `readIfc` on one thread, joined by a callback in place of worker
 * messages.
 */
import type { ModelIssue } from '../../../core/model/records';
import type { MeshModel, ModelProgress } from '../mesh-model';
import { meshProducts } from './mesh-products';
import { type Mesher, readIfc } from './read-ifc';

/** `loadIfc` where there are no workers. */
export function loadIfcHere(
  bytes: Uint8Array,
  progress: ModelProgress = () => {},
  kept: ModelIssue | null = null,
): Promise<MeshModel> {
  const mesher: Mesher = (file, tell) => {
    // A copy, as `readIfc` reads the same bytes meanwhile. A rejection must become news, or
    // `readIfc` would wait forever.
    meshProducts(new Uint8Array(file), tell).catch((error) => tell({ failure: String(error) }));
    return () => {};
  };
  return readIfc(bytes, mesher, progress, kept);
}
