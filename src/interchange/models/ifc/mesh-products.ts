import { type FlatMesh, IFCELEMENT, IFCPROXY, type IfcAPI, LogLevel, type PlacedGeometry, type Vector } from 'web-ifc';
import { entryOf } from '../../../basics/grouping';
import { whyNotOpened } from './file-checks';
import { packShapes } from './pack-shapes';
import type { MeshedProduct, Product, ShapeBatch, Solid } from './shapes';

/** What the IFC library has to tell about a file: that it is open, then its shapes, and at last how it ended. */
export type MeshingNews = { opened: true } | { batch: ShapeBatch } | { done: true } | { failure: string };

/** Has the IFC library turn the products of a file into triangles. Spaces and openings are left out. */
export function meshProducts(api: IfcAPI, bytes: Uint8Array, tell: (news: MeshingNews) => void): void {
  // Real files have thousands of small faults, and a line in the console for each takes longer than the reading.
  api.SetLogLevel(LogLevel.LOG_LEVEL_OFF);
  const model = open(api, bytes);
  if (model < 0) {
    tell({ failure: whyNotOpened(bytes) });
    return;
  }
  try {
    tell({ opened: true });
    streamBatches(api, model, (batch) => tell({ batch }));
    tell({ done: true });
  } catch (error) {
    console.error(error);
    tell({ failure: 'The geometry of the IFC file cannot be read: it is damaged, or too large for the memory.' });
  } finally {
    api.CloseModel(model);
  }
}

/** The handle of the open model; negative when the library refuses the file, or stumbles over its header. */
function open(api: IfcAPI, bytes: Uint8Array): number {
  try {
    return api.OpenModel(bytes);
  } catch (error) {
    console.error(error);
    return -1;
  }
}

/** A batch ends at whichever comes first, so that the page takes each in at once and hears often how far it is. */
const batchLimits = { products: 500, numbers: 1_500_000, ms: 1000 };

function streamBatches(api: IfcAPI, model: number, take: (batch: ShapeBatch) => void): void {
  const productAt = productReader(api, model);
  let waiting: MeshedProduct[] = [];
  let numbers = 0;
  let begun = performance.now();
  const handOn = () => {
    take(packShapes(waiting));
    waiting = [];
    numbers = 0;
    begun = performance.now();
  };
  const visit = ({ expressID, geometries }: FlatMesh) => {
    const solids = drained(geometries)
      .map((placed) => solidOf(api, model, placed))
      .filter(canBeDrawn);
    if (solids.length > 0) waiting.push({ product: productAt(expressID), solids });
    for (const { vertices } of solids) numbers += vertices.length;
    const isFull = waiting.length >= batchLimits.products || numbers >= batchLimits.numbers;
    if (isFull || performance.now() - begun >= batchLimits.ms) handOn();
  };
  const inMetres = false;
  api.StreamAllMeshes(model, visit, inMetres);
  handOn();
}

function productReader(api: IfcAPI, model: number): (expressId: number) => Product {
  const elements = new Set(drained(api.GetLineIDsWithType(model, IFCELEMENT, true)));
  const typeNames = new Map<number, string>();
  return (expressId) => {
    const code: number = api.GetLineType(model, expressId);
    const ifcType = entryOf(typeNames, code, () => api.GetNameFromTypeCode(code) || String(code));
    return { expressId, ifcType, tagPlace: elements.has(expressId) ? 7 : code === IFCPROXY ? 8 : undefined };
  };
}

function solidOf(api: IfcAPI, model: number, { geometryExpressID, flatTransformation, color }: PlacedGeometry): Solid {
  const geometry = api.GetGeometry(model, geometryExpressID);
  const vertices = api.GetVertexArray(geometry.GetVertexData(), geometry.GetVertexDataSize());
  const indices = api.GetIndexArray(geometry.GetIndexData(), geometry.GetIndexDataSize());
  geometry.delete();
  return { vertices, indices, matrix: flatTransformation, color: [color.x, color.y, color.z, color.w] };
}

/** One point that is no number would spoil the box of the whole model, and with it the view. */
function canBeDrawn({ vertices, indices, matrix }: Solid): boolean {
  for (let at = 0; at < vertices.length; at += 6)
    if (!Number.isFinite(vertices[at] + vertices[at + 1] + vertices[at + 2])) return false;
  return indices.length >= 3 && matrix.every(Number.isFinite);
}

/** The members of a list in the library's memory, which is given back. */
function drained<Member>(vector: Vector<Member>): Member[] {
  const members: Member[] = [];
  for (let at = 0, size = vector.size(); at < size; at++) members.push(vector.get(at));
  (vector as Vector<Member> & { delete: () => void }).delete();
  return members;
}
