import { formatDay } from '../../basics/dates';
import { firstIndex } from '../../basics/numbers';
import { remembered, rememberedTogether } from '../../basics/remembered';
import {
  dayInFilesAndReports,
  dayMs,
  monthAbbrev,
  monthStart,
  monthStartPlus,
  shortYear,
  type Time,
  timeToDateInput,
  utcDayStart,
  weekStart,
} from '../../basics/time';
import type { FinancialPeriod, StoredPeriod } from '../schedule/schedule';

/** A stretch of time that figures are summed over; the end is the first moment after it. */
export interface Period {
  start: Time;
  end: Time;
  label: string;
}

/** "Mar-26" */
function monthLabel(time: Time): string {
  const date = new Date(time);
  return `${monthAbbrev(date)}-${shortYear(date)}`;
}

/** "2026-03" */
export function monthKey(time: Time): string {
  return new Date(time).toISOString().slice(0, 7);
}

/** The calendar months or the weeks from Monday that cover a stretch of time. */
export function calendarPeriods(step: 'month' | 'week', from: Time, to: Time): Period[] {
  const periods: Period[] = [];
  let start = step === 'month' ? monthStart(from) : weekStart(from);
  while (start < to) {
    const end = step === 'month' ? monthStartPlus(start, 1) : start + 7 * dayMs;
    const label = step === 'month' ? monthLabel(start) : dayInFilesAndReports(start).slice(0, 6);
    periods.push({ start, end, label });
    start = end;
  }
  return periods;
}

export const periodsByStart = remembered((periods: readonly FinancialPeriod[]) =>
  periods.toSorted((a, b) => a.start - b.start),
);

/** What the financial period is called that a date reports on; undefined when there is none, or when it has no name. */
export function financialPeriodName(periods: readonly FinancialPeriod[] = [], date: Time): string | undefined {
  return periods.find((period) => isReported(period, date))?.name || undefined;
}

/** What a closed period is called. One that no financial period gave a name is stored under its day. */
export function shownPeriodName({ name, date }: StoredPeriod): string {
  return name === timeToDateInput(date) ? formatDay(date) : name;
}

/** The financial periods in which period performance has been stored, by id. */
export const periodsWithPerformance = rememberedTogether(
  (periods: readonly FinancialPeriod[], stored: readonly StoredPeriod[]): ReadonlySet<string> => {
    const dates = stored.map(({ date }) => date).sort((a, b) => a - b);
    const firstAfter = (start: Time) => dates[firstIndex(dates, (date) => date > start)];
    return new Set(periods.filter((period) => isReported(period, firstAfter(period.start))).map(({ id }) => id));
  },
);

/** Whether what is stored at a date is that of a period. The moment between two closes the one that ends there. */
function isReported({ start, finish }: FinancialPeriod, date: Time): boolean {
  return start < date && date <= finish;
}

const mostPeriods = 2000;

export type FinancialPeriodKind = 'week' | 'month' | 'quarter';

/**
 * Financial periods one after another from a day on, until one reaches a time. The first may be short. Weeks end with
 * Sunday.
 */
export function makeFinancialPeriods(from: Time, to: Time, kind: FinancialPeriodKind): FinancialPeriod[] {
  const periods: FinancialPeriod[] = [];
  let start = utcDayStart(from);
  while (start < to && periods.length < mostPeriods) {
    const finish = periodEnd(start, kind);
    periods.push({ id: `fp-${start}`, name: periodName(start, finish, kind), start, finish });
    start = finish;
  }
  return periods;
}

function periodEnd(start: Time, kind: FinancialPeriodKind): Time {
  const date = new Date(start);
  if (kind === 'month') return monthStartPlus(start, 1);
  if (kind === 'quarter') return monthStartPlus(start, 3 - (date.getUTCMonth() % 3));
  return start + (((7 - date.getUTCDay()) % 7) + 1) * dayMs;
}

function periodName(start: Time, finish: Time, kind: FinancialPeriodKind): string {
  if (kind === 'week') return `W/E ${dayInFilesAndReports(finish - dayMs)}`;
  if (kind === 'month') return monthLabel(start);
  const date = new Date(start);
  return `Q${Math.floor(date.getUTCMonth() / 3) + 1}-${date.getUTCFullYear()}`;
}
