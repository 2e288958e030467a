import { clamp } from '../../../basics/numbers';
import { dayMs, type Time, weekStart } from '../../../basics/time';
import type { Schedule } from '../../schedule/schedule';
import { reportDate } from '../../schedule/span';
import { activityRows, byStart, type ListedActivity } from './activity-list';
import { isOpen, workActivities } from './activity-tests';

interface LookaheadWeek {
  /** Its Monday, 00:00. */
  from: Time;
  rows: ListedActivity[];
}

/**
 * The open work of the next weeks, each activity in the week of its start; what already runs is in the first. The first
 * week is that of the data date.
 */
export function lookaheadWeeks(schedule: Schedule, weeks = 3): LookaheadWeek[] {
  const monday = weekStart(reportDate(schedule));
  const end = monday + weeks * weekMs;
  const ahead = workActivities(schedule.activities).filter(
    (activity) =>
      isOpen(activity) &&
      activity.start !== null &&
      activity.start < end &&
      (activity.finish === null || activity.finish >= monday),
  );
  const buckets = Array.from(
    { length: weeks },
    (_, week): LookaheadWeek => ({ from: monday + week * weekMs, rows: [] }),
  );
  for (const row of activityRows(schedule, ahead.sort(byStart))) {
    const week = Math.floor((row.start! - monday) / weekMs);
    buckets[clamp(week, 0, weeks - 1)].rows.push(row);
  }
  return buckets;
}

const weekMs = 7 * dayMs;
