import { roundTo } from './numbers';

/** Milliseconds since 1970 whose UTC fields are a wall clock. No time zone is ever applied. */
export type Time = number;

export const minuteMs = 60_000;
export const hourMs = 3_600_000;
export const dayMs = 86_400_000;

export const monthNames = ['Jan', 'Feb', 'Mar', 'Apr', 'May', 'Jun', 'Jul', 'Aug', 'Sep', 'Oct', 'Nov', 'Dec'];
export const weekdayNames = ['Sun', 'Mon', 'Tue', 'Wed', 'Thu', 'Fri', 'Sat'];

/** A number as days, months and minutes are written: "05". */
export function twoDigits(value: number): string {
  return String(value).padStart(2, '0');
}

export function monthAbbrev(date: Date): string {
  return monthNames[date.getUTCMonth()];
}

/** The last two digits of a year of this century, as which they are read again; of any other year all digits. */
export function shortYear(date: Date): string {
  const year = date.getUTCFullYear();
  return year < 2000 || year > 2099 ? String(year) : twoDigits(year % 100);
}

/** The start of the day that holds a time. */
export function utcDayStart(time: Time): Time {
  return Math.floor(time / dayMs) * dayMs;
}

/** Whether two times fall on one day; null falls on none. */
export function isSameDay(one: Time | null, other: Time | null): boolean {
  return one !== null && other !== null && utcDayStart(one) === utcDayStart(other);
}

/** The start of the Monday with which the week of a time begins. */
export function weekStart(time: Time): Time {
  return utcDayStart(time) - ((new Date(time).getUTCDay() + 6) % 7) * dayMs;
}

/** By how many days a time is later than another one, rounded if decimals are given; null when either is missing. */
export function daysBetween(from: Time | null, to: Time | null, decimals?: number): number | null {
  if (from === null || to === null) return null;
  const days = (to - from) / dayMs;
  return decimals === undefined ? days : roundTo(days, decimals);
}

/** The first day, 00:00, of the month that lies a number of months after the month of a time. */
export function monthStartPlus(time: Time, months: number): Time {
  const date = new Date(time);
  // `Date.UTC` would take the year 26 for 1926.
  return utcDayStart(date.setUTCMonth(date.getUTCMonth() + months, 1));
}

export function monthStart(time: Time): Time {
  return monthStartPlus(time, 0);
}

/** How many months the month of a time lies after that of another one. */
export function monthsBetween(from: Time, to: Time): number {
  const [first, last] = [new Date(from), new Date(to)];
  return (last.getUTCFullYear() - first.getUTCFullYear()) * 12 + last.getUTCMonth() - first.getUTCMonth();
}

/** "Mar '24" */
export function formatMonth(time: Time): string {
  const date = new Date(time);
  return `${monthAbbrev(date)} '${shortYear(date)}`;
}

/** "05-Mar-24"; the empty text for a missing time. */
export function dayInFilesAndReports(time: Time | null | undefined): string {
  if (time == null) return '';
  const date = new Date(time);
  return `${twoDigits(date.getUTCDate())}-${monthAbbrev(date)}-${shortYear(date)}`;
}

/** "Mon, 05 Feb 2024". */
export function formatWeekdayDate(time: Time): string {
  const date = new Date(time);
  const day = twoDigits(date.getUTCDate());
  return `${weekdayNames[date.getUTCDay()]}, ${day} ${monthAbbrev(date)} ${date.getUTCFullYear()}`;
}

/** "+3d" for later, "-2d" for earlier, "0d". */
export function formatDayShift(days: number): string {
  return `${days > 0 ? '+' : ''}${days}d`;
}

/** An hour of the day as "07:30"; midnight is "00:00" at either end. */
export function formatClockTime(hour: number): string {
  const minutes = Math.round(hour * 60);
  return `${twoDigits(Math.floor(minutes / 60) % 24)}:${twoDigits(minutes % 60)}`;
}

/** A time as the value of a date-and-time input, to the minute. */
export function toDateTimeInput(time: Time | null | undefined): string {
  return time == null ? '' : new Date(time).toISOString().slice(0, 16);
}

/** The time that a date-and-time input holds; null when it is empty or unreadable. */
function fromDateTimeInput(text: string): Time | null {
  if (text === '') return null;
  const time = Date.parse(text.length === 16 ? `${text}:00Z` : `${text}Z`);
  return Number.isNaN(time) ? null : time;
}

/** The day of a time as the value of a date input. */
export function timeToDateInput(time: Time | null | undefined): string {
  return toDateTimeInput(time).slice(0, 10);
}

/** The start of the day that a date input holds; null when it is empty or unreadable. */
export function dateInputToDay(text: string): Time | null {
  return text === '' ? null : fromDateTimeInput(`${text}T00:00`);
}

/** Another day at the time of day of a time. */
export function sameHourOn(day: Time, time: Time): Time {
  return utcDayStart(day) + timeOfDay(time);
}

/** The earlier of two times, of which either may be missing. */
export function earlier(a: Time | null, b: Time | null): Time | null {
  return a === null || (b !== null && b < a) ? b : a;
}

/** The later of two times, of which either may be missing. */
export function later(a: Time | null, b: Time | null): Time | null {
  return a === null || (b !== null && b > a) ? b : a;
}

/** The earliest of the times that are there; null when none is. */
export function earliest(times: readonly (Time | null)[]): Time | null {
  return times.reduce(earlier, null);
}

/** The latest of the times that are there; null when none is. */
export function latest(times: readonly (Time | null)[]): Time | null {
  return times.reduce(later, null);
}

/** The milliseconds since the start of the day. */
export function timeOfDay(time: Time): number {
  return time - utcDayStart(time);
}

/** What the user's own clock shows now, as a time of a project. */
export function wallClockNow(): Time {
  return wallClockAt(Date.now());
}

/** What the user's own clock showed at a moment. */
export function wallClockAt(moment: number): Time {
  return moment - new Date(moment).getTimezoneOffset() * minuteMs;
}

/** The hour and minute of a moment on the user's own clock, two digits each. */
export function formatLocalTime(moment: number): string {
  return formatClockTime(timeOfDay(wallClockAt(moment)) / hourMs);
}
