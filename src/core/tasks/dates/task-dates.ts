import { roundTo } from '../../../basics/numbers';
import { dayMs, type Time, utcDayStart } from '../../../basics/time';
import { workdayBefore } from '../../calendar/shifts';
import { heldFrom } from '../../edits/bar-edits';
import { type Fact, recorded } from '../../edits/progress';
import { type Activity, type ActivityPatch, hoursDone, isMilestone } from '../../schedule/activity';
import { finishOn, startOn } from '../../schedule/day-edges';
import { activityCalendar } from '../../schedule/lookups';
import { withoutPauses } from '../../schedule/rest';
import { formatWeekdayDateOrNA } from '../texts/date-text';
import type { ScheduleCalendarContext } from './calendar-context';

type End = 'start' | 'finish';

/** When a task really began or ended of which only the day is known. The type of a milestone says at which end of it that was. */
export function happenedOn(task: Activity, end: End, day: Time, { schedule }: ScheduleCalendarContext): Time {
  const isAtFinish = isMilestone(task) ? task.type === 'finish-milestone' : end === 'finish';
  return (isAtFinish ? finishOn : startOn)(schedule, day, task);
}

/** When it is to do so. A milestone is planned for a working day: from a start on the next one, up to a finish the last one. */
export function plannedOn(task: Activity, end: End, day: Time, context: ScheduleCalendarContext): Time {
  if (!isMilestone(task)) return happenedOn(task, end, day, context);
  const workday = end === 'start' ? context.snap(task, utcDayStart(day)) : lastWorkday(task, day, context);
  return happenedOn(task, end, workday, context);
}

/** The last day up to another one on which a milestone can stand: with the end of a shift, or else with the start of one. */
function lastWorkday(task: Activity, day: Time, { schedule, workEnd }: ScheduleCalendarContext): Time {
  if (task.type !== 'finish-milestone') return workdayBefore(activityCalendar(schedule, task), day + dayMs);
  // Midnight ends the day before.
  return workEnd(task, finishOn(schedule, day, task)) - 1;
}

/** What a time given as its start makes of a task, which begins with the work that comes next. */
export function startedAt(task: Activity, time: Time, context: ScheduleCalendarContext): ActivityPatch {
  if (task.status === 'not-started') return heldFrom(context.schedule, task, time);
  // A milestone may have been reached with the day's work.
  const isEnd = isMilestone(task) && context.workEnd(task, time) === time;
  return told(task, { begunAt: isEnd ? time : context.snap(task, time) }, context);
}

/** What a time given as its finish makes of a task: it lasts until the work before that is done. */
export function finishedAt(task: Activity, time: Time, context: ScheduleCalendarContext): ActivityPatch {
  const start = task.actualStart ?? task.start;
  if (start === null) throw new Error('Give the task a start first.');
  if (isMilestone(task)) return startedAt(task, time, context);
  const finish = context.workEnd(task, time);
  const isUnderWay = task.status === 'in-progress';
  const from = context.restStart({ ...task, start });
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

/** What a fact makes of a task. Throws the sentence why it cannot be so. */
export function told(task: Activity, fact: Fact, { schedule }: ScheduleCalendarContext): ActivityPatch {
  const patch = recorded(schedule, task, fact);
  if (typeof patch === 'string') throw new Error(patch);
  return patch;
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

/** A constraint that sets the finish would take the work back to its own date. */
function finishHeldAt({ constraint }: Activity, date: Time): ActivityPatch {
  const setsFinish = constraint && ['finish-on-or-after', 'finish-on', 'mandatory-finish'].includes(constraint.type);
  return setsFinish ? { constraint: { ...constraint, date } } : {};
}
