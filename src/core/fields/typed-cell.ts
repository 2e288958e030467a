import { type Time, timeOfDay, timeToDateInput } from '../../basics/time';
import { finishOn, startOn } from '../calendar/usual-hours';
import { fullYear, wallTime } from '../schedule/typed-text';
import type { CellValue, ColumnDef } from './column';
import { typedNumber } from './column-builders';

type TypedColumn = Pick<ColumnDef, 'id' | 'type'>;

/** The kind of input in which the values of a column are typed. */
export function inputTypeOf({ type }: TypedColumn): 'date' | 'number' | 'text' {
  if (type === 'date') return 'date';
  return type === 'duration' || type === 'number' || type === 'percent' ? 'number' : 'text';
}

/** A value as that input holds it. */
export function inputText(column: TypedColumn, value: CellValue): string {
  return column.type === 'date' ? timeToDateInput(value as Time | null) : String(value ?? '');
}

/**
 * The value that was typed over an old one; undefined when it cannot be read. An input reports a half-typed date or
 * number as the empty text and `isBadInput`, which must not be taken for the wish to clear the cell.
 */
export function typedCellValue(
  column: TypedColumn,
  old: CellValue,
  { text, isBadInput }: { text: string; isBadInput: boolean },
): CellValue | undefined {
  if (isBadInput) return undefined;
  const type = inputTypeOf(column);
  if (type === 'text') return text;
  if (type === 'number') return typedNumber(text);
  if (text === '') return null;
  const day = typedDay(text);
  if (day === null) return undefined;
  return timeOnDay(column, day, old);
}

/** What a column holds when only a day is given: the hour stays as it was, or else is the usual one. */
export function timeOnDay({ id }: Pick<ColumnDef, 'id'>, day: Time, old: CellValue): Time {
  if (typeof old === 'number') return day + timeOfDay(old);
  return /finish/i.test(id) ? finishOn(day) : startOn(day);
}

/** A date input gives a year typed as "26" as the year 0026, and one left unfinished as 0202. */
function typedDay(text: string): Time | null {
  const [year, month, day] = text.split('-');
  const whole = fullYear(year);
  return whole >= 1900 && whole <= 9999 ? wallTime(whole, Number(month), Number(day)) : null;
}
