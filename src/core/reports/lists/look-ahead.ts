import { groupedBy } from '../../../basics/grouping';
import { clamp } from '../../../basics/numbers';
import { dayMs, type Time, weekStart } from '../../../basics/time';
import type { Activity } from '../../schedule/activity';
import type { Schedule } from '../../schedule/schedule';
import { ownReportDate } from '../../schedule/span';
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
  const open = workActivities(schedule.activities).filter(isOpen);
  const mondayOf = (activity: Activity) => weekStart(ownReportDate(schedule, activity));
  const ahead = open.filter((activity) => {
    const monday = mondayOf(activity);
    return (
      activity.start !== null &&
      activity.start < monday + weeks * weekMs &&
      (activity.finish === null || activity.finish >= monday)
    );
  });
  const rows = groupedBy(activityRows(schedule, ahead.sort(byStart)), ({ activity }) => {
    const monday = mondayOf(activity);
    return monday + clamp(Math.floor((activity.start! - monday) / weekMs), 0, weeks - 1) * weekMs;
  });
  const places = Array.from({ length: weeks }, (_, week) => week * weekMs);
  const mondays = [...new Set(open.map(mondayOf))].flatMap((monday) => places.map((place) => monday + place));
  return [...new Set(mondays)].sort((a, b) => a - b).map((from) => ({ from, rows: rows.get(from) ?? [] }));
}

const weekMs = 7 * dayMs;
