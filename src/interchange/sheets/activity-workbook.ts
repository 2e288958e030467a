import type { Steps } from '../../basics/steps';
import type { ColumnDef, ColumnType } from '../../core/fields/column';
import { columnContext } from '../../core/fields/column-context';
import { columnsById, columnsFor } from '../../core/fields/columns';
import { displaySettings } from '../../core/fields/display';
import { titleOf } from '../../core/fields/sheet-titles';
import { exportCellValue } from '../../core/fields/sheet-values';
import { isMultiProject } from '../../core/merged-projects/members';
import type { Activity } from '../../core/schedule/activity';
import { hasInactive } from '../../core/schedule/counted';
import type { Schedule } from '../../core/schedule/schedule';
import { type Sheet, type SheetColumn, widthOfTexts, writeWorkbookInSteps } from './write-workbook';

/**
 * The columns of an exported table: those given, and first of all those by which an import finds its activities. Where some
 * are inactive, one says so: whoever adds up the others in the sheet has to leave these out.
 */
export function exportedColumns(schedule: Schedule, columns: readonly ColumnDef[]): ColumnDef[] {
  const needed = ['code'];
  if (isMultiProject(schedule)) needed.push('project');
  if (hasInactive(schedule)) needed.push('active');
  const missing = needed.filter((id) => !columns.some((column) => column.id === id));
  return [...missing.map((id) => columnsById(schedule).get(id)!), ...columns];
}

/** Writes some activities as a workbook that can be edited and imported again. */
export function writeActivityWorkbookInSteps(
  schedule: Schedule,
  columns: readonly ColumnDef[],
  activities: readonly Activity[],
  onPart: (part: Uint8Array<ArrayBuffer>) => void,
): Steps {
  const context = columnContext(schedule);
  const idWidth = widthOfTexts('ids', activities, ({ code }) => code);
  const sheet: Sheet = {
    name: 'TASK',
    columns: columns.map((column) => ({
      title: titleOf(column, columnsFor(schedule)),
      width: Math.max(10, Math.round(column.width / 7), column.id === 'code' ? idWidth : 0),
      kind: kindOf(column),
    })),
    rowCount: activities.length,
    cellsAt: (row) => columns.map((column) => exportCellValue(column, activities[row], context)),
  };
  return writeWorkbookInSteps([sheet], onPart);
}

function kindOf({ type, inUnit }: ColumnDef): SheetColumn['kind'] {
  return inUnit ? (displaySettings.durationUnit === 'h' ? 'hours' : 'days') : kinds[type];
}

const kinds: Record<ColumnType, SheetColumn['kind']> = {
  text: 'text',
  enum: 'text',
  bool: 'text',
  duration: 'number',
  number: 'number',
  percent: 'percentage',
  date: 'date',
};
