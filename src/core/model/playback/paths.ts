import { clamp, sum } from '../../../basics/numbers';
import type { Time } from '../../../basics/time';
import { byId } from '../../schedule/lookups';
import type { Schedule } from '../../schedule/schedule';
import type { DateSource } from '../../schedule/span';
import type { ElementMotion, EquipmentPath, Point3 } from '../records';
import { activityPhaseAt } from './phases';

/**
 * How far the paths have moved their elements at a time. An element moves as if it stood at its path's first point;
 * one that is on several paths follows the last.
 */
export function pathOffsetsAt(
  schedule: Schedule,
  paths: readonly EquipmentPath[],
  time: Time,
  source: DateSource = 'current',
): Map<string, ElementMotion> {
  const motions = new Map<string, ElementMotion>();
  for (const { activityId, elementIds, points, orient } of drivenPaths(schedule, paths)) {
    const activity = byId(schedule.activities).get(activityId)!;
    const first = pointAlongPath(points, 0);
    const reached = pointAlongPath(points, activityPhaseAt(activity, time, source).progress);
    const motion = { offset: stepBetween(first.point, reached.point), yaw: orient ? reached.yaw - first.yaw : 0 };
    for (const id of elementIds) motions.set(id, motion);
  }
  return motions;
}

/** What a path moves, and how far it has moved it at both ends of each leg. In between it goes straight. */
export interface Travel {
  elementIds: readonly string[];
  /** The path's first point. */
  start: Point3;
  stops: readonly ElementMotion[];
}

export function travelsOf(schedule: Schedule, paths: readonly EquipmentPath[]): Travel[] {
  const driven = drivenPaths(schedule, paths);
  const lastPathOf = new Map(driven.flatMap((path) => path.elementIds.map((id) => [id, path])));
  return driven.map((path) => {
    const { points, orient } = path;
    const legs = points.slice(1).map((to, place) => [points[place], to]);
    const yaws = legs.map(([from, to]) => (orient ? headingOf(stepBetween(from, to)) : 0));
    const stops = legs.flatMap((ends, place) =>
      ends.map((point) => ({ offset: stepBetween(points[0], point), yaw: yaws[place] - yaws[0] })),
    );
    return { elementIds: path.elementIds.filter((id) => lastPathOf.get(id) === path), start: points[0], stops };
  });
}

function drivenPaths(schedule: Schedule, paths: readonly EquipmentPath[]): EquipmentPath[] {
  return paths.filter(({ activityId, points }) => points.length > 1 && byId(schedule.activities).has(activityId));
}

/** The point at a fraction of a path's length, and the heading there. */
function pointAlongPath(points: readonly Point3[], fraction: number): { point: Point3; yaw: number } {
  if (points.length < 2) return { point: points[0] ?? [0, 0, 0], yaw: 0 };
  const lengths = points.slice(1).map((to, leg) => distance3(points[leg], to));
  let left = clamp(fraction, 0, 1) * sum(lengths);
  let leg = 0;
  while (leg < lengths.length - 1 && lengths[leg] < left) left -= lengths[leg++];
  const share = lengths[leg] > 0 ? Math.min(1, left / lengths[leg]) : 0;
  const [x, y, z] = points[leg];
  const [dx, dy, dz] = stepBetween(points[leg], points[leg + 1]);
  return { point: [x + dx * share, y + dy * share, z + dz * share], yaw: headingOf([dx, dy, dz]) };
}

/** 0 towards +z, a quarter turn towards +x. */
function headingOf([dx, , dz]: Point3): number {
  return Math.atan2(dx, dz);
}

function distance3(from: Point3, to: Point3): number {
  return Math.hypot(...stepBetween(from, to));
}

function stepBetween(from: Point3, to: Point3): Point3 {
  return [to[0] - from[0], to[1] - from[1], to[2] - from[2]];
}
