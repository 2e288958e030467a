import { Box2, type Box3, MathUtils, Matrix4, Vector2, Vector3 } from 'three';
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

/** What must be seen from so much further off than usual has its outline in the middle of the picture. */
const centredShare = 1.2;

/**
 * Looks from a direction and a distance at the centre of some things. Where the picture would cut off a part of them, it
 * looks past that centre at the middle of what is seen, and if that is not enough from further off.
 */
export function poseFacing(
  { box, corners }: Outline,
  direction: Point3,
  distance: number,
  { sideways, upwards }: Spread,
): Omit<CameraPose, 'fov'> {
  const centre = box.getCenter(new Vector3());
  const [right, up, back] = axesFacing(direction);
  const sides = ([right, up] as const).map((axis, place) => {
    const spread = place === 0 ? sideways : upwards;
    return { axis, spread, edges: edgesAround(corners, centre, axis, back, spread) };
  });
  const away = Math.max(distance, ...sides.map(({ spread, edges }) => widthOf(edges) / (2 * spread)));
  const centring = clamp((away / distance - 1) / (centredShare - 1), 0, 1);
  const target = centre.clone();
  for (const { axis, spread, edges } of sides) {
    const least = clamp(0, edges[1] - spread * away, edges[0] + spread * away);
    const middle = middleSeen(corners, centre, axis, back, away);
    target.addScaledVector(axis, MathUtils.lerp(least, middle, centring));
  }
  const pos = new Vector3(...direction).setLength(away).add(target);
  return { pos: pos.toArray(), target: target.toArray() };
}

/** From how far one sees all of some things without looking past the target. */
export function distanceToSee({ corners }: Outline, pose: CameraPose, { sideways, upwards }: Spread): number {
  const target = new Vector3(...pose.target);
  const [right, up, back] = axesFacing(directionOf(pose));
  const [left, farRight] = edgesAround(corners, target, right, back, sideways);
  const [bottom, top] = edgesAround(corners, target, up, back, upwards);
  return Math.max(farRight / sideways, -left / sideways, top / upwards, -bottom / upwards);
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
  const spread = { sideways: 1e-9, upwards: 1e-9 };
  const least = camera.distanceTo(new Vector3(...pose.target)) / 1000;
  for (const corner of corners) {
    const distance = Math.max(least, depth - corner.dot(back));
    spread.sideways = Math.max(spread.sideways, Math.abs(corner.dot(right) - middle) / distance);
    spread.upwards = Math.max(spread.upwards, Math.abs(corner.dot(up) - height) / distance);
  }
  return spread;
}

/** How some things are seen from a place, as points around their middle, to the right and downwards. */
export function silhouetteOf({ corners }: Outline, direction: Point3, { pos }: Pick<CameraPose, 'pos'>): Vector2[] {
  const [right, up, back] = axesFacing(direction);
  const [side, height, depth] = [right, up, back].map((axis) => axis.dot(new Vector3(...pos)));
  const points = corners.map((corner) => {
    const away = depth - corner.dot(back);
    return new Vector2((corner.dot(right) - side) / away, (height - corner.dot(up)) / away);
  });
  const middle = new Box2().setFromPoints(points).getCenter(new Vector2());
  return points.map((point) => point.sub(middle));
}

/** To the right, upwards and back to the camera, for one that stands in a direction. */
function axesFacing(direction: Point3): [Vector3, Vector3, Vector3] {
  const axes: [Vector3, Vector3, Vector3] = [new Vector3(), new Vector3(), new Vector3()];
  new Matrix4().lookAt(new Vector3(...direction), new Vector3(), new Vector3(0, 1, 0)).extractBasis(...axes);
  return axes;
}

/**
 * Where two opposite edges of the picture, which open by `spread` for each metre of distance, cross the plane of `centre` when
 * they lie close around some points.
 */
function edgesAround(
  points: readonly Vector3[],
  centre: Vector3,
  axis: Vector3,
  back: Vector3,
  spread: number,
): [low: number, high: number] {
  const [middle, depth] = [centre.dot(axis), centre.dot(back)];
  let [low, high] = [Infinity, -Infinity];
  for (const point of points) {
    const [place, nearness] = [point.dot(axis) - middle, spread * (point.dot(back) - depth)];
    low = Math.min(low, place - nearness);
    high = Math.max(high, place + nearness);
  }
  return [low, high];
}

const widthOf = ([low, high]: [low: number, high: number]) => high - low;

/** How far from `centre` one has to look for as much room at both ends of some points, from a distance. */
function middleSeen(
  points: readonly Vector3[],
  centre: Vector3,
  axis: Vector3,
  back: Vector3,
  distance: number,
): number {
  let spread = 0;
  let middle = 0;
  // How far the edges open depends on where they lie: each step comes much closer to that.
  for (let step = 0; step < 5; step++) {
    const edges = edgesAround(points, centre, axis, back, spread);
    spread = widthOf(edges) / (2 * distance);
    middle = (edges[0] + edges[1]) / 2;
  }
  return middle;
}
