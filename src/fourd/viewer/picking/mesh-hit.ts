import { BufferGeometry, DoubleSide, Matrix4, Mesh, type Object3D, Ray, Vector3 } from 'three';
import { MeshBVH } from 'three-mesh-bvh';

/** Fewer triangles are tried one by one in less time than a tree is worth. */
const manyTriangles = 5000;
/** A tree over so many triangles is built within a frame. A huge mesh has many trees. */
const trianglesPerTree = 20_000;

/** The trees built so far. They cover the triangles of their geometry from the first on. */
const pickingTrees = new WeakMap<BufferGeometry, MeshBVH[]>();

/** How far along a ray it first meets the meshes of an object, from either side; Infinity when it misses them. */
export function distanceToObject(object: Object3D, ray: Ray): number {
  let nearest = Infinity;
  object.traverseVisible((mesh) => {
    if (!(mesh instanceof Mesh)) return;
    const localRay = new Ray().copy(ray).applyMatrix4(new Matrix4().copy(mesh.matrixWorld).invert());
    const along = distanceToGeometry(mesh.geometry, localRay);
    if (along === Infinity) return;
    const point = localRay.at(along, new Vector3()).applyMatrix4(mesh.matrixWorld);
    nearest = Math.min(nearest, point.distanceTo(ray.origin));
  });
  return nearest;
}

/** Drops the trees of a geometry, and builds no more of them. */
export function forgetPickingTrees(geometry: BufferGeometry): void {
  pickingTrees.delete(geometry);
}

/** Trying every triangle once is far quicker than building trees, so no click waits for them. */
function distanceToGeometry(geometry: BufferGeometry, ray: Ray): number {
  const count = triangleCount(geometry);
  if (count === 0 || (geometry.boundingBox && !ray.intersectsBox(geometry.boundingBox))) return Infinity;
  const trees = count < manyTriangles ? [] : (pickingTrees.get(geometry) ?? startTrees(geometry));
  let nearest = distanceToTriangles(geometry, ray, trees.length * trianglesPerTree, count);
  for (const tree of trees) nearest = Math.min(nearest, tree.raycastFirst(ray, DoubleSide)?.distance ?? Infinity);
  return nearest;
}

function triangleCount({ index, attributes }: BufferGeometry): number {
  return Math.floor(((index ?? attributes.position)?.count ?? 0) / 3);
}

function distanceToTriangles({ index, attributes }: BufferGeometry, ray: Ray, from: number, to: number): number {
  const [a, b, c, point] = [new Vector3(), new Vector3(), new Vector3(), new Vector3()];
  const { position } = attributes;
  let nearest = Infinity;
  for (let corner = from * 3; corner < to * 3; corner += 3) {
    a.fromBufferAttribute(position, index ? index.getX(corner) : corner);
    b.fromBufferAttribute(position, index ? index.getX(corner + 1) : corner + 1);
    c.fromBufferAttribute(position, index ? index.getX(corner + 2) : corner + 2);
    if (ray.intersectTriangle(a, b, c, false, point)) nearest = Math.min(nearest, point.distanceTo(ray.origin));
  }
  return nearest;
}

/** Gives a list that fills with trees, one at a time, while the page goes on. */
function startTrees(geometry: BufferGeometry): MeshBVH[] {
  const trees: MeshBVH[] = [];
  pickingTrees.set(geometry, trees);
  // Without the groups of its materials, which a tree would have to cover.
  const bare = new BufferGeometry().setAttribute('position', geometry.attributes.position).setIndex(geometry.index);
  const buildNext = () => {
    const from = trees.length * trianglesPerTree;
    const count = Math.min(trianglesPerTree, triangleCount(geometry) - from);
    if (count <= 0 || pickingTrees.get(geometry) !== trees) return;
    // An indirect tree leaves the order of the triangles, on which their materials depend, as it is.
    const range = { start: from * 3, count: count * 3 };
    trees.push(new MeshBVH(bare, { range, indirect: true, setBoundingBox: false }));
    setTimeout(buildNext);
  };
  setTimeout(buildNext);
  return trees;
}
