import { type BufferGeometry, type Material, type Mesh, type Object3D, Texture } from 'three';
import { forgetPickingTrees } from './picking/mesh-hit';

/** Frees what the graphics card and picking hold for some objects. They stay whole, and can be shown again. */
export function releaseObjects(objects: Iterable<Object3D>): void {
  const geometries = new Set<BufferGeometry>();
  const materials = new Set<Material>();
  const collect = (object: Object3D) => {
    const { geometry, material } = object as Partial<Mesh>;
    if (geometry) geometries.add(geometry);
    if (Array.isArray(material)) for (const each of material) materials.add(each);
    else if (material) materials.add(material);
  };
  for (const object of objects) object.traverse(collect);
  for (const geometry of geometries) {
    forgetPickingTrees(geometry);
    geometry.dispose();
  }
  for (const material of materials) {
    for (const value of Object.values(material)) if (value instanceof Texture) value.dispose();
    material.dispose();
  }
}
