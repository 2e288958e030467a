import { remembered } from '../../basics/remembered';
import type { Time } from '../../basics/time';
import type { Activity } from './activity';
import type { Schedule } from './schedule';

/** The moment that figures are told for: the data date, else now. */
export function reportDate({ dataDate }: Pick<Schedule, 'dataDate'>): Time {
  return dataDate ?? Date.now();
}

/** Which dates of the activities a view shows. */
export type DateSource = 'current' | 'baseline';

export interface ScheduleSpan {
  readonly start: Time;
  readonly finish: Time;
}

/** The dates of an activity; where it has no baseline date, the current one stands in. */
export function activityDates(activity: Activity, source: DateSource): { start: Time | null; finish: Time | null } {
  if (source !== 'baseline') return { start: activity.start, finish: activity.finish };
  return { start: activity.baselineStart ?? activity.start, finish: activity.baselineFinish ?? activity.finish };
}

/** When an activity happened; as far as it has not, when it is to happen. */
export function actualOrPlannedDates(activity: Activity): { start: Time | null; finish: Time | null } {
  const { actualStart, start, actualFinish, finish } = activity;
  return { start: actualStart ?? start, finish: actualFinish ?? finish };
}

/** The first day on which anything happened or is to happen. */
export function earliestStart(activities: readonly Activity[]): Time | null {
  let earliest: Time | null = null;
  for (const activity of activities) {
    const start = activity.actualStart ?? activity.start;
    if (start !== null && (earliest === null || start < earliest)) earliest = start;
  }
  return earliest;
}

/** The first start and the last finish that the baseline has. */
export function baselineEnds(activities: readonly Activity[]): { start: Time | null; finish: Time | null } {
  let start: Time | null = null;
  let finish: Time | null = null;
  for (const { baselineStart, baselineFinish } of activities) {
    if (baselineStart !== null && (start === null || baselineStart < start)) start = baselineStart;
    if (baselineFinish !== null && (finish === null || baselineFinish > finish)) finish = baselineFinish;
  }
  return { start, finish };
}

/** The last day that the baseline has. */
export function latestBaselineFinish(activities: readonly Activity[]): Time | null {
  return baselineEnds(activities).finish;
}

/** The last day on which anything is done. */
export function latestFinish(activities: readonly Pick<Activity, 'finish'>[]): Time | null {
  let latest: Time | null = null;
  for (const { finish } of activities) if (finish !== null && (latest === null || finish > latest)) latest = finish;
  return latest;
}

/** The earliest start and the latest finish of all activities; null when either is missing. */
export function scheduleSpan(schedule: Schedule, source: DateSource = 'current'): ScheduleSpan | null {
  return (source === 'baseline' ? baselineSpan : currentSpan)(schedule.activities);
}

const currentSpan = remembered((activities: readonly Activity[]) => spanOf(activities, 'current'));
const baselineSpan = remembered((activities: readonly Activity[]) => spanOf(activities, 'baseline'));

function spanOf(activities: readonly Activity[], source: DateSource): ScheduleSpan | null {
  let earliest = Number.POSITIVE_INFINITY;
  let latest = Number.NEGATIVE_INFINITY;
  for (const activity of activities) {
    const { start, finish } = activityDates(activity, source);
    if (start !== null && start < earliest) earliest = start;
    if (finish !== null && finish > latest) latest = finish;
  }
  return earliest === Number.POSITIVE_INFINITY || latest === Number.NEGATIVE_INFINITY
    ? null
    : { start: earliest, finish: latest };
}
