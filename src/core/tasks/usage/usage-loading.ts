import { firstIndex, sum } from '../../../basics/numbers';
import { dayMs, type Time, utcDayStart } from '../../../basics/time';
import type { Period } from '../../cost/financial-periods';
import { assignmentsOf } from '../../schedule/activity-records';
import { findActivity } from '../../schedule/lookups';
import type { Assignment } from '../../schedule/resources';
import type { Schedule } from '../../schedule/schedule';
import { scheduleSpan } from '../../schedule/span';
import { isWork } from '../../schedule/work-units';
import { type DailyLoading, dailyLoadingOf, resourceDailyLoading } from '../work/daily-loading';
import { summaryDailyLoading } from './task-usage';
import type { UsageRow } from './usage-rows';

/** The total of a row day by day. It is worked out when it is asked for, as a view shows few of its rows. */
export function usageLoading(schedule: Schedule, { kind, record }: UsageRow): DailyLoading {
  if (kind === 'summary') return summaryDailyLoading(schedule, record.id);
  if (kind === 'resource') return resourceDailyLoading(schedule, record.id);
  if (kind === 'assignment') return dailyLoadingOf(schedule, [record]);
  return dailyLoadingOf(
    schedule,
    assignmentsOf(schedule, record.id).filter((one) => isWork(schedule, one)),
  );
}

/** What of a loading falls into each of some periods, which follow one another. */
export function amountsIn({ quantity, days, shares }: DailyLoading, periods: readonly Period[]): number[] {
  let place = periods.length === 0 ? 0 : firstIndex(days, (day) => day >= periods[0].start);
  return periods.map(({ end }) => {
    const from = place;
    while (days[place] < end) place++;
    return quantity * sum(shares.slice(from, place));
  });
}

/** Two days, with all others between them. */
export interface UsageSpan {
  first: Time;
  last: Time;
}

/**
 * The first and the last day on which any of some assignments is worked on; null when there is none. Only a task that
 * reaches beyond the days found so far has its own listed.
 */
export function loadedSpan(schedule: Schedule, assignments: readonly Assignment[]): UsageSpan | null {
  let [first, last] = [Infinity, -Infinity];
  for (const assignment of assignments) {
    const task = findActivity(schedule.activities, assignment.activityId);
    if (!task || task.start === null || task.finish === null) continue;
    if (task.start >= first && task.finish < last + dayMs) continue;
    const { days } = dailyLoadingOf(schedule, [assignment]);
    if (days.length === 0) continue;
    first = Math.min(first, days[0]);
    last = Math.max(last, days[days.length - 1]);
  }
  const shown = scheduleSpan(schedule);
  if (first === Infinity || !shown) return null;
  return { first: Math.max(first, utcDayStart(shown.start)), last: Math.min(last, utcDayStart(shown.finish)) };
}
