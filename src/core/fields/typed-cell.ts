import { dateIn, isMonthFirst, timeWritten } from '../../basics/dates';
import { withDecimalPoint } from '../../basics/numbers';
import type { Time } from '../../basics/time';
import type { Activity } from '../schedule/activity';
import type { CellValue, ColumnContext, ColumnDef } from './column';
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

/** The value that was typed over that of an activity; undefined when it cannot be read. */
export function typedCellValue(
  column: ColumnDef,
  activity: Activity,
  text: string,
  context: ColumnContext,
): CellValue | undefined {
  if (kindOfInput(column) === 'text') return text;
  if (column.type !== 'date' || text.trim() === '') {
    return coerceCellValue(column, withDecimalPoint(text), activity, context);
  }
  const date = dateIn(text, isMonthFirst());
  const old = column.get(activity, context);
  return date ? timeWritten(date, (day) => column.onDay!(activity, day, context, old)) : undefined;
}
