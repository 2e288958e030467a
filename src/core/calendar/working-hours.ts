import { twoDigits } from '../../basics/time';
import type { Span } from './calendar';

/** Sunday first, as in the week of a calendar. */
export const weekdayFullNames = ['Sunday', 'Monday', 'Tuesday', 'Wednesday', 'Thursday', 'Friday', 'Saturday'];

const spanForm = /^\s*(\d{1,2})(?::(\d\d))?\s*-\s*(\d{1,2})(?::(\d\d))?\s*$/;

/** The working time of a day from a text such as "8-12, 13:30-17", in its order; null when it cannot be read. */
export function parseWorkingHours(text: string): Span[] | null {
  if (text.trim() === '') return [];
  const spans: Span[] = [];
  for (const piece of text.split(',')) {
    const [, fromHour, fromMinutes = 0, toHour, toMinutes = 0] = spanForm.exec(piece) ?? [];
    const from = Number(fromHour) + Number(fromMinutes) / 60;
    const to = Number(toHour) + Number(toMinutes) / 60;
    if (!(to > from && to <= 24)) return null;
    spans.push([from, to]);
  }
  return spans.sort((a, b) => a[0] - b[0]);
}

/** The text that reads as the same spans: "08:00-12:00, 13:00-17:00"; empty for a day without work. */
export function formatWorkingSpans(spans: readonly Span[]): string {
  return spans.map(([from, to]) => `${formatHourOfDay(from)}-${formatHourOfDay(to)}`).join(', ');
}

/** "08:20" for 8.3333; the end of the day is "24:00". */
export function formatHourOfDay(hour: number): string {
  const minutes = Math.round(hour * 60);
  return `${twoDigits(Math.floor(minutes / 60))}:${twoDigits(minutes % 60)}`;
}
