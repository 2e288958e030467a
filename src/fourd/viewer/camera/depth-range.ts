import { type Box3, Vector3 } from 'three';
import { clamp } from '../../../basics/numbers';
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
  // In the corners of a wide picture, things lie less deep than they are far.
  const beforeModel = reach.distanceToPoint(position) / 4;
  // Among the elements there is only the target to tell how close they may be.
  const withinModel = clamp(position.distanceTo(target) / 500, nearest, 2);
  const farEnd = position.distanceTo(reach.getCenter(new Vector3())) + diagonalOf(reach);
  return { near: Math.max(beforeModel, withinModel), far: Math.max(fitted.far, farEnd) };
}
