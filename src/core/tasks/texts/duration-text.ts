import { plainNumber, roundTo, withDecimalPoint } from '../../../basics/numbers';
import { counted } from '../../../basics/texts';

export interface ParsedDuration {
  hours: number;
  /** The text ended in "?". */
  estimated: boolean;
  /** The hours are those that pass, day and night, and not those of work. */
  elapsed: boolean;
}

/** Reads a typed duration such as "5d", "2w" or "3ed?"; null when it is none. */
export function parseDurationText(text: string, hpd: number): ParsedDuration | null {
  const parts = durationForm.exec(withDecimalPoint(text).trim().toLowerCase().replace(/\s+/g, ' '));
  if (!parts) return null;
  const [, digits, e, word, mark] = parts;
  const number = plainNumber(digits);
  const unit = durationUnits.get(word || 'd');
  if (number === null || number < 0 || !unit) return null;
  const elapsed = e !== '';
  return { hours: roundTo(number * (elapsed ? unit.elapsed : unit.hours(hpd)), 4), estimated: mark !== '', elapsed };
}

/**
 * The hours that a typed duration makes of others: these very ones when it only repeats how they are shown. An hour reads
 * "0.13 days", and is not to become 1.04.
 */
export function typedHours(hours: number, before: number, hpd: number, kind?: DurationKind): number {
  return parseDurationText(formatDurationText(before, hpd, kind), hpd)?.hours === hours ? before : hours;
}

/** What shows in a duration beside its hours; a task says both. */
interface DurationKind {
  estimated?: boolean | undefined;
  elapsed?: boolean | undefined;
}

/** Hours as days: "1.5 days", "1 day?", "3 edays"; empty for none. */
export function formatDurationText(
  hours: number | null | undefined,
  hpd: number,
  { estimated, elapsed }: DurationKind = {},
): string {
  if (hours == null) return '';
  const days = roundTo(hours / (elapsed ? 24 : hpd), 2);
  return `${counted(days, elapsed ? 'eday' : 'day')}${estimated ? '?' : ''}`;
}

/** A number, an "e" for elapsed time, the unit and the mark of an estimate. */
const durationForm = /^(-?\d+(?:\.\d+)?) ?(e?)([a-z]*) ?(\??)$/;

/** How long a unit is in working hours, and in hours that pass. */
interface DurationUnit {
  hours: (hpd: number) => number;
  elapsed: number;
}

const minute: DurationUnit = { hours: () => 1 / 60, elapsed: 1 / 60 };
const hour: DurationUnit = { hours: () => 1, elapsed: 1 };
const day: DurationUnit = { hours: (hpd) => hpd, elapsed: 24 };
const week: DurationUnit = { hours: (hpd) => 5 * hpd, elapsed: 7 * 24 };
const month: DurationUnit = { hours: (hpd) => 20 * hpd, elapsed: 30 * 24 };

/** The units by the words for them. */
const durationUnits = new Map([
  ...['m', 'min', 'mins', 'minute', 'minutes'].map((word) => [word, minute] as const),
  ...['h', 'hr', 'hrs', 'hour', 'hours'].map((word) => [word, hour] as const),
  ...['d', 'dy', 'dys', 'day', 'days'].map((word) => [word, day] as const),
  ...['w', 'wk', 'wks', 'week', 'weeks'].map((word) => [word, week] as const),
  ...['mo', 'mon', 'mons', 'month', 'months'].map((word) => [word, month] as const),
]);
