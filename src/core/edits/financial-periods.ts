import { dayMs, type Time } from '../../basics/time';
import { type FinancialPeriodKind, makeFinancialPeriods, periodsByStart } from '../cost/financial-periods';
import type { FinancialPeriod, Schedule } from '../schedule/schedule';
import { addRecord } from './change-records';

/** Divides the days from a first to a last one into financial periods, which take the place of those they overlap. */
export function divideIntoPeriods(
  schedule: Schedule,
  firstDay: Time,
  lastDay: Time,
  kind: FinancialPeriodKind,
): Schedule {
  const made = makeFinancialPeriods(firstDay, lastDay + dayMs, kind);
  if (made.length === 0) return schedule;
  const from = made[0].start;
  const to = made.at(-1)!.finish;
  const apart = (schedule.financialPeriods ?? []).filter(({ start, finish }) => start >= to || finish <= from);
  return { ...schedule, financialPeriods: [...apart, ...made] };
}

/** Adds the month after the last financial period; the first one begins on a given day. */
export function addNextMonth(schedule: Schedule, firstDay: Time): { schedule: Schedule; period: FinancialPeriod } {
  const start = periodsByStart(schedule.financialPeriods ?? []).at(-1)?.finish ?? firstDay;
  const [period] = makeFinancialPeriods(start, start + 1, 'month');
  return { schedule: addRecord(schedule, 'financialPeriods', period), period };
}
