import { type BufferAttribute, type InterleavedBufferAttribute, type Mesh, Vector3 } from 'three';
import { type Steps, stages } from '../../../basics/steps';

export type Attribute = BufferAttribute | InterleavedBufferAttribute;

/** The triangles of a mesh that can be drawn, however the file has packed them. */
export interface Surface {
  mesh: Mesh;
  /** The vertices that are used, by their numbers in the file's geometry. Many meshes may share one long list. */
  vertices: Uint32Array;
  /** Three for each triangle: places in `vertices`. */
  corners: Uint32Array;
  /** Without usable normals each triangle is lit as the plane that it is, and so has vertices of its own. */
  normals: Attribute | null;
  /** Which corners have which of the mesh's materials. */
  groups: { start: number; count: number; materialIndex: number }[];
}

/** So many triangles or vertices take some thousandths of a second. */
const rangeLength = 20_000;

/** Hands the numbers below a count on in ranges, one for each step. */
export function* inRanges(count: number, take: (from: number, to: number) => void): Steps {
  for (let from = 0; from < count; from += rangeLength) {
    const to = Math.min(count, from + rangeLength);
    take(from, to);
    yield to / count;
  }
}

/** The surface of a mesh, without the triangles that have a corner missing or at no real place. */
export function* readSurface(mesh: Mesh): Steps<Surface> {
  const [sifting, sharing] = stages([2, 1]);
  const { corners, normals, groups } = yield* sifting(soundTriangles(mesh));
  const vertices = new Uint32Array(corners.length);
  // For each vertex of the file, its place in `vertices` counted from 1.
  const places = normals && new Uint32Array(normals.count);
  let count = 0;
  yield* sharing(
    inRanges(corners.length, (from, to) => {
      for (let corner = from; corner < to; corner++) {
        const vertex = corners[corner];
        if (!places?.[vertex]) vertices[count++] = vertex;
        if (places) places[vertex] ||= count;
        corners[corner] = (places ? places[vertex] : count) - 1;
      }
    }),
  );
  return { mesh, vertices: vertices.subarray(0, count), corners, normals, groups };
}

/** Here the corners are still numbers of the file's vertices. */
function* soundTriangles(mesh: Mesh): Steps<Pick<Surface, 'corners' | 'normals' | 'groups'>> {
  const { index, attributes } = mesh.geometry;
  const vertexCount = attributes.position?.count ?? 0;
  const cornerCount = index?.count ?? vertexCount;
  const corners = new Uint32Array(cornerCount);
  // The normals of the file are those of a mesh that no bones have bent.
  let normals: Attribute | null = 'skeleton' in mesh ? null : (attributes.normal ?? null);
  const groups: Surface['groups'] = [];
  const point = new Vector3();
  let kept = 0;

  const keep = (first: number) => {
    for (let corner = 0; corner < 3; corner++) {
      const vertex = index ? index.getX(first + corner) : first + corner;
      if (vertex >= vertexCount || !Number.isFinite(mesh.getVertexPosition(vertex, point).lengthSq())) return;
      if (normals && !(point.fromBufferAttribute(normals, vertex).lengthSq() > 0)) normals = null;
      corners[kept + corner] = vertex;
    }
    kept += 3;
  };

  for (const { start, count, materialIndex = 0 } of materialRanges(mesh, cornerCount)) {
    const before = kept;
    const triangles = Math.floor(Math.min(count, cornerCount - start) / 3);
    const steps = inRanges(triangles, (from, to) => {
      for (let triangle = from; triangle < to; triangle++) keep(start + triangle * 3);
    });
    for (const share of steps) yield (start + share * triangles * 3) / cornerCount;
    if (Array.isArray(mesh.material) && kept > before) {
      const isKnown = mesh.material[materialIndex] !== undefined;
      groups.push({ start: before, count: kept - before, materialIndex: isKnown ? materialIndex : 0 });
    }
  }
  return { corners: corners.subarray(0, kept), normals, groups };
}

function materialRanges({ geometry, material }: Mesh, count: number) {
  return Array.isArray(material) && geometry.groups.length > 0
    ? geometry.groups
    : [{ start: 0, count, materialIndex: 0 }];
}
