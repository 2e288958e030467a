import { entryOf, groupedBy } from '../../../basics/grouping';
import { dayMs, type Time, weekStart } from '../../../basics/time';
import type { Activity } from '../../schedule/activity';
import type { Schedule } from '../../schedule/schedule';
import { ownReportDate, reportDate } from '../../schedule/span';
import { activityRows, byStart, type ListedActivity } from './activity-list';
import { isOpen, workActivities } from './activity-tests';

interface LookaheadWeek {
  /** Its Monday, 00:00. */
  from: Time;
  rows: ListedActivity[];
}

/**
 * The open work of the next weeks, each activity in the week of its start; what already runs is in the first. The first
 * week is that of the data date. Projects with other data dates that are open as one have other weeks ahead of them.
 */
export function lookaheadWeeks(schedule: Schedule, weeks = 3): LookaheadWeek[] {
  const open = groupedBy(workActivities(schedule.activities).filter(isOpen), (one) => ownReportDate(schedule, one));
  if (open.size === 0) open.set(reportDate(schedule), []);
  const ahead = new Map<Time, Activity[]>();
  for (const [date, activities] of open) {
    const monday = weekStart(date);
    const ofWeeks = Array.from({ length: weeks }, (_, week) => entryOf(ahead, monday + week * weekMs, () => []));
    for (const activity of activities) {
      const { start, finish } = activity;
      if (start === null || start >= monday + weeks * weekMs || (finish !== null && finish < monday)) continue;
      ofWeeks[Math.max(0, Math.floor((start - monday) / weekMs))].push(activity);
    }
  }
  return [...ahead]
    .sort(([one], [other]) => one - other)
    .map(([from, activities]) => ({ from, rows: activityRows(schedule, activities.sort(byStart)) }));
}

const weekMs = 7 * dayMs;
