import {
  Box3,
  BufferAttribute,
  BufferGeometry,
  Color,
  DoubleSide,
  Group,
  Mesh,
  MeshLambertMaterial,
  SRGBColorSpace,
  Vector3,
} from 'three';
import { entryOf } from '../../../basics/grouping';
import type { Point3 } from '../../../core/model/records';
import { boxAroundAll } from '../main-box';
import { colorKey, type Product, type Rgba, type ShapeBatch } from './shapes';

/** A product with its meshes, which are not in their places yet: that takes the unit and all other products. */
export interface ProductObject {
  product: Product;
  group: Group;
  /** The geometry of each mesh, and the point in the file's coordinates from which it is counted. */
  parts: { geometry: BufferGeometry; anchor: Point3 }[];
}

/** The materials of a model, by `colorKey`. */
export type Materials = Map<string, MeshLambertMaterial>;

/** A group for each product of a batch, with a mesh for each colour. They look into the arrays of the batch. */
export function productObjects(batch: ShapeBatch, materials: Materials): ProductObject[] {
  const objects = batch.products.map((product): ProductObject => ({ product, group: new Group(), parts: [] }));
  let from = 0;
  let indexFrom = 0;
  for (const { product, color, anchor, vertexCount, indexCount } of batch.shapes) {
    const to = from + vertexCount * 3;
    const positions = batch.positions.subarray(from, to);
    const geometry = new BufferGeometry()
      .setAttribute('position', new BufferAttribute(positions, 3))
      .setAttribute('normal', new BufferAttribute(batch.normals.subarray(from, to), 3))
      .setIndex(new BufferAttribute(batch.indices.subarray(indexFrom, indexFrom + indexCount), 1));
    geometry.boundingBox = new Box3().setFromArray(positions);
    const material = entryOf(materials, colorKey(color), () => materialOf(color));
    objects[product].group.add(new Mesh(geometry, material));
    objects[product].parts.push({ geometry, anchor });
    from = to;
    indexFrom += indexCount;
  }
  return objects;
}

/** The box around a product that is not in its place yet, in the file's coordinates. */
export function boxInFile({ parts }: ProductObject): Box3 {
  const boxes = parts.map(({ geometry, anchor }) => geometry.boundingBox!.clone().translate(new Vector3(...anchor)));
  return boxAroundAll(boxes);
}

/** Brings the meshes of a product to metres, counted from the origin of the scene. */
export function putInPlace({ parts }: ProductObject, metresPerUnit: number, origin: Point3): void {
  for (const { geometry, anchor } of parts) {
    const positions = geometry.attributes.position.array;
    for (let axis = 0; axis < 3; axis++) {
      const offset = anchor[axis] * metresPerUnit - origin[axis];
      for (let at = axis; at < positions.length; at += 3) positions[at] = positions[at] * metresPerUnit + offset;
    }
    geometry.boundingBox!.setFromArray(positions);
  }
}

/** Some programs write glass, or all that has no material, as wholly clear. It would seem to be missing. */
const faintest = 0.1;

function materialOf([red, green, blue, alpha]: Rgba): MeshLambertMaterial {
  const color = new Color().setRGB(red, green, blue, SRGBColorSpace);
  const opacity = Math.max(alpha, faintest);
  return new MeshLambertMaterial({ color, opacity, transparent: alpha < 1, side: DoubleSide });
}
