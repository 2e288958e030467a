import { type DateSpan, spanOfDates } from '../../basics/date-span';
import { remembered } from '../../basics/remembered';
import { earliest, latest, monthStart, type Time, wallClockNow } from '../../basics/time';
import type { Activity } from './activity';
import { datedActivities } from './counted';
import { type DatedProjects, type InProject, ownDataDate } from './own-project';
import type { Schedule } from './schedule';
import { withSoundBaseline } from './stray-dates';

/**
 * The moment that the whole is told for: the data date, else now. Of several projects that are open as one it is the latest,
 * which says nothing of the activities of the others.
 */
export function reportDate({ dataDate }: Pick<Schedule, 'dataDate'>): Time {
  return dataDate ?? wallClockNow();
}

/** The moment that an activity is told for: the data date of its own project, else now. */
export function ownReportDate(schedule: DatedProjects, activity: InProject): Time {
  return ownDataDate(schedule, activity) ?? wallClockNow();
}

/** The first day of the month that is told of at a date. Midnight between two months closes the one that ends there. */
export function reportedMonth(date: Time): Time {
  return monthStart(date - 1);
}

/** Which dates of the activities a view shows. */
export type DateSource = 'current' | 'baseline';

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
  return earliest(datedActivities(activities).map(({ start }) => start));
}

/** The first day on which anything happened or is to happen. */
export function earliestStart(activities: readonly Activity[]): Time | null {
  return earliest(datedActivities(activities).map(({ actualStart, start }) => actualStart ?? start));
}

/** The first start and the last finish that the baseline has. */
export function baselineEnds(activities: readonly Activity[]): { start: Time | null; finish: Time | null } {
  const sound = withSoundBaseline(datedActivities(activities));
  return {
    start: earliest(sound.map(({ baselineStart }) => baselineStart)),
    finish: latest(sound.map(({ baselineFinish }) => baselineFinish)),
  };
}

/** The last day that the baseline has. */
export function latestBaselineFinish(activities: readonly Activity[]): Time | null {
  return baselineEnds(activities).finish;
}

/** The last day on which anything is done. */
export function latestFinish(activities: readonly Activity[]): Time | null {
  let last = Number.NEGATIVE_INFINITY;
  for (const { finish } of datedActivities(activities)) if (finish !== null && finish > last) last = finish;
  return last === Number.NEGATIVE_INFINITY ? null : last;
}

/** The time that the project takes; null when there are no starts or no finishes. */
export function scheduleSpan({ activities }: Schedule, source: DateSource = 'current'): DateSpan | null {
  return barSpan(datedActivities(activities), source);
}

/** The time that some activities take, as a chart shows their bars: also those of inactive ones. */
export function barSpan(activities: readonly Activity[], source: DateSource): DateSpan | null {
  return (source === 'baseline' ? baselineSpan : currentSpan)(activities);
}

const currentSpan = remembered((activities: readonly Activity[]) => spanOf(activities, 'current'));
const baselineSpan = remembered((activities: readonly Activity[]) => spanOf(withSoundBaseline(activities), 'baseline'));

function spanOf(activities: readonly Activity[], source: DateSource): DateSpan | null {
  let [hasStart, hasFinish] = [false, false];
  const span = spanOfDates((add) => {
    for (const activity of activities) {
      const { start, finish } = activityDates(activity, source);
      hasStart ||= start !== null;
      hasFinish ||= finish !== null;
      add(start);
      add(finish);
    }
  });
  return hasStart && hasFinish ? span : null;
}
