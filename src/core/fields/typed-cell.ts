import { dateIn, isMonthFirst } from '../../basics/dates';
import { withDecimalPoint } from '../../basics/numbers';
import { type Time, timeOfDay } from '../../basics/time';
import { finishOn, startOn } from '../calendar/usual-hours';
import type { CellValue, ColumnDef } from './column';
import { formatDate } from './display';
import { coerceCellValue } from './sheet-values';

/** What the values of a column are, as a planner would say. */
export function kindOfInput({ type }: Pick<ColumnDef, 'type'>): 'date' | 'number' | 'text' {
  if (type === 'date') return 'date';
  return type === 'duration' || type === 'number' || type === 'percent' ? 'number' : 'text';
}

/** A value in the words in which it is typed. */
export function inputText({ type }: Pick<ColumnDef, 'type'>, value: CellValue): string {
  return type === 'date' ? formatDate(value as Time | null) : String(value ?? '');
}

/** The value that was typed over an old one; undefined when it cannot be read. */
export function typedCellValue(
  column: ColumnDef,
  old: CellValue,
  text: string,
  hoursPerDay: number,
): CellValue | undefined {
  if (kindOfInput(column) === 'text') return text;
  if (column.type !== 'date' || text.trim() === '') return coerceCellValue(column, withDecimalPoint(text), hoursPerDay);
  const date = dateIn(text, isMonthFirst());
  return date ? (date.clock === null ? timeOnDay(column, date.day, old) : date.day + date.clock) : undefined;
}

/** What a column holds when only a day is given: the hour stays as it was, or else is the usual one. */
export function timeOnDay({ id }: Pick<ColumnDef, 'id'>, day: Time, old: CellValue): Time {
  if (typeof old === 'number') return day + timeOfDay(old);
  return /finish/i.test(id) ? finishOn(day) : startOn(day);
}
