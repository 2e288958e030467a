import { messageOf } from '../../../basics/errors';
import { changeWbsElement } from '../../edits/wbs';
import type { Schedule } from '../../schedule/schedule';
import { applyTaskCellEdit } from '../cells/cell-edits';
import { applyTaskField } from '../cells/custom-field';
import { withTypedTask } from '../outline/new-task';
import { currentOutlineRows, type RowRef, rowNumberMaps } from '../outline/outline-rows';
import type { MspColumn } from './records';

type PasteColumn = Pick<MspColumn, 'key' | 'edit' | 'editSummary' | 'udf'>;

export interface PasteTargets {
  columns: readonly PasteColumn[];
  /** The row of each line of cells: null takes nothing, and "new" stands for a task that the line makes. */
  rows: readonly (RowRef | 'new' | null)[];
  /** New tasks stand beside it. */
  lastRow: RowRef | null;
  makeId: () => string;
  now: number;
}

export interface PastedCells {
  schedule: Schedule;
  /** The tasks that cells were pasted into, in their order. */
  taskIds: string[];
  /** Why some cells were not taken. */
  refusals: string[];
}

/** Types lines of cells from a spreadsheet into the rows of the sheet. An empty cell leaves what is there. */
export function withPastedCells(schedule: Schedule, cells: string[][], targets: PasteTargets): PastedCells {
  const { columns, lastRow, makeId, now } = targets;
  const names = columns.findIndex(({ key }) => key === 'name');
  let result = schedule;
  const rows = targets.rows.map((row, line) => {
    if (row !== 'new') return row;
    const name = cells[line][names]?.trim();
    if (!name) return null;
    const id = makeId();
    result = withTypedTask(result, lastRow, { id, name, now });
    return { kind: 'activity', id } as const;
  });

  const renumbered = numbersOfLines(cells, rows, { columns, schedule: result });
  const refusals: string[] = [];
  // The predecessors before the dates, which may sort the rows anew and so change their numbers.
  for (const column of columns.toSorted((a, b) => Number(b.edit === 'pred') - Number(a.edit === 'pred'))) {
    const place = columns.indexOf(column);
    rows.forEach((row, line) => {
      const cell = cells[line][place]?.trim() ?? '';
      const isOfNewTask = column.edit === 'pred' && targets.rows[line] === 'new';
      const text = isOfNewTask ? renumbered(cell) : cell;
      if (!row || !text) return;
      try {
        result = withText(result, row, column, text);
      } catch (error) {
        refusals.push(messageOf(error));
      }
    });
  }
  return { schedule: result, taskIds: rows.flatMap((row) => (row?.kind === 'activity' ? row.id : [])), refusals };
}

/**
 * Gives the typed predecessors of new tasks by the task IDs of this project, if the lines tell those that they had. Tasks
 * that did not come along are left out: their numbers mean others here.
 */
function numbersOfLines(
  cells: string[][],
  rows: readonly (RowRef | null)[],
  { columns, schedule }: { columns: readonly PasteColumn[]; schedule: Schedule },
): (predecessors: string) => string {
  const place = columns.findIndex(({ key }) => key === 'id');
  if (place < 0) return (predecessors) => predecessors;
  const { activity } = rowNumberMaps(currentOutlineRows(schedule));
  const numbers = new Map(cells.map((line, index) => [line[place], rows[index] && activity.get(rows[index].id)]));
  return (predecessors) =>
    predecessors
      .split(/[,;]/)
      .flatMap((entry) => {
        const [, old, rest] = /^\s*(\d+)(.*)$/.exec(entry) ?? [];
        const number = numbers.get(old);
        return number ? `${number}${rest}` : [];
      })
      .join(',');
}

function withText(schedule: Schedule, { kind, id }: RowRef, { edit, editSummary, udf }: PasteColumn, text: string) {
  if (kind === 'wbs') return editSummary ? changeWbsElement(schedule, id, { name: text }) : schedule;
  if (udf !== undefined) return applyTaskField(schedule, id, udf, text);
  return edit ? applyTaskCellEdit(schedule, id, edit, text) : schedule;
}
