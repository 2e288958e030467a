import { plainNumber, roundTo } from '../../../basics/numbers';
import { counted } from '../../../basics/texts';

export interface ParsedDuration {
  hours: number;
  /** The text ended in "?". */
  estimated: boolean;
}

/** Reads a typed duration such as "5d", "2w" or "3ed?"; null when it is none. */
export function parseDurationText(text: string, hpd: number): ParsedDuration | null {
  const parts = durationForm.exec(text.trim().toLowerCase());
  if (!parts) return null;
  const [, digits, elapsed, word, mark] = parts;
  const number = plainNumber(digits);
  const unitHours = durationUnits.get(word || 'd');
  if (number === null || number < 0 || !unitHours) return null;
  const hours = unitHours(hpd);
  // Elapsed units go on day and night. An hour is as long either way.
  const isHour = unitHours === hour;
  return { hours: roundTo(number * (elapsed && !isHour ? (hours * 24) / hpd : hours), 4), estimated: mark !== '' };
}

/**
 * The hours that a typed duration makes of others: these very ones when it only repeats how they are shown. An hour reads
 * "0.13 days", and is not to become 1.04.
 */
export function typedHours(hours: number, before: number, hpd: number): number {
  return parseDurationText(formatDurationText(before, hpd), hpd)?.hours === hours ? before : hours;
}

/** Hours as days: "1.5 days", "1 day?"; empty for none. */
export function formatDurationText(hours: number | null | undefined, hpd: number, estimated = false): string {
  if (hours == null) return '';
  const days = roundTo(hours / hpd, 2);
  return `${counted(days, 'day')}${estimated ? '?' : ''}`;
}

/** A number, an "e" for elapsed time, the unit and the mark of an estimate. */
const durationForm = /^(-?\d+(?:\.\d+)?)\s*(e?)([a-z]*)\s*(\??)$/;

const minute = () => 1 / 60;
const hour = () => 1;
const day = (hpd: number) => hpd;
const week = (hpd: number) => 5 * hpd;
const month = (hpd: number) => 20 * hpd;

/** The hours of each unit by the words for it. */
const durationUnits = new Map([
  ...['m', 'min', 'mins', 'minute', 'minutes'].map((word) => [word, minute] as const),
  ...['h', 'hr', 'hrs', 'hour', 'hours'].map((word) => [word, hour] as const),
  ...['d', 'dy', 'dys', 'day', 'days'].map((word) => [word, day] as const),
  ...['w', 'wk', 'wks', 'week', 'weeks'].map((word) => [word, week] as const),
  ...['mo', 'mon', 'mons', 'month', 'months'].map((word) => [word, month] as const),
]);
