import { roundTo } from '../../../basics/numbers';
import { dayMs, minuteMs, type Time, utcDayStart } from '../../../basics/time';
import { finishOn } from '../../calendar/usual-hours';
import { reopened, statusChange } from '../../edits/progress';
import { type Activity, type ActivityPatch, isMilestone } from '../../schedule/activity';
import { leftAfter } from '../../schedule/percent-complete';
import { formatWeekdayDateOrNA } from '../texts/date-text';
import type { ScheduleCalendarContext } from './calendar-context';
import { hoursDone } from './task-hours';

/**
 * What a day given as its start makes of a task. It begins with that day's work, or with the next; one that has not begun
 * is held there, unless it is scheduled by hand.
 */
export function startedOnDay(task: Activity, day: Time, context: ScheduleCalendarContext): ActivityPatch {
  const start = context.snap(task, day);
  if (isMilestone(task)) {
    // The end of a phase is reached with the day's work, not before it.
    return standingAt(task, task.type === 'finish-milestone' ? endOfWork(task, start, context) : start);
  }
  if (task.status !== 'not-started') return actualDates(task, start, task.actualFinish, context);
  return { start, finish: context.plannedFinish({ ...task, start }), ...heldAt(task, start) };
}

/** What a day given as its finish makes of a task: it lasts until that day's work is done. */
export function finishedOnDay(task: Activity, day: Time, context: ScheduleCalendarContext): ActivityPatch {
  const start = task.actualStart ?? task.start;
  if (start === null) throw new Error('Give the task a start first.');
  const finish = endOfWork(task, day, context);
  if (isMilestone(task)) {
    return standingAt(task, task.type === 'finish-milestone' ? finish : context.snap(task, utcDayStart(finish)));
  }
  const isUnderWay = task.status === 'in-progress';
  const from = isUnderWay ? Math.max(start, context.statusDate ?? start) : start;
  const done = isUnderWay ? hoursDone(task) : 0;
  const hours = finish > start ? context.hoursBetween(task, from, finish) : 0;
  if (hours <= 0) throw new Error(finish > start && isUnderWay ? beforeStatusDate(from) : finishFirst);

  const length = roundTo(done + withoutPauses(task, done, hours), 2);
  const isComplete = task.status === 'complete';
  return {
    finish,
    originalDurationHours: length,
    remainingDurationHours: isComplete ? 0 : roundTo(length - done, 2),
    ...(task.estimated && { estimated: false }),
    ...finishHeldAt(task, finish),
    // What has happened is not scheduled, so the finish would go back to this date.
    ...(isComplete && { actualFinish: finish }),
  };
}

/** What a day on which it really began makes of a task; without one, it has not begun. */
export function actuallyStarted(task: Activity, day: Time | null, context: ScheduleCalendarContext): ActivityPatch {
  if (day === null) return statusChange(task, 'not-started', null);
  const started: Activity = { ...task, status: task.status === 'not-started' ? 'in-progress' : task.status };
  const dates = isMilestone(task) ? standingAt(started, day) : actualDates(started, day, task.actualFinish, context);
  return { status: started.status, ...dates };
}

/** What a day on which it was really done makes of a task; without one, it is still under way. */
export function actuallyFinished(task: Activity, day: Time | null, context: ScheduleCalendarContext): ActivityPatch {
  if (day === null) {
    if (task.actualStart === null) return statusChange(task, 'not-started', null);
    const percentComplete = Math.min(99, task.percentComplete);
    return { ...reopened(task, percentComplete), actualFinish: null, status: 'in-progress', percentComplete };
  }
  const change = statusChange(task, 'complete', day);
  const complete: Activity = { ...task, ...change };
  const dates = isMilestone(task)
    ? standingAt(complete, day)
    : actualDates(complete, complete.actualStart!, day, context);
  return { ...change, ...dates };
}

/** What a percent complete from 0 to 100 changes in a task. */
export function completedBy(task: Activity, percent: number, { statusDate }: ScheduleCalendarContext): ActivityPatch {
  const status = percent === 100 ? 'complete' : percent > 0 ? 'in-progress' : 'not-started';
  const { originalDurationHours: hours } = task;
  return {
    ...statusChange(task, status, statusDate),
    percentComplete: percent,
    ...(status === 'in-progress' && hours !== null && { remainingDurationHours: leftAfter(hours, percent) }),
  };
}

/**
 * When the whole duration of a task is over, counted from its actual or planned start. Pauses take their time too: what is
 * scheduled by hand keeps this finish.
 */
export function wholeFinish(task: Activity, context: ScheduleCalendarContext): Time | null {
  return context.plannedFinish({ ...task, status: 'not-started', remainingDurationHours: task.originalDurationHours });
}

const finishFirst = 'The finish must be after the start.';

function beforeStatusDate(statusDate: Time): string {
  const date = formatWeekdayDateOrNA(statusDate);
  return `What is left of the task is done after the status date, ${date}. If it has finished, type its Act. Finish.`;
}

/** When the work of a day ends. Where it goes on through midnight, the last minute still shows that day. */
function endOfWork(task: Activity, day: Time, context: ScheduleCalendarContext): Time {
  return Math.min(context.endOfDay(task, day), utcDayStart(day) + dayMs - minuteMs);
}

/** A milestone has a single moment, also in what has happened. */
function standingAt(task: Activity, moment: Time): ActivityPatch {
  return {
    start: moment,
    finish: moment,
    ...(task.status === 'not-started' ? heldAt(task, moment) : { actualStart: moment }),
    ...(task.status === 'complete' && { actualFinish: moment }),
  };
}

function heldAt({ taskMode }: Activity, date: Time): ActivityPatch {
  return taskMode === 'manual' ? {} : { constraint: { type: 'start-on-or-after', date } };
}

/** A constraint that sets the finish would take the work back to its own date. */
function finishHeldAt({ constraint }: Activity, date: Time): ActivityPatch {
  const setsFinish = constraint && ['finish-on-or-after', 'finish-on', 'mandatory-finish'].includes(constraint.type);
  return setsFinish ? { constraint: { ...constraint, date } } : {};
}

/** The dates of a task that has begun. When both are the same day, the task takes that day's work. */
function actualDates(
  task: Activity,
  actualStart: Time,
  actualFinish: Time | null,
  context: ScheduleCalendarContext,
): ActivityPatch {
  const started = { actualStart, start: actualStart };
  if (actualFinish === null) {
    const isOver = (task.finish ?? actualStart) <= actualStart;
    return isOver ? { ...started, finish: context.plannedFinish({ ...task, ...started }) } : started;
  }
  let finish = actualFinish;
  if (finish <= actualStart) {
    const day = utcDayStart(finish);
    if (day !== utcDayStart(actualStart)) throw new Error(finishFirst);
    const end = context.endOfDay(task, day);
    // Work on a free day ends as on any other.
    finish = Math.max(actualStart, end > day ? end : finishOn(day));
  }
  return { ...started, actualFinish: finish, finish };
}

/**
 * The hours of work that fit into some hours with the pauses of a task. As in scheduling, those pauses count that lie
 * between what is done and the end of the work.
 */
function withoutPauses({ splits = [] }: Activity, done: number, hours: number): number {
  let end = done + hours;
  for (const { at, gap } of splits.toSorted((a, b) => a.at - b.at)) {
    if (gap > 0 && at > done && at < end) end = Math.max(at, end - gap);
  }
  return end - done;
}
