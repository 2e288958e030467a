/*
 * Pastes tab-separated text by one of two ways, both ending in the same check and edit. If the
 * text has a title for the task ID, its titles choose the columns, and its IDs and names are
 * matched to rows with the help of an earlier copy, if there is one; otherwise the block is laid
 * out from the active cell. After a paste by titles, the rows that its lines went to are kept, so
 * that the same list can be pasted again.
 */
import { counted, fewOf } from '../../basics/texts';
import { copyBehind, keepPasted } from '../../commands/tasks/copied-sheets';
import { pasteTaskCells } from '../../commands/tasks/edit-cell';
import { allUserFields } from '../../core/edits/user-fields';
import { pastedBlock, rowsWithIds, type TitledRows } from '../../core/fields/cell-edits';
import type { Schedule } from '../../core/schedule/schedule';
import type { PastedRow } from '../../core/tasks/cells/pasted-rows';
import { columnByKey, mspColumns, recordOfRow, udfColumn } from '../../core/tasks/sheet/columns';
import { type CopiedLine, sheetLines } from '../../core/tasks/sheet/copied-lines';
import { rowsNamed } from '../../core/tasks/sheet/named-rows';
import type { MspColumn } from '../../core/tasks/sheet/records';
import { projectStore } from '../../state/project-store';
import { sheetColumns, sheetRows } from '../../state/task-sheet';
import { takesTexts, taskCursor } from './task-cursor';

/**
 * Puts cells from a spreadsheet into the tasks and columns that their titles and task IDs name. Without these, they go into the
 * sheet from the active cell on; names below the last row are new tasks.
 */
export function pasteIntoSheet(text: string): void {
  const { schedule } = projectStore.getState();
  const named = rowsWithIds(text, columnByKey('id')!.label);
  if (schedule && named) pasteNamedRows(schedule, named);
  else pasteFromActiveCell(text);
}

function pasteFromActiveCell(text: string): void {
  const { setStatus } = projectStore.getState();
  const position = taskCursor.position();
  const columns = sheetColumns();
  const first = taskCursor.columnPlace();
  if (position === undefined || first < 0) {
    setStatus('Click the cell where the pasted block should start.');
    return;
  }
  const { rows: block } = pastedBlock(text, columns, first);
  const rows = sheetRows();
  const pasted = block.map((texts, place): PastedRow => {
    // With 5 rows and the active cell at position 4, the first line of the block goes to the last
    // row and the others become new tasks.
    const row = rows.at(position + place);
    return { texts, into: row ? recordOfRow(row) : 'a new task' };
  });
  if (pasteRows(pasted, columns.slice(first))) setStatus(`Pasted ${counted(pasted.length, 'row')}.`);
}

function pasteNamedRows(schedule: Schedule, { titles, rows }: TitledRows): void {
  const columns = columnsTitled(schedule, titles);
  // A line with neither an ID nor a name is dropped here, and does not count in the status line
  // either.
  const isNamed = (cells: readonly string[]) =>
    columns.some((column, at) => (column?.key === 'id' || column?.key === 'name') && cells[at]?.trim());
  const named = rows.filter(isNamed);
  const lines = sheetLines(titles, columns, named);
  const copy = copyBehind(titles, lines);
  const { rows: found, areNumberedAnew } = rowsNamed(schedule, lines, copy);
  // Links are told by the IDs in the list.
  const isOutdated = (column: MspColumn | undefined) => areNumberedAnew && column?.edit === 'pred';
  const into = columns.map((column) => (isOutdated(column) ? undefined : column));
  const pasted = named.map((cells, place): PastedRow => {
    // What nobody has changed in the spreadsheet stays as it is here by now.
    const was = found[place] === 'a new task' ? undefined : copy?.origins[place]?.texts;
    return { texts: cells.map((text, at) => (text.trim() === was?.get(titles[at]) ? '' : text)), into: found[place] };
  });
  if (!pasteRows(pasted, into)) return;
  const missing = lines.filter((_, place) => !found[place]).map(({ number, name }) => `${number} ${name}`.trim());
  if (copy || missing.length === 0) {
    // This relies on new tasks standing at the end of the activities in the order of their lines:
    // those past the former length are handed out one by one to the lines that asked for a new
    // task.
    const added = projectStore.getState().schedule!.activities.slice(schedule.activities.length).values();
    const taken = lines.map((line, place): CopiedLine => {
      // A line whose row is gone keeps the one from the earlier copy, so that it is not taken for
      // new work next time.
      const row = found[place] ?? copy?.origins[place]?.row ?? null;
      return { ...line, row: row === 'a new task' ? { kind: 'activity', id: added.next().value!.id } : row };
    });
    keepPasted(taken, areNumberedAnew, copy);
  }
  // Cells that were emptied above as unchanged do not count, nor do lines without a row: the
  // remark is for a predecessor that was really left out.
  const isPredecessorLost = pasted.some(({ texts, into: row }) =>
    columns.some((column, at) => row && isOutdated(column) && texts[at]?.trim()),
  );
  const remarks = [
    `Pasted ${counted(lines.length - missing.length, 'row')}.`,
    missing.length > 0 && `Not in the project: ${fewOf(missing)}.`,
    isPredecessorLost && 'Predecessors are left out: tasks have got other IDs since these were copied.',
  ];
  projectStore.getState().setStatus(remarks.filter(Boolean).join(' '));
}

/**
 * The columns with some titles, in any case, those of the sheet first: several may have one title. Other programs may call them
 * "Name" or "Mode".
 */
function columnsTitled(schedule: Schedule, titles: readonly string[]): (MspColumn | undefined)[] {
  const custom = allUserFields(schedule).map(({ name }) => udfColumn(name));
  // A key that comes again keeps its first place in the map, so the columns of the sheet stay in
  // front and none is there twice.
  const columns = [...new Map([...sheetColumns(), ...mspColumns, ...custom].map((one) => [one.key, one])).values()];
  // A column that is found is taken out of the list, so two equal titles never lead to the same
  // one.
  const take = (isMeant: (column: MspColumn) => boolean) => {
    const place = columns.findIndex(isMeant);
    return place < 0 ? undefined : columns.splice(place, 1)[0];
  };
  const wanted = titles.map((title) => title.toLowerCase());
  // All labels are matched before any key. With the titles "Name" and "Task Name", the second gets
  // the column of names, and the first finds none left.
  const byLabel = wanted.map((title) => take(({ label }) => label.toLowerCase() === title));
  return byLabel.map((column, at) => column ?? take(({ key }) => key === wanted[at]));
}

/** Tells whether the rows were taken; else the status line says why. */
function pasteRows(rows: readonly PastedRow[], columns: readonly (MspColumn | undefined)[]): boolean {
  const { setStatus } = projectStore.getState();
  const typable = columns.map((column) => (column && takesTexts(column) ? column : null));
  // One cell under a column that takes text is enough to go on; the other columns are passed as
  // null. A null result means that the edit was made.
  if (rows.some(({ texts }) => texts.some((_, at) => typable[at]))) return pasteTaskCells(rows, typable) === null;
  setStatus('Nothing can be typed into this column.');
  return false;
}
