import { groupedBy } from '../../../basics/grouping';
import { sum } from '../../../basics/numbers';
import type { Point3 } from '../../../core/model/records';
import { colorKey, type MeshedProduct, type Shape, type ShapeBatch, type Solid } from './shapes';

/** Puts the solids of some products in their places, and merges those of one product and one colour. */
export function packShapes(meshed: readonly MeshedProduct[]): ShapeBatch {
  const all = meshed.flatMap(({ solids }) => solids);
  const length = sum(all.map(({ vertices }) => vertices.length / 2));
  const batch: ShapeBatch = {
    products: meshed.map(({ product }) => product),
    shapes: [],
    positions: new Float32Array(length),
    normals: new Float32Array(length),
    indices: new Uint32Array(sum(all.map(({ indices }) => indices.length))),
  };
  let vertexAt = 0;
  let indexAt = 0;
  meshed.forEach(({ solids }, product) => {
    for (const alike of byColor(solids)) {
      const anchor = firstPoint(alike[0]);
      const shape: Shape = { product, color: alike[0].color, anchor, vertexCount: 0, indexCount: 0 };
      for (const solid of alike) {
        writeVertices(batch, vertexAt + shape.vertexCount, solid, anchor);
        writeIndices(batch, indexAt + shape.indexCount, solid, shape.vertexCount);
        shape.vertexCount += solid.vertices.length / 6;
        shape.indexCount += solid.indices.length;
      }
      batch.shapes.push(shape);
      vertexAt += shape.vertexCount;
      indexAt += shape.indexCount;
    }
  });
  return batch;
}

function byColor(solids: Solid[]): Iterable<Solid[]> {
  return solids.length === 1 ? [solids] : groupedBy(solids, ({ color }) => colorKey(color)).values();
}

function firstPoint({ vertices, matrix: m }: Solid): Point3 {
  const along = (row: number) =>
    m[row] * vertices[0] + m[row + 4] * vertices[1] + m[row + 8] * vertices[2] + m[row + 12];
  return [along(0), along(1), along(2)];
}

function writeVertices({ positions, normals }: ShapeBatch, first: number, solid: Solid, anchor: Point3): void {
  const { vertices: v, matrix: m } = solid;
  const n = normalMatrix(m);
  const sign = isMirror(m) ? -1 : 1;
  for (let from = 0, to = first * 3; from < v.length; from += 6, to += 3) {
    for (let row = 0; row < 3; row++) {
      const offset = m[row + 12] - anchor[row];
      positions[to + row] = m[row] * v[from] + m[row + 4] * v[from + 1] + m[row + 8] * v[from + 2] + offset;
    }
    const x = n[0] * v[from + 3] + n[3] * v[from + 4] + n[6] * v[from + 5];
    const y = n[1] * v[from + 3] + n[4] * v[from + 4] + n[7] * v[from + 5];
    const z = n[2] * v[from + 3] + n[5] * v[from + 4] + n[8] * v[from + 5];
    const length = sign * Math.sqrt(x * x + y * y + z * z);
    // A triangle without area has no direction; it is given one, as light cannot be worked out without.
    normals[to] = length ? x / length : 0;
    normals[to + 1] = length ? y / length : 1;
    normals[to + 2] = length ? z / length : 0;
  }
}

/**
 * The IFC library turns the triangles of a mirrored solid over, but thereby also those of its unmirrored twins. So each
 * triangle is made to face the way of its normals, or it would be lit from behind.
 */
function writeIndices(batch: ShapeBatch, first: number, solid: Solid, firstVertex: number): void {
  const { vertices, indices } = solid;
  const mirrored = isMirror(solid.matrix);
  for (let at = 0; at < indices.length; at += 3) {
    const isRight = facesItsNormal(vertices, indices[at] * 6, indices[at + 1] * 6, indices[at + 2] * 6) !== mirrored;
    batch.indices[first + at] = firstVertex + indices[at];
    batch.indices[first + at + 1] = firstVertex + indices[isRight ? at + 1 : at + 2];
    batch.indices[first + at + 2] = firstVertex + indices[isRight ? at + 2 : at + 1];
  }
}

function facesItsNormal(v: Float32Array, a: number, b: number, c: number): boolean {
  let agreement = 0;
  for (let axis = 0; axis < 3; axis++) {
    const i = (axis + 1) % 3;
    const j = (axis + 2) % 3;
    agreement +=
      v[a + 3 + axis] * ((v[b + i] - v[a + i]) * (v[c + j] - v[a + j]) - (v[b + j] - v[a + j]) * (v[c + i] - v[a + i]));
  }
  return agreement >= 0;
}

/** The cofactors of a matrix, which keep normals upright on faces that are stretched unevenly. */
function normalMatrix(m: number[]): number[] {
  return [...cross(m, 4, 8), ...cross(m, 8, 0), ...cross(m, 0, 4)];
}

function isMirror(m: number[]): boolean {
  const [x, y, z] = cross(m, 4, 8);
  return m[0] * x + m[1] * y + m[2] * z < 0;
}

/** The cross product of the two columns that begin at these places. */
function cross(m: number[], a: number, b: number): Point3 {
  return [
    m[a + 1] * m[b + 2] - m[a + 2] * m[b + 1],
    m[a + 2] * m[b] - m[a] * m[b + 2],
    m[a] * m[b + 1] - m[a + 1] * m[b],
  ];
}
