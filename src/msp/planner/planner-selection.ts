import { clamp, firstIndex } from '../../basics/numbers';
import type { Time } from '../../basics/time';
import { distinctResources, firstRecordId } from '../../core/merged-projects/same-resource';
import { crewOf } from '../../core/schedule/activity-records';
import type { Schedule } from '../../core/schedule/schedule';
import { type TeamBar, workers } from '../../core/tasks/work/team-plan';
import { isHeightInSight } from '../../panes/gantt/sideways-view';
import type { Timescale } from '../../panes/gantt/timescale';
import { placeAfterMove } from '../../ui/rows/row-selection';
import { placeOfBar } from './planner-bars';
import { barsOf, headHeight, nameWidth, type PlannerPlace, rowAt, rowCount, topOfBar } from './planner-layout';

/** A bar with its row. */
export interface BarInRow {
  row: PlannerPlace;
  bar: TeamBar;
}

/** The bar of a task. Of one with several, it is that of the assignment that was pressed last, or else the first. */
export function findBar(schedule: Schedule, taskId: string | null, pressed: string | null): BarInRow | undefined {
  if (taskId === null) return undefined;
  const assigned = crewOf(schedule, taskId);
  const first = assigned.find(({ id }) => id === pressed);
  for (const { id, resourceId } of first ? [first] : assigned) {
    const shown = firstRecordId(schedule, resourceId);
    const place = workers(distinctResources(schedule)).findIndex((worker) => worker.id === shown);
    const row = rowAt(schedule, place);
    const bar = place < 0 ? undefined : barsOf(schedule, row.worker).find(({ assignmentId }) => assignmentId === id);
    if (bar) return { row, bar };
  }
  const row = rowAt(schedule, rowCount(schedule) - 1);
  const bar = barsOf(schedule, row.worker).find(({ task }) => task.id === taskId);
  return bar && { row, bar };
}

/** The bar some places further in the row of another, or some rows further down the one that starts next after it. */
export function barBeside(schedule: Schedule, { row, bar }: BarInRow, right: number, down: number): BarInRow {
  if (down === 0) {
    const bars = barsOf(schedule, row.worker);
    return { row, bar: bars[clamp(bars.indexOf(bar) + right, 0, bars.length - 1)] };
  }
  const hasBars = (place: number) => barsOf(schedule, rowAt(schedule, place).worker).length > 0;
  const next = rowAt(schedule, placeAfterMove(rowCount(schedule), row.place, down, hasBars)!);
  return { row: next, bar: barFrom(barsOf(schedule, next.worker), bar.start)! };
}

/** The first bar from a time on in the first of some rows that has any. */
export function firstBar(schedule: Schedule, rows: readonly PlannerPlace[], time: Time): BarInRow | undefined {
  const row = rows.find((one) => barsOf(schedule, one.worker).length > 0);
  return row && { row, bar: barFrom(barsOf(schedule, row.worker), time)! };
}

/** The first bar of a row that starts at some time or later, or else the last; none in an empty row. */
function barFrom(bars: readonly TeamBar[], time: Time): TeamBar | undefined {
  return bars[firstIndex(bars, ({ start }) => start >= time)] ?? bars.at(-1);
}

/** When a bar starts, if its height in the pane is in sight. */
export function startInSight(pane: HTMLElement, { row, bar }: BarInRow): Time | null {
  return isHeightInSight(pane, row.top + topOfBar(bar), headHeight) ? bar.start : null;
}

/** Scrolls a pane to a bar. Where enough of it can be seen already, it only does so if it must. */
export function showBar(pane: HTMLElement, scale: Timescale, { row, bar }: BarInRow, mustScroll = false): void {
  const { scrollLeft, scrollTop, clientWidth, clientHeight } = pane;
  const { left, width } = placeOfBar(bar, scale);
  const shown = Math.min(left + width, scrollLeft + clientWidth - nameWidth) - Math.max(left, scrollLeft);
  pane.scrollTop = clamp(scrollTop, row.top + row.height - (clientHeight - headHeight), row.top);
  if (mustScroll || shown < Math.min(width, enoughOfBar)) pane.scrollLeft = left - roomBeforeBar;
}

/** In pixels. */
const enoughOfBar = 40;
const roomBeforeBar = 60;
