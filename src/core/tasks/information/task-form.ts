/*
 * Turns a stored task into the plain values that a form can show and edit, and defines their
 * shape. Texts are rounded and missing settings get defaults, so a form holds less than the task
 * does. Saving therefore compares an edited form with the one that was opened and writes just the
 * differences. The rows of predecessors and resources are built by their own modules and carry
 * ids, by which they are matched again on saving.
 */
import { type Time, utcDayStart } from '../../../basics/time';
import { type Activity, type ConstraintType, isMilestone } from '../../schedule/activity';
import { constraintOn, dayOrTime, finishBy } from '../../schedule/day-edges';
import { ownHoursPerDay } from '../../schedule/lookups';
import type { Schedule } from '../../schedule/schedule';
import { taskHours } from '../dates/task-hours';
import { formatDurationText } from '../texts/duration-text';
import { type TaskType, taskTypeOf } from '../work/task-type';
import { type PredecessorRow, predecessorRows } from './predecessor-rows';
import { type ResourceRow, resourceRows } from './resource-rows';

/** All that is known of a task, as a form shows it. Dates are the starts of their days, or times that were typed. */
export interface TaskForm {
  name: string;
  /**
   * Without the mark of an estimate, which is kept in the next field; saving joins the two again
   * when a new duration is typed.
   */
  duration: string;
  estimated: boolean;
  percent: string;
  priority: string;
  mode: 'manual' | 'auto';
  inactive: boolean;
  hideBar: boolean;
  onTimeline: boolean;
  start: Time | null;
  finish: Time | null;
  deadline: Time | null;
  /** "asap" stands for none. */
  constraintType: ConstraintType | 'asap';
  /**
   * Null without a constraint. Saving a changed constraint throws if this is null, unless the type
   * is "asap" or "as-late-as-possible", which need no date.
   */
  constraintDate: Time | null;
  taskType: TaskType;
  effortDriven: boolean;
  /** Empty: that of the project. */
  calendarId: string;
  isPhysical: boolean;
  /**
   * On saving, ticking this makes the duration "0d", and clearing it while the duration is still
   * zero makes it "1d".
   */
  isMilestone: boolean;
  notes: string;
  /**
   * May be the very record stored in the task, so an edit has to make a new one instead of writing
   * into it.
   */
  userFields: Record<string, string>;
  predecessors: readonly PredecessorRow[];
  resources: readonly ResourceRow[];
}

/** The form of a task as it is now. */
export function taskFormOf(schedule: Schedule, task: Activity): TaskForm {
  return {
    name: task.name,
    duration: formatDurationText(taskHours(task), ownHoursPerDay(schedule, task), { elapsed: task.elapsed }),
    estimated: task.estimated ?? false,
    percent: String(Math.round(task.percentComplete)),
    priority: String(task.priority ?? 500),
    mode: task.taskMode ?? 'auto',
    inactive: task.inactive ?? false,
    hideBar: task.hideBar ?? false,
    onTimeline: task.onTimeline ?? false,
    start: dayOf(task.start),
    finish: dayOf(task.finish),
    deadline: dayOrTime(task.deadline, (day) => finishBy(schedule, day, task)),
    constraintType: task.constraint?.type ?? 'asap',
    constraintDate: dayOrTime(task.constraint?.date, (day) => constraintOn(schedule, task.constraint!.type, day, task)),
    taskType: taskTypeOf(task),
    effortDriven: task.effortDriven ?? false,
    calendarId: task.calendarId ?? '',
    isPhysical: task.pctType === 'physical',
    isMilestone: isMilestone(task),
    notes: task.notes ?? '',
    userFields: task.userFields ?? {},
    predecessors: predecessorRows(schedule, task.id),
    resources: resourceRows(schedule, task.id),
  };
}

function dayOf(time: Time | null | undefined): Time | null {
  // A finish at 17:00 on 13 March becomes the start of 13 March, not of the day after.
  return time == null ? null : utcDayStart(time);
}
