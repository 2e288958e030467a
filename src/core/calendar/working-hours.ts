import { twoDigits } from '../../basics/time';
import type { Span } from './calendar';

/** Sunday first, as in the week of a calendar. */
export const weekdayFullNames = ['Sunday', 'Monday', 'Tuesday', 'Wednesday', 'Thursday', 'Friday', 'Saturday'];

/** The working time of a day from a text such as "8-12, 13:30-17", in its order; null when it cannot be read. */
export function parseWorkingHours(text: string): Span[] | null {
  if (text.trim() === '') return [];
  const spans: Span[] = [];
  for (const piece of text.split(',')) {
    const [from, to, ...more] = piece.split('-').map((hour) => parseHourOfDay(withMinutes(hour)));
    if (from == null || to == null || to <= from || more.length > 0) return null;
    spans.push([from, to]);
  }
  return spans.sort((a, b) => a[0] - b[0]);
}

/** The text that reads as the same spans: "08:00-12:00, 13:00-17:00"; empty for a day without work. */
export function formatWorkingSpans(spans: readonly Span[], dash = '-'): string {
  return spans.map(([from, to]) => `${formatHourOfDay(from)}${dash}${formatHourOfDay(to)}`).join(', ');
}

/** The hour that a text such as "8:30" means; null when it is none, or lies after midnight. */
export function parseHourOfDay(text: string): number | null {
  const [, hours, minutes] = /^\s*(\d{1,2}):(\d\d)\s*$/.exec(text) ?? [];
  const hour = Number(hours) + Number(minutes) / 60;
  return hour <= 24 ? hour : null;
}

/** "08:20" for 8.3333; the end of the day is "24:00". */
export function formatHourOfDay(hour: number): string {
  const minutes = Math.round(hour * 60);
  return `${twoDigits(Math.floor(minutes / 60))}:${twoDigits(minutes % 60)}`;
}

function withMinutes(hour: string): string {
  return hour.includes(':') ? hour : `${hour.trim()}:00`;
}
