import { entryOf } from '../../../basics/grouping';
import { rememberedLast, rememberedTogether } from '../../../basics/remembered';
import type { Time } from '../../../basics/time';
import { overTime } from '../../cost/over-time';
import { eachDay } from '../../cost/uses';
import type { Activity } from '../../schedule/activity';
import { assignmentsByResource, findActivity } from '../../schedule/lookups';
import type { Assignment } from '../../schedule/resources';
import type { Schedule } from '../../schedule/schedule';
import { workTerms } from '../../schedule/work-terms';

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
  for (const assignment of assignments) {
    const task = findActivity(schedule.activities, assignment.activityId);
    if (task && !task.inactive) addDays(loads, schedule, task, assignment);
  }
  return loadingOf(loads);
}

/** What all assignments of a resource ask of it on each day. */
export function resourceDailyLoading(schedule: Schedule, resourceId: string): DailyLoading {
  const { activities, assignments } = schedule;
  return entryOf(knownLoadings(activities, assignments)(workTerms(schedule)), resourceId, () =>
    dailyLoadingOf(schedule, assignmentsByResource(assignments).get(resourceId) ?? []),
  );
}

/** By the id of the resource. They outlast another name or price of one. */
const knownLoadings = rememberedTogether((_activities: readonly Activity[], _assignments: readonly Assignment[]) =>
  rememberedLast((_terms: Schedule) => new Map<string, DailyLoading>()),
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

function addDays(loads: Map<Time, number>, schedule: Schedule, task: Activity, assignment: Assignment): void {
  const add = (day: Time, hours: number) => loads.set(day, (loads.get(day) ?? 0) + hours);
  const { done, left } = overTime(schedule, task, assignment, 'units');
  for (const use of done) eachDay(use, add);
  for (const use of left) eachDay(use, add);
}
