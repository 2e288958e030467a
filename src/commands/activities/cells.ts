import { ArrowDownToLine } from 'lucide-react';
import { counted } from '../../basics/texts';
import { codeInUse, pastedBlock, withCellValue } from '../../core/fields/cell-edits';
import type { ColumnContext, ColumnDef } from '../../core/fields/column';
import { columnsById } from '../../core/fields/columns';
import { fillDownValues } from '../../core/fields/global-change';
import { type PasteResult, pasteCellBlock } from '../../core/fields/import-cells';
import { isTitleOfP6, unitUnder } from '../../core/fields/sheet-titles';
import { kindOfInput, typedCellValue } from '../../core/fields/typed-cell';
import type { Activity } from '../../core/schedule/activity';
import { findActivity } from '../../core/schedule/lookups';
import { p6UiStore } from '../../state/p6-ui-store';
import { projectStore } from '../../state/project-store';
import { visibleColumns, visibleRows } from '../../state/table-rows';
import type { Command } from '../command';
import { commitSchedule, commitTyping, setStatusText } from '../commit-schedule';
import { movedStarts } from './moved-starts';
import { onTwoOrMore } from './selection';

export const fillDown: Command = {
  label: 'Fill Down',
  icon: ArrowDownToLine,
  keys: ['Ctrl+E'],
  action: 'Fill down',
  ...onTwoOrMore("Select a range of activities first; the top one's value is copied down.", (schedule, ids) => {
    const { focusField } = p6UiStore.getState();
    if (focusField === null) return setStatusText('Click a cell in the column to fill down first.');
    const column = columnsById(schedule).get(focusField);
    if (!column?.set) return setStatusText(`${column?.label ?? focusField} cannot be edited.`);
    if (column.id === 'code') return setStatusText(codeInUse(findActivity(schedule.activities, ids[0])!.code));
    const { schedule: filled, changed } = fillDownValues(schedule, ids, column.id);
    if (!commitSchedule(() => filled, `Fill down ${column.label}`)) return;
    const refused = ids.length - 1 - changed;
    const remark = refused > 0 ? ` ${counted(refused, 'activity')} cannot take that value.` : '';
    const moved = movedStarts(schedule, filled);
    const next = moved && ` ${moved} Press F9 to reschedule.`;
    setStatusText(`Filled ${column.label} down to ${counted(changed, 'activity')}.${remark}${next}`);
  }),
};

/** Writes a typed value into a cell; tells whether it was taken. Of a refusal, the status line says why. */
export function editCell(activityId: string, columnId: string, value: unknown): boolean {
  const { schedule } = projectStore.getState();
  if (!schedule) return false;
  const column = columnsById(schedule).get(columnId);
  const activity = findActivity(schedule.activities, activityId);
  if (!column?.set || !activity) return false;
  const label = `Edit ${column.label} of ${activity.code}`;
  const change = () => withCellValue(schedule, activity, column, value);
  if (!commitTyping(change, label, `Edit ${column.label.toLowerCase()} of ${activityId}`)) return false;
  const moved = movedStarts(schedule, projectStore.getState().schedule!);
  if (moved) setStatusText(`${moved} Press F9 to reschedule.`);
  return true;
}

/** The same for a text that was typed over the value of an activity. */
export function typeIntoCell(activity: Activity, column: ColumnDef, typed: string, context: ColumnContext): boolean {
  const value = typedCellValue(column, activity, typed, context);
  if (value !== undefined) return editCell(activity.id, column.id, value);
  setStatusText(`${column.label} of ${activity.code} is unchanged: "${typed}" is not a valid ${kindOfInput(column)}.`);
  return false;
}

/** Writes cells from a spreadsheet into the table, from the focused cell to the right and down. */
export function pasteCells(text: string): void {
  const { schedule, selectedActivity } = projectStore.getState();
  if (!schedule) return;
  const rows = visibleRows();
  const firstRow = selectedActivity === null ? -1 : rows.indexOf(selectedActivity);
  if (firstRow < 0) {
    setStatusText('Click the cell where the pasted block should start.');
    return;
  }
  const columns = visibleColumns();
  const { focusField } = p6UiStore.getState();
  const firstColumn = Math.max(
    0,
    columns.findIndex(({ id }) => id === focusField),
  );
  const block = pastedBlock(text, columns, firstColumn, (title, column) => unitUnder(title, column) !== null);
  const targets = rows.slice(firstRow, firstRow + block.rows.length);
  const into = columns.slice(firstColumn);
  const ofP6 = into.filter((column, place) => isTitleOfP6(column, block.titles[place]));
  const columnIds = into.map((column) => (ofP6.includes(column) ? '' : column.id));
  const result = pasteCellBlock(schedule, targets, columnIds, block.rows, block.titles);
  if (result.changes > 0 && !commitSchedule(() => result.schedule, `Paste ${counted(result.changes, 'cell')}`, targets))
    return;
  const moved = movedStarts(schedule, result.schedule);
  const passedOver = ofP6.map(({ label }) => ` ${label} is left out: in P6, it is what should be done by now.`);
  setStatusText(pasteOutcome(result, targets.length, moved) + cellsNotTaken(result.unreadable) + passedOver.join(''));
}

function pasteOutcome({ changes, readOnly }: PasteResult, rowCount: number, moved: string): string {
  const labels = readOnly.join(', ');
  if (changes === 0) return labels ? `Nothing pasted: ${labels} cannot be edited.` : 'Nothing pasted.';
  const skipped = labels && ` (read-only skipped: ${labels})`;
  const what = `Pasted ${counted(changes, 'cell')} into ${counted(rowCount, 'activity')}.`;
  return `${what} ${moved && `${moved} `}Press F9 to reschedule${skipped}.`;
}

/** The status line has room for this many. */
const namedCells = 3;

function cellsNotTaken(cells: readonly string[]): string {
  if (cells.length === 0) return '';
  const more = cells.length > namedCells ? ` and ${cells.length - namedCells} more` : '';
  return ` Not taken: ${cells.slice(0, namedCells).join('; ')}${more}.`;
}
