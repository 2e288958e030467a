import { BoxGeometry, DoubleSide, Mesh, MeshLambertMaterial } from 'three';
import { entryOf } from '../../basics/grouping';
import type { ModelObjects } from '../../interchange/models/mesh-model';
import type { DemoBox } from '../../interchange/samples/boxes';

/** The objects of a sample's model: one cube, stretched to each box, in one material for each colour. */
export function demoObjects(boxes: readonly DemoBox[]): ModelObjects {
  const cube = new BoxGeometry(1, 1, 1);
  const materials = new Map<string, MeshLambertMaterial>();
  return new Map(
    boxes.map(({ element, center, size, color, opacity = 1 }) => {
      const makeMaterial = () =>
        new MeshLambertMaterial({ color, opacity, transparent: opacity < 1, side: DoubleSide });
      const mesh = new Mesh(cube, entryOf(materials, `${color} ${opacity}`, makeMaterial));
      mesh.position.set(...center);
      mesh.scale.set(...size);
      return [element.id, mesh];
    }),
  );
}
