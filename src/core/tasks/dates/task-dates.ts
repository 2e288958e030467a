import { roundTo } from '../../../basics/numbers';
import { dayMs, minuteMs, type Time, utcDayStart } from '../../../basics/time';
import { finishOn, startOn } from '../../calendar/usual-hours';
import { actualFinishChange, actualStartChange, percentChange, statusChange } from '../../edits/progress';
import { withoutPauses } from '../../engine/planned-dates';
import { type Activity, type ActivityPatch, hoursDone, isMilestone } from '../../schedule/activity';
import { formatWeekdayDateOrNA } from '../texts/date-text';
import type { ScheduleCalendarContext } from './calendar-context';

/**
 * What a day given as its start makes of a task. It begins with that day's work, or with the next; one that has not begun
 * is held there, unless it is scheduled by hand.
 */
export function startedOnDay(task: Activity, day: Time, context: ScheduleCalendarContext): ActivityPatch {
  const workStart = context.snap(task, day);
  // The end of a phase is reached with the day's work, not before it.
  const start = task.type === 'finish-milestone' ? endOfWork(task, workStart, context) : workStart;
  if (task.status !== 'not-started') return inOrder(actualStartChange(context.schedule, task, start));
  return { start, finish: context.plannedFinish({ ...task, start }), ...heldAt(task, start) };
}

/** What a day given as its finish makes of a task: it lasts until that day's work is done. */
export function finishedOnDay(task: Activity, day: Time, context: ScheduleCalendarContext): ActivityPatch {
  const start = task.actualStart ?? task.start;
  if (start === null) throw new Error('Give the task a start first.');
  const finish = endOfWork(task, day, context);
  if (isMilestone(task)) return startedOnDay(task, utcDayStart(finish), context);
  const isUnderWay = task.status === 'in-progress';
  const from = context.remainingStart({ ...task, start });
  const done = isUnderWay ? hoursDone(task) : 0;
  const hours = finish > start ? context.hoursBetween(task, from, finish) : 0;
  if (hours <= 0) throw new Error(finish > start && isUnderWay ? tooEarly(from, context) : finishFirst);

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
  const time = day && hourOn(task, day, task.type === 'finish-milestone', context);
  return inOrder(actualStartChange(context.schedule, task, time));
}

/** What a day on which it was really done makes of a task; without one, it is still under way. */
export function actuallyFinished(task: Activity, day: Time | null, context: ScheduleCalendarContext): ActivityPatch {
  const time = day && hourOn(task, day, task.type !== 'milestone', context);
  return inOrder(actualFinishChange(context.schedule, task, time));
}

/** What a percent complete from 0 to 100 changes in a task. With nothing done, it has not begun. */
export function completedBy(task: Activity, percent: number, { statusDate }: ScheduleCalendarContext): ActivityPatch {
  return percent === 0 ? statusChange(task, 'not-started', null) : percentChange(task, percent, statusDate);
}

/**
 * When the whole duration of a task is over, counted from its actual or planned start. Pauses take their time too: what is
 * scheduled by hand keeps this finish.
 */
export function wholeFinish(task: Activity, context: ScheduleCalendarContext): Time | null {
  return context.plannedFinish({ ...task, status: 'not-started', remainingDurationHours: task.originalDurationHours });
}

const finishFirst = 'The finish must be after the start.';

function tooEarly(from: Time, { statusDate }: ScheduleCalendarContext): string {
  const limit = from === statusDate ? 'the status date' : 'what has been done';
  const date = formatWeekdayDateOrNA(from);
  return `What is left of the task is done after ${limit}, ${date}. If it has finished, type its Act. Finish.`;
}

/** When the work of a day ends. Where it goes on through midnight, the last minute still shows that day. */
function endOfWork(task: Activity, day: Time, context: ScheduleCalendarContext): Time {
  return Math.min(context.endOfDay(task, day), utcDayStart(day) + dayMs - minuteMs);
}

/** When a day's work begins or ends. What has happened on a free day did so at the usual hours. */
function hourOn(task: Activity, day: Time, isEnd: boolean, context: ScheduleCalendarContext): Time {
  if (isEnd) {
    const end = endOfWork(task, day, context);
    return end > day ? end : finishOn(day);
  }
  const start = context.snap(task, day);
  return start < day + dayMs ? start : startOn(day);
}

function inOrder(change: ActivityPatch | null): ActivityPatch {
  if (!change) throw new Error(finishFirst);
  return change;
}

function heldAt({ taskMode }: Activity, date: Time): ActivityPatch {
  return taskMode === 'manual' ? {} : { constraint: { type: 'start-on-or-after', date } };
}

/** A constraint that sets the finish would take the work back to its own date. */
function finishHeldAt({ constraint }: Activity, date: Time): ActivityPatch {
  const setsFinish = constraint && ['finish-on-or-after', 'finish-on', 'mandatory-finish'].includes(constraint.type);
  return setsFinish ? { constraint: { ...constraint, date } } : {};
}
