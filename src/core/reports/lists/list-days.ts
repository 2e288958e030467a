import { daysBetween, type Time } from '../../../basics/time';

/** By how many days a date is later than that of the baseline; null when either is missing. */
export function daysLate(date: Time | null, baseline: Time | null): number | null {
  return daysBetween(baseline, date, 0);
}
