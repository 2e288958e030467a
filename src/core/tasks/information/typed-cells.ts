import { dateAt } from '../../../basics/dates';
import { withSettledProgress } from '../../edits/settled-progress';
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
    const typed = withField(result, taskId, field, edited);
    // A percentage is one of the work that goes with the duration beside it.
    result = withSettledProgress(result, typed);
  }
  return result;
}

function withField(schedule: Schedule, taskId: string, field: keyof TaskCells, edited: TaskCells): Schedule {
  if (field !== 'start' && field !== 'finish')
    return applyTaskCellEdit(schedule, taskId, field === 'percent' ? 'pct' : field, edited[field]);
  const time = edited[field];
  return time === null ? schedule : applyTaskDate(schedule, taskId, field, dateAt(time));
}
