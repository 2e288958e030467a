import { BoxGeometry, DoubleSide, Mesh, MeshLambertMaterial } from 'three';
import type { ModelObjects } from '../../interchange/models/mesh-model';
import type { DemoBox } from '../../interchange/samples/boxes';

/** The objects of a sample's model: one cube, stretched to each box, in one material for each colour. */
export function demoObjects(boxes: readonly DemoBox[]): ModelObjects {
  const cube = new BoxGeometry(1, 1, 1);
  const colors = new Set(boxes.map(({ color }) => color));
  const materials = new Map([...colors].map((color) => [color, new MeshLambertMaterial({ color, side: DoubleSide })]));
  return new Map(
    boxes.map(({ element, center, size, color }) => {
      const mesh = new Mesh(cube, materials.get(color));
      mesh.position.set(...center);
      mesh.scale.set(...size);
      return [element.id, mesh];
    }),
  );
}
