/*
 * Turns tab-separated text into cells of the schedule, beginning at the active one, as a single
 * commit. The text is cut into a block, and each of its lines is paired with the listed row at the
 * same distance from the active position. The new schedule is worked out in full before it is
 * committed. Without a schedule or an active position, nothing happens but a message in the status
 * line.
 */
import { makeId } from '../../basics/ids';
import { counted } from '../../basics/texts';
import { commitSchedule, setStatusText } from '../../commands/commit-schedule';
import { uncoverAddedRow } from '../../commands/tasks/added-row';
import { pastedBlock } from '../../core/fields/cell-edits';
import { parseTabText } from '../../core/fields/tab-text';
import { findActivity } from '../../core/schedule/lookups';
import { recordOfRow } from '../../core/tasks/sheet/columns';
import { withPastedCells } from '../../core/tasks/sheet/pasted-cells';
import { projectStore } from '../../state/project-store';
import { sheetColumns, sheetRows } from '../../state/task-sheet';
import { activePosition } from './active-cell';
import { sheetStore } from './sheet-store';

/**
 * Types cells from a spreadsheet into the sheet, from the active cell to the right and down. Below the last row they become
 * tasks.
 */
export function pasteIntoSheet(text: string): void {
  const { schedule } = projectStore.getState();
  const position = activePosition();
  if (!schedule || position === undefined) {
    setStatusText('Click the cell where the pasted cells are to begin.');
    return;
  }
  const columns = sheetColumns();
  const activeColumn = columns.findIndex(({ key }) => key === sheetStore.getState().active?.column);
  // Where no shown column matches, the search gives -1, and the block starts in the first column.
  const first = Math.max(0, activeColumn);
  const labels = columns.map(({ label }) => label);
  const cells = pastedBlock(text, labels, first);
  const lines = parseTabText(text);
  // A row of titles says itself which columns follow.
  const hasTitles = lines.length > cells.length;
  const titled = () => lines[0].map((title) => columns.find(({ label }) => label === title) ?? { key: '' });
  const listed = sheetRows();
  const last = listed.at(-1);
  const pasted = withPastedCells(schedule, cells, {
    columns: hasTitles ? titled() : columns.slice(first),
    rows: cells.map((_, line) => {
      const row = listed[position + line];
      return row ? recordOfRow(row) : 'new';
    }),
    lastRow: last ? recordOfRow(last) : null,
    makeId: () => makeId('t'),
    now: Date.now(),
  });
  const { taskIds, refusals } = pasted;
  const added = taskIds.findLast((id) => !findActivity(schedule.activities, id));
  if (added !== undefined) uncoverAddedRow(pasted.schedule, { kind: 'activity', id: added });
  if (!commitSchedule(() => pasted.schedule, 'Paste cells', taskIds)) return;
  // Getting back the very same object counts as no change. Of several refusals, only the first is
  // told.
  const done = pasted.schedule === schedule ? 'Nothing pasted.' : `Pasted into ${counted(taskIds.length, 'task')}.`;
  setStatusText([done, ...refusals.slice(0, 1)].join(' '));
}
