import { IfcAPI } from 'web-ifc';
import type { MeshModel, ModelProgress } from '../mesh-model';
import { meshProducts } from './mesh-products';
import { type Mesher, readIfc } from './read-ifc';

/** `loadIfc` where there are no workers. */
export async function loadIfcHere(bytes: Uint8Array, progress: ModelProgress = () => {}): Promise<MeshModel> {
  const api = new IfcAPI();
  await api.Init();
  const mesher: Mesher = (file, tell) => {
    meshProducts(api, file, tell);
    return () => {};
  };
  return readIfc(bytes, mesher, progress);
}
