import { utcDayStart } from '../../../src/basics/time';
import type { Span } from '../../../src/core/calendar/calendar';
import { writeP6CalendarData } from '../../../src/core/calendar/p6-calendar';
import { parseXerDate } from '../../../src/interchange/xer/rows';
import type { P6Record } from './objects';

const weekdays = ['sun', 'mon', 'tue', 'wed', 'thu', 'fri', 'sat'];

/** The working time of a calendar as the text that P6 keeps it in. */
export function calendarData({ StandardWorkWeek, HolidayOrExceptions }: P6Record): string {
  const week: Span[][] = weekdays.map(() => []);
  for (const day of recordsWith(StandardWorkWeek, 'DayOfWeek')) {
    const weekday = weekdays.indexOf(String(day.DayOfWeek).slice(0, 3).toLowerCase());
    if (weekday >= 0) week[weekday] = spansOf(day);
  }
  const exceptions = recordsWith(HolidayOrExceptions, 'Date').flatMap((day) => {
    const date = parseXerDate(String(day.Date));
    return date === null ? [] : { date: utcDayStart(date), spans: spansOf(day) };
  });
  const holidays = exceptions.filter(({ spans }) => spans.length === 0).map(({ date }) => date);
  const workdays = exceptions.filter(({ spans }) => spans.length > 0);
  return writeP6CalendarData({ id: '', name: '', week, holidays, workdays, hoursPerDay: 8 });
}

/** The records with a field, wherever they lie: versions of P6 may wrap the days into more or fewer lists. */
function recordsWith(value: unknown, field: string): P6Record[] {
  if (value === null || typeof value !== 'object') return [];
  if (Object.hasOwn(value, field)) return [value as P6Record];
  return Object.values(value).flatMap((inner) => recordsWith(inner, field));
}

function spansOf(day: P6Record): Span[] {
  return recordsWith(day.WorkTime, 'Start').flatMap(({ Start, Finish }): Span[] => {
    const from = minutesOf(Start);
    let to = minutesOf(Finish);
    if (from === null || to === null) return [];
    // P6 names the last minute of a shift: 16:59 is 17:00.
    if (to % 5 === 4) to++;
    return [[from / 60, to / 60 || 24]];
  });
}

function minutesOf(time: unknown): number | null {
  const [, hours, minutes] = /(\d\d):(\d\d)/.exec(String(time)) ?? [];
  return hours === undefined ? null : Number(hours) * 60 + Number(minutes);
}
