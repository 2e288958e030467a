import { withCellValue } from '../../fields/cell-edits';
import { type CellValue, type ColumnContext, type ColumnDef, cellText } from '../../fields/column';
import { columnContext } from '../../fields/column-context';
import { columnsById } from '../../fields/columns';
import { repeatsValue } from '../../fields/sheet-values';
import { typedCellValue } from '../../fields/typed-cell';
import type { Activity } from '../../schedule/activity';
import { findActivity } from '../../schedule/lookups';
import type { Schedule } from '../../schedule/schedule';
import { writtenDateIn } from './typed-values';

/**
 * What a text typed into a custom field of a task makes of the project. An empty one takes the value away. Throws a sentence
 * when the field holds something else.
 */
export function applyTaskField(schedule: Schedule, taskId: string, field: string, text: string): Schedule {
  const task = findActivity(schedule.activities, taskId);
  const column = columnsById(schedule).get(`user:${field}`);
  const context = columnContext(schedule);
  if (!task || !column || text === cellText(column, task, context)) return schedule;
  return withCellValue(schedule, task, column, valueIn(column, task, text.trim(), context));
}

/** Whether a text from a spreadsheet only repeats what a task has in a custom field. */
export function repeatsTaskField(schedule: Schedule, task: Activity, field: string, text: string): boolean {
  const column = columnsById(schedule).get(`user:${field}`);
  return column !== undefined && repeatsValue(task, column, text, columnContext(schedule));
}

function valueIn(column: ColumnDef, task: Activity, text: string, context: ColumnContext): CellValue {
  if (text === '') return text;
  if (column.type === 'date') return writtenDateIn(text).day;
  const value = typedCellValue(column, task, text, context);
  if (value === undefined) throw new Error(`"${text}" is not a number. Type it as e.g. 1,200.5.`);
  return value;
}
