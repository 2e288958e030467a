import { type Box3, MathUtils, Matrix4, Vector3 } from 'three';
import { clamp } from '../../../basics/numbers';
import type { CameraPose, Point3 } from '../../../core/model/records';
import type { Outline } from './outline';

/** The directions from the model to the camera. None lies exactly on an axis, where "up" would have no meaning. */
export const standardViews = {
  top: [0, 1, 0.0001],
  front: [0, 0.0001, 1],
  back: [0, 0.0001, -1],
  left: [-1, 0.0001, 0],
  right: [1, 0.0001, 0],
  iso: [1, 0.75, 1.15],
} satisfies Record<string, Point3>;

export type StandardView = keyof typeof standardViews;

/** How far to each side of the target one sees, for each metre of distance. */
export interface Spread {
  sideways: number;
  upwards: number;
}

/**
 * Looks from a direction and a distance at the centre of some things. Where the picture would cut off a part of them, it
 * looks past that centre as far as this helps, and else from further off.
 */
export function poseFacing(
  { box, corners }: Outline,
  direction: Point3,
  distance: number,
  { sideways, upwards }: Spread,
): Omit<CameraPose, 'fov'> & { distance: number } {
  const centre = box.getCenter(new Vector3());
  const [right, up, back] = axesFacing(direction);
  const across = edgesAround(corners, centre, right, back, sideways);
  const along = edgesAround(corners, centre, up, back, upwards);
  const away = Math.max(distance, across.leastDistance, along.leastDistance);
  const target = centre.addScaledVector(right, across.shiftAt(away)).addScaledVector(up, along.shiftAt(away));
  const pos = new Vector3(...direction).setLength(away).add(target);
  return { pos: pos.toArray(), target: target.toArray(), distance: away };
}

/** From how far one sees all of some things without looking past the target. */
export function distanceToSee({ corners }: Outline, pose: CameraPose, { sideways, upwards }: Spread): number {
  const target = new Vector3(...pose.target);
  const [right, up, back] = axesFacing(directionOf(pose));
  return Math.max(
    edgesAround(corners, target, right, back, sideways).centredDistance,
    edgesAround(corners, target, up, back, upwards).centredDistance,
  );
}

/** The length of a box's diagonal. A mere point counts as a metre, so that there is a distance to see it from. */
export function diagonalOf(box: Box3): number {
  return box.getSize(new Vector3()).length() || 1;
}

/** The direction from a pose's target to its camera. */
export function directionOf({ pos, target }: CameraPose): Point3 {
  return new Vector3(...pos).sub(new Vector3(...target)).toArray();
}

/** A direction that looks down on things: one that is level or from below is lifted. */
export function lifted(direction: Point3): Point3 {
  const unit = new Vector3(...direction).normalize();
  return (unit.y < 0.25 ? unit.setY(0.35) : unit).toArray();
}

/** A pose turned about the upright through its target. */
export function orbited(pose: CameraPose, angle: number): CameraPose {
  const away = new Vector3(...directionOf(pose)).applyAxisAngle(new Vector3(0, 1, 0), angle);
  return { ...pose, pos: away.add(new Vector3(...pose.target)).toArray() };
}

/** A move of the camera that began at `t0` on the display's clock. */
export interface CameraFlight {
  from: CameraPose;
  to: CameraPose;
  t0: number;
  ms: number;
}

/** Where a flight is at a moment. */
export function poseInFlight({ from, to, t0, ms }: CameraFlight, now: number): CameraPose {
  const eased = easedShare((now - t0) / ms);
  const between = (a: Point3, b: Point3) => a.map((value, axis) => MathUtils.lerp(value, b[axis], eased)) as Point3;
  return {
    pos: between(from.pos, to.pos),
    target: between(from.target, to.target),
    fov: from.fov === to.fov ? to.fov : MathUtils.lerp(from.fov, to.fov, eased),
  };
}

/** How much of a move is done after a share of its time. It starts and lands gently. */
export function easedShare(share: number): number {
  const t = clamp(share, 0, 1);
  return t < 0.5 ? 4 * t ** 3 : 1 - (-2 * t + 2) ** 3 / 2;
}

/** How wide a camera has to see from where it stands, to see all of some things. Among them, that is very wide. */
export function spreadToSee({ corners }: Outline, pose: CameraPose): Spread {
  const camera = new Vector3(...pose.pos);
  const [right, up, back] = axesFacing(directionOf(pose));
  const [middle, height, depth] = [right, up, back].map((axis) => camera.dot(axis));
  const spread = { sideways: 0, upwards: 0 };
  const least = camera.distanceTo(new Vector3(...pose.target)) / 1000;
  for (const corner of corners) {
    const distance = Math.max(least, depth - corner.dot(back));
    spread.sideways = Math.max(spread.sideways, Math.abs(corner.dot(right) - middle) / distance);
    spread.upwards = Math.max(spread.upwards, Math.abs(corner.dot(up) - height) / distance);
  }
  return spread;
}

/** To the right, upwards and back to the camera, for one that stands in a direction. */
function axesFacing(direction: Point3): [Vector3, Vector3, Vector3] {
  const axes: [Vector3, Vector3, Vector3] = [new Vector3(), new Vector3(), new Vector3()];
  new Matrix4().lookAt(new Vector3(...direction), new Vector3(), new Vector3(0, 1, 0)).extractBasis(...axes);
  return axes;
}

/**
 * How two opposite edges of the picture, which open by `spread` for each metre of distance, can lie around some points,
 * seen from `centre`.
 */
function edgesAround(points: readonly Vector3[], centre: Vector3, axis: Vector3, back: Vector3, spread: number) {
  const [middle, depth] = [centre.dot(axis), centre.dot(back)];
  let [low, high] = [Infinity, -Infinity];
  for (const point of points) {
    const [place, nearness] = [point.dot(axis) - middle, spread * (point.dot(back) - depth)];
    low = Math.min(low, place - nearness);
    high = Math.max(high, place + nearness);
  }
  return {
    leastDistance: (high - low) / (2 * spread),
    centredDistance: Math.max(high, -low) / spread,
    shiftAt: (distance: number) => clamp(0, high - spread * distance, low + spread * distance),
  };
}
