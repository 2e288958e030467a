import { formatDayAndTime } from '../../basics/dates';
import { withDecimalPoint } from '../../basics/numbers';
import { utcDayStart } from '../../basics/time';
import type { Activity } from '../schedule/activity';
import { type CellValue, type ColumnContext, type ColumnDef, cellText } from './column';
import { formatDate } from './display';
import { coerceCellValue } from './sheet-values';

/** What the values of a column are, as a planner would say. */
export function kindOfInput({ type }: Pick<ColumnDef, 'type'>): 'date' | 'number' | 'text' {
  if (type === 'date') return 'date';
  return type === 'duration' || type === 'number' || type === 'percent' ? 'number' : 'text';
}

/** The value of an activity in the words in which it is typed; with its hour where the day alone would mean another one. */
export function inputText(column: ColumnDef, activity: Activity, context: ColumnContext): string {
  const value = column.get(activity, context);
  if (column.type !== 'date' || typeof value !== 'number') return String(value ?? '');
  // A user field holds the day alone.
  if (column.kept) return cellText(column, activity, context);
  const isDay = column.onDay!(activity, utcDayStart(value), context, value) === value;
  return isDay ? formatDate(value) : formatDayAndTime(value);
}

/** The value that was typed over that of an activity; undefined when it cannot be read. */
export function typedCellValue(
  column: ColumnDef,
  activity: Activity,
  text: string,
  context: ColumnContext,
): CellValue | undefined {
  if (kindOfInput(column) === 'text') return text;
  return coerceCellValue(column, withDecimalPoint(text), activity, context, column.get(activity, context));
}
