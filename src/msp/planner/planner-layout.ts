import { clamp } from '../../basics/numbers';
import { distinctResources } from '../../core/merged-projects/same-resource';
import type { Resource } from '../../core/schedule/resources';
import type { Schedule } from '../../core/schedule/schedule';
import { barsOfWorker, type TeamBar, unassignedBars, workers } from '../../core/tasks/work/team-plan';

/* Where the planner has its rows and bars, in pixels. Heights count from below the months. */

export const headHeight = 24;
export const nameWidth = 200;
export const workerHeight = 44;
/** Of the line above the tasks that nobody works on. */
export const separatorHeight = 26;
const unassignedHeight = 62;

/** A resource with what it works on, or the tasks that nobody does. */
export interface PlannerPlace {
  place: number;
  /** None for the last row. */
  worker: Resource | undefined;
  top: number;
  height: number;
}

/** The row at a place, from 0 on. After those of the people and machines comes one for the tasks without any. */
export function rowAt(schedule: Schedule, place: number): PlannerPlace {
  const team = workers(distinctResources(schedule));
  const top = place * workerHeight;
  return place < team.length
    ? { place, worker: team[place], top, height: workerHeight }
    : { place, worker: undefined, top: top + separatorHeight, height: unassignedHeight };
}

export function rowCount(schedule: Schedule): number {
  return workers(distinctResources(schedule)).length + 1;
}

/** The place of the row that lies at a height, or of the nearest one. */
export function placeAtHeight(schedule: Schedule, height: number): number {
  return clamp(Math.floor(height / workerHeight), 0, rowCount(schedule) - 1);
}

/** The rows that lie between two heights. */
export function rowsBetween(schedule: Schedule, top: number, bottom: number): PlannerPlace[] {
  const first = placeAtHeight(schedule, top);
  const count = placeAtHeight(schedule, bottom) - first + 1;
  return Array.from({ length: count }, (_, index) => rowAt(schedule, first + index));
}

/** What somebody works on, or what nobody does. */
export function barsOf(schedule: Schedule, worker: Resource | undefined): readonly TeamBar[] {
  return worker ? barsOfWorker(schedule, worker.id) : unassignedBars(schedule);
}

/** The id of the element that is a bar. */
export function barId({ task, assignmentId }: TeamBar): string {
  return `msp-team ${assignmentId ?? task.id}`.replaceAll(' ', '-');
}

export function topOfBar({ lane }: TeamBar): number {
  return 4 + 18 * lane;
}
