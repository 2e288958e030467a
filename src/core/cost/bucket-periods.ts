import { roundTo, sum } from '../../basics/numbers';
import { dayMs, monthStart, type Time } from '../../basics/time';
import type { Activity } from '../schedule/activity';
import type { Assignment } from '../schedule/resources';
import type { FinancialPeriod, Schedule } from '../schedule/schedule';
import { makeFinancialPeriods, periodsByStart } from './financial-periods';

/** Work may slip: so long after its planned finish there are still periods to plan it in. */
const roomAfterFinish = 62 * dayMs;

/**
 * The periods in which what remains of an activity can be planned: the project's financial periods from now on, or
 * calendar months where it has none there.
 */
export function futurePeriods(
  { dataDate, financialPeriods = [] }: Pick<Schedule, 'dataDate' | 'financialPeriods'>,
  { start, finish }: Activity,
  now: Time,
): FinancialPeriod[] {
  const from = Math.max(dataDate ?? now, start ?? Number.NEGATIVE_INFINITY);
  const to = Math.max(from + dayMs, finish ?? Number.NEGATIVE_INFINITY) + roomAfterFinish;
  const own = periodsByStart(financialPeriods).filter((period) => period.finish > from && period.start < to);
  return own.length > 0 ? own : makeFinancialPeriods(monthStart(from), to, 'month');
}

/** The units that an assignment has planned in each of some periods. */
export function plannedByPeriod(
  { buckets = [] }: Pick<Assignment, 'buckets'>,
  periods: readonly FinancialPeriod[],
): number[] {
  const planned = new Map(buckets.map(({ start, qty }) => [start, qty]));
  return periods.map(({ start }) => planned.get(start) ?? 0);
}

/** Remaining units over some periods, by how much of the activity's remaining time falls into each. */
export function spreadOverPeriods(
  units: number,
  { dataDate }: Pick<Schedule, 'dataDate'>,
  { start, finish }: Activity,
  periods: readonly FinancialPeriod[],
): number[] {
  const from = Math.max(dataDate ?? 0, start ?? 0);
  const times = periods.map((period) =>
    Math.max(0, Math.min(period.finish, finish ?? period.finish) - Math.max(period.start, from)),
  );
  const total = sum(times) || 1;
  return times.map((time) => roundTo((units * time) / total, 2));
}
