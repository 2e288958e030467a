import { type Time, wallClockNow } from '../../basics/time';
import { changeWbsElement } from '../../core/edits/wbs';
import type { Schedule } from '../../core/schedule/schedule';
import { applyTaskCellEdit, applyTaskDate } from '../../core/tasks/cells/cell-edits';
import { applyTaskField } from '../../core/tasks/cells/custom-field';
import { type PastedRow, withPastedRows } from '../../core/tasks/cells/pasted-rows';
import type { TaskEditKey } from '../../core/tasks/cells/shown-texts';
import { withTasksEdited, withTaskText } from '../../core/tasks/cells/task-texts';
import { applyShortForm, type ShortTaskForm } from '../../core/tasks/information/short-form';
import type { MspColumn } from '../../core/tasks/sheet/records';
import { projectStore } from '../../state/project-store';
import { rowAbove } from '../../state/task-selection';
import { commitSchedule } from '../commit-schedule';
import { reasonOf } from '../run-schedule';

/**
 * Takes a text that was typed into a cell of a task, as one undo step. When it is refused, the status line says why; the
 * result is the same sentence.
 */
export function editTaskCell(taskId: string, key: TaskEditKey, text: string): string | null {
  return refusalOf((schedule) => applyTaskCellEdit(schedule, taskId, key, text), `Edit ${key}`);
}

/** The same for one text that goes into the cells of several tasks, or none of them. */
export function fillTaskCells(taskIds: readonly string[], column: MspColumn, text: string): string | null {
  const fill = (before: Schedule) =>
    withTasksEdited(before, new Set(taskIds), column.edit, (project) =>
      taskIds.reduce((schedule, id) => withTaskText(schedule, id, column, text, before), project),
    );
  return refusalOf(fill, 'Fill Down');
}

/** The same for cells from a spreadsheet, which go into a block of the sheet. Names below its last row are new tasks. */
export function pasteTaskCells(rows: readonly PastedRow[], columns: readonly (MspColumn | null)[]): string | null {
  const newRows = { lastRow: rowAbove(null), now: wallClockNow() };
  return refusalOf((schedule) => withPastedRows(schedule, rows, columns, newRows), 'Paste cells');
}

/** The same for a day to which the start or the finish of a task was moved. */
export function editTaskDate(taskId: string, key: 'start' | 'finish', day: Time): string | null {
  return refusalOf((schedule) => applyTaskDate(schedule, taskId, key, { day, clock: null }), `Edit ${key}`);
}

/** The same for the text of a custom field. */
export function editTaskField(taskId: string, field: string, text: string): string | null {
  return refusalOf((schedule) => applyTaskField(schedule, taskId, field, text), `Edit ${field}`);
}

/** The same for what was changed in the form below the views. It is an undo step also when that is nothing. */
export function saveShortForm(taskId: string, filled: ShortTaskForm, edited: ShortTaskForm): string | null {
  return refusalOf((schedule) => ({ ...applyShortForm(schedule, taskId, filled, edited) }), 'Task Form');
}

/** Gives a summary task another name. */
export function renameSummaryTask(wbsId: string, text: string): void {
  const name = text.trim();
  if (name === '') return;
  commitSchedule((schedule) => changeWbsElement(schedule, wbsId, { name }), 'Rename summary task');
}

/** Why a text was last refused. */
let refusal = '';

/** Takes what was typed into a cell as one undo step. Null, or why it was refused, which the status line then says too. */
export function refusalOf(change: (schedule: Schedule) => Schedule, label: string): string | null {
  const { schedule, commit, status, setStatus } = projectStore.getState();
  if (!schedule) return null;
  try {
    const changed = change(schedule);
    // The planner has put it right, or has gone on.
    if (status === refusal) setStatus('');
    commit(changed, label);
    return null;
  } catch (error) {
    refusal = reasonOf(error);
    setStatus(refusal);
    return refusal;
  }
}
