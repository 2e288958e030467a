import type { Box3 } from 'three';
import { type ModelInFile, originIn } from '../../core/model/next-issue';
import type { ModelBox, ModelIssue, Point3 } from '../../core/model/records';

/**
 * The point of a model file, in metres, that becomes the origin of the scene: the one that it was before, so that what was
 * saved for the last issue fits, or the model's own where none is to be kept, or where it stands elsewhere.
 */
export function sceneOrigin(model: ModelInFile, kept: ModelIssue | null): Point3 {
  return (kept && originIn(model, kept)) ?? model.origin;
}

/** Where the elements of a file stand there, in metres, given their boxes in its unit. */
export function placesOf(boxes: ReadonlyMap<string, Box3>, metresPerUnit: number): ReadonlyMap<string, ModelBox> {
  const metres = (corner: Box3['min']) => corner.clone().multiplyScalar(metresPerUnit).toArray();
  return new Map(Array.from(boxes, ([id, { min, max }]) => [id, { min: metres(min), max: metres(max) }]));
}
