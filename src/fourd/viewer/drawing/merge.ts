import { BufferAttribute, type BufferGeometry, Color, Matrix3, type Texture, Triangle, Vector2, Vector3 } from 'three';
import { sum } from '../../../basics/numbers';
import type { Steps } from '../../../basics/steps';
import { mapOf, type Piece } from './pieces';
import { cornerCount, type Shape, stepLength, vertexAt } from './shapes';

/** A piece with what was found out about it, and the number by which its vertices find their look. */
export interface NumberedPiece extends Piece {
  shape: Shape;
  slot: number;
}

/** Where a piece lies in the lists of a merged geometry. */
export interface Run {
  slot: number;
  /** That of its own material. */
  opacity: number;
  closed: boolean;
  faces: [from: number, to: number];
  edges: [from: number, to: number];
}

type Indices = Uint16Array | Uint32Array;

/** Many pieces as one geometry. */
export interface Merged {
  attributes: Record<string, BufferAttribute>;
  /** Every triangle faces outwards; those of an open skin are there twice, once for each side. */
  faces: Indices;
  edges: Indices;
  runs: Run[];
  map: Texture | null;
}

/**
 * Merges pieces that have the same picture, or none. Positions count from an origin nearby, since a graphics card
 * holds site coordinates only to decimetres.
 */
export function* merge(pieces: readonly NumberedPiece[], origin: Vector3): Steps<Merged> {
  const map = mapOf(pieces[0]);
  const total = sum(pieces.map(({ geometry }) => geometry.attributes.position.count));
  const hasEdges = pieces.some(({ shape }) => shape.creases.length > 0);
  // The last of the 16-bit numbers means "begin a new strip".
  const List = total < 0xffff ? Uint16Array : Uint32Array;
  const merged: Merged = {
    attributes: {
      position: new BufferAttribute(new Float32Array(total * 3), 3),
      facing: new BufferAttribute(new Int8Array(total * 4), 4, true),
      ownColor: new BufferAttribute(new Uint8Array(total * 4), 4, true),
      slot: new BufferAttribute(new Float32Array(total), 1),
      ...(hasEdges && { edgeSpacing: new BufferAttribute(new Float32Array(total), 1) }),
      ...(map && { uv: new BufferAttribute(new Float32Array(total * 2), 2) }),
    },
    faces: new List(sum(pieces.map(faceLength))),
    edges: new List(sum(pieces.map(({ shape }) => shape.creases.length))),
    runs: [],
    map,
  };
  let first = 0;
  for (const piece of pieces) {
    const { count } = piece.geometry.attributes.position;
    for (let from = 0; from < count; from += stepLength) {
      copyVertices(merged, piece, first, from, Math.min(count, from + stepLength), origin);
      if (count > stepLength) yield (first + from) / total;
    }
    addRun(merged, piece, first);
    if (hasEdges) merged.attributes.edgeSpacing.array.fill(edgeSpacingOf(merged), first, first + count);
    first += count;
  }
  return merged;
}

const point = new Vector3();
const place = new Vector2();
const triangle = new Triangle();
const turn = new Matrix3();
const uvMatrix = new Matrix3();
const tint = new Color();
const colorless = new Color('#cccccc');

function faceLength({ geometry, shape }: NumberedPiece): number {
  return cornerCount(geometry) * (shape.closed ? 1 : 2);
}

function opacityByte({ material }: Piece): number {
  return material.transparent ? Math.round(material.opacity * 255) : 255;
}

function copyVertices(merged: Merged, piece: NumberedPiece, first: number, from: number, to: number, origin: Vector3) {
  const { geometry, matrix, material, shape } = piece;
  const { position, normal, color } = geometry.attributes;
  const positions = merged.attributes.position.array;
  const facings = merged.attributes.facing.array;
  const colors = merged.attributes.ownColor.array;
  const own = material.color ?? colorless;
  const opacity = opacityByte(piece);
  const outwards = shape.closed && shape.volume < 0 && normalsFollowWinding(geometry) ? -127 : 127;
  let hex = own.getHex();
  turn.getNormalMatrix(matrix);
  for (let vertex = from, at = first + from; vertex < to; vertex++, at++) {
    point.fromBufferAttribute(position, vertex).applyMatrix4(matrix).sub(origin);
    positions[at * 3] = point.x;
    positions[at * 3 + 1] = point.y;
    positions[at * 3 + 2] = point.z;
    point.fromBufferAttribute(normal, vertex).applyNormalMatrix(turn);
    facings[at * 4] = point.x * outwards;
    facings[at * 4 + 1] = point.y * outwards;
    facings[at * 4 + 2] = point.z * outwards;
    facings[at * 4 + 3] = shape.closed ? 0 : 127;
    if (color && material.vertexColors) hex = tint.fromBufferAttribute(color, vertex).multiply(own).getHex();
    colors[at * 4] = hex >> 16;
    colors[at * 4 + 1] = (hex >> 8) & 255;
    colors[at * 4 + 2] = hex & 255;
    colors[at * 4 + 3] = opacity;
  }
  merged.attributes.slot.array.fill(piece.slot, first + from, first + to);
  if (!merged.map) return;
  const { offset, repeat, rotation, center } = merged.map;
  uvMatrix.setUvTransform(offset.x, offset.y, repeat.x, repeat.y, rotation, center.x, center.y);
  for (let vertex = from; vertex < to; vertex++) {
    place.set(geometry.attributes.uv.getX(vertex), geometry.attributes.uv.getY(vertex)).applyMatrix3(uvMatrix);
    merged.attributes.uv.setXY(first + vertex, place.x, place.y);
  }
}

/** A mirrored copy keeps its normals and turns its triangles over; a skin that was made inside out turns both. */
function normalsFollowWinding(geometry: BufferGeometry): boolean {
  const { position, normal } = geometry.attributes;
  const [a, b, c] = [0, 1, 2].map((corner) => new Vector3().fromBufferAttribute(position, vertexAt(geometry, corner)));
  return (
    b
      .sub(a)
      .cross(c.sub(a))
      .dot(a.fromBufferAttribute(normal, vertexAt(geometry, 0))) > 0
  );
}

function addRun({ faces, edges, runs }: Merged, piece: NumberedPiece, first: number): void {
  const { geometry, matrix, shape, slot } = piece;
  const faceStart = runs.at(-1)?.faces[1] ?? 0;
  const edgeStart = runs.at(-1)?.edges[1] ?? 0;
  const isInsideOut = matrix.determinant() < 0 !== shape.volume < 0;
  const corners = cornerCount(geometry);
  for (let corner = 0; corner < corners; corner++) {
    const vertex = first + vertexAt(geometry, corner);
    if (!shape.closed || !isInsideOut) faces[faceStart + corner] = vertex;
    if (!shape.closed || isInsideOut) faces[faceStart + (shape.closed ? 1 : 2) * corners - 1 - corner] = vertex;
  }
  for (let at = 0; at < shape.creases.length; at++) edges[edgeStart + at] = first + shape.creases[at];
  runs.push({
    slot,
    opacity: opacityByte(piece) / 255,
    closed: shape.closed,
    faces: [faceStart, faceStart + faceLength(piece)],
    edges: [edgeStart, edgeStart + shape.creases.length],
  });
}

/** How far apart the edges of the last run lie on average: the width of a column's side, or of a rib in a sheet. */
function edgeSpacingOf({ attributes: { position }, faces, edges, runs }: Merged): number {
  const run = runs.at(-1)!;
  let area = 0;
  let length = 0;
  for (let at = run.faces[0]; at < run.faces[1]; at += 3) {
    area += triangle.setFromAttributeAndIndices(position, faces[at], faces[at + 1], faces[at + 2]).getArea();
  }
  for (let at = run.edges[0]; at < run.edges[1]; at += 2) {
    point.fromBufferAttribute(position, edges[at]);
    length += point.distanceTo(triangle.a.fromBufferAttribute(position, edges[at + 1]));
  }
  return area / (run.closed ? 1 : 2) / (length || 1);
}
