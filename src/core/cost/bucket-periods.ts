import { firstIndex, roundTo, sum } from '../../basics/numbers';
import { dayMs, earliest, monthStart, monthStartPlus, monthsBetween, type Time } from '../../basics/time';
import type { Activity } from '../schedule/activity';
import type { Assignment, AssignmentBucket } from '../schedule/resources';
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

/**
 * What an assignment has planned by period, once its work begins at a time: the plan moves along by as many whole periods as
 * lie between that and where the work was to begin.
 */
export function placedBuckets(
  { financialPeriods }: Pick<Schedule, 'financialPeriods'>,
  { buckets = [], bucketsFrom }: Pick<Assignment, 'buckets' | 'bucketsFrom'>,
  begin: Time,
): readonly AssignmentBucket[] {
  if (buckets.length === 0) return buckets;
  const { placeOf, periodAt } = endlessPeriods(financialPeriods);
  const first = earliest(buckets.map(({ start }) => start))!;
  // Where a plan does not say when the work was to begin, it may well leave out the first periods.
  const shift = placeOf(begin) - placeOf(bucketsFrom ?? Math.min(first, begin));
  if (shift === 0) return buckets;
  return buckets.map(({ start, finish, qty }) => {
    const [was, now] = [placeOf(start), placeOf(start) + shift].map(periodAt);
    const next = now.start + start - was.start;
    return { start: next, finish: finish === was.finish ? now.finish : next + finish - start, qty };
  });
}

/** The financial periods of a project, after which calendar months go on; in a project without any, these alone. */
function endlessPeriods(financialPeriods: readonly FinancialPeriod[] = []) {
  const own = periodsByStart(financialPeriods);
  const end = own.at(-1)?.finish ?? 0;
  const monthAt = (months: number) => (months === 0 ? end : monthStartPlus(end, months));
  return {
    placeOf: (time: Time) =>
      time >= end || own.length === 0
        ? own.length + monthsBetween(end, time)
        : firstIndex(own, ({ finish }) => finish > time),
    periodAt: (place: number): Pick<FinancialPeriod, 'start' | 'finish'> =>
      own[Math.max(0, place)] ?? { start: monthAt(place - own.length), finish: monthAt(place - own.length + 1) },
  };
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
