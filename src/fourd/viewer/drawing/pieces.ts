/*
 * Breaks an object's tree into pieces of one geometry and one material each, the form in which
 * merging takes them. World matrices are brought up to date first, then each mesh is split by
 * material. A geometry with normals that needs no split is passed on as it is; otherwise its
 * triangles are copied out without an index, so callers must cope with both kinds and must not
 * write to either.
 */
import {
  BufferAttribute,
  BufferGeometry,
  type Color,
  type Material,
  type Matrix4,
  Mesh,
  type Object3D,
  type Texture,
} from 'three';
import { groupedBy } from '../../../basics/grouping';
import { cornerCount, vertexAt } from './shapes';

/** Triangles of an object that have one material. */
export interface Piece {
  /** Has normals. */
  geometry: BufferGeometry;
  /**
   * The mesh's own world matrix, not a copy: it is shared by the pieces of that mesh and changes
   * when the mesh is moved and updated.
   */
  matrix: Matrix4;
  material: Material & { color?: Color; map?: Texture | null };
}

/** All that there is to draw of an object. */
export function piecesOf(object: Object3D): Piece[] {
  const pieces: Piece[] = [];
  // Takes in parents as well as children. Without it, an object moved since the last update would
  // give pieces at its old place.
  object.updateWorldMatrix(true, true);
  object.traverse((mesh) => {
    if (!(mesh instanceof Mesh)) return;
    for (const [geometry, material] of byMaterial(mesh)) {
      // A group may point past the end of the material list, which gives undefined, and a geometry
      // may lack a single whole triangle. Both are dropped here, so later code can count on a
      // material and on corners 0 to 2.
      if (material && cornerCount(geometry) > 0) pieces.push({ geometry, material, matrix: mesh.matrixWorld });
    }
  });
  return pieces;
}

/** The picture on a piece, if it has one that can be laid on. */
export function mapOf({ geometry, material: { map } }: Piece): Texture | null {
  // Merging asks this of its first piece only and then reads uv from every piece, so pieces that
  // differ in this answer must not be merged together.
  return map?.image && geometry.hasAttribute('uv') ? map : null;
}

interface Range {
  start: number;
  count: number;
}

function byMaterial({ geometry, material }: Mesh): [BufferGeometry, Material | undefined][] {
  // A list of materials without groups falls through to the end, where its first material covers
  // the whole geometry.
  if (Array.isArray(material) && geometry.groups.length > 0) {
    // Grouped by the material itself, not by its index: groups with materials A, B, A give two
    // pieces, the first made of two ranges.
    const ranges = groupedBy(geometry.groups, (group) => material[group.materialIndex ?? 0]);
    return [...ranges].map(([own, groups]) => [excerpt(geometry, groups), own]);
  }
  const whole = geometry.hasAttribute('normal') ? geometry : excerpt(geometry, [{ start: 0, count: Infinity }]);
  return [[whole, Array.isArray(material) ? material[0] : material]];
}

/** A copy of some triangles. Where the geometry has no normals, they are flat. */
function excerpt(geometry: BufferGeometry, ranges: readonly Range[]): BufferGeometry {
  const vertices: number[] = [];
  for (const { start, count } of ranges) {
    // Keeps a range within the whole triangles: start 6 and count 9 in a geometry of 12 corners
    // end at 12, not 15. It also makes a count of Infinity mean "to the end".
    const end = Math.min(start + count, cornerCount(geometry));
    // Corners that share a vertex get one each in the copy. That is what makes computed normals
    // flat, since no two triangles have a vertex in common to average over.
    for (let corner = start; corner < end; corner++) vertices.push(vertexAt(geometry, corner));
  }
  const copy = new BufferGeometry();
  for (const name of ['position', 'normal', 'color', 'uv']) {
    const source = geometry.attributes[name];
    if (!source) continue;
    const { itemSize } = source;
    const values = new Float32Array(vertices.length * itemSize);
    for (let at = 0; at < values.length; at++) {
      // Values lie corner by corner: with three to a corner, place 7 is component 1 of corner 2.
      values[at] = source.getComponent(vertices[Math.floor(at / itemSize)], at % itemSize);
    }
    copy.setAttribute(name, new BufferAttribute(values, itemSize));
  }
  if (!copy.hasAttribute('normal')) copy.computeVertexNormals();
  return copy;
}
