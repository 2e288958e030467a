import { sum } from './numbers';
import {
  dayInFilesAndReports,
  monthAbbrev,
  monthNames,
  type Time,
  timeOfDay,
  twoDigits,
  utcDayStart,
  wallClockAt,
  weekdayNames,
} from './time';

/* How dates are written on every screen, and how they are read again. The language of the browser has no say in it. */

/** The form of days in files and Reports, which everybody gets alike. */
export const commonDateForm = 'dd-Mmm-yy';
let dateForm = commonDateForm;

/** Has days written in one of the forms of `formatDay`; any other text stands for its last. */
export function applyDateForm(form: string): void {
  dateForm = form;
}

/** Whether the month stands before the day in dates of numbers alone, as in "03/06/26" for the 6th of March. */
export function isMonthFirst(): boolean {
  return dateForm === 'mm/dd/yyyy';
}

/** A day as everywhere on the screen; the empty text for a missing one. */
export function formatDay(time: Time | null | undefined, form = dateForm): string {
  if (time == null || !Number.isFinite(time)) return '';
  const date = new Date(time);
  const year = date.getUTCFullYear();
  switch (form) {
    case 'dd-Mmm-yyyy':
      return `${twoDigits(date.getUTCDate())}-${monthAbbrev(date)}-${year}`;
    case 'dd/mm/yyyy':
    case 'mm/dd/yyyy':
      return `${formatDayAndMonth(time)}/${year}`;
    case 'yyyy-mm-dd':
      return `${year}-${twoDigits(date.getUTCMonth() + 1)}-${twoDigits(date.getUTCDate())}`;
    default:
      return dayInFilesAndReports(time);
  }
}

/**
 * A text that was written for a file, with its days as on the screen. Where it has a colon, only those behind it: the name of
 * an activity stays as it is.
 */
export function withShownDays(text: string): string {
  return text.replace(/\b\d\d-[A-Z][a-z]{2}-\d{2,4}\b(?!.*:)/g, (day) => formatDay(parseDateText(day)) || day);
}

/** What a typed text lacks that is no date, behind the name of its field. */
export function datesNeed(): string {
  const example = formatDay(Date.UTC(2026, 2, 5));
  return `needs a day, a month and a year from 1900 on, and the month must have that day. The 5th of March is ${example}.`;
}

/** A day with the hour and minute: "05-Mar-26 08:00". */
export function formatDayAndTime(time: Time | null | undefined): string {
  const day = formatDay(time);
  return day && `${day} ${new Date(time!).toISOString().slice(11, 16)}`;
}

/** The same for a moment, in milliseconds or as an ISO text, on the user's own clock; empty when it is none. */
export function formatLocalDateTime(moment: string | number): string {
  return formatDayAndTime(wallClockAt(new Date(moment).getTime()));
}

/** "06/03" for the 6th of March, or "03/06" where months come first. */
export function formatDayAndMonth(time: Time): string {
  const date = new Date(time);
  const numbers = [twoDigits(date.getUTCDate()), twoDigits(date.getUTCMonth() + 1)];
  return (isMonthFirst() ? numbers.reverse() : numbers).join('/');
}

/**
 * The time that a planner has typed or pasted, in any form in which dates are shown: "05-Mar-26", "Thu 05/03/26",
 * "2026-03-05 08:00". Of numbers alone, those come first that do so on the screen. Null for any other text.
 */
export function parseTypedDate(text: string): Time | null {
  return timeOf(typedDateIn(text));
}

/** The same with the day and the clock apart. A weekday that fits only one order of day and month settles it. */
export function typedDateIn(text: string): WrittenDate | null {
  const order = orderByWeekday(text);
  return dateIn(text, order === 0 ? isMonthFirst() : order > 0);
}

/** A date without its weekday. Where the text of a date that has one is edited, the old one often stays. */
export function withoutWeekday(text: string): string {
  return text.trim().replace(weekday, '');
}

/** The time that a kept text names. It has the same meaning however dates are shown, so numbers alone name none. */
export function parseDateText(text: string): Time | null {
  return timeOf(dateIn(text));
}

/** A date as it was written. */
export interface WrittenDate {
  day: Time;
  /** Null where the text names the day alone. */
  clock: Time | null;
}

/** The time of a written date; where it names the day alone, the one that is meant by that. */
export function timeWritten({ day, clock }: WrittenDate, onDay: (day: Time) => Time): Time {
  return clock === null ? onDay(day) : day + clock;
}

/**
 * A written date as one time, which `dateAt` takes apart again. Midnight stands for the day alone, so where midnight itself was
 * written, it is a millisecond later.
 */
export function givenTime({ day, clock }: WrittenDate): Time {
  return day + (clock === 0 ? 1 : (clock ?? 0));
}

/** A time as a date that was written; at midnight, it names the day alone. */
export function dateAt(time: Time): WrittenDate {
  const clock = timeOfDay(time);
  return { day: utcDayStart(time), clock: clock === 1 ? 0 : clock || null };
}

/** Such a date as it is written: the day, and the hour where it names one. */
export function formatGiven(time: Time | null | undefined): string {
  return time != null && timeOfDay(time) > 0 ? formatDayAndTime(time) : formatDay(time);
}

/** What a text says of a date; of numbers alone, only with the order of day and month. */
export function dateIn(text: string, hasMonthFirst?: boolean): WrittenDate | null {
  const trimmed = text.trim();
  if (trimmed.length > longestDate) return null;
  const written = withoutWeekday(trimmed).replace(actualMark, '');
  const clock = clockForm.exec(written);
  const timeOfDay = clock && wallTime(1970, 1, 1, hourOf(clock), Number(clock[2]), Number(clock[3] ?? 0));
  const day = dayIn(clock ? written.slice(0, clock.index) : written, hasMonthFirst);
  return day === null || (clock && timeOfDay === null) ? null : { day, clock: timeOfDay };
}

/** Stands behind a date that could be another day. */
export const unclearOrder = ' (day or month first?)';

/**
 * Makes the dates of a whole table readable as typed ones. Those of numbers alone have one order of day and month in a column,
 * which is told by some of them: by a day above 12, or by a weekday that fits only one order. Where none does, other columns
 * tell it. One that stays unclear, as its table contradicts itself, becomes unreadable.
 */
export function datesOfTable(
  rows: readonly (readonly unknown[])[],
  isOfDates: readonly boolean[],
): (text: string, place: number) => string {
  const told = isOfDates.map((isDate, place) => (isDate ? ordersIn(rows.map((row) => row[place])) : []));
  const inTable = commonOrder(told.flat());
  const orders = told.map((own) => (own.length > 0 ? commonOrder(own) : inTable));
  return (text, place) => {
    const turned = withDayAndMonthTurned(text);
    if (turned === text) return text;
    const [own, common] = [orderIn(text), orders[place]];
    if (own * common < 0 || (own === 0 && Number.isNaN(common))) return text + unclearOrder;
    const order = own || common;
    return order === 0 || order > 0 === isMonthFirst() ? text : turned;
  };
}

/** The orders that the dates among some cells tell. */
function ordersIn(cells: readonly unknown[]): number[] {
  // Thousands of dates have few different ones.
  return [...new Set(cells)].flatMap((cell) => (typeof cell === 'string' && orderIn(cell)) || []);
}

/** The order that all tell but for a few mistyped dates: 0 where none tells any, NaN where they contradict each other. */
function commonOrder(orders: readonly number[]): number {
  const common = sum(orders);
  return Math.abs(common) < 0.8 * orders.length ? Number.NaN : common;
}

/** Above 0 for a date that can only have its month first, below 0 for one that can only have its day first, else 0. */
function orderIn(text: string): number {
  const [day, month] = [dateIn(text, false)?.day, dateIn(text, true)?.day];
  if (day === month) return 0;
  if (day === undefined || month === undefined) return day === undefined ? 1 : -1;
  // No country writes the month first and a point behind it.
  return orderByWeekday(text) || (/^\D*\d+\./.test(text) ? -1 : 0);
}

/** The same by its weekday alone. */
function orderByWeekday(text: string): number {
  const name = weekday.exec(text.trim())?.[1].toLowerCase();
  if (name === undefined) return 0;
  const fits = (hasMonthFirst: boolean) => {
    const date = dateIn(text, hasMonthFirst);
    return date !== null && weekdayNames[new Date(date.day).getUTCDay()].toLowerCase() === name;
  };
  return Number(fits(true)) - Number(fits(false));
}

/** A date of numbers alone in the other order; any other text as it is. */
export function withDayAndMonthTurned(text: string): string {
  return text.replace(/\b(\d{1,2})([/.-])(\d{1,2})(?=[/.-]\d)/, '$3$2$1');
}

/** Far more than any has. Long runs of blanks would keep these patterns busy. */
const longestDate = 60;
const weekday = /^(sun|mon|tue|wed|thu|fri|sat)[a-z]*[.,]?\s+/i;
/** Stands behind dates that have happened. */
const actualMark = /\s*\*?\s*A$|\s*\*$/i;
const clockForm = /(?:T|,?\s+)(\d{1,2}):(\d\d)(?::(\d\d)(?:\.\d+)?)?(?:Z|\s*([ap])\.?m\.?)?$/i;
const yearFirst = /^(\d{4})-(\d{1,2})-(\d{1,2})$/;
const namedMonth = /^(?:(\d{1,2})[-/. ]\s*([a-z]{3,})|([a-z]{3,})[-/. ]\s*(\d{1,2}),?)[-/. ]\s*(\d{4}|\d{2})$/i;
const numbersAlone = /^(\d{1,2})[-/.](\d{1,2})[-/.](\d{4}|\d{2})$/;

/** The hour of a clock: of one with "AM" or "PM", 12 is the first. */
function hourOf([, digits, , , half]: RegExpExecArray): number {
  const hour = Number(digits);
  if (!half) return hour;
  return hour > 12 ? Number.NaN : (hour % 12) + (half.toLowerCase() === 'p' ? 12 : 0);
}

function dayIn(text: string, hasMonthFirst: boolean | undefined): Time | null {
  const iso = yearFirst.exec(text);
  // A mistyped year such as 0202 is none.
  if (iso) return Number(iso[1]) < 1900 ? null : wallTime(Number(iso[1]), Number(iso[2]), Number(iso[3]));
  const named = namedMonth.exec(text);
  if (named) {
    const [, day, month, firstMonth, secondDay, year] = named;
    return wallTime(fullYear(year), monthNumber(month ?? firstMonth), Number(day ?? secondDay));
  }
  const numbers = hasMonthFirst === undefined ? null : numbersAlone.exec(text);
  if (!numbers) return null;
  const [day, month] = hasMonthFirst ? [numbers[2], numbers[1]] : [numbers[1], numbers[2]];
  return wallTime(fullYear(numbers[3]), Number(month), Number(day));
}

function timeOf(date: WrittenDate | null): Time | null {
  return date && timeWritten(date, (day) => day);
}

/** The time with these fields; null when there is no such day or hour. */
export function wallTime(year: number, month: number, day: number, hour = 0, minute = 0, second = 0): Time | null {
  const time = Date.UTC(year, month - 1, day);
  const date = new Date(time);
  const isDay = date.getUTCFullYear() === year && date.getUTCMonth() === month - 1 && date.getUTCDate() === day;
  return isDay && hour < 24 && minute < 60 && second < 60 ? time + ((hour * 60 + minute) * 60 + second) * 1000 : null;
}

/** The number, from 1, of the month whose English name begins with a text's first three letters; 0 for none. */
export function monthNumber(name: string): number {
  const start = name.slice(0, 3).toLowerCase();
  return monthNames.findIndex((month) => month.toLowerCase() === start) + 1;
}

/** A typed year; of two digits it is one of this century. */
export function fullYear(text: string): number {
  return Number(text) + (Number(text) < 100 ? 2000 : 0);
}
