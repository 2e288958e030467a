import { dayMs, utcDayStart } from '../../basics/time';
import { hasWorkingTime, type WorkCalendar } from '../calendar/calendar';
import { addWorkHours, nextWorkTime, previousWorkEnd, workHoursBetween } from '../calendar/work-time';
import { hoursToDo } from '../schedule/activity';
import type { DatedActivity } from '../schedule/bar-dates';
import { activityCalendar } from '../schedule/lookups';
import { remainingStart } from '../schedule/remaining-start';
import type { Schedule } from '../schedule/schedule';
import { patchActivity } from './change-activities';

/**
 * Moves an activity by calendar days to the next working time, and holds it there with a constraint. Throws a
 * sentence for the planner when it cannot be moved.
 */
export function moveActivity(schedule: Schedule, activity: DatedActivity, days: number): Schedule {
  if (activity.status !== 'not-started') {
    throw new Error(`${activity.code} has started; change its actual dates instead.`);
  }
  const calendar = workingCalendar(schedule, activity);
  const start = nextWorkTime(calendar, activity.start + days * dayMs);
  const finish = addWorkHours(calendar, start, hoursToDo(activity));
  return patchActivity(schedule, activity.id, {
    start,
    finish,
    constraint: { type: 'start-on-or-after', date: start },
  });
}

/** The calendar days by which an activity is moved to the working day before or after that of its start. */
export function daysToWorkingDay(schedule: Schedule, activity: DatedActivity, way: -1 | 1): number {
  // A move goes on to the next working time by itself.
  if (way > 0) return 1;
  const day = utcDayStart(activity.start);
  return (utcDayStart(previousWorkEnd(workingCalendar(schedule, activity), day) - 1) - day) / dayMs;
}

/**
 * Moves the finish of an activity by calendar days; the whole working hours up to there become its remaining
 * duration. Throws a sentence for the planner when it cannot be resized.
 */
export function resizeActivity(schedule: Schedule, activity: DatedActivity, days: number): Schedule {
  if (activity.status === 'complete') throw new Error(`${activity.code} is complete; change its actual dates instead.`);
  const calendar = workingCalendar(schedule, activity);
  const from = remainingStart(schedule, activity);
  const hours = Math.round(workHoursBetween(calendar, from, Math.max(from, activity.finish + days * dayMs)));
  return patchActivity(schedule, activity.id, {
    finish: addWorkHours(calendar, from, hours),
    remainingDurationHours: hours,
    ...(activity.status === 'not-started' && { originalDurationHours: hours }),
  });
}

/** On a calendar without working time every stretch counts as no hours, and a duration would be wiped out. */
function workingCalendar(schedule: Schedule, activity: DatedActivity): WorkCalendar {
  const calendar = activityCalendar(schedule, activity);
  if (schedule.calendars.length === 0)
    throw new Error(`${activity.code} was not changed: the project has no calendar.`);
  if (hasWorkingTime(calendar)) return calendar;
  throw new Error(`${activity.code} was not changed: its calendar "${calendar.name}" has no working time.`);
}
