import { clamp } from '../../basics/numbers';
import { remembered } from '../../basics/remembered';
import { dayMs, type Time } from '../../basics/time';
import type { Activity } from './activity';

/** An activity that has a bar. */
export type DatedActivity = Activity & { start: Time; finish: Time };

export function hasDates(activity: Activity): activity is DatedActivity {
  return activity.start !== null && activity.finish !== null;
}

/** The dates of an activity, or of a band that stands for several. */
type BarDates = Partial<Pick<Activity, 'start' | 'finish' | 'baselineStart' | 'baselineFinish'>>;

interface Chart {
  activities: readonly BarDates[];
  dataDate: Time | null;
}

/** What a chart must span: all bars, those of the baseline too, and the data date. Null when nothing begins. */
export function chartRange({ activities, dataDate }: Chart): { start: Time; finish: Time } | null {
  const bars = rangeOfBars(activities);
  const start = Math.min(bars.start, dataDate ?? Infinity);
  return start === Infinity ? null : { start, finish: Math.max(bars.finish, dataDate ?? start, start) };
}

const rangeOfBars = remembered((activities: readonly BarDates[]) => {
  let start = Infinity;
  let finish = -Infinity;
  for (const activity of activities) {
    start = Math.min(start, activity.start ?? Infinity, activity.baselineStart ?? Infinity);
    finish = Math.max(finish, activity.finish ?? -Infinity, activity.baselineFinish ?? -Infinity);
  }
  return { start, finish };
});

/** Where the actual part of a bar ends and the remaining part begins. */
export function splitPoint(activity: DatedActivity, dataDate: Time | null): Time {
  const { status, start, finish } = activity;
  return status === 'complete' ? finish : clamp(remainingStart(activity, dataDate), start, Math.max(start, finish));
}

/** When the work that is left begins: for an activity in progress, not before the data date. */
export function remainingStart({ status, start }: DatedActivity, dataDate: Time | null): Time {
  return status === 'in-progress' && dataDate !== null ? Math.max(dataDate, start) : start;
}

/** Up to when an open activity may slip; null when it may not, or nobody knows. */
export function floatEnd({ status, finish, lateFinish, totalFloatHours }: Activity, hoursPerDay: number): Time | null {
  if (finish === null || status === 'complete') return null;
  // Without late dates the float is laid out at five working days a week.
  const end = lateFinish ?? finish + ((totalFloatHours ?? 0) / hoursPerDay) * (7 / 5) * dayMs;
  return end > finish ? end : null;
}

/** The date that the work on an activity has reached: before the data date when it is behind. */
export function progressPoint({ status, start, finish, actualStart, percentComplete }: Activity, dataDate: Time): Time {
  if (status === 'in-progress' && actualStart !== null && finish !== null) {
    return actualStart + ((finish - actualStart) * Math.min(100, percentComplete)) / 100;
  }
  return status === 'not-started' && start !== null ? Math.min(start, dataDate) : dataDate;
}
