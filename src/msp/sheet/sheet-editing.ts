import { textOf } from '../../basics/keyed-texts';
import { editTaskCell, editTaskField, fillTaskCells, renameSummaryTask } from '../../commands/tasks/edit-cell';
import { newTaskFromBlankRow } from '../../commands/tasks/insert-and-delete';
import { formatNumber } from '../../core/fields/display';
import type { Schedule } from '../../core/schedule/schedule';
import { textForOthers } from '../../core/tasks/cells/date-cells';
import { mostEdited } from '../../core/tasks/cells/pasted-rows';
import type { MspColumn, MspSheetContext, MspSheetRow } from '../../core/tasks/sheet/records';
import { projectStore } from '../../state/project-store';
import { sheetColumns, sheetContext, sheetRows } from '../../state/task-sheet';
import { takesTexts, taskCursor } from './task-cursor';

/** Gives the other selected tasks what the uppermost has in the column of the active cell. */
export function fillDown(): void {
  const { schedule, setStatus, selectedActivities } = projectStore.getState();
  const [first, ...others] = sheetRows().filter(({ kind, id }) => kind === 'task' && selectedActivities.has(id!));
  const column: MspColumn | undefined = sheetColumns()[taskCursor.columnPlace()];
  if (others.length === 0) setStatus('Select a task and those below it that are to get the same.');
  else if (!column || !takesTexts(column)) setStatus('Nothing can be typed into this column.');
  else if (others.length > mostEdited) setStatus(`Fill at most ${formatNumber(mostEdited)} tasks at once.`);
  else {
    const ids = others.map(({ id }) => id!);
    fillTaskCells(ids, column, textToFill(first, column, schedule!));
  }
}

/** What a task has in a column, as it is typed to give others the same. Custom fields may hold more than they show. */
function textToFill(row: MspSheetRow, column: MspColumn, schedule: Schedule): string {
  const { edit, udf } = column;
  if (udf !== undefined) return textOf(row.a?.userFields, udf);
  const shown = editorText(row, column, sheetContext()!);
  return edit && row.a ? textForOthers(schedule, row.a, edit, shown) : shown;
}

/** What the editor of a cell opens with. */
export function editorText(row: MspSheetRow | undefined, column: MspColumn, context: MspSheetContext): string {
  const text = heldText(row, column, context);
  return text === 'NA' ? '' : text;
}

/** Takes what was typed into a cell. False when it cannot be taken; the status line then says why. */
export function takeCellText(
  row: MspSheetRow | undefined,
  column: MspColumn,
  text: string,
  context: MspSheetContext,
): boolean {
  if (text === heldText(row, column, context)) return true;
  if (!row) return text.trim() === '' || newTaskFromBlankRow(text) !== null;
  if (row.kind === 'wbs') renameSummaryTask(row.id!, text);
  else if (column.udf !== undefined) return editTaskField(row.id!, column.udf, text) === null;
  else return editTaskCell(row.id!, column.edit!, text) === null;
  return true;
}

/** The sheet shows notes without their paragraphs, which must not be lost for it. */
function heldText(row: MspSheetRow | undefined, column: MspColumn, context: MspSheetContext): string {
  if (!row) return '';
  return column.key === 'notes' ? (row.a?.notes ?? '') : column.text(row, context);
}
