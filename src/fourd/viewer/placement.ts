import { Box3, Matrix4, type Ray, Vector3 } from 'three';
import { entryOf } from '../../basics/grouping';
import type { ElementMotion } from '../../core/model/records';
import type { ViewerEntry } from './entries';

// These run for every element of an exploded model, so they make no objects.
const centre = new Vector3();
const turnedCentre = new Vector3();
const matrix = new Matrix4();

/** Writes into `target` the box around an element where its look has put it. */
export function placedBox(entry: ViewerEntry, target: Box3): Box3 {
  return target.copy(entry.box).applyMatrix4(placement(entry));
}

/** Writes into `target` the ray that meets an element at rest where the given one meets it in its present place. */
export function rayAtRest(entry: ViewerEntry, ray: Ray, target: Ray): Ray {
  return target.copy(ray).applyMatrix4(placement(entry).invert());
}

/**
 * The point about which each motion turns: the middle of all that it moves. A truck is often several elements, which
 * would come apart if each turned about itself.
 */
export function pivotsOf(
  motions: ReadonlyMap<string, ElementMotion>,
  entries: ReadonlyMap<string, ViewerEntry>,
): Map<ElementMotion, Vector3> {
  const boxes = new Map<ElementMotion, Box3>();
  for (const [id, motion] of motions) {
    const box = motion.yaw !== 0 && entries.get(id)?.box;
    if (box) entryOf(boxes, motion, () => new Box3()).union(box);
  }
  return new Map(Array.from(boxes, ([motion, box]) => [motion, box.getCenter(new Vector3())]));
}

/** The motion of an element that turns about a pivot, told as one that turns about the centre of its own box. */
export function aboutOwnCentre({ offset, yaw }: ElementMotion, box: Box3, pivot: Vector3): ElementMotion {
  box.getCenter(centre);
  turnedCentre.copy(centre).sub(pivot).applyMatrix4(matrix.makeRotationY(yaw)).add(pivot).sub(centre);
  return { offset: [offset[0] + turnedCentre.x, offset[1], offset[2] + turnedCentre.z], yaw };
}

/** The box around the things in a box once they have moved, and turned about their middle. */
export function movedBox(box: Box3, motion: ElementMotion): Box3 {
  return box.clone().applyMatrix4(placement({ box, look: motion }));
}

function placement({ box, look: { offset, yaw } }: { box: Box3; look: ElementMotion }): Matrix4 {
  matrix.makeRotationY(yaw);
  turnedCentre.copy(box.getCenter(centre)).applyMatrix4(matrix);
  centre.sub(turnedCentre);
  return matrix.setPosition(centre.x + offset[0], centre.y + offset[1], centre.z + offset[2]);
}
