import { timeWritten, type WrittenDate } from '../../../basics/dates';
import type { Time } from '../../../basics/time';
import { patchActivity, withPatch } from '../../edits/change-activities';
import { withRestTold } from '../../edits/earlier-plan';
import { followsFrom } from '../../engine/efforts';
import { repeatsDate } from '../../fields/sheet-values';
import {
  type Activity,
  type ActivityPatch,
  type ActivityType,
  hoursDone,
  hoursPerWorkDay,
  isMilestone,
} from '../../schedule/activity';
import { linksInto, linksOutOf } from '../../schedule/activity-records';
import { endsWork } from '../../schedule/day-edges';
import { findActivity, isFromP6, ownHoursPerDay } from '../../schedule/lookups';
import { ownDataDate, ownProject, waitsForDataDate } from '../../schedule/own-project';
import type { Schedule } from '../../schedule/schedule';
import { type ScheduleCalendarContext, scheduleCalendarContext } from '../dates/calendar-context';
import { doneTo, finishedAt, startedAt, told, wholeFinish } from '../dates/task-dates';
import { hoursLeft, taskHours } from '../dates/task-hours';
import { type ParsedDuration, typedHours } from '../texts/duration-text';
import { recalculateAssignmentWork, recalculateWorkDone } from '../work/recalculated-work';
import { applyResourceNames } from '../work/task-assignments';
import { isDateKey, timeIn, timesOnDay } from './date-cells';
import { applyPredecessorText } from './predecessors';
import { shownTexts, type TaskEditKey, type TaskFieldKey } from './shown-texts';
import { durationIn, isNoDate, percentIn, priorityIn, writtenDateIn } from './typed-values';

/**
 * What a text typed into a cell of a task makes of the project; the very same one when the cell says so already. Throws a
 * sentence when it cannot be taken. An edit of many tasks gives the project before it, whose plan is worked out only once and
 * whose rows have the numbers that are typed.
 */
export function applyTaskCellEdit(
  schedule: Schedule,
  taskId: string,
  key: TaskEditKey,
  text: string,
  before = schedule,
): Schedule {
  const task = findActivity(schedule.activities, taskId);
  if (!task) return schedule;
  if (key === 'pred') return applyPredecessorText(schedule, taskId, text, before);
  if (key === 'res') return applyResourceNames(schedule, taskId, text);
  const context = scheduleCalendarContext(before);
  const shown = shownTexts[key](task, ownHoursPerDay(before, task));
  if (text === shown || (shown === 'NA' && isDateKey(key) && isNoDate(text))) return schedule;
  if (key === 'start' || key === 'finish') return applyTaskDate(schedule, taskId, key, writtenDateIn(text));
  if (key === 'duration' || key === 'remDuration') refuseToSpan(schedule, task, 'finish');
  return withTaskChange(schedule, task, rules[key](task, text, context), key === 'remDuration');
}

/**
 * Whether a text from a spreadsheet only repeats what a cell of a task holds. A date, which may have been written anew there, is
 * also given as it is typed here. Throws a sentence when the text cannot be taken.
 */
export function repeatsTaskCell(
  schedule: Schedule,
  task: Activity,
  key: TaskEditKey,
  text: string,
  date: string,
): boolean {
  if (key === 'pred' || key === 'res') return applyTaskCellEdit(schedule, task.id, key, text) === schedule;
  if (text === shownTexts[key](task, ownHoursPerDay(schedule, task))) return true;
  if (isDateKey(key)) return task[key] != null && repeatsDate(task[key], date);
  return withPatch(task, rules[key](task, text, scheduleCalendarContext(schedule))) === task;
}

/** What a day, or with its clock a time, given as the start or the finish makes of it, by the rules of the same cells. */
export function applyTaskDate(
  schedule: Schedule,
  taskId: string,
  key: 'start' | 'finish',
  date: WrittenDate,
): Schedule {
  const task = findActivity(schedule.activities, taskId);
  if (!task) return schedule;
  const hasHappened = key === 'start' ? task.status !== 'not-started' : task.status === 'complete';
  if (!hasHappened) refuseToSpan(schedule, task, key);
  const context = scheduleCalendarContext(schedule);
  const dated = { ...task, type: typeWhenDated(schedule, task, key, date) };
  const time = timeWritten(date, (day) => timesOnDay[key](dated, day, context));
  const change = (key === 'start' ? startedAt : finishedAt)(dated, time, context);
  return withTaskChange(schedule, task, { ...change, type: dated.type }, key === 'finish');
}

/**
 * A start that is given for a milestone is when the next work begins, whatever led to it. At an hour at which work ends, it
 * is reached with that. In P6, its type says which end it is.
 */
function typeWhenDated(schedule: Schedule, task: Activity, key: 'start' | 'finish', date: WrittenDate): ActivityType {
  const { type, status } = task;
  if (!isMilestone(task) || status !== 'not-started' || isFromP6(ownProject(schedule, task))) return type;
  if (date.clock !== null && endsWork(schedule, task, date.day + date.clock)) return 'finish-milestone';
  return key === 'start' ? 'milestone' : type;
}

/**
 * Throws where scheduling stretches a task over others, so that a date or a duration of its own would be lost. Without links
 * that tell its end, a level of effort keeps its duration.
 */
function refuseToSpan(schedule: Schedule, { id, type }: Activity, key: 'start' | 'finish'): void {
  const links = type === 'loe' ? [...linksInto(schedule, id), ...linksOutOf(schedule, id)] : [];
  const isLinked = links.some((link) => key === 'start' || followsFrom(link, id).own === key);
  if (isLinked || type === 'wbs-summary') throw new Error('This task takes its dates from other tasks.');
}

/** The work of its resources follows the duration of a task, also where that follows from what is left. */
function withTaskChange(schedule: Schedule, task: Activity, patch: ActivityPatch, isRestTold = false): Schedule {
  const patched = patchActivity(schedule, task.id, patch);
  if (patched === schedule || patch.originalDurationHours === undefined) return patched;
  const changed = isRestTold ? withRestTold(patched, task) : patched;
  const isDone = (patch.status ?? task.status) === 'complete';
  return isDone ? recalculateWorkDone(changed, task) : recalculateAssignmentWork(changed, task.id, taskHours(task));
}

type TaskRule = (task: Activity, text: string, context: ScheduleCalendarContext) => ActivityPatch;

const rules: Record<Exclude<TaskFieldKey, 'start' | 'finish'>, TaskRule> = {
  name: ({ name }, text) => ({ name: text.trim() || name }),
  duration: (task, text, context) => lasting(task, durationIn(text, ownHoursPerDay(context.schedule, task)), context),
  pct: (task, text, context) => doneTo(task, percentIn(text), context),
  mode: (_task, text) => ({ taskMode: /man/i.test(text) ? 'manual' : 'auto' }),
  actualStart: (task, text, context) => told(task, { begunAt: timeIn(task, 'actualStart', text, context) }, context),
  actualFinish: (task, text, context) => told(task, { doneAt: timeIn(task, 'actualFinish', text, context) }, context),
  remDuration: (task, text, context) => {
    // Whether it passes or is worked off, its duration alone says.
    const hpd = ownHoursPerDay(context.schedule, task);
    const { hours } = durationIn(text, hoursPerWorkDay(task, hpd));
    if (task.status === 'complete' && hours > 0) {
      throw new Error('Nothing is left to do on a complete task. Lower its % Complete first.');
    }
    // A milestone that takes time is a task.
    if (isMilestone(task) && hours > 0) return lasting(task, { hours, elapsed: false, estimated: false }, context);
    const left = typedHours(hours, hoursLeft(task), hpd, { elapsed: task.elapsed });
    const isDone = left === 0 && task.status === 'in-progress' && taskHours(task) > 0;
    if (!isDone) return told(task, { hoursLeft: left }, context);
    return { ...told(task, { doneAt: endOfWork(task, context) }, context), originalDurationHours: hoursDone(task) };
  },
  deadline: (task, text, context) => ({ deadline: timeIn(task, 'deadline', text, context) }),
  priority: (_task, text) => ({ priority: priorityIn(text) }),
  notes: (_task, text) => ({ notes: text || undefined }),
};

/**
 * When a task under way was done if nothing is left of it: by the status date, or when the work ended that was recorded ahead
 * of that.
 */
function endOfWork(task: Activity, context: ScheduleCalendarContext): Time | null {
  const { schedule, workEnd } = context;
  const start = task.actualStart ?? task.start;
  if (start === null) return null;
  const done = hoursDone(task);
  const splits = (task.splits ?? []).filter(({ at }) => at < done);
  const end = wholeFinish({ ...task, start, splits, originalDurationHours: done }, context) ?? start;
  const statusDate = waitsForDataDate(schedule, task) ? ownDataDate(schedule, task) : null;
  return statusDate === null ? end : Math.max(end, workEnd(task, statusDate));
}

/** What a duration makes of a task. Without any it is a milestone, and a milestone that takes time is a task. */
function lasting(task: Activity, duration: ParsedDuration, context: ScheduleCalendarContext): ActivityPatch {
  const elapsed = duration.elapsed && duration.hours > 0;
  const isOfSameKind = elapsed === Boolean(task.elapsed);
  const hpd = ownHoursPerDay(context.schedule, task);
  const hours = isOfSameKind ? typedHours(duration.hours, taskHours(task), hpd, task) : duration.hours;
  const type: ActivityType = isMilestone(task) === (hours === 0) ? task.type : hours === 0 ? 'milestone' : 'task';
  const estimate = duration.estimated === Boolean(task.estimated) ? {} : { estimated: duration.estimated };
  if (isOfSameKind && hours === taskHours(task) && type === task.type) return estimate;

  const remainingDurationHours = task.status === 'complete' ? 0 : Math.max(0, hours - hoursDone(task));
  // A task that takes no longer than what is done of it is done.
  const isComplete = task.status === 'complete' || (hours > 0 && remainingDurationHours === 0);
  // A milestone under way stands at the status date, but a task begins where it really began.
  const length = {
    type,
    start: task.actualStart ?? task.start,
    originalDurationHours: hours,
    remainingDurationHours,
    ...(!isOfSameKind && { elapsed }),
  };
  const finish = wholeFinish({ ...task, ...length }, context);
  // What has happened is not scheduled, so the finish would go back to the actual one.
  const done = { status: 'complete', percentComplete: 100, actualFinish: finish } as const;
  return { ...estimate, ...length, finish, ...(isComplete && done) };
}
