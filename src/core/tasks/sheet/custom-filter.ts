import { dateIn, isMonthFirst, parseDateText, parseTypedDate, withDayAndMonthTurned } from '../../../basics/dates';
import { withDecimalPoint } from '../../../basics/numbers';
import type { CellValue } from '../../fields/column';
import { columnContext } from '../../fields/column-context';
import { fieldToday } from '../../schedule/field-names';
import type { Schedule } from '../../schedule/schedule';
import { isNoDate } from '../cells/typed-values';
import { typedDateForm } from '../texts/date-text';
import { columnByKey, customFieldOf } from './columns';
import type { MspColumn, MspCustomFilter, MspFilterRow, MspFilterTest, MspSheetContext, MspSheetRow } from './records';

export const filterTests: readonly (readonly [MspFilterTest, string])[] = [
  ['eq', 'equals'],
  ['ne', 'does not equal'],
  ['gt', 'is greater than'],
  ['ge', 'is greater than or equal to'],
  ['lt', 'is less than'],
  ['le', 'is less than or equal to'],
  ['within', 'is within'],
  ['contains', 'contains'],
  ['not-contains', 'does not contain'],
];

/** What filters compare: a number, a time, or a text in small letters. */
type Comparable = number | string;

/** A test of rows by a custom filter. "And" binds tighter than "or"; without conditions all rows pass. */
export function matchesCustomFilter(
  { rows }: MspCustomFilter,
  context: MspSheetContext,
): (row: MspSheetRow) => boolean {
  const alternatives: RowTest[][] = [];
  rows.forEach((condition, place) => {
    if (place === 0 || condition.join === 'or') alternatives.push([]);
    alternatives.at(-1)!.push(conditionTest(condition, context));
  });
  return (row) => rows.length === 0 || alternatives.some((tests) => tests.every((passes) => passes(row)));
}

type RowTest = (row: MspSheetRow) => boolean;

/**
 * A kept condition as it is typed where months come first, or a typed one as it is kept: with the day before the month, so
 * that it goes on meaning the same day.
 */
export function withDaysTurned<Row extends MspFilterRow>(condition: Row, schedule: Schedule): Row {
  const column = columnByKey(condition.field);
  if (!isMonthFirst() || !column || heldBy(column, schedule) !== 'dates') return condition;
  const { value, value2 } = condition;
  return {
    ...condition,
    value: withDayAndMonthTurned(value),
    ...(value2 !== undefined && { value2: withDayAndMonthTurned(value2) }),
  };
}

/** What is wrong with a typed condition, as a sentence: a value that no cell of its field can be compared with. Else null. */
export function conditionFault({ field, test, value, value2 = '' }: MspFilterRow, schedule: Schedule): string | null {
  const column = columnByKey(fieldToday(schedule, field));
  const holds = column && heldBy(column, schedule);
  if (!holds || test === 'contains' || test === 'not-contains') return null;
  const currency = schedule.projectSettings?.currency ?? '';
  for (const text of test === 'within' ? [value, value2] : [value]) {
    const isForNone = (test === 'eq' || test === 'ne') && isNoDate(text);
    const isDay = parseTypedDate(text) !== null;
    const isRead = holds === 'dates' ? isDay : !isDay && typeof typedValue(currency, text) === 'number';
    if (isForNone || isRead) continue;
    if (text.trim() === '') return `${column.label} needs a value to be compared with.`;
    const [kind, form] = holds === 'dates' ? ['date', typedDateForm()] : ['number', 'e.g. 1,200 or 10 days'];
    return `${column.label}: "${text}" is not a ${kind}. Type it as ${form}.`;
  }
  return null;
}

/** What the cells of a column hold; for texts, nothing. */
export function heldBy({ holds, udf }: MspColumn, schedule: Schedule): MspColumn['holds'] {
  const type = udf === undefined ? undefined : customFieldOf(schedule, udf)?.type;
  if (type === 'date') return 'dates';
  return type === 'number' ? 'numbers' : holds;
}

/** What the text of a cell stands for: "Mon 06/05/24", "5 days?", "$1,234.50" and "45%" are a time and numbers. */
export function cellValueForFilter(text: string): Comparable {
  const day = sheetDay.test(text) ? parseTypedDate(text) : null;
  if (day !== null) return day;
  const number =
    amount.test(text.trim()) && /\d/.test(text) ? Number(withDecimalPoint(text).replace(/[^\d.-]/g, '')) : Number.NaN;
  return Number.isFinite(number) ? number : text.toLowerCase();
}

const sheetDay = /^[a-z]{3} \d\d\/\d\d\/\d+$/i;
const amount = /^\P{L}+(?:days?|hrs?)?\??$/iu;

/** What a kept value stands for. Days may be written as in any cell, with the day before the month. */
export function filterValueOf(text: string): Comparable {
  return dateIn(text, false)?.day ?? cellValueForFilter(text);
}

/** The key of the column that a condition tests in a project: a renamed custom field may have its former name there. */
export function testedField({ field, formerField = field }: MspFilterRow, schedule: Schedule): string {
  const name = columnByKey(field)?.udf;
  return name === undefined || customFieldOf(schedule, name) ? field : formerField;
}

function conditionTest(condition: MspFilterRow, context: MspSheetContext): RowTest {
  const { test, value, value2 = '' } = condition;
  const column = columnByKey(testedField(condition, context.s));
  if (!column) return () => true;
  const read = cellReader(column, context);
  const typed = value.toLowerCase();
  const readTyped = (text: string) =>
    isCodeColumn(column) ? text.trim().toLowerCase() : typedValue(context.cur, text);
  const wanted = readTyped(value);
  const most = readTyped(value2);
  const isEqual = ({ text, value }: Cell) => value === wanted || text === typed;
  switch (test) {
    case 'contains':
      return (row) => read(row).text.includes(typed);
    case 'not-contains':
      return (row) => !read(row).text.includes(typed);
    case 'eq':
      return (row) => isEqual(read(row));
    case 'ne':
      return (row) => !isEqual(read(row));
    case 'within':
      return (row) => {
        const { value } = read(row);
        return compare(value, wanted) >= 0 && compare(value, most) <= 0;
      };
    case 'gt':
      return (row) => compare(read(row).value, wanted) > 0;
    case 'ge':
      return (row) => compare(read(row).value, wanted) >= 0;
    case 'lt':
      return (row) => compare(read(row).value, wanted) < 0;
    case 'le':
      return (row) => compare(read(row).value, wanted) <= 0;
  }
}

/** Below 0, 0 or above 0 as in sorting. A number and a text do not compare, so that no such test holds. */
function compare(a: Comparable, b: Comparable): number {
  if (typeof a !== typeof b) return Number.NaN;
  return a === b ? 0 : a < b ? -1 : 1;
}

interface Cell {
  /** In small letters. */
  text: string;
  value: Comparable;
}

/** Numbers of rows and outlines are codes: 1.10 is not 1.1, and "3,5" are two predecessors. */
function isCodeColumn({ key }: MspColumn): boolean {
  return key === 'outline' || key === 'wbs' || key === 'pred' || key === 'succ';
}

function typedValue(currency: string, text: string): Comparable {
  return amountIn(currency, text) ?? filterValueOf(text);
}

/** The number after the currency of the project, whose letters or points would hide it. */
function amountIn(currency: string, text: string): number | null {
  const value = currency !== '' && text.startsWith(currency) ? cellValueForFilter(text.slice(currency.length)) : null;
  return typeof value === 'number' ? value : null;
}

function cellReader(column: MspColumn, context: MspSheetContext): (row: MspSheetRow) => Cell {
  const { cur, s } = context;
  const field = column.udf === undefined ? undefined : customFieldOf(s, column.udf);
  return (row) => {
    const shown = column.text(row, context);
    if (field && row.a) {
      const kept = field.kept?.(row.a) ?? shown;
      // A part of a date may be sought as it stands in the cell.
      const figureText = field.type === 'date' ? `${shown} ${kept}` : kept;
      return customCell(field.get(row.a, columnContext(s)), figureText);
    }
    const text = shown.toLowerCase();
    return { text, value: isCodeColumn(column) ? text : (amountIn(cur, shown) ?? cellValueForFilter(shown)) };
  };
}

/** What a custom field holds. Its cell may show a figure in the user's own way, or a sign in place of a word. */
function customCell(held: CellValue, figureText: string): Cell {
  if (typeof held === 'number') return { text: figureText.toLowerCase(), value: held };
  const text = String(held ?? '').toLowerCase();
  // A field of texts may hold days as "2024-05-06".
  const day = /^\d{4}-\d\d-\d\d$/.test(text) ? parseDateText(text) : null;
  return { text, value: day ?? cellValueForFilter(text) };
}
