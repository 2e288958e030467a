import { Box3, Plane, Vector3 } from 'three';
import { clamp } from '../../basics/numbers';
import type { Axis, Point3, SectionBox, SectionPlane, TeardownCut } from '../../core/model/records';
import { axes } from '../../core/model/segments';

/** All that cuts the model open, in fractions of its box. */
export interface Cuts {
  cut: TeardownCut | null;
  planes: readonly SectionPlane[];
  box: SectionBox | null;
}

export const noCuts: Cuts = { cut: null, planes: [], box: null };

/** The planes that must all keep a point for it to be drawn. */
export function clippingPlanes({ cut, planes, box }: Cuts, modelBox: Box3): Plane[] {
  if (modelBox.isEmpty()) return [];
  const singles = [...(cut ? [cut] : []), ...planes.filter((plane) => plane.on)];
  const bounds = sectionBounds(box, modelBox);
  const exact = [
    ...singles.map(({ axis, pos, flip }) => keep(axis, at(modelBox, axis, pos), flip)),
    ...(bounds
      ? axes.flatMap((axis) => [keep(axis, bounds.min[axis], true), keep(axis, bounds.max[axis], false)])
      : []),
  ];
  // A face that lies exactly in a plane, as outer walls do in a box around everything, would be drawn in speckles.
  const hair = modelBox.min.distanceTo(modelBox.max) * 0.00001;
  return exact.map(({ normal, constant }) => new Plane(normal, constant + hair));
}

/** Where the section box stands in the scene; null while it is off. */
export function sectionBounds(box: SectionBox | null, modelBox: Box3): Box3 | null {
  if (!box?.on || modelBox.isEmpty()) return null;
  const corner = (fractions: Point3) => new Vector3(...axes.map((axis, index) => at(modelBox, axis, fractions[index])));
  return new Box3().setFromPoints([corner(box.min), corner(box.max)]);
}

/** A box in fractions of the model's, with a small margin around it. */
export function fractionsOf(box: Box3, modelBox: Box3): { min: Point3; max: Point3 } | null {
  if (box.isEmpty() || modelBox.isEmpty()) return null;
  const fractions = (corner: Vector3, margin: number) =>
    axes.map((axis) => {
      const extent = modelBox.max[axis] - modelBox.min[axis];
      const fraction = extent > 0 ? clamp((corner[axis] - modelBox.min[axis]) / extent, 0, 1) : 0;
      return clamp(fraction + margin, 0, 1);
    }) as Point3;
  return { min: fractions(box.min, -0.01), max: fractions(box.max, 0.01) };
}

/** The coordinate at a fraction of a box. */
function at({ min, max }: Box3, axis: Axis, fraction: number): number {
  return min[axis] + clamp(fraction, 0, 1) * (max[axis] - min[axis]);
}

/** Keeps what lies at or below a coordinate; flipped, what lies at or above it. */
function keep(axis: Axis, value: number, flip: boolean): Plane {
  const sign = flip ? 1 : -1;
  const normal = new Vector3();
  normal[axis] = sign;
  return new Plane(normal, -sign * value);
}
