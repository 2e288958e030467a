import { textOf } from '../../basics/keyed-texts';
import { counted } from '../../basics/texts';
import {
  editTaskCell,
  editTaskField,
  fillTaskCells,
  pasteTaskCells,
  renameSummaryTask,
} from '../../commands/tasks/edit-cell';
import { newTaskFromBlankRow } from '../../commands/tasks/insert-and-delete';
import { pastedBlock } from '../../core/fields/cell-edits';
import { formatNumber } from '../../core/fields/display';
import type { Schedule } from '../../core/schedule/schedule';
import { textForOthers } from '../../core/tasks/cells/date-cells';
import type { PastedRow } from '../../core/tasks/cells/pasted-rows';
import { columnByKey, recordOfRow } from '../../core/tasks/sheet/columns';
import type { MspColumn, MspSheetContext, MspSheetRow } from '../../core/tasks/sheet/records';
import { projectStore } from '../../state/project-store';
import { sheetColumns, sheetContext, sheetRowOptions, sheetRows } from '../../state/task-sheet';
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

/** Puts cells from a spreadsheet into the sheet, from the active cell on. Names below the last row are new tasks. */
export function pasteIntoSheet(text: string): void {
  const { setStatus } = projectStore.getState();
  const position = taskCursor.position();
  const columns = sheetColumns();
  const first = taskCursor.columnPlace();
  const { titles, rows: block } = pastedBlock(text, columns, first);
  const typable = columns.slice(first).map((column) => (takesTexts(column) ? column : null));
  const rows = sheetRows();
  if (position === undefined || first < 0) setStatus('Click the cell where the pasted block should start.');
  else if (block.length > mostEdited) setStatus(`Paste at most ${formatNumber(mostEdited)} rows at once.`);
  else if (!block.some((texts) => texts.some((_, at) => typable[at])))
    setStatus('Nothing can be typed into this column.');
  else {
    const numbered = rowsByNumber(rows, titles);
    const pasted = block.map((texts, place): PastedRow => {
      const row = numbered ? numbered(texts) : rows.at(position + place);
      return { texts, into: row ? recordOfRow(row) : 'a new task' };
    });
    if (pasteTaskCells(pasted, typable) === null) setStatus(`Pasted ${counted(pasted.length, 'row')}.`);
  }
}

/**
 * Finds the row of a pasted line by its task ID; null where lines go into one row after the other. In groups they cannot:
 * headings stand between the tasks, and a task that is copied from one group comes with its rows in the others.
 */
function rowsByNumber(rows: readonly MspSheetRow[], titles: readonly string[]) {
  const { label, text } = columnByKey('id')!;
  const numberAt = titles.indexOf(label);
  if (numberAt < 0 || sheetRowOptions().group === 'none') return null;
  const context = sheetContext()!;
  const byNumber = new Map(rows.flatMap((row) => (row.id === null ? [] : [[text(row, context), row]])));
  return (texts: readonly string[]) => byNumber.get(texts[numberAt]);
}

/** Each is an edit of its own, which takes time in a large project. */
const mostEdited = 1000;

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
