/*
 * Cuts a stretch of time into labelled buckets. Days are counted out here from the UTC start of
 * the first day, while weeks and months come from calendarPeriods; the start of a bucket then
 * gives its label.
 */
import { dayMs, formatMonth, type Time, twoDigits, utcDayStart, weekdayNames } from '../../../basics/time';
import { calendarPeriods, type Period } from '../../cost/financial-periods';

export type UsageUnit = 'day' | 'week' | 'month';

const labels: Record<UsageUnit, (start: Date) => string> = {
  day: (date) => `${weekdayNames[date.getUTCDay()][0]} ${date.getUTCDate()}`,
  week: weekLabel,
  month: (date) => formatMonth(date.getTime()),
};

/** The days, the weeks from Monday or the calendar months that cover a stretch of time. */
export function usageBuckets(from: Time, to: Time, unit: UsageUnit): Period[] {
  const periods = unit === 'day' ? days(from, to) : calendarPeriods(unit, from, to);
  return periods.map(({ start, end }) => ({ start, end, label: labels[unit](new Date(start)) }));
}

/** "02 Mar '26", the Monday of a week. */
export function weekLabel(monday: Date): string {
  return `${twoDigits(monday.getUTCDate())} ${formatMonth(monday.getTime())}`;
}

function days(from: Time, to: Time): Omit<Period, 'label'>[] {
  const first = utcDayStart(from);
  // From 08:00 on the 1st to 00:00 on the 3rd makes 2 days: an end at midnight opens no further
  // bucket.
  const count = Math.max(0, Math.ceil((to - first) / dayMs));
  return Array.from({ length: count }, (_, place) => ({
    start: first + place * dayMs,
    end: first + (place + 1) * dayMs,
  }));
}
