import type { Time } from '../../../basics/time';
import type { Activity, ActivityStatus } from '../../schedule/activity';
import { dayHours, hoursAsDays } from '../../schedule/lookups';
import type { Schedule } from '../../schedule/schedule';
import type { Widget } from '../widget';
import { type ActivityTestId, activitiesPassing } from './activity-tests';
import { daysLate } from './list-days';

/** An activity as lists show it. */
export interface ListedActivity {
  id: string;
  code: string;
  name: string;
  status: ActivityStatus;
  percent: number;
  start: Time | null;
  finish: Time | null;
  baselineStart: Time | null;
  baselineFinish: Time | null;
  actualStart: Time | null;
  actualFinish: Time | null;
  /** By how many days it finishes later than the baseline has it. */
  varianceDays: number | null;
  totalFloatDays: number | null;
  origDurDays: number | null;
  remDurDays: number | null;
  critical: boolean;
  activity: Activity;
}

export type ListFilter = NonNullable<Widget['filter']>;

/** What a list of activities can be told to show. */
export const tableFilters: readonly (readonly [ListFilter, string])[] = [
  ['critical', 'Critical (open)'],
  ['late', 'Late or critical'],
  ['in-progress', 'In progress'],
  ['starting-soon', 'Starting soon'],
  ['finishing-soon', 'Finishing soon'],
  ['negative-float', 'Negative float'],
  ['all', 'All activities'],
];

const testOf: Readonly<Record<ListFilter, ActivityTestId>> = {
  critical: 'critical',
  late: 'lateOrCritical',
  'in-progress': 'inProgress',
  'starting-soon': 'startingSoon',
  'finishing-soon': 'finishingSoon',
  'negative-float': 'belowZeroFloat',
  all: 'all',
};

/**
 * The activities that a filter leaves, by their start; those of "late" by how late they are. Filters that look ahead see
 * so many days.
 */
export function activityList(schedule: Schedule, filter: ListFilter, days?: number): ListedActivity[] {
  const test = Object.hasOwn(testOf, filter) ? testOf[filter] : 'all';
  const rows = activityRows(schedule, activitiesPassing(schedule, test, days));
  rows.sort(filter === 'late' ? (a, b) => (b.varianceDays ?? 0) - (a.varianceDays ?? 0) || byStart(a, b) : byStart);
  return rows;
}

/** Activities as rows, in the order they are in. */
export function activityRows(schedule: Schedule, activities: readonly Activity[]): ListedActivity[] {
  const inDays = (activity: Activity, hours: number | null) => hoursAsDays(hours, dayHours(schedule, activity), 1);
  return activities.map((activity) => ({
    id: activity.id,
    code: activity.code,
    name: activity.name,
    status: activity.status,
    percent: activity.percentComplete,
    start: activity.start,
    finish: activity.finish,
    baselineStart: activity.baselineStart,
    baselineFinish: activity.baselineFinish,
    actualStart: activity.actualStart,
    actualFinish: activity.actualFinish,
    varianceDays: daysLate(activity.finish, activity.baselineFinish),
    totalFloatDays: inDays(activity, activity.totalFloatHours),
    origDurDays: inDays(activity, activity.originalDurationHours),
    remDurDays: inDays(activity, activity.remainingDurationHours),
    critical: activity.critical,
    activity,
  }));
}

/** Undated ones come first. */
export function byStart(a: Pick<Activity, 'start'>, b: Pick<Activity, 'start'>): number {
  return (a.start ?? 0) - (b.start ?? 0);
}
