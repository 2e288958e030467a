import { editTaskCell, editTaskField, fillTaskCells, renameSummaryTask } from '../../commands/tasks/edit-cell';
import { newTaskFromBlankRow } from '../../commands/tasks/insert-and-delete';
import { formatNumber } from '../../core/fields/display';
import { customFieldOf, recordOfRow } from '../../core/tasks/sheet/columns';
import type { MspColumn, MspSheetContext, MspSheetRow } from '../../core/tasks/sheet/records';
import { projectStore } from '../../state/project-store';
import { sheetColumns, sheetContext, sheetRows } from '../../state/task-sheet';
import { positionOf, rowAt } from './sheet-places';
import { sheetStore } from './sheet-store';

/** Opens the editor of the active cell; false where nothing can be typed. */
export function startEditing(editing: { begun?: string; caret?: 'end' } = {}): boolean {
  const { active } = sheetStore.getState();
  if (!active || positionOf(active.place) === undefined) return false;
  const column = sheetColumns().find(({ key }) => key === active.column);
  if (!column || !isTypable(rowAt(active.place), column)) return false;
  sheetStore.setState({ editing });
  return true;
}

/** The same for what is typed: the status line says why it is lost. */
export function startTyping(editing: { begun?: string; caret?: 'end' }): void {
  if (startEditing(editing)) return;
  const { active } = sheetStore.getState();
  const row = active ? rowAt(active.place) : undefined;
  const why = !row
    ? 'Type the name of the new task first.'
    : row.kind === 'task'
      ? 'Nothing can be typed into this column.'
      : 'A summary task takes this from the tasks under it.';
  projectStore.getState().setStatus(why);
}

/** Gives the other selected tasks what the uppermost has in the column of the active cell. */
export function fillDown(): void {
  const { setStatus, selectedActivities } = projectStore.getState();
  const [first, ...others] = sheetRows().filter(({ kind, id }) => kind === 'task' && selectedActivities.has(id!));
  const column = sheetColumns().find(({ key }) => key === sheetStore.getState().active?.column);
  if (others.length === 0) setStatus('Select a task and those below it that are to get the same.');
  else if (!column || !isTypable(first, column)) setStatus('Nothing can be typed into this column.');
  else if (others.length > mostFilled) setStatus(`Fill at most ${formatNumber(mostFilled)} tasks at once.`);
  else {
    const ids = others.map(({ id }) => id!);
    fillTaskCells(ids, column, editorText(first, column, sheetContext()!));
  }
}

/** Each is an edit of its own, which takes time in a large project. */
const mostFilled = 1000;

/** Below the last row, only the names of new tasks are typed; custom fields that are worked out are only shown. */
export function isTypable(row: MspSheetRow | undefined, { key, edit, editSummary, udf }: MspColumn): boolean {
  if (!row) return key === 'name';
  const field = udf === undefined ? undefined : customFieldOf(sheetContext()!.s, udf);
  if (row.kind === 'task') return edit !== undefined || field?.set !== undefined;
  return row.kind === 'wbs' && editSummary === true;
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
  if (!row) return text.trim() === '' || newTaskFromBlankRow(text, lastRecord()) !== null;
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

function lastRecord() {
  const last = sheetRows().at(-1);
  return last ? recordOfRow(last) : null;
}
