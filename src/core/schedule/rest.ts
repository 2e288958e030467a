import { roundTo, sum } from '../../basics/numbers';
import { hourMs, minuteMs, type Time } from '../../basics/time';
import type { WorkCalendar } from '../calendar/calendar';
import {
  type WorkClock,
  whereCalendarReaches,
  workAfter,
  workBefore,
  workBetween,
  workClock,
} from '../calendar/work-clock';
import { addWorkHours, inWholeMinutes, workHoursBetween } from '../calendar/work-time';
import {
  type Activity,
  type ActivitySplit,
  hoursDone,
  hoursToDo,
  isFixed,
  isMilestone,
  isScheduledByHand,
  isSummaryLike,
} from './activity';
import { hasDates } from './bar-dates';
import {
  areAtPace,
  type DrivingWork,
  driversOf,
  drivingCalendar,
  drivingWork,
  hoursAtPace,
  isBusy,
  isPaceInForce,
  slowestCalendar,
} from './driving-work';
import { activityCalendar, findActivity, followsMsProject } from './lookups';
import { ownProject } from './own-project';
import type { Assignment } from './resources';
import type { Schedule } from './schedule';
import { tooLong } from './too-long';

type Started = Activity & { start: Time };

/** What is left of an activity: from when to when it is worked on, and its working hours without pauses. */
export interface Rest {
  from: Time;
  to: Time;
  hours: number;
}

/**
 * When what is left of an activity is worked on. It begins where the last run has put it, which may be long after the data
 * date: work under way waits for other work too, or is suspended. What has been changed since then, and is not part of the
 * project yet, is worked on from there.
 */
export function restOf(schedule: Schedule, activity: Started): Rest {
  const { status, start, finish } = activity;
  if (status === 'complete') return { from: finish ?? start, to: finish ?? start, hours: 0 };
  const run = findActivity(schedule.activities, activity.id) ?? activity;
  const from = restStart(schedule, activity, run);
  const work = scheduledWork(schedule, activity, from);
  const end = workEnd(work, from);
  // Links may hold a finish until after a time without work.
  const isHeld = run.finish !== null && run.finish > end && !work.driving && !workBetween(work.clock, end, run.finish);
  return { from, to: isHeld ? run.finish! : end, hours: hoursToDo(activity) };
}

/** When what is left of an activity is done if it is worked on from a time. */
export function restEnd(schedule: Schedule, activity: Activity, from: Time): Time {
  return workEnd(scheduledWork(schedule, activity, from), from);
}

function restStart(schedule: Schedule, activity: Started, run: Activity): Time {
  const earliest = remainingStart(schedule, activity, activity.start);
  if (activity.status !== 'in-progress' || run.status === 'complete' || !hasDates(run)) return earliest;
  if (run.status === 'not-started') return Math.max(earliest, run.start);
  const first = remainingStart(schedule, run, run.start);
  const work = scheduledWork(schedule, run, first);
  const placed = whereCalendarReaches(() => workStart(work, run.finish), first);
  return placed > first ? Math.max(earliest, placed) : earliest;
}

/** What will be left of an activity at a time, in working hours, when its rest is worked on as planned. */
export function hoursLeftAt(schedule: Schedule, activity: Started, time: Time): number {
  const { from, to, hours } = restOf(schedule, activity);
  if (time <= from) return hours;
  if (time >= to) return 0;
  const { driving } = scheduledWork(schedule, activity, from);
  if (!driving) return Math.max(0, roundTo(hours - hoursWorked(schedule, activity, from, time), 6));
  const { clock, duration } = lastDone(driving, from);
  return roundTo((hours * workBetween(clock, time, to)) / duration, 6);
}

/** The clock by which the progress of an activity goes: its own, or that of the resource which sets its finish. */
export function progressClock(schedule: Schedule, activity: Activity): WorkClock {
  const from = activity.start ?? 0;
  const { clock, driving } = scheduledWork(schedule, activity, from);
  return driving ? lastDone(driving, from).clock : clock;
}

/** Whoever is done last, beginning at a time, says how far the work is. */
function lastDone(driving: readonly DrivingWork[], from: Time): DrivingWork {
  const endOf = ({ clock, duration }: DrivingWork) =>
    whereCalendarReaches(() => workAfter(clock, from, duration), from);
  return driving.reduce((last, own) => (endOf(own) > endOf(last) ? own : last));
}

/** How much of what is left of an activity is done from one time to another, in working hours without pauses. */
export function hoursWorked(schedule: Schedule, activity: Activity, from: Time, to: Time): number {
  const { clock } = scheduledWork(schedule, activity, from);
  return withoutPauses(activity, hoursDone(activity), Math.max(0, workBetween(clock, from, to)) / hourMs);
}

/**
 * The hours of work that fit into some hours with the pauses of an activity. As in scheduling, those pauses count that lie
 * between what is done and the end of the work.
 */
export function withoutPauses({ splits = [] }: Activity, done: number, hours: number): number {
  let end = done + hours;
  for (const { at, gap } of splits.toSorted((a, b) => a.at - b.at)) {
    if (gap > 0 && at > done && at < end) end = Math.max(at, end - gap);
  }
  return end - done;
}

/**
 * The earliest time at which the work that is left of an activity can begin, as long as no other holds it. Under way, it goes
 * on where what has been done ends, but never before the data date; by the rules of P6 it always goes on at that date, unless
 * it has reached a pause. The start comes by itself, as copies of so many activities would slow down a run.
 */
export function remainingStart(schedule: Schedule, activity: Activity, start: Time): Time {
  if (activity.status !== 'in-progress') return start;
  const project = ownProject(schedule, activity);
  if (project.noStatusDate) return endOfWorkDone(schedule, activity, start);
  const earliest = Math.max(start, project.dataDate ?? start);
  // What only spans other work, or time up to a date, has no length of its own.
  const hasOwnLength = !isSummaryLike(activity) && !goesByExpectedFinish(schedule, activity);
  const mayBeAhead = hasOwnLength && followsMsProject(project);
  return mayBeAhead || isInPause(activity) ? Math.max(earliest, endOfWorkDone(schedule, activity, start)) : earliest;
}

function isInPause(activity: Activity): boolean {
  const isAtEnd = ({ at }: ActivitySplit) => Math.abs(at - hoursDone(activity)) * hourMs < minuteMs;
  return activity.splits?.some(isAtEnd) ?? false;
}

/**
 * When all that has been done of an activity was done. Pauses that lie behind have taken their time too, and so has a time in
 * which the work was suspended.
 */
export function endOfWorkDone(schedule: Schedule, activity: Activity, start: Time): Time {
  const { actualStart, splits = [], suspendDate, resumeDate } = activity;
  const begin = actualStart ?? start;
  const done = hoursDone(activity);
  const behind = splits.filter(({ at, gap }) => gap > 0 && at > 0 && at <= done);
  const left = hoursToDo(activity);
  // In whole minutes as the rest is, or both together could last until the next morning.
  const worked = (inWholeMinutes(done + left) - inWholeMinutes(left)) / hourMs;
  const hours = worked + sum(behind.map(({ gap }) => gap));
  const calendar = activityCalendar(schedule, activity);
  return whereCalendarReaches(() => {
    const end = addWorkHours(calendar, begin, hours);
    if (suspendDate == null || resumeDate == null || suspendDate < begin || suspendDate >= end) return end;
    return Math.max(end, addWorkHours(calendar, resumeDate, workHoursBetween(calendar, suspendDate, end)));
  }, begin);
}

/** What a run schedules of an activity, in working milliseconds, on the calendar by which its duration goes. */
export interface ScheduledWork {
  schedule: Schedule;
  activity: Activity;
  clock: WorkClock;
  duration: number;
  /** What sets its length where its resources work at a pace of their own, else null. */
  driving: readonly DrivingWork[] | null;
}

export function scheduledWork(schedule: Schedule, activity: Activity, dataDate: Time): ScheduledWork {
  const ownCalendar = activityCalendar(schedule, activity);
  const drivers = driversOf(schedule, activity);
  const slowest = drivers.length === 0 ? ownCalendar : slowestCalendar(drivers);
  const hours = engineDuration(activity, slowest, dataDate);
  const hasOwnSpan = isScheduledByHand(activity) || goesByExpectedFinish(schedule, activity);
  const driving = hasOwnSpan ? null : drivingWork(drivers, hours, ownCalendar);
  const clock = workClock(driving ? ownCalendar : slowest);
  return { schedule, activity, clock, duration: inWholeMinutes(hours), driving };
}

function goesByExpectedFinish({ scheduleOptions }: Schedule, { expectedFinish }: Activity): boolean {
  return expectedFinish != null && scheduleOptions?.useExpectedFinish === true;
}

/** When work ends that begins at a time: with the last of the resources that set its length. */
export function workEnd(work: ScheduledWork, start: Time): Time {
  return otherEnd(work, start, workAfter, Math.max);
}

/** When work has to begin that is to end at a time. */
export function workStart(work: ScheduledWork, end: Time): Time {
  return otherEnd(work, end, workBefore, Math.min);
}

function otherEnd(
  work: ScheduledWork,
  end: Time,
  moved: typeof workAfter,
  furthest: (one: Time, other: Time) => Time,
): Time {
  const { clock, duration, driving } = work;
  try {
    if (!driving) return moved(clock, end, duration);
    return driving.reduce((far, own) => furthest(far, moved(own.clock, end, own.duration)), end);
  } catch (error) {
    throw tooLongWork(error, work);
  }
}

/** Of work under way, the whole duration is told if it is the longer one: that is what was typed. */
function tooLongWork(error: unknown, { schedule, activity, duration }: ScheduledWork): unknown {
  const hours = Math.max(activity.originalDurationHours ?? 0, duration / hourMs);
  return tooLong(error, schedule, [activity], hours);
}

/**
 * The working hours that are scheduled for an activity: what remains of it, with its interruptions. Without any
 * duration it follows from the dates, of started work from the data date on.
 */
function engineDuration(activity: Activity, calendar: WorkCalendar, dataDate: Time): number {
  if (isMilestone(activity) || isFixed(activity)) return 0;
  const original = activity.originalDurationHours;
  const remaining = activity.remainingDurationHours ?? original;
  if (remaining === null) {
    const { start, finish, status } = activity;
    if (start === null || finish === null) return 0;
    const from = status === 'not-started' ? start : Math.max(start, dataDate);
    return Math.max(0, workHoursBetween(calendar, from, finish));
  }
  return pausesAhead(activity).reduce((hours, { gap }) => hours + gap, Math.max(0, remaining));
}

/** The pauses in what is left of an activity, in their order. Those beyond a duration that was shortened since do not count. */
export function pausesAhead(activity: Activity): ActivitySplit[] {
  const { splits, originalDurationHours } = activity;
  if (!splits?.length) return [];
  const done = hoursDone(activity);
  const end = originalDurationHours ?? hoursToDo(activity);
  return splits.filter(({ at, gap }) => gap > 0 && at > done && at < end).sort((a, b) => a.at - b.at);
}

/** The working hours that an assignment takes from when the work on its activity goes on, as long as nothing is rescheduled. */
export function assignmentHours(schedule: Schedule, activity: Activity, assignment: Assignment): number {
  const hours = hoursToDo(activity);
  if (isPaceInForce(assignment, hours)) return hoursAtPace(assignment);
  const calendar = drivingCalendar(schedule, activity, assignment);
  if (!calendar || !hasDates(activity)) return hours;
  const from = remainingStart(schedule, activity, activity.start);
  return workHoursBetween(calendar, from, restEnd(schedule, activity, from));
}

/** How long an activity takes at the pace of its drivers, in hours of its own calendar; null where that is not in force. */
export function durationAtPace(schedule: Schedule, activity: Activity): number | null {
  const busy = driversOf(schedule, activity).filter(isBusy);
  if (!hasDates(activity) || !areAtPace(busy, hoursToDo(activity))) return null;
  const from = remainingStart(schedule, activity, activity.start);
  const ends = busy.map(({ assignment, calendar }) => addWorkHours(calendar, from, hoursAtPace(assignment)));
  return roundTo(workHoursBetween(activityCalendar(schedule, activity), from, Math.max(...ends)), 2) || null;
}
