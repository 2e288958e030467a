import {
  dayMs,
  formatMonth,
  monthStartPlus,
  monthsBetween,
  type Time,
  twoDigits,
  utcDayStart,
  weekdayNames,
} from '../../../basics/time';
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

/** The buckets that cover a stretch of time, of which a mistyped year makes millions: only those asked for are made. */
export interface UsageScale {
  count: number;
  /** Tells in which bucket a time lies. */
  placeOf: (time: Time) => number;
  buckets: (first: number, end: number) => Period[];
}

export function usageScale(from: Time, to: Time, unit: UsageUnit): UsageScale {
  const origin = usageBuckets(from, from + 1, unit)[0].start;
  const length = unit === 'day' ? dayMs : 7 * dayMs;
  const placeOf = (time: Time) =>
    unit === 'month' ? monthsBetween(origin, time) : Math.floor((time - origin) / length);
  const startOf = (place: number) => (unit === 'month' ? monthStartPlus(origin, place) : origin + place * length);
  return {
    count: placeOf(to - 1) + 1,
    placeOf,
    buckets: (first, end) => usageBuckets(startOf(first), startOf(end), unit),
  };
}

/** "02 Mar '26", the Monday of a week. */
export function weekLabel(monday: Date): string {
  return `${twoDigits(monday.getUTCDate())} ${formatMonth(monday.getTime())}`;
}

function days(from: Time, to: Time): Omit<Period, 'label'>[] {
  const first = utcDayStart(from);
  const count = Math.max(0, Math.ceil((to - first) / dayMs));
  return Array.from({ length: count }, (_, place) => ({
    start: first + place * dayMs,
    end: first + (place + 1) * dayMs,
  }));
}
