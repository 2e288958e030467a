import { patchActivity } from '../../edits/change-activities';
import type { Activity } from '../../schedule/activity';
import { ownHoursPerDay } from '../../schedule/lookups';
import type { Schedule } from '../../schedule/schedule';
import { shownTexts } from '../cells/shown-texts';
import { durationTypeForTaskType } from '../work/task-type';
import { type TaskForm, taskFormOf } from './task-form';
import { type TaskCells, withTypedCells } from './typed-cells';

/** What the form below the views shows of a task. The duration reads as in the sheet, with the mark of an estimate. */
export type ShortTaskForm = TaskCells & Pick<TaskForm, 'taskType'>;

export function shortFormOf(schedule: Schedule, task: Activity): ShortTaskForm {
  const { name, mode, start, finish, percent, taskType } = taskFormOf(schedule, task);
  const duration = shownTexts.duration(task, ownHoursPerDay(schedule, task));
  return { name, duration, mode, start, finish, percent, taskType };
}

/**
 * The project with what was changed in that form since it was filled. The mode and the type come first, as they decide what
 * the other fields do. Throws the sentence of the first field that cannot be taken.
 */
export function applyShortForm(
  schedule: Schedule,
  taskId: string,
  filled: ShortTaskForm,
  edited: ShortTaskForm,
): Schedule {
  const { taskType } = edited;
  const isTypeChosen = taskType !== filled.taskType;
  const typed = isTypeChosen
    ? patchActivity(schedule, taskId, { durationType: durationTypeForTaskType(taskType) })
    : schedule;
  return withTypedCells(typed, taskId, filled, edited, ['mode', 'name', 'duration', 'start', 'finish', 'percent']);
}
