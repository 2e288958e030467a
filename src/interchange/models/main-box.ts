import { Box3, type Object3D, Vector3 } from 'three';
import { remembered } from '../../basics/remembered';
import { eachInSteps, type Steps } from '../../basics/steps';
import type { ModelObjects } from './mesh-model';

/**
 * The box around the parts of a model, but for a few strays. Many models have a marker at the survey point, or a
 * misplaced object, kilometres from all else; with it in the box, the building would be a speck.
 */
export function mainBox(all: readonly Box3[]): Box3 {
  const boxes = all.filter((box) => !box.isEmpty());
  if (boxes.length === 0) return new Box3();
  const mostStrays = Math.floor(Math.min(boxes.length / 4, Math.max(3, boxes.length / 100)));
  const core = coreOf(boxes, mostStrays);
  core.expandByScalar(strayDistance * core.min.distanceTo(core.max));
  const near = boxes.filter((box) => box.intersectsBox(core));
  const kept = boxes.length - near.length <= mostStrays ? near : boxes;
  return boxAroundAll(kept);
}

/** The box around some boxes, of which some may be empty. */
export function boxAroundAll(boxes: readonly Box3[]): Box3 {
  return boxes.reduce((union, box) => union.union(box), new Box3());
}

/** Works out the boxes of a large model in steps, for the view would have to do it all at once. */
export function* measureModel(objects: ModelObjects): Steps {
  yield* eachInSteps([...objects.values()], restingBoxOf);
  mainBoxOf(objects);
  yield 1;
}

/** Measuring also works out the world matrices, which drawing and picking read from then on. */
export const restingBoxOf = remembered((object: Object3D) => new Box3().setFromObject(object));

export const mainBoxOf = remembered((objects: ModelObjects) => mainBox(Array.from(objects.values(), restingBoxOf)));

/** Whether a part of a model has been left out of its main box. */
export const isStray = (box: Box3, main: Box3) => !box.isEmpty() && !box.intersectsBox(main);

/** In diagonals of the core. */
const strayDistance = 10;

/** What is spanned when so many boxes are passed over at each of the six sides. */
function coreOf(boxes: readonly Box3[], passedOver: number): Box3 {
  const corner = (side: 'min' | 'max', rank: number) => {
    const along = (axis: 'x' | 'y' | 'z') => new Float64Array(boxes.map((box) => box[side][axis])).sort()[rank];
    return new Vector3(along('x'), along('y'), along('z'));
  };
  return new Box3(corner('min', passedOver), corner('max', boxes.length - 1 - passedOver));
}
