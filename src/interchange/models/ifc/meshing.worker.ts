import { IfcAPI } from 'web-ifc';
import wasmAddress from 'web-ifc/web-ifc.wasm?url';
import { type MeshingNews, meshProducts } from './mesh-products';

self.onmessage = ({ data: bytes }: MessageEvent<Uint8Array>) => {
  const api = new IfcAPI();
  const singleThread = true;
  api
    .Init(() => wasmAddress, singleThread)
    .then(() => meshProducts(api, bytes, tell))
    // The page hears of an error, but not of a broken promise.
    .catch(reportError);
};

function tell(news: MeshingNews): void {
  const arrays = 'batch' in news ? [news.batch.positions, news.batch.normals, news.batch.indices] : [];
  self.postMessage(news, { transfer: arrays.map(({ buffer }) => buffer) });
}
