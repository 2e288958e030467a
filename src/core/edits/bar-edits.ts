import { roundTo } from '../../basics/numbers';
import { dayMs, type Time, utcDayStart } from '../../basics/time';
import { hasWorkingTime, type WorkCalendar } from '../calendar/calendar';
import { workdayBefore } from '../calendar/shifts';
import { addWorkHours, nextWorkTime, previousWorkEnd, workHoursBetween } from '../calendar/work-time';
import { scheduleProject } from '../engine/schedule-project';
import { type Activity, type ActivityPatch, isMilestone, isSummaryLike } from '../schedule/activity';
import { linksInto } from '../schedule/activity-records';
import type { DatedActivity } from '../schedule/bar-dates';
import { startOn } from '../schedule/day-edges';
import { activityCalendar, findActivity } from '../schedule/lookups';
import { restEnd, restOf, withoutPauses } from '../schedule/rest';
import type { Schedule } from '../schedule/schedule';
import { patchActivity } from './change-activities';
import { recorded } from './progress';

/**
 * Moves an activity by calendar days to the next working time, and holds it there with a constraint. Throws a
 * sentence for the planner when it cannot be moved.
 */
export function moveActivity(schedule: Schedule, activity: DatedActivity, days: number): Schedule {
  const refusal = whyFixed(schedule, activity);
  if (refusal) throw new Error(refusal);
  const time = activity.start + days * dayMs;
  // Work on an earlier day may be over by that hour, and what comes next is where the activity was.
  const isOver = days < 0 && nextWorkTime(activityCalendar(schedule, activity), time) >= activity.start;
  const start = isOver ? startOn(schedule, time, activity) : time;
  return patchActivity(schedule, activity.id, heldFrom(schedule, activity, start));
}

/** Why an activity cannot be given another start than it has; null when it can. */
export function whyFixed(schedule: Schedule, activity: Activity): string | null {
  const { code, status } = activity;
  if (status !== 'not-started') return `${code} has started; change its actual dates instead.`;
  if (isSummaryLike(activity)) return `${code} takes its dates from other activities; change those instead.`;
  return whyNotWorked(schedule, activity);
}

/**
 * What changes when an activity that has not begun is to start at a time: it begins with the work that comes next, takes as
 * long as before, and is held there, or the next scheduling run would take it back. That leaves alone what is scheduled by
 * hand.
 */
export function heldFrom(schedule: Schedule, activity: Activity, time: Time): ActivityPatch {
  const calendar = activityCalendar(schedule, activity);
  // The end of a phase may be reached with the day's work.
  const isEnd = activity.type === 'finish-milestone' && previousWorkEnd(calendar, time) === time;
  const start = isEnd ? time : nextWorkTime(calendar, time);
  return {
    start,
    finish: restEnd(schedule, activity, start),
    ...(activity.taskMode !== 'manual' && { constraint: { type: 'start-on-or-after', date: start } }),
  };
}

/** What changes when work that is scheduled by hand is to be done at a time: it lasts until then. Null when that is too early. */
export function lastingUntil(
  schedule: Schedule,
  activity: Activity & { start: Time },
  time: Time,
): ActivityPatch | null {
  if (isMilestone(activity)) return heldFrom(schedule, activity, time);
  const calendar = activityCalendar(schedule, activity);
  const finish = previousWorkEnd(calendar, time);
  const hours = roundTo(withoutPauses(activity, 0, workHoursBetween(calendar, activity.start, finish)), 2);
  return hours > 0 ? { finish, originalDurationHours: hours, remainingDurationHours: hours } : null;
}

/**
 * Those of some activities that scheduling will put later than they stand now: they wait for the data date, or for what comes
 * before them.
 */
export function heldUp(schedule: Schedule, activities: readonly Activity[]): Activity[] {
  const own = new Set(activities);
  const relationships = activities.flatMap(({ id }) => linksInto(schedule, id));
  const before = new Set(relationships.map(({ predecessorId }) => findActivity(schedule.activities, predecessorId)));
  // A run of the whole project would take too long after each edit: what comes before stays where it is.
  const fixed = [...before].flatMap((one): Activity | never[] =>
    one && !own.has(one) ? { ...one, taskMode: 'manual' } : [],
  );
  try {
    const { schedule: run } = scheduleProject({ ...schedule, activities: [...activities, ...fixed], relationships });
    return activities.filter(({ start }, place) => (run.activities[place].start ?? 0) > (start ?? 0));
  } catch {
    // A loop in the logic or a calendar without work; a run of the planner's own will say so.
    return [];
  }
}

/** The activities that an edit has given another start and holds there. */
export function heldByEdit(before: Schedule, after: Schedule): Activity[] {
  if (before.activities === after.activities) return [];
  return after.activities.filter((activity) => {
    const { id, start, constraint } = activity;
    const isHeld = constraint?.type === 'start-on-or-after' && constraint.date === start;
    if (!isHeld) return false;
    const previous = findActivity(before.activities, id);
    return previous !== activity && previous?.start !== start;
  });
}

/** The calendar days by which an activity is moved to the working day before or after that of its start. */
export function daysToWorkingDay(schedule: Schedule, activity: DatedActivity, way: -1 | 1): number {
  // A move goes on to the next working time by itself.
  if (way > 0) return 1;
  return (workdayBefore(workingCalendar(schedule, activity), activity.start) - utcDayStart(activity.start)) / dayMs;
}

/**
 * Moves the finish of an activity by calendar days; the whole working hours up to there become its remaining
 * duration. Throws a sentence for the planner when it cannot be resized.
 */
export function resizeActivity(schedule: Schedule, activity: DatedActivity, days: number): Schedule {
  if (activity.status === 'complete') throw new Error(`${activity.code} is complete; change its actual dates instead.`);
  const calendar = workingCalendar(schedule, activity);
  const { from } = restOf(schedule, activity);
  // Until the next run, the bar of work under way may end too early for a data date that has moved on.
  const isUnderWay = activity.status === 'in-progress';
  const end = isUnderWay ? Math.max(activity.finish, restEnd(schedule, activity, from)) : activity.finish;
  const hours = Math.round(workHoursBetween(calendar, from, Math.max(from, end + days * dayMs)));
  const patch = recorded(schedule, activity, { endsAt: addWorkHours(calendar, from, hours) });
  if (typeof patch === 'string') throw new Error(patch);
  return patchActivity(schedule, activity.id, patch);
}

function workingCalendar(schedule: Schedule, activity: Activity): WorkCalendar {
  const refusal = whyNotWorked(schedule, activity);
  if (refusal) throw new Error(refusal);
  return activityCalendar(schedule, activity);
}

/** On a calendar without working time every stretch counts as no hours, and a duration would be wiped out. */
function whyNotWorked(schedule: Schedule, activity: Activity): string | null {
  const calendar = activityCalendar(schedule, activity);
  if (schedule.calendars.length === 0) return `${activity.code} was not changed: the project has no calendar.`;
  if (hasWorkingTime(calendar)) return null;
  return `${activity.code} was not changed: its calendar "${calendar.name}" has no working time.`;
}
