import { daysBetween, type Time } from '../../../basics/time';
import { byId, hoursPerDay } from '../../schedule/lookups';
import type { Schedule } from '../../schedule/schedule';

/** The hours that lists of activities count as a day: those of the default calendar, if the project has it. */
export function listDayHours({ calendars, defaultCalendarId }: Schedule): number {
  const calendar = byId(calendars).get(defaultCalendarId ?? '');
  return calendar ? hoursPerDay(calendar) : 8;
}

/** By how many days a date is later than that of the baseline; null when either is missing. */
export function daysLate(date: Time | null, baseline: Time | null): number | null {
  return daysBetween(baseline, date, 0);
}
