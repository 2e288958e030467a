import { counted, fewOf } from '../../basics/texts';
import { linesSinceCopy } from '../../commands/tasks/copied-sheets';
import { pasteTaskCells } from '../../commands/tasks/edit-cell';
import { allUserFields } from '../../core/edits/user-fields';
import { pastedBlock, rowsWithIds, type TitledRows } from '../../core/fields/cell-edits';
import type { Schedule } from '../../core/schedule/schedule';
import type { PastedRow } from '../../core/tasks/cells/pasted-rows';
import { columnByKey, mspColumns, recordOfRow, udfColumn } from '../../core/tasks/sheet/columns';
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
    const row = rows.at(position + place);
    return { texts, into: row ? recordOfRow(row) : 'a new task' };
  });
  if (pasteRows(pasted, columns.slice(first))) setStatus(`Pasted ${counted(pasted.length, 'row')}.`);
}

function pasteNamedRows(schedule: Schedule, { titles, rows }: TitledRows): void {
  const columns = columnsTitled(schedule, titles);
  const [idAt, nameAt] = ['id', 'name'].map((key) => columns.findIndex((column) => column?.key === key));
  const lines = rows
    .map((texts) => ({ texts, number: texts[idAt]?.trim() ?? '', name: texts[nameAt]?.trim() ?? '' }))
    .filter(({ number, name }) => number !== '' || name !== '');
  const returned = linesSinceCopy(
    titles,
    lines.map(({ texts }) => texts),
  );
  const meant = lines.map((line, place) => ({ ...line, copiedAs: returned?.lines[place].id }));
  const { rows: found, areNumberedAnew } = rowsNamed(schedule, meant, returned?.schedule ?? null);
  // Links are told by the IDs in the list.
  const isOutdated = (column: MspColumn | undefined) => areNumberedAnew && column?.edit === 'pred';
  const into = columns.map((column) => (isOutdated(column) ? undefined : column));
  const pasted = lines.map(({ texts }, place): PastedRow => {
    const isNew = found[place] === 'a new task';
    return { texts: (!isNew && returned?.lines[place].edited) || texts, into: found[place] };
  });
  if (!pasteRows(pasted, into)) return;
  returned?.keep();
  const isPredecessorLost = pasted.some(({ texts, into: row }) =>
    columns.some((column, at) => row && isOutdated(column) && texts[at]?.trim()),
  );
  const missing = lines.filter((_, place) => !found[place]).map(({ number, name }) => `${number} ${name}`.trim());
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
  const columns = [...new Map([...sheetColumns(), ...mspColumns, ...custom].map((one) => [one.key, one])).values()];
  const take = (isMeant: (column: MspColumn) => boolean) => {
    const place = columns.findIndex(isMeant);
    return place < 0 ? undefined : columns.splice(place, 1)[0];
  };
  const wanted = titles.map((title) => title.toLowerCase());
  const byLabel = wanted.map((title) => take(({ label }) => label.toLowerCase() === title));
  return byLabel.map((column, at) => column ?? take(({ key }) => key === wanted[at]));
}

/** Tells whether the rows were taken; else the status line says why. */
function pasteRows(rows: readonly PastedRow[], columns: readonly (MspColumn | undefined)[]): boolean {
  const { setStatus } = projectStore.getState();
  const typable = columns.map((column) => (column && takesTexts(column) ? column : null));
  if (rows.some(({ texts }) => texts.some((_, at) => typable[at]))) return pasteTaskCells(rows, typable) === null;
  setStatus('Nothing can be typed into this column.');
  return false;
}
