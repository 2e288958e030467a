import { groupedBy } from '../../../basics/grouping';
import { dayMs, type Time, utcDayStart } from '../../../basics/time';
import type { Activity } from '../../schedule/activity';
import { datedActivities } from '../../schedule/counted';
import { projectCalendar } from '../../schedule/lookups';
import type { Schedule } from '../../schedule/schedule';
import { latestBaselineFinish, latestFinish } from '../../schedule/span';
import { daysLate } from '../lists/list-days';
import { rememberedFigures } from '../remembered-figures';
import { dimensionReader } from './dimensions';
import { type GroupProgressOptions, groupProgress, type ProgressRow } from './group-progress';

/** A group of the work with its progress and its last dates. */
export interface ControlRow extends ProgressRow {
  blFinish: Time | null;
  finish: Time | null;
  /** By how many days the group finishes later than the baseline has it. */
  durationVariance: number | null;
}

interface ControlRows {
  rows: readonly ControlRow[];
  total: ControlRow;
}

interface ControlRowsOptions extends GroupProgressOptions {
  /** In what the delay of groups is counted; absent: working days. */
  days?: 'calendar';
}

/** How each group of the work stands against the plan at a time, and all of them together. */
export const controlRows = rememberedFigures((schedule, { days, ...options }: ControlRowsOptions): ControlRows => {
  const { rows, total } = groupProgress(schedule, options);
  const dated = datedActivities(schedule.activities);
  const groups = groupedBy(dated, dimensionReader(schedule, options.dimension));
  const rowOf = (row: ProgressRow, activities: readonly Activity[]): ControlRow => {
    const blFinish = latestBaselineFinish(activities);
    const finish = latestFinish(activities);
    const last = activities.find((activity) => activity.finish === finish);
    const countDays = (days !== 'calendar' && last && workingDaysLate(schedule, last)) || daysLate;
    return { ...row, blFinish, finish, durationVariance: countDays(finish, blFinish) };
  };
  return {
    rows: rows.map((row) => rowOf(row, groups.get(row.key) ?? [])),
    total: rowOf({ ...total, label: 'Total' }, dated),
  };
});

/**
 * Counts the days of the week on which the project of an activity works, whatever its holidays; null when it has no
 * calendar that says so.
 */
function workingDaysLate(schedule: Schedule, activity: Activity): typeof daysLate | null {
  const works = projectCalendar(schedule, activity).week.map((spans) => spans.length > 0);
  if (schedule.calendars.length === 0 || !works.includes(true)) return null;
  return (date, baseline) => {
    if (date === null || baseline === null) return null;
    const last = utcDayStart(Math.max(date, baseline));
    let count = 0;
    for (let day = utcDayStart(Math.min(date, baseline)) + dayMs; day <= last; day += dayMs) {
      if (works[new Date(day).getUTCDay()]) count++;
    }
    return date < baseline ? -count : count;
  };
}
