import { type DateSpan, type Dates, spanOfDates, widenedSpan } from '../../basics/date-span';
import { clamp } from '../../basics/numbers';
import { remembered } from '../../basics/remembered';
import { dayMs, minuteMs, type Time } from '../../basics/time';
import { type Activity, isMilestone } from './activity';
import { type DatedProjects, ownDataDate, waitsForDataDate } from './own-project';

/** An activity that has a bar. */
export type DatedActivity = Activity & { start: Time; finish: Time };

export function hasDates(activity: Activity): activity is DatedActivity {
  return activity.start !== null && activity.finish !== null;
}

/** The dates of an activity, or of a band that stands for several. */
type BarDates = Partial<
  Pick<Activity, 'start' | 'finish' | 'actualStart' | 'actualFinish' | 'baselineStart' | 'baselineFinish'>
>;

interface Chart {
  activities: readonly BarDates[];
  dataDate: Time | null;
}

/**
 * What a chart must span: all bars, those of the baseline as long as they are drawn, and the data date. Null when nothing
 * begins.
 */
export function chartRange({ activities, dataDate }: Chart, isBaselineDrawn = true): DateSpan | null {
  const bars = (isBaselineDrawn ? rangeWithBaseline : rangeOfBars)(activities);
  const range = widenedSpan(bars, (add) => add(dataDate));
  const isBegun = dataDate !== null || activities.some(({ start, baselineStart }) => (start ?? baselineStart) != null);
  return isBegun ? range : null;
}

const rangeOfBars = remembered((activities: readonly BarDates[]) => spanOfDates(currentDates(activities)));
const rangeWithBaseline = remembered((activities: readonly BarDates[]) =>
  widenedSpan(rangeOfBars(activities), baselineDates(activities)),
);

/** When some activities are done, as planned now. */
export function currentDates(activities: readonly BarDates[]): Dates {
  return (add) => {
    for (const { start, finish, actualStart, actualFinish } of activities) {
      add(start);
      add(finish);
      add(actualStart);
      add(actualFinish);
    }
  };
}

export function baselineDates(activities: readonly BarDates[]): Dates {
  return (add) => {
    for (const { baselineStart, baselineFinish } of activities) {
      add(baselineStart);
      add(baselineFinish);
    }
  };
}

/**
 * What is drawn of the baseline of an activity. A milestone has one date, also where the baseline gives it a whole working
 * day; the start and the finish are then the same.
 */
export function baselineBar({ type, baselineStart, baselineFinish }: Planned): DateSpan | null {
  if (baselineStart === null || baselineFinish === null) return null;
  const longest = isMilestone({ type }) ? dayMs : minuteMs;
  if (baselineFinish - baselineStart >= longest) return { start: baselineStart, finish: baselineFinish };
  const date = type === 'finish-milestone' ? baselineFinish : baselineStart;
  return { start: date, finish: date };
}

type Planned = Pick<Activity, 'type' | 'baselineStart' | 'baselineFinish'>;

/** Where the actual part of a bar ends and the remaining part begins. */
export function splitPoint({ status, start, finish }: DatedActivity, actualUntil: Time | null): Time {
  if (status !== 'in-progress') return status === 'complete' ? finish : start;
  return clamp(actualUntil ?? start, start, Math.max(start, finish));
}

/** Up to when an activity has actuals: the data date, or what has been done of it where the work does not wait for that. */
export function actualUntil(project: DatedProjects, activity: Activity): Time | null {
  const dataDate = ownDataDate(project, activity);
  const isFree = activity.status === 'in-progress' && !waitsForDataDate(project, activity);
  return isFree && dataDate !== null ? progressPoint(activity, dataDate) : dataDate;
}

/** Up to when an open activity may slip; null when it may not, or nobody knows. */
export function floatEnd({ status, finish, lateFinish, totalFloatHours }: Activity, dayHours: number): Time | null {
  if (finish === null || status === 'complete') return null;
  // Without late dates the float is laid out at five working days a week.
  const end = lateFinish ?? finish + ((totalFloatHours ?? 0) / dayHours) * (7 / 5) * dayMs;
  return end > finish ? end : null;
}

/** The date that the work on an activity has reached: before the data date when it is behind. */
export function progressPoint({ status, start, finish, actualStart, percentComplete }: Activity, dataDate: Time): Time {
  if (status === 'in-progress' && actualStart !== null && finish !== null) {
    return actualStart + ((finish - actualStart) * Math.min(100, percentComplete)) / 100;
  }
  return status === 'not-started' && start !== null ? Math.min(start, dataDate) : dataDate;
}
