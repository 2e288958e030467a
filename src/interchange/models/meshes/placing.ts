import {
  Box3,
  BufferAttribute,
  BufferGeometry,
  InstancedMesh,
  Matrix3,
  Matrix4,
  type Mesh,
  Triangle,
  Vector3,
} from 'three';
import type { Steps } from '../../../basics/steps';
import { type Attribute, inRanges, type Surface } from './surface';

const point = new Vector3();
const triangle = new Triangle();

/** Where a mesh stands in its file: in one place, or in one for each of its instances. */
export function placementsOf(mesh: Mesh): Matrix4[] {
  const placements =
    mesh instanceof InstancedMesh
      ? Array.from({ length: mesh.count }, (_, instance) =>
          new Matrix4().fromArray(mesh.instanceMatrix.array, instance * 16).premultiply(mesh.matrixWorld),
        )
      : [mesh.matrixWorld];
  return placements.filter((matrix) => matrix.elements.every(Number.isFinite) && matrix.getMaxScaleOnAxis() > 0);
}

/** Widens a box to hold a placed surface. */
export function measure({ mesh, vertices }: Surface, placement: Matrix4, box: Box3): Steps {
  return inRanges(vertices.length, (from, to) => {
    for (let at = from; at < to; at++) {
      box.expandByPoint(mesh.getVertexPosition(vertices[at], point).applyMatrix4(placement));
    }
  });
}

/**
 * A plain geometry of a placed surface. Coordinates are cut to single precision only in their final place near the
 * origin, so that a model on site coordinates keeps its millimetres.
 */
export function* placedGeometry(surface: Surface, placement: Matrix4): Steps<BufferGeometry> {
  const { mesh, vertices, corners, normals, groups } = surface;
  const geometry = new BufferGeometry();
  const add = (name: string, size: number) => {
    const attribute = new BufferAttribute(new Float32Array(vertices.length * size), size);
    geometry.setAttribute(name, attribute);
    return attribute;
  };
  const position = add('position', 3);
  const normal = add('normal', 3);
  const { color, uv } = mesh.geometry.attributes;
  const copies: [Attribute, BufferAttribute][] = [];
  if (color) copies.push([color, add('color', 3)]);
  if (uv && [mesh.material].flat().some((one) => 'map' in one && one.map)) copies.push([uv, add('uv', 2)]);

  const box = new Box3();
  const turning = new Matrix3().getNormalMatrix(placement);
  const placing = inRanges(vertices.length, (from, to) => {
    for (let at = from; at < to; at++) {
      const vertex = vertices[at];
      mesh
        .getVertexPosition(vertex, point)
        .applyMatrix4(placement)
        .toArray(position.array, at * 3);
      box.expandByPoint(point.fromBufferAttribute(position, at));
      if (normals)
        point
          .fromBufferAttribute(normals, vertex)
          .applyNormalMatrix(turning)
          .toArray(normal.array, at * 3);
      for (const [source, copy] of copies) {
        for (let part = 0; part < copy.itemSize; part++)
          copy.setComponent(at, part, source.getComponent(vertex, part) || 0);
      }
    }
  });
  for (const share of placing) yield share / 2;

  const index = vertices.length > 0xffff ? corners.slice() : new Uint16Array(corners);
  const isMirrored = placement.determinant() < 0;
  const facing = inRanges(index.length / 3, (from, to) => {
    for (let at = from * 3; at < to * 3; at += 3) {
      // In a mirror the corners run the other way round, which would turn the triangle inside out.
      if (isMirrored) [index[at], index[at + 2]] = [index[at + 2], index[at]];
      if (normals) continue;
      triangle.setFromAttributeAndIndices(position, index[at], index[at + 1], index[at + 2]).getNormal(point);
      for (let corner = at; corner < at + 3; corner++) point.toArray(normal.array, index[corner] * 3);
    }
  });
  for (const share of facing) yield (1 + share) / 2;

  geometry.setIndex(new BufferAttribute(index, 1));
  geometry.groups = groups;
  geometry.boundingBox = box;
  return geometry;
}
