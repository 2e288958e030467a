import { roundTo } from '../../../basics/numbers';
import { dayMs, latest, type Time, utcDayStart } from '../../../basics/time';
import { workdayBefore } from '../../calendar/shifts';
import { workHoursBetween } from '../../calendar/work-time';
import { heldFrom } from '../../edits/bar-edits';
import { type Fact, finishFirst, recorded } from '../../edits/progress';
import { type Activity, type ActivityPatch, hoursDone, isMilestone } from '../../schedule/activity';
import { assignmentsOf } from '../../schedule/activity-records';
import { finishOn, startOn } from '../../schedule/day-edges';
import { activityCalendar } from '../../schedule/lookups';
import { ownDataDate, ownProject, statusDateOf } from '../../schedule/own-project';
import { endOfWorkDone, restOf, withoutPauses } from '../../schedule/rest';
import type { Schedule } from '../../schedule/schedule';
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
  if (task.status === 'complete') return told(task, { doneAt: finish }, context);
  const change = finish > start ? told(task, { endsAt: finish }, context) : null;
  if (change?.remainingDurationHours) return { ...change, finish, ...finishHeldAt(task, finish) };
  const isUnderWay = change !== null && task.status === 'in-progress';
  throw new Error(
    isUnderWay ? tooEarly(restOf(context.schedule, { ...task, start }).from, task, context) : finishFirst,
  );
}

/**
 * What a fact makes of a task, whose duration is what has been done and what is left of it: it changes with either. Throws the
 * sentence why it cannot be so.
 */
export function told(task: Activity, fact: Fact, { schedule }: ScheduleCalendarContext): ActivityPatch {
  const patch = recorded(schedule, task, fact);
  if (typeof patch === 'string') throw new Error(patch);
  const hours = isMilestone(task) ? null : hoursTold(schedule, task, fact, patch);
  if (hours === null || hours === task.originalDurationHours) return patch;
  return { ...patch, originalDurationHours: hours, ...(task.estimated && { estimated: false }) };
}

/** The same of a percentage that is done. With nothing done, a task has not begun. */
export function doneTo(task: Activity, percent: number, context: ScheduleCalendarContext): ActivityPatch {
  return told(task, percent === 0 ? { begunAt: null } : { percent }, context);
}

/** The duration that a fact tells; null where it says nothing of that. */
function hoursTold(schedule: Schedule, task: Activity, fact: Fact, patch: ActivityPatch): number | null {
  if ('hoursLeft' in fact || 'endsAt' in fact) return hoursDone(task) + (patch.remainingDurationHours ?? 0);
  const isDated = 'begunAt' in fact || 'doneAt' in fact;
  if (!isDated || patch.status !== 'complete') return null;
  // On free days nobody knows how long it took.
  return hoursTaken(schedule, task, patch.actualStart!, patch.actualFinish!) || null;
}

/** The working hours that a task took from when to when it was done. Waiting and suspension did not make it any longer. */
function hoursTaken(schedule: Schedule, task: Activity, start: Time, finish: Time): number {
  const { status, actualStart, actualFinish, originalDurationHours } = task;
  const calendar = activityCalendar(schedule, task);
  const worked = (from: Time, to: Time, done = 0) =>
    done + withoutPauses(task, done, workHoursBetween(calendar, from, to));
  const whole = worked(start, finish);
  const wentOn = knownToGoOn(schedule, task, finish) ?? start;
  let hours = whole;
  if (status === 'in-progress') {
    const rest = restOf(schedule, { ...task, start });
    // A rest that a run has put off until later was done before that.
    const from = rest.from < finish ? rest.from : Math.max(wentOn, endOfWorkDone(schedule, task, start));
    const done = hoursDone(task);
    if (done > 0 && from < finish) hours = worked(from, finish, done);
  } else if (actualStart !== null && actualFinish !== null) {
    const before = originalDurationHours ?? 0;
    const longer = whole - worked(actualStart, actualFinish);
    // If it was done earlier, that takes away days on which it was worked on, and no waiting before them.
    const since = longer < 0 ? knownToGoOn(schedule, task, actualFinish) : null;
    const done = since === null ? 0 : before - worked(since, actualFinish);
    hours = done > 0 ? worked(wentOn, finish, done) : before + Math.max(0, longer);
  }
  return roundTo(Math.min(whole, hours), 2);
}

/** The last time before the finish of a task at which it is known to go on: a status date, or when it was resumed. */
function knownToGoOn(schedule: Schedule, task: Activity, finish: Time): Time | null {
  const project = ownProject(schedule, task);
  const marks = assignmentsOf(schedule, task.id).flatMap(({ workMarks = [] }) => workMarks.map(({ date }) => date));
  const times = [statusDateOf(project), statusDateOf(project.earlierPlan ?? {}), task.resumeDate ?? null, ...marks];
  return latest(times.filter((time) => time !== null && time < finish));
}

/**
 * When the whole duration of a task is over, counted from its actual or planned start. Pauses take their time too: what is
 * scheduled by hand keeps this finish.
 */
export function wholeFinish(task: Activity, context: ScheduleCalendarContext): Time | null {
  return context.plannedFinish({ ...task, status: 'not-started', remainingDurationHours: task.originalDurationHours });
}

function tooEarly(from: Time, task: Activity, { schedule }: ScheduleCalendarContext): string {
  const limit = from === ownDataDate(schedule, task) ? 'the status date' : 'what has been done';
  const date = formatWeekdayDateOrNA(from);
  return `What is left of the task is done after ${limit}, ${date}. If it has finished, type its Act. Finish.`;
}

/** A constraint that sets the finish would take the work back to its own date. */
function finishHeldAt({ constraint }: Activity, date: Time): ActivityPatch {
  const setsFinish = constraint && ['finish-on-or-after', 'finish-on', 'mandatory-finish'].includes(constraint.type);
  return setsFinish ? { constraint: { ...constraint, date } } : {};
}
