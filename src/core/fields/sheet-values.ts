import { dateAt, timeWritten, typedDateIn, type WrittenDate } from '../../basics/dates';
import { roundTo } from '../../basics/numbers';
import { plainText } from '../../basics/texts';
import { dayInFilesAndReports, dayMs, type Time, utcDayStart } from '../../basics/time';
import type { Activity, ActivityPatch } from '../schedule/activity';
import { dayHours } from '../schedule/lookups';
import { parseNumber } from '../schedule/typed-text';
import { type CellValue, type ColumnContext, type ColumnDef, cellText, exactValue, typedFigure } from './column';
import { displaySettings } from './display';
import { indicatorIcons, valueOfLabel } from './labels';

/** A cell as a spreadsheet gives it. Like every time of a project, a date has the wall clock in its UTC fields. */
export type SheetValue = string | number | boolean | Date | null | undefined;

/** The longest text that a cell can hold. */
export const longestText = 32_767;

/** What an export writes of an activity. By it, an import also tells the cells that nobody has touched. */
export function exportCellValue(
  column: ColumnDef,
  activity: Activity,
  context: ColumnContext,
): string | number | Date | null {
  const value = column.type === 'duration' ? exactValue(column, activity, context) : column.get(activity, context);
  if (typeof value === 'number') {
    if (!Number.isFinite(value)) return null;
    if (column.type === 'date') return new Date(value);
    return column.type === 'duration' ? roundTo(value, 6) : value;
  }
  const text = plainText(cellText(column, activity, context)).slice(0, longestText);
  return isEmptyCell(text) ? null : text;
}

/** Whether a cell only repeats what the activity holds, be it as an export writes it or as the text shown. */
export function repeatsValue(
  activity: Activity,
  column: ColumnDef,
  value: SheetValue,
  context: ColumnContext,
): boolean {
  const written = exportCellValue(column, activity, context);
  if (value === written) return true;
  if (column.isTextOf?.(activity, plainText(String(value ?? '')).trim(), context)) return true;
  if (written === null || isEmptyCell(value)) return written === null && isEmptyCell(value);
  if (written instanceof Date && repeatsDate(written.getTime(), value)) return true;
  if (typeof value === 'string') {
    const text = plainText(value).trim();
    const shown = typeof written === 'string' ? written.trim() : cellText(column, activity, context);
    // What only names something, such as a project, does so in any case.
    if (text === shown || (!column.set && text.toLowerCase() === shown.toLowerCase())) return true;
  }
  const typed = coerceCellValue(column, value, activity, context);
  // Tables give durations with two decimals, and figures lose their last ones on the way through another unit.
  const lost = column.type === 'duration' ? 0.006 : 1e-4;
  if (typeof typed === 'number' && typeof written === 'number' && Math.abs(typed - written) < lost) return true;
  return typed === column.get(activity, context);
}

/** Sheets keep dates to the minute, and often only the day; that is then no other date. */
export function repeatsDate(own: Time, value: SheetValue): boolean {
  const written = parseSheetDate(value);
  if (written === null) return false;
  const time = written.day + (written.clock ?? 0);
  // Saved as text, a date keeps two digits of its year.
  return time === utcDayStart(own) || Math.abs(time - own) < 60_000 || value === dayInFilesAndReports(own);
}

/** What a cell changes in an activity; null when the column or the activity cannot take it. */
export function applyCellValue(
  activity: Activity,
  column: ColumnDef,
  value: SheetValue,
  context: ColumnContext,
): ActivityPatch | null {
  const typed = coerceCellValue(column, value, activity, context);
  return typed === undefined || !column.set ? null : column.set(activity, typed, context);
}

/** What a spreadsheet shows in the place of a result, in any language: "#REF!", "#N/A", "#NOM?". */
const failedFormula = /^#(?:N\/A|[\p{Lu}\d/_ ]+[!?])$/u;

/**
 * A cell as a value of the column's type; undefined when there is none or it cannot be read. What it is typed over says the
 * hour of a date without one.
 */
export function coerceCellValue(
  column: ColumnDef,
  value: SheetValue,
  activity: Activity,
  context: ColumnContext,
  typedOver?: CellValue,
): CellValue | undefined {
  if (value === undefined) return undefined;
  if (isEmptyCell(value)) return column.type === 'text' || column.type === 'enum' ? '' : null;
  switch (column.type) {
    case 'date': {
      const written = parseSheetDate(value);
      return written ? timeWritten(written, (day) => column.onDay!(activity, day, context, typedOver)) : undefined;
    }
    case 'duration':
      return typeof value === 'number' ? value : durationIn(String(value), dayHours(context.s, activity));
    case 'number':
      return typeof value === 'number' ? value : figureIn(column, String(value));
    case 'percent':
      // Spreadsheets keep 50 % as 0.5.
      if (typeof value === 'number') return value > 0 && value < 1 ? roundTo(value * 100, 6) : value;
      return parseNumber(String(value).replaceAll('%', '')) ?? undefined;
    case 'bool':
      return /^(y|yes|true|1)$/i.test(String(value));
    case 'enum':
      return optionOf(column, String(value));
    default:
      if (value instanceof Date) return Number.isNaN(value.getTime()) ? undefined : value.toISOString().slice(0, 10);
      return failedFormula.test(String(value)) ? undefined : String(value);
  }
}

/** A figure of a column. Spreadsheets also show 0.25 as "25%". */
function figureIn(column: ColumnDef, text: string): number | undefined {
  const figure = typedFigure(column, text.replace(/%$/, ''));
  if (figure === null) return undefined;
  return text.endsWith('%') ? figure / 100 : figure;
}

/** A duration in the unit shown. Its text may name another: "5d" are 40 hours. */
function durationIn(text: string, hoursPerDay: number): number | undefined {
  const trimmed = text.trim();
  const word = durationUnit.exec(trimmed)?.[0] ?? '';
  const number = parseNumber(trimmed.slice(0, trimmed.length - word.length));
  if (number === null) return undefined;
  const shown = displaySettings.durationUnit;
  const unit = word.charAt(0).toLowerCase() || shown;
  if (unit === shown) return number;
  const hours = unit === 'h' ? number : number * hoursPerDay * (unit === 'w' ? 5 : 1);
  return shown === 'h' ? hours : hours / hoursPerDay;
}

const durationUnit = /(?:d|days?|h|hrs?|hours?|w|wks?|weeks?)$/i;

export function isDurationUnit(text: string): boolean {
  return durationUnit.exec(text)?.index === 0;
}

export function isEmptyCell(value: SheetValue): value is '' | null | undefined {
  return value == null || (typeof value === 'string' && value.trim() === '');
}

/** The choice that a text names in any case, by the value that is stored for it or by the sign that is shown for it. */
export function optionOf({ options, labels = {} }: ColumnDef, typed: string): string | undefined {
  const text = typed.trim();
  const stored = text.toLowerCase();
  const label = Object.hasOwn(labels, stored) ? labels[stored] : valueOfLabel(indicatorIcons, text);
  const name = (label ?? text).toLowerCase();
  return options?.find((option) => option.toLowerCase() === name);
}

/** A date as spreadsheets and planners write it; null when it is not one. At midnight, a cell names the day alone. */
export function parseSheetDate(value: SheetValue): WrittenDate | null {
  if (typeof value === 'string') return typedDateIn(value);
  // The serial number of a day is counted from the end of 1899.
  const isSerial = typeof value === 'number' && value > 20_000 && value < 80_000;
  const time = isSerial ? Math.round((value - 25_569) * dayMs) : value instanceof Date ? value.getTime() : Number.NaN;
  return Number.isNaN(time) ? null : dateAt(time);
}
