import { groupedBy } from '../../../basics/grouping';
import { dayMs, type Time, utcDayStart } from '../../../basics/time';
import { type WorkCalendar, weeklyHours } from '../../calendar/calendar';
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
    const last = days === 'calendar' ? [] : activities.filter((activity) => activity.finish === finish);
    const durationVariance = workingDaysLate(schedule, last, blFinish) ?? daysLate(finish, blFinish);
    return { ...row, blFinish, finish, durationVariance };
  };
  return {
    rows: rows.map((row) => rowOf(row, groups.get(row.key) ?? [])),
    total: rowOf({ ...total, label: 'Total' }, dated),
  };
});

/**
 * By how many days the activities that finish last are late: days of the week on which their project works, whatever its
 * holidays. Of projects that finish together, the latest counts. Null without a calendar that has such days.
 */
function workingDaysLate(schedule: Schedule, last: readonly Activity[], baseline: Time | null): number | null {
  const finish = last[0]?.finish ?? null;
  if (finish === null || baseline === null || schedule.calendars.length === 0) return null;
  const calendars = new Set(last.map((activity) => projectCalendar(schedule, activity)));
  const counts = [...calendars].filter(weeklyHours).map((calendar) => workdaysAfter(baseline, finish, calendar));
  return counts.length > 0 ? Math.max(...counts) : null;
}

function workdaysAfter(from: Time, to: Time, { week }: WorkCalendar): number {
  const last = utcDayStart(Math.max(from, to));
  let count = 0;
  for (let day = utcDayStart(Math.min(from, to)) + dayMs; day <= last; day += dayMs) {
    if (week[new Date(day).getUTCDay()].length > 0) count++;
  }
  return to < from ? -count : count;
}
