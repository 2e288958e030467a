import { remembered } from '../../basics/remembered';
import { hourMs, type Time } from '../../basics/time';
import { position, type WorkClock, whereCalendarReaches, workClock } from '../calendar/work-clock';
import { type Activity, hoursToDo, isScheduledByHand, isSummaryLike } from './activity';
import { endsWork } from './day-edges';
import { activityCalendar, followsMsProject } from './lookups';
import { ownDataDate, ownProject, waitsForDataDate } from './own-project';
import { progressClock, remainingStart, restEnd, restOf, withoutPauses } from './rest';
import type { Schedule } from './schedule';

/** When something is worked on. */
export interface WorkSpan {
  from: Time;
  to: Time;
}

/** From one date of an activity to another. A milestone that is reached with the end of some work belongs to that work. */
export function spanBetween(schedule: Schedule, activity: Activity, from: Time, to: Time): WorkSpan {
  if (to > from) return { from, to };
  const isEnd = activity.type === 'finish-milestone' && endsWork(schedule, activity, from);
  return { from: isEnd ? from - 1 : from, to: from };
}

/** When what is done of an activity was done, as of a date; null before any start. */
export function doneSpan(schedule: Schedule, activity: Activity, today: Time): WorkSpan | null {
  const { status, finish, actualStart, actualFinish } = activity;
  if (actualStart === null) return null;
  const goesByWork = status === 'in-progress' && followsMsProject(ownProject(schedule, activity));
  const until = goesByWork ? remainingStart(schedule, activity, actualStart) : today;
  // With nothing left, it is over, though nobody has said so yet.
  const end = finish !== null && hoursToDo(activity) === 0 ? Math.min(until, finish) : until;
  return spanBetween(schedule, activity, actualStart, actualFinish ?? end);
}

/**
 * When what is left of an activity is worked on: never before a data date that it waits for. Null without dates. What is still
 * to be paid for work that is complete follows then, too.
 */
export function leftSpan(schedule: Schedule, activity: Activity, today: Time): WorkSpan | null {
  const { status, start, finish } = activity;
  if (start === null || finish === null) return null;
  const waits = waitsForDataDate(schedule, activity) && !isScheduledByHand(activity);
  const earliest = waits ? Math.max(start, ownDataDate(schedule, activity) ?? start) : start;
  if (status === 'complete') {
    const from = Math.max(finish, today);
    return { from, to: from };
  }
  const isAsShown = status === 'not-started' && (earliest === start || isSummaryLike(activity));
  if (isAsShown) return spanBetween(schedule, activity, earliest, finish);
  const restLeft = (): WorkSpan =>
    status === 'in-progress'
      ? restOf(schedule, { ...activity, start })
      : { from: earliest, to: restEnd(schedule, activity, earliest) };
  return whereCalendarReaches(restLeft, { from: earliest, to: Math.max(earliest, finish) });
}

/** Counts working milliseconds by a time, from any moment on. */
export type WorkCount = (time: Time) => number;

/**
 * Counts the time in which an activity is worked on, once some hours of it are done at a time: without its pauses, and without
 * that in which it was suspended.
 */
export function workCount(clock: WorkClock, activity: Activity, from: Time, done: number): WorkCount {
  const { splits, suspendDate, resumeDate, status } = activity;
  const isHalted = suspendDate != null && status !== 'not-started' && suspendDate >= from;
  if (!isHalted && !splits?.length) return plainCount(clock);
  const origin = position(clock, from);
  const halt = isHalted ? [suspendDate, resumeDate ?? Number.POSITIVE_INFINITY] : null;
  return (time) => {
    const worked = Math.max(0, position(clock, time) - origin);
    const halted = halt && time > halt[0] ? position(clock, Math.min(time, halt[1])) - position(clock, halt[0]) : 0;
    return withoutPauses(activity, done, (worked - halted) / hourMs) * hourMs;
  };
}

/** The same of work that goes on whenever the calendar works. */
export const plainCount = remembered(
  (clock: WorkClock): WorkCount =>
    (time) =>
      position(clock, time),
);

/** The clock by which the duration of an activity goes: that of the activity, or of whoever sets its dates. */
export function activityClock(schedule: Schedule, activity: Activity): WorkClock {
  return activity.type === 'resource-dependent'
    ? progressClock(schedule, activity)
    : workClock(activityCalendar(schedule, activity));
}
