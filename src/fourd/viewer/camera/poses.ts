import { type Box3, MathUtils, Vector3 } from 'three';
import { clamp } from '../../../basics/numbers';
import type { CameraPose, Point3 } from '../../../core/model/records';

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

/** The vertical field of view in degrees, and the width of the picture for a height of 1. */
interface Lens {
  fov: number;
  aspect: number;
}

/** Looks at the centre of a box from a direction and a distance, and from further off in an upright picture. */
export function poseFacing(box: Box3, direction: Point3, distance: number, lens: Lens): CameraPose {
  const centre = box.getCenter(new Vector3());
  const away = new Vector3(...direction).setLength(distance * uprightFactor(lens));
  return { pos: away.add(centre).toArray(), target: centre.toArray(), fov: lens.fov };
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

/** Where a flight is at a moment. It starts and lands gently. */
export function poseInFlight({ from, to, t0, ms }: CameraFlight, now: number): CameraPose {
  const t = clamp((now - t0) / ms, 0, 1);
  const eased = t < 0.5 ? 4 * t ** 3 : 1 - (-2 * t + 2) ** 3 / 2;
  const between = (a: Point3, b: Point3) => a.map((value, axis) => MathUtils.lerp(value, b[axis], eased)) as Point3;
  return {
    pos: between(from.pos, to.pos),
    target: between(from.target, to.target),
    fov: from.fov === to.fov ? to.fov : MathUtils.lerp(from.fov, to.fov, eased),
  };
}

/** How much further the camera must stand for the width of the picture to hold what its height does. */
function uprightFactor({ fov, aspect }: Lens): number {
  if (aspect >= 1) return 1;
  const halfHeight = MathUtils.degToRad(fov / 2);
  return Math.sin(halfHeight) / Math.sin(Math.atan(aspect * Math.tan(halfHeight)));
}
