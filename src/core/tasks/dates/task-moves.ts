import { dayMs, type Time, utcDayStart } from '../../../basics/time';
import { workdayBefore } from '../../calendar/shifts';
import { type Activity, type ActivityPatch, isSummaryLike } from '../../schedule/activity';
import { activityCalendar } from '../../schedule/lookups';
import type { ScheduleCalendarContext } from './calendar-context';
import { plannedOn, startedAt } from './task-dates';

/**
 * What moving a task by calendar days makes of it. Back from a Monday by a day is to the Friday before: where free days
 * would bring a task on to the day that it left, it takes the last working day before that. A task that has begun stays,
 * and so does one that takes its dates from others.
 */
export function movedByDays(task: Activity, days: number, context: ScheduleCalendarContext): ActivityPatch {
  if (task.start === null || task.status !== 'not-started' || isSummaryLike(task)) return {};
  const day = utcDayStart(task.start);
  const target = day + days * dayMs;
  const startOf = (one: Time) => plannedOn(task, 'start', one, context);
  const isMoved = days > 0 || context.snap(task, startOf(target)) < day;
  const workday = isMoved ? target : workdayBefore(activityCalendar(context.schedule, task), day);
  return startedAt(task, startOf(workday), context);
}
