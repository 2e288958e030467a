import { rememberedTogether } from '../../../basics/remembered';
import type { Time } from '../../../basics/time';
import { overTime } from '../../cost/over-time';
import { eachDay } from '../../cost/uses';
import { recordsOfResource } from '../../merged-projects/same-resource';
import { assignmentsByResource, findActivity } from '../../schedule/lookups';
import type { Assignment } from '../../schedule/resources';
import type { Schedule } from '../../schedule/schedule';
import { rememberedByResource } from '../../schedule/work-terms';

/** A quantity day by day. */
export interface DailyLoading {
  quantity: number;
  /** In their order. */
  days: readonly Time[];
  /** The part of the quantity that falls on each day. */
  shares: readonly number[];
}

/** How much is done in an assignment: what was, and what will be. */
export function assignmentQuantity({ actualQty, remainingQty }: Assignment): number {
  return actualQty + remainingQty;
}

/** What some assignments of a project come to on each day. The quantity is 1, so that its shares are the amounts themselves. */
export function dailyLoadingOf(schedule: Schedule, assignments: readonly Assignment[]): DailyLoading {
  const loads = new Map<Time, number>();
  const add = (day: Time, amount: number) => loads.set(day, (loads.get(day) ?? 0) + amount);
  for (const assignment of assignments) {
    const task = findActivity(schedule.activities, assignment.activityId);
    if (!task || task.inactive) continue;
    const { done, left } = overTime(schedule, task, assignment, 'units');
    for (const use of done) eachDay(use, add);
    for (const use of left) eachDay(use, add);
  }
  return loadingOf(loads);
}

/** What all assignments of a resource ask of it on each day, in all projects that share it. */
export function resourceDailyLoading(schedule: Schedule, resourceId: string): DailyLoading {
  return together(...recordsOfResource(schedule, resourceId).map(({ id }) => recordLoading(schedule, id)));
}

const recordLoading = rememberedByResource((schedule, resourceId) =>
  dailyLoadingOf(schedule, assignmentsByResource(schedule.assignments).get(resourceId) ?? []),
);

const together = rememberedTogether((...parts: DailyLoading[]) =>
  parts.length === 1 ? parts[0] : summedLoading(parts),
);

/** Several loadings as one. */
export function summedLoading(parts: readonly DailyLoading[]): DailyLoading {
  const loads = new Map<Time, number>();
  for (const { quantity, days, shares } of parts) {
    for (const [place, day] of days.entries()) loads.set(day, (loads.get(day) ?? 0) + quantity * shares[place]);
  }
  return loadingOf(loads);
}

function loadingOf(loads: ReadonlyMap<Time, number>): DailyLoading {
  const days = [...loads.keys()].sort((a, b) => a - b);
  return { quantity: 1, days, shares: days.map((day) => loads.get(day)!) };
}
