import { dateAt, timeWritten } from '../../../basics/dates';
import { textOf } from '../../../basics/keyed-texts';
import { patchActivity } from '../../edits/change-activities';
import { allUserFields } from '../../edits/user-fields';
import type { Activity, ActivityPatch, Constraint } from '../../schedule/activity';
import { constraintOn, constraintRetyped, finishBy } from '../../schedule/day-edges';
import { findActivity, ownHoursPerDay } from '../../schedule/lookups';
import type { Schedule } from '../../schedule/schedule';
import { applyTaskCellEdit } from '../cells/cell-edits';
import { applyTaskField } from '../cells/custom-field';
import { parseDurationText } from '../texts/duration-text';
import { durationTypeForTaskType } from '../work/task-type';
import { withPredecessorRows } from './predecessor-rows';
import { withResourceRows } from './resource-rows';
import type { TaskForm } from './task-form';
import { withTypedCells } from './typed-cells';

/**
 * The project with what was changed in the form of a task since it opened. All else stays as it is stored, as a form says
 * less than that. Throws the sentence of the first field that cannot be taken.
 */
export function applyTaskForm(schedule: Schedule, taskId: string, opened: TaskForm, edited: TaskForm): Schedule {
  const task = findActivity(schedule.activities, taskId);
  if (!task) return schedule;
  const typed = withTypedFields(schedule, task, opened, edited);
  const whole = patchActivity(typed, taskId, changedFields(schedule, task, opened, edited));
  const linked = withPredecessorRows(whole, taskId, opened.predecessors, edited.predecessors);
  return withResourceRows(linked, taskId, opened.resources, edited.resources);
}

/** The fields that are cells of the sheet too, by the rules of these. */
function withTypedFields(schedule: Schedule, task: Activity, opened: TaskForm, edited: TaskForm): Schedule {
  const { id: taskId } = task;
  const duration = durationToType(opened, edited, ownHoursPerDay(schedule, task));
  const isTyped = duration !== opened.duration;
  const cells = {
    ...edited,
    duration: isTyped ? duration.trimEnd().replace(/\?$/, '') + (edited.estimated ? '?' : '') : duration,
  };
  // The mode comes before the dates: a new start is a constraint only for a task that is scheduled automatically.
  let result = withTypedCells(schedule, taskId, opened, cells, [
    'name',
    'duration',
    'mode',
    'start',
    'finish',
    'percent',
  ]);
  if (edited.priority !== opened.priority) result = applyTaskCellEdit(result, taskId, 'priority', edited.priority);
  for (const { name } of allUserFields(schedule)) {
    const text = textOf(edited.userFields, name);
    if (text !== textOf(opened.userFields, name)) result = applyTaskField(result, taskId, name, text);
  }
  return result;
}

/** A task becomes a milestone by losing its duration, and is none any more once it has one. */
function durationToType(opened: TaskForm, edited: TaskForm, hpd: number): string {
  if (edited.isMilestone) return opened.isMilestone ? opened.duration : '0d';
  const isStillNone = opened.isMilestone && parseDurationText(edited.duration, hpd)?.hours === 0;
  return isStillNone ? '1d' : edited.duration;
}

function changedFields(schedule: Schedule, task: Activity, opened: TaskForm, edited: TaskForm): ActivityPatch {
  const isChanged = (field: keyof TaskForm) => edited[field] !== opened[field];
  const patch: ActivityPatch = {};
  for (const flag of ['estimated', 'inactive', 'hideBar', 'onTimeline', 'effortDriven'] as const) {
    if (isChanged(flag)) patch[flag] = edited[flag];
  }
  if (isChanged('constraintType') || isChanged('constraintDate')) {
    patch.constraint = constraintOf(schedule, task, edited, isChanged('constraintDate'));
  }
  if (isChanged('deadline')) {
    const { deadline } = edited;
    patch.deadline = deadline && timeWritten(dateAt(deadline), (day) => finishBy(schedule, day, task));
  }
  if (isChanged('taskType')) patch.durationType = durationTypeForTaskType(edited.taskType);
  if (isChanged('calendarId')) patch.calendarId = edited.calendarId || null;
  if (isChanged('isPhysical')) patch.pctType = edited.isPhysical ? 'physical' : 'duration';
  if (isChanged('notes')) patch.notes = edited.notes || undefined;
  return patch;
}

function constraintOf(
  schedule: Schedule,
  task: Activity,
  { constraintType: type, constraintDate: date }: TaskForm,
  isNewDay: boolean,
): Constraint | null {
  if (type === 'asap') return null;
  if (type === 'as-late-as-possible') return { type, date: null };
  if (date === null) throw new Error('Enter a date for the constraint.');
  return isNewDay || !task.constraint
    ? { type, date: timeWritten(dateAt(date), (day) => constraintOn(schedule, type, day, task)) }
    : constraintRetyped(schedule, task, type, task.constraint);
}
