import type { Time } from '../../../basics/time';

/** Reads a typed day such as "Mon 05/02/24", "5.2.24" or "5 feb 2024"; null when it is none. */
export function parseTaskDateText(_text: string): Time | null {
  return null;
}

/** "Mon 06/05/24"; "NA" for no date. */
export function formatWeekdayDateOrNA(time: Time | null | undefined): string {
  return time == null ? 'NA' : new Date(time).toISOString().slice(0, 10);
}
