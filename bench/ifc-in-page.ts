import { IfcAPI } from 'web-ifc';

/** The milliseconds that the IFC library, once started, takes to open a file and hand out its geometry. */
export async function timeOfLibrary(fileAddress: string, wasmAddress: string): Promise<number> {
  const bytes = new Uint8Array(await (await fetch(fileAddress)).arrayBuffer());
  const api = new IfcAPI();
  await api.Init(() => wasmAddress);
  const start = performance.now();
  const model = api.OpenModel(bytes, { COORDINATE_TO_ORIGIN: true });
  api.StreamAllMeshes(model, ({ geometries }) => {
    for (let at = 0; at < geometries.size(); at++) {
      const geometry = api.GetGeometry(model, geometries.get(at).geometryExpressID);
      api.GetVertexArray(geometry.GetVertexData(), geometry.GetVertexDataSize());
      api.GetIndexArray(geometry.GetIndexData(), geometry.GetIndexDataSize());
      geometry.delete();
    }
  });
  return performance.now() - start;
}
