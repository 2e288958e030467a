import { roundTo } from '../../basics/numbers';
import { dayMs, hourMs, type Time, utcDayStart } from '../../basics/time';
import type { Activity, ActivityPatch } from '../schedule/activity';
import { fullYear, monthNumber, parseNumber, wallTime } from '../schedule/typed-text';
import { type CellValue, type ColumnContext, type ColumnDef, cellText } from './column';
import { displaySettings } from './display';

/** A cell as a spreadsheet gives it. The fields of a date object in local time are the project's wall clock. */
export type SheetValue = string | number | boolean | Date | null | undefined;

/** The first column whose label or id is a title, in any case. */
export function columnByTitle(title: string, columns: readonly ColumnDef[]): ColumnDef | undefined {
  const wanted = title.trim().toLowerCase();
  return columns.find(({ label, id }) => label.toLowerCase() === wanted || id.toLowerCase() === wanted);
}

/** What a cell changes in an activity; null when the column or the activity cannot take it. */
export function applyCellValue(
  activity: Activity,
  column: ColumnDef,
  value: SheetValue,
  context: ColumnContext,
): ActivityPatch | null {
  const typed = coerceCellValue(column, value);
  return typed === undefined || !column.set ? null : column.set(activity, typed, context);
}

/** Whether a cell only repeats what the activity holds, be it as the value or as the text shown. */
export function repeatsValue(
  activity: Activity,
  column: ColumnDef,
  value: SheetValue,
  context: ColumnContext,
): boolean {
  const own = column.get(activity, context);
  if (value === own || coerceCellValue(column, value) === (own ?? emptyValue(column))) return true;
  if (column.type === 'date' && typeof own === 'number' && repeatsDate(own, value)) return true;
  return typeof value === 'string' && value.trim() !== '' && value.trim() === cellText(column, activity, context);
}

/** Sheets keep dates to the minute, and often only the day; that is then no other date. */
function repeatsDate(own: Time, value: SheetValue): boolean {
  const written = parseSheetDate(value, 0);
  return written !== null && (written === utcDayStart(own) || Math.abs(written - own) < 60_000);
}

function emptyValue({ type }: ColumnDef): CellValue {
  return type === 'text' || type === 'enum' ? '' : null;
}

/** A cell as a value of the column's type; undefined when there is none or it cannot be read. */
export function coerceCellValue(column: ColumnDef, value: SheetValue): CellValue | undefined {
  if (value === undefined) return undefined;
  if (value === null || value === '') return emptyValue(column);
  switch (column.type) {
    case 'date':
      return parseSheetDate(value, /finish/i.test(column.id) ? 17 : 8) ?? undefined;
    case 'duration':
    case 'number':
      return typeof value === 'number' ? value : (parseNumber(String(value).replace(/\s*d\s*$/i, '')) ?? undefined);
    case 'percent':
      // Spreadsheets keep 50 % as 0.5.
      if (typeof value === 'number') return value > 0 && value < 1 ? roundTo(value * 100, 6) : value;
      return parseNumber(String(value).replaceAll('%', '')) ?? undefined;
    case 'bool':
      return /^(y|yes|true|1)$/i.test(String(value));
    default:
      if (!(value instanceof Date)) return String(value);
      return Number.isNaN(value.getTime()) ? undefined : new Date(wallClockOf(value)).toISOString().slice(0, 10);
  }
}

const actualMark = /(?:\*\s*)?A$/i;
const clock = String.raw`(?:[T ]\s*(\d{1,2}):(\d\d)(?::\d\d)?)?`;
const namedMonth = new RegExp(String.raw`^(\d{1,2})[-/ ]([a-z]{3,})[-/ ](\d{2,4})${clock}$`, 'i');
const yearFirst = new RegExp(String.raw`^(\d{4})-(\d\d)-(\d\d)${clock}`);
const slashes = new RegExp(String.raw`^(\d{1,2})/(\d{1,2})/(\d{4})${clock}$`);

/** A date as spreadsheets and planners write it, at a usual hour when it names none; null when it is not one. */
export function parseSheetDate(value: SheetValue, usualHour = 8): Time | null {
  if (value instanceof Date) {
    const time = wallClockOf(value);
    return Number.isNaN(time) ? null : value.getHours() === 0 ? time + usualHour * hourMs : time;
  }
  if (typeof value === 'number') {
    // The serial number of a day, counted from the end of 1899.
    if (value <= 20_000 || value >= 80_000) return null;
    return Math.round((value - 25_569) * dayMs) + (Number.isInteger(value) ? usualHour * hourMs : 0);
  }
  if (typeof value !== 'string') return null;
  const text = value.trim().replace(actualMark, '').trim();
  const timeOf = (year: number, month: number, day: number, hour?: string, minute?: string) =>
    wallTime(year, month, day, hour === undefined ? usualHour : Number(hour), Number(minute ?? 0));
  const named = namedMonth.exec(text);
  if (named) return timeOf(fullYear(named[3]), monthNumber(named[2]), Number(named[1]), named[4], named[5]);
  const iso = yearFirst.exec(text);
  if (iso) return timeOf(Number(iso[1]), Number(iso[2]), Number(iso[3]), iso[4], iso[5]);
  const numbers = slashes.exec(text);
  if (!numbers) return null;
  const [day, month] =
    displaySettings.dateFormat === 'mm/dd/yyyy' ? [numbers[2], numbers[1]] : [numbers[1], numbers[2]];
  return timeOf(Number(numbers[3]), Number(month), Number(day), numbers[4], numbers[5]);
}

function wallClockOf(date: Date): Time {
  return Date.UTC(date.getFullYear(), date.getMonth(), date.getDate(), date.getHours(), date.getMinutes());
}
