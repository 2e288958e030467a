import { type Box3, Vector3 } from 'three';
import { diagonalOf } from './poses';

/** From where to where the camera sees. */
export interface DepthRange {
  near: number;
  far: number;
}

const nearest = 0.01;

/** The range for a view that is fitted to a box. */
export function fittedRange(box: Box3): DepthRange {
  const diagonal = diagonalOf(box);
  return { near: Math.max(nearest, diagonal / 1000), far: diagonal * 20 };
}

/**
 * The fitted range, made to hold all of `reach` from where the camera stands now. Faces that lie close together flicker
 * the more the nearer the range begins, so it begins as far out as it can without cutting into anything.
 */
export function depthRange(fitted: DepthRange, position: Vector3, target: Vector3, reach: Box3): DepthRange {
  if (reach.isEmpty()) return fitted;
  const gap = reach.distanceToPoint(position);
  // The ground goes on beyond the model, and comes into the picture no nearer than the camera is above it.
  const height = Math.min(Math.abs(position.y), Math.abs(position.y - reach.min.y));
  const near = Math.max(nearest, position.distanceTo(target) / 500, gap / 50, Math.min(gap, height) / 4);
  const toCentre = position.distanceTo(reach.getCenter(new Vector3()));
  // Twice the way to the model's far end, to leave room for the ground behind it.
  return { near, far: Math.max(fitted.far, 2 * toCentre + diagonalOf(reach), 2 * near) };
}
