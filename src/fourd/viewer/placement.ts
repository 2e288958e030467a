import { type Box3, Matrix4, type Ray, Vector3 } from 'three';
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

function placement({ box, look: { offset, yaw } }: ViewerEntry): Matrix4 {
  matrix.makeRotationY(yaw);
  turnedCentre.copy(box.getCenter(centre)).applyMatrix4(matrix);
  centre.sub(turnedCentre);
  return matrix.setPosition(centre.x + offset[0], centre.y + offset[1], centre.z + offset[2]);
}
