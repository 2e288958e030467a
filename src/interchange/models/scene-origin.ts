import { isNear } from '../../core/model/next-issue';
import type { Point3 } from '../../core/model/records';

/**
 * The point of a model file, in metres, that becomes the origin of the scene: the one that it was before, so that what was
 * saved for the last issue fits, or the file's own where none is to be kept, or where the model stands elsewhere.
 */
export function sceneOrigin(own: Point3, kept: Point3 | null): Point3 {
  return kept && isNear(own, kept) ? kept : own;
}
