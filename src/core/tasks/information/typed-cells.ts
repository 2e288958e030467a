import { dateAt } from '../../../basics/dates';
import type { Schedule } from '../../schedule/schedule';
import { applyTaskCellEdit, applyTaskDate } from '../cells/cell-edits';
import type { TaskForm } from './task-form';

/** The fields of every form of a task that are cells of the sheet too. */
export type TaskCells = Pick<TaskForm, 'name' | 'duration' | 'mode' | 'start' | 'finish' | 'percent'>;

/**
 * The project with those of some fields that were changed since a form opened, each typed into its cell in the order given.
 * An emptied date changes nothing. Throws the sentence of the first field that cannot be taken.
 */
export function withTypedCells(
  schedule: Schedule,
  taskId: string,
  opened: TaskCells,
  edited: TaskCells,
  fields: readonly (keyof TaskCells)[],
): Schedule {
  let result = schedule;
  for (const field of fields) {
    if (edited[field] === opened[field]) continue;
    if (field === 'start' || field === 'finish') {
      const time = edited[field];
      if (time !== null) result = applyTaskDate(result, taskId, field, dateAt(time));
    } else {
      result = applyTaskCellEdit(result, taskId, field === 'percent' ? 'pct' : field, edited[field]);
    }
  }
  return result;
}
