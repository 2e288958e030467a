/*
 * Ties the general cell cursor to the task sheet: rows and columns come from the sheet state, the
 * active cell and its edit live in sheetStore, and selecting goes through selectAt. The kind of
 * row decides which cells take typing and what is said where they do not.
 */
import { customFieldOf } from '../../core/tasks/sheet/columns';
import type { MspColumn } from '../../core/tasks/sheet/records';
import { projectStore } from '../../state/project-store';
import { sheetColumns, sheetContext, sheetRows } from '../../state/task-sheet';
import { cellCursor } from './cell-cursor';
import { selectAt } from './sheet-selection';
import { sheetStore } from './sheet-store';

/** The active cell of the task sheet. */
export const taskCursor = cellCursor({
  store: sheetStore,
  rows: sheetRows,
  keyOf: ({ key }) => key,
  blankRows: () => sheetStore.getState().blankRows,
  columns: sheetColumns,
  selected: () => projectStore.getState().selectedActivity,
  // Without extend the row replaces the selection and becomes the anchor from which a later
  // extended range runs.
  select: (position, extend) => selectAt(position, { range: extend, add: false }),
  isTypable: (row, column) => {
    if (!row) return column.key === 'name';
    if (row.kind === 'task') return takesTexts(column);
    return row.kind === 'wbs' && column.editSummary === true;
  },
  refusal: (row) => {
    if (!row) return 'Type the name of the new task first.';
    if (row.kind === 'task') return 'Nothing can be typed into this column.';
    return 'A summary task takes this from the tasks under it.';
  },
});

/** Whether the cells of tasks take texts. Custom fields that are worked out are only shown. */
export function takesTexts({ edit, udf }: MspColumn): boolean {
  // Only a column with a custom field needs the context here.
  const field = udf === undefined ? undefined : customFieldOf(sheetContext()!.s, udf);
  return edit !== undefined || field?.set !== undefined;
}
