import { firstIndex, roundTo, sum } from '../../basics/numbers';
import { earliest, monthStartPlus, monthsBetween, type Time } from '../../basics/time';
import { nextWork, type WorkClock, workAfter } from '../calendar/work-clock';
import { inWholeMinutes } from '../calendar/work-time';
import type { Assignment, AssignmentBucket } from '../schedule/resources';
import type { FinancialPeriod, Schedule } from '../schedule/schedule';
import { plainCount, type WorkSpan } from '../schedule/work-spans';
import { linear } from './curves';
import { periodsByStart } from './financial-periods';
import { alongWork } from './uses';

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

/** When that is done which is planned for a period. Beyond the end of the work, the whole period counts. */
export function duringWork({ from, to }: WorkSpan, period: WorkSpan): WorkSpan {
  if (period.from >= to) return period;
  const first = Math.max(from, period.from);
  return { from: first, to: Math.max(first, Math.min(to, period.to)) };
}

/**
 * What of a plan is done once some hours of the work are, of which there were more to do when it was made, and when the rest was
 * to begin.
 */
export function planDoneBy(
  clock: WorkClock,
  { buckets = [], bucketsFrom }: Pick<Assignment, 'buckets' | 'bucketsFrom'>,
  hoursDone: number,
  hoursToDo: number,
): { units: number; restFrom: Time } {
  const from = bucketsFrom ?? earliest(buckets.map(({ start }) => start))!;
  const span = { from, to: workAfter(clock, from, inWholeMinutes(hoursToDo)) };
  const reached = workAfter(clock, from, inWholeMinutes(hoursDone));
  const units = buckets.map(({ start, finish, qty }) =>
    alongWork(qty, duringWork(span, { from: start, to: finish }), plainCount(clock), linear).by(reached),
  );
  return { units: roundTo(sum(units), 6), restFrom: nextWork(clock, reached) };
}

/** A plan without some units that are done: those that were planned first. */
export function planWithout(buckets: readonly AssignmentBucket[], units: number): AssignmentBucket[] {
  let done = units;
  return buckets
    .toSorted((a, b) => a.start - b.start)
    .flatMap((bucket) => {
      const left = roundTo(bucket.qty - done, 6);
      done = Math.max(0, -left);
      return left > 0 ? { ...bucket, qty: left } : [];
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
