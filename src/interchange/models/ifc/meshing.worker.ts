import wasmAddress from 'web-ifc/web-ifc.wasm?url';
import { type MeshingNews, meshProducts } from './mesh-products';

self.onmessage = ({ data: bytes }: MessageEvent<Uint8Array>) => {
  // The page hears of an error, but not of a broken promise.
  meshProducts(bytes, tell, wasmAddress).catch(reportError);
};

function tell(news: MeshingNews): void {
  const arrays = 'batch' in news ? [news.batch.positions, news.batch.normals, news.batch.indices] : [];
  self.postMessage(news, { transfer: arrays.map(({ buffer }) => buffer) });
}
