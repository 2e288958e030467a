import { type BufferGeometry, Vector3 } from 'three';
import type { Steps } from '../../../basics/steps';

/** What the triangles of a geometry amount to. */
export interface Shape {
  /** A closed skin is only ever seen from outside, and has an inside that a cut lays open. */
  closed: boolean;
  /** Of a closed skin; negative when its triangles face inwards. */
  volume: number;
  /** Pairs of vertices between which the skin folds or ends. Empty when they were not asked for. */
  creases: number[];
}

/** So many vertices or triangles take some thousandths of a second. */
export const stepLength = 10_000;

/** Faces that meet at less than 35 degrees are taken for one curved face. */
const creaseCosine = Math.cos((35 * Math.PI) / 180);

/** Examines a geometry, with or without the slower search for its creases. */
export function* examine(geometry: BufferGeometry, withCreases: boolean): Steps<Shape> {
  const { position } = geometry.attributes;
  const spots = yield* spotsOf(geometry);
  const folds = withCreases ? new Folds(spots) : null;
  const origin = new Vector3().fromBufferAttribute(position, 0);
  const corners = cornerCount(geometry);
  let volume = 0;
  let unmatched = 0;
  for (let corner = 0; corner < corners; corner += 3) {
    const i = vertexAt(geometry, corner);
    const j = vertexAt(geometry, corner + 1);
    const k = vertexAt(geometry, corner + 2);
    a.fromBufferAttribute(position, i).sub(origin);
    b.fromBufferAttribute(position, j).sub(origin).sub(a);
    c.fromBufferAttribute(position, k).sub(origin).sub(a);
    volume += a.dot(b.cross(c)) / 6;
    unmatched = (unmatched + side(spots[i], spots[j]) + side(spots[j], spots[k]) + side(spots[k], spots[i])) | 0;
    if (folds && b.lengthSq() > 0) folds.addTriangle(i, j, k, b.clone().normalize());
    if (corner > 0 && corner % (3 * stepLength) === 0) yield corner / corners;
  }
  return { closed: unmatched === 0, volume, creases: folds?.creases() ?? [] };
}

/** Three for each whole triangle. */
export function cornerCount({ index, attributes }: BufferGeometry): number {
  const count = (index ?? attributes.position)?.count ?? 0;
  return count - (count % 3);
}

export function vertexAt({ index }: BufferGeometry, corner: number): number {
  return index ? index.array[corner] : corner;
}

const [a, b, c] = [new Vector3(), new Vector3(), new Vector3()];

/** A hash for each vertex, the same for those that stand on one spot: faces that meet at a fold share no vertices. */
function* spotsOf({ attributes: { position } }: BufferGeometry): Steps<number[]> {
  const spots: number[] = [];
  for (let vertex = 0; vertex < position.count; vertex++) {
    spots.push(stir(stir(stir(1, position.getX(vertex)), position.getY(vertex)), position.getZ(vertex)));
    if (vertex > 0 && vertex % stepLength === 0) yield 0;
  }
  return spots;
}

function stir(hash: number, coordinate: number): number {
  const mixed = Math.imul(hash ^ Math.round(coordinate * 8192), 0x9e3779b1);
  return Math.imul(mixed ^ (mixed >>> 15), 0x85ebca6b) >> 1;
}

/** A number that the same side, walked the other way, cancels. All sides of a closed skin thus add up to nothing. */
function side(from: number, to: number): number {
  return Math.imul(from, to ^ (to >>> 13)) - Math.imul(to, from ^ (from >>> 13));
}

/** Pairs up the triangles that share a side. */
class Folds {
  private readonly spots: readonly number[];
  private readonly waiting = new Map<number, { from: number; to: number; normal: Vector3 }>();
  private readonly found: number[] = [];

  constructor(spots: readonly number[]) {
    this.spots = spots;
  }

  addTriangle(i: number, j: number, k: number, normal: Vector3): void {
    this.addSide(i, j, normal);
    this.addSide(j, k, normal);
    this.addSide(k, i, normal);
  }

  creases(): number[] {
    for (const { from, to } of this.waiting.values()) this.found.push(from, to);
    return this.found;
  }

  private addSide(from: number, to: number, normal: Vector3): void {
    const key = Math.min(this.spots[from], this.spots[to]) * 2 ** 21 + Math.max(this.spots[from], this.spots[to]);
    const other = this.waiting.get(key);
    if (!other) {
      this.waiting.set(key, { from, to, normal });
      return;
    }
    this.waiting.delete(key);
    // Neighbours that walk their side the same way face opposite ways.
    const facing = this.spots[other.from] === this.spots[from] ? -1 : 1;
    if (facing * normal.dot(other.normal) < creaseCosine) this.found.push(from, to);
  }
}
