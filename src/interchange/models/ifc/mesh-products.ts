import {
  type FlatMesh,
  IFCELEMENT,
  IFCOPENINGELEMENT,
  IFCPRODUCT,
  IFCPROXY,
  IFCSPACE,
  IfcAPI,
  LogLevel,
  type PlacedGeometry,
  type Vector,
} from 'web-ifc';
import { entryOf } from '../../../basics/grouping';
import { whyNotOpened } from './file-checks';
import { packShapes } from './pack-shapes';
import { respell } from './respell';
import type { MeshedProduct, Product, ShapeBatch, Solid } from './shapes';

/** What the IFC library has to tell about a file: that it is open, then its shapes, and at last how it ended. */
export type MeshingNews = { opened: true } | { batch: ShapeBatch } | { done: true } | { failure: string };

/**
 * Has the IFC library turn the products of a file into triangles; the bytes are its to change. Spaces and openings are
 * left out, and so is a product on which the library breaks down: a new instance goes on with the others.
 */
export async function meshProducts(
  bytes: Uint8Array,
  tell: (news: MeshingNews) => void,
  wasmAddress?: string,
): Promise<void> {
  respell(bytes);
  const batches = batcher((batch) => tell({ batch }));
  const tried = new Set<number>();
  for (let breakdowns = 0; breakdowns <= mostBreakdowns; breakdowns++) {
    const api = await startLibrary(wasmAddress);
    const model = open(api, bytes);
    if (model < 0) return tell({ failure: whyNotOpened(bytes) });
    if (breakdowns === 0) tell({ opened: true });
    try {
      const productAt = productReader(api, model);
      const visit = ({ expressID, geometries }: FlatMesh) => {
        tried.add(expressID);
        const solids = drained(geometries).map((placed) => solidOf(api, model, placed));
        batches.add({ product: productAt(expressID), solids: solids.filter(canBeDrawn) });
      };
      if (breakdowns === 0) api.StreamAllMeshes(model, visit, inMetres);
      else streamOneByOne(api, model, tried, visit);
      api.CloseModel(model);
      batches.handOn();
      return tell({ done: true });
    } catch (error) {
      // A broken instance is not even asked to close its model; it is dropped with all its memory.
      console.warn('The IFC library broke down on a product.', error);
    }
  }
  tell({ failure: 'The geometry of the IFC file cannot be read: it is damaged, or too large for the memory.' });
}

/** After each one the file has to be opened again. */
const mostBreakdowns = 10;

/** The unit is applied later, by `metresPerUnit`. */
const inMetres = false;

async function startLibrary(wasmAddress: string | undefined): Promise<IfcAPI> {
  const api = new IfcAPI();
  const singleThread = true;
  await api.Init(wasmAddress === undefined ? undefined : () => wasmAddress, singleThread);
  // Real files have thousands of small faults, and a line in the console for each takes longer than the reading.
  api.SetLogLevel(LogLevel.LOG_LEVEL_OFF);
  return api;
}

/** The handle of the open model; negative when the library refuses the file, or stumbles over its header. */
function open(api: IfcAPI, bytes: Uint8Array): number {
  try {
    return api.OpenModel(bytes);
  } catch (error) {
    console.warn('The IFC library could not open the file.', error);
    return -1;
  }
}

/** Streams the products that have not been tried. Each counts as tried beforehand, as it may be the one that breaks. */
function streamOneByOne(api: IfcAPI, model: number, tried: Set<number>, visit: (mesh: FlatMesh) => void): void {
  const idsOf = (type: number) => drained(api.GetLineIDsWithType(model, type, true));
  for (const id of [IFCSPACE, IFCOPENINGELEMENT].flatMap(idsOf)) tried.add(id);
  for (const id of idsOf(IFCPRODUCT)) {
    if (tried.has(id)) continue;
    tried.add(id);
    api.StreamMeshes(model, [id], visit, inMetres);
  }
}

/** A batch ends at whichever comes first, so that the page takes each in at once and hears often how far it is. */
const batchLimits = { products: 500, numbers: 1_500_000, ms: 1000 };

function batcher(take: (batch: ShapeBatch) => void) {
  let waiting: MeshedProduct[] = [];
  let numbers = 0;
  let begun = performance.now();
  const handOn = () => {
    take(packShapes(waiting));
    waiting = [];
    numbers = 0;
    begun = performance.now();
  };
  const add = (meshed: MeshedProduct) => {
    if (meshed.solids.length > 0) waiting.push(meshed);
    for (const { vertices } of meshed.solids) numbers += vertices.length;
    const isFull = waiting.length >= batchLimits.products || numbers >= batchLimits.numbers;
    if (isFull || performance.now() - begun >= batchLimits.ms) handOn();
  };
  return { add, handOn };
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
