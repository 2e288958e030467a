import { remembered } from '../../basics/remembered';
import { earliest, latest, type Time, wallClockNow } from '../../basics/time';
import type { Activity } from './activity';
import type { Schedule } from './schedule';

/** The moment that figures are told for: the data date, else now. */
export function reportDate({ dataDate }: Pick<Schedule, 'dataDate'>): Time {
  return dataDate ?? wallClockNow();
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

/** The start of the activity that starts first; an actual start plays no part. */
export function firstTaskStart(activities: readonly Activity[]): Time | null {
  return earliest(activities.map(({ start }) => start));
}

/** The first day on which anything happened or is to happen. */
export function earliestStart(activities: readonly Activity[]): Time | null {
  return earliest(activities.map(({ actualStart, start }) => actualStart ?? start));
}

/** The first start and the last finish that the baseline has. */
export function baselineEnds(activities: readonly Activity[]): { start: Time | null; finish: Time | null } {
  return {
    start: earliest(activities.map(({ baselineStart }) => baselineStart)),
    finish: latest(activities.map(({ baselineFinish }) => baselineFinish)),
  };
}

/** The last day that the baseline has. */
export function latestBaselineFinish(activities: readonly Activity[]): Time | null {
  return baselineEnds(activities).finish;
}

/** The last day on which anything is done. */
export function latestFinish(activities: readonly Pick<Activity, 'finish'>[]): Time | null {
  return latest(activities.map(({ finish }) => finish));
}

/** The earliest start and the latest finish of all activities; null when either is missing. */
export function scheduleSpan(schedule: Schedule, source: DateSource = 'current'): ScheduleSpan | null {
  return (source === 'baseline' ? baselineSpan : currentSpan)(schedule.activities);
}

const currentSpan = remembered((activities: readonly Activity[]) => spanOf(activities, 'current'));
const baselineSpan = remembered((activities: readonly Activity[]) => spanOf(activities, 'baseline'));

function spanOf(activities: readonly Activity[], source: DateSource): ScheduleSpan | null {
  const start = earliest(activities.map((activity) => activityDates(activity, source).start));
  const finish = latest(activities.map((activity) => activityDates(activity, source).finish));
  return start === null || finish === null ? null : { start, finish };
}
