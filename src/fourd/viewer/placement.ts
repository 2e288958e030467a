import { type Box3, Matrix4, type Ray, Vector3 } from 'three';
import type { Travel } from '../../core/model/playback/paths';
import type { ElementMotion } from '../../core/model/records';
import { boxAround, type ViewerEntry } from './entries';

/** In metres. The points of a path are kept in centimetres, and its first one may have been set on the very edge. */
const edgeTolerance = 0.01;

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
 * The point about which a path turns all that it moves, which would come apart if each element turned about itself: the
 * path's first point if that lies within their common box as seen from above, else the middle of the box. A crane has its
 * undercarriage at that point, and its jib reaches far to one side.
 */
export function pivotOf({ start: [x, , z] }: Travel, moved: readonly ViewerEntry[]): Vector3 {
  const box = boxAround(moved);
  const middle = box.getCenter(new Vector3());
  const first = new Vector3(x, middle.y, z);
  return box.distanceToPoint(first) <= edgeTolerance ? first : middle;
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
