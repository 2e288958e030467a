import { clamp, firstIndex } from '../../basics/numbers';
import type { Resource } from '../../core/schedule/resources';
import type { Schedule } from '../../core/schedule/schedule';
import { barsOfWorker, type TeamBar, unassignedBars, workers } from '../../core/tasks/work/team-plan';
import { type Stretch, stretchOf, type Timescale, timeAt } from '../../panes/gantt/timescale';

/* Where the planner has its rows and bars, in pixels. Heights count from below the months. */

export const headHeight = 24;
export const nameWidth = 200;
export const workerHeight = 44;
/** Of the line above the tasks that nobody works on. */
export const separatorHeight = 26;
export const unassignedHeight = 62;
export const barHeight = 16;

/** A resource with what it works on, or the tasks that nobody does. */
export interface PlannerRow {
  place: number;
  /** None for the last row. */
  worker: Resource | undefined;
  top: number;
  height: number;
}

/** The row at a place, from 0 on. After those of the people and machines comes one for the tasks without any. */
export function rowAt({ resources }: Schedule, place: number): PlannerRow {
  const team = workers(resources);
  const top = place * workerHeight;
  return place < team.length
    ? { place, worker: team[place], top, height: workerHeight }
    : { place, worker: undefined, top: top + separatorHeight, height: unassignedHeight };
}

export function rowCount({ resources }: Schedule): number {
  return workers(resources).length + 1;
}

/** The place of the row that lies at a height, or of the nearest one. */
export function placeAtHeight(schedule: Schedule, height: number): number {
  return clamp(Math.floor(height / workerHeight), 0, rowCount(schedule) - 1);
}

export function barsOf(schedule: Schedule, { worker }: PlannerRow): readonly TeamBar[] {
  return worker ? barsOfWorker(schedule, worker.id) : unassignedBars(schedule);
}

export interface PlacedBar extends Stretch {
  bar: TeamBar;
}

/**
 * The bars of a row that can be seen in a part of it, each in its place. One that lies wholly under the next is left out,
 * unless it is that of the selected task.
 */
export function visibleBars(
  bars: readonly TeamBar[],
  scale: Timescale,
  { left, width }: Stretch,
  selected: string | null,
): PlacedBar[] {
  const visible: PlacedBar[] = [];
  const above: (Stretch | undefined)[] = [];
  const end = timeAt(scale, left + width);
  for (let place = firstIndex(bars, ({ start }) => start >= end) - 1; place >= 0; place--) {
    const bar = bars[place];
    const placed = placeOfBar(bar, scale);
    if (placed.left + placed.width < left) continue;
    const next = above[bar.lane];
    if (next?.left === placed.left && next.width >= placed.width && bar.task.id !== selected) continue;
    above[bar.lane] = placed;
    visible.push({ ...placed, bar });
  }
  return visible.reverse();
}

/** Where a bar lies in its row. Even the shortest can be seen and taken hold of. */
export function placeOfBar({ start, finish }: TeamBar, scale: Timescale): Stretch {
  return stretchOf(scale, start, finish, 4);
}

/** The id of the element that is a bar. */
export function barId({ task, assignmentId }: TeamBar): string {
  return `msp-team ${assignmentId ?? task.id}`.replaceAll(' ', '-');
}

export function topOfBar({ lane }: TeamBar): number {
  return 4 + 18 * lane;
}
