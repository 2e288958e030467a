import { firstIndex, sum } from '../../basics/numbers';
import { dayMs, hourMs, type Time, utcDayStart, wallClockNow } from '../../basics/time';
import { position, type WorkClock, workAfter, workBetween, workClock } from '../calendar/work-clock';
import { type Activity, hoursDone } from '../schedule/activity';
import { ownDataDate } from '../schedule/data-dates';
import { drivingCalendar } from '../schedule/driving-work';
import { activityCalendar, byId } from '../schedule/lookups';
import type { Assignment } from '../schedule/resources';
import type { PeriodActuals, RegisterRow, Schedule, UnitsAndCost } from '../schedule/schedule';
import { activityDates, type DateSource } from '../schedule/span';
import { activityClock, doneSpan, leftSpan, type WorkCount, type WorkSpan, workCount } from '../schedule/work-spans';
import { placedBuckets } from './bucket-periods';
import { type Distribution, distributionById, linear } from './curves';
import { type Accrual, expenseAccrual, expenseAmounts } from './expenses';
import { type Prices, priceAt, pricesOf, ratePeriods } from './rates';
import { assignmentThen, type DoneBy, doneByPeriod, expenseThen, nothing } from './stored-actuals';

/*
 * How amounts fall into time. Whoever shows what is used in a day, a week or a month asks here, and takes the difference of two
 * answers.
 */

/** An amount that is used from one time to another. */
export interface Use extends WorkSpan {
  amount: number;
  /** How much of it is used by a time. */
  by: (time: Time) => number;
}

/** What has been used so far, and what is still to be used; either may come in several parts. */
export interface OverTime {
  done: readonly Use[];
  left: readonly Use[];
}

export type Measure = 'units' | 'cost';

/** When the units or the cost of an assignment or an expense are used. Without a data date, so far means until now. */
export function overTime(
  schedule: Schedule,
  activity: Activity,
  item: Assignment | RegisterRow,
  measure: Measure,
  now?: Time,
): OverTime {
  const isExpense = 'values' in item;
  if (isExpense && measure === 'units') return { done: [], left: [] };
  const spending = isExpense ? expenseSpending(schedule, activity, item) : workSpending(schedule, activity, item);
  const today = ownDataDate(schedule, activity.projectId) ?? now ?? wallClockNow();
  // Bills may still come when the work is done.
  const isOver = activity.status === 'complete' && !isExpense;
  return {
    done: usesDone(schedule, spending, measure, today),
    left: isOver ? [] : usesLeft(schedule, spending, measure, today),
  };
}

/** The same of what goes along with the progress of an activity, such as its earned value. */
export function progressOverTime(schedule: Schedule, activity: Activity, done: number, left: number): OverTime {
  const { percentComplete } = activity;
  const spending: Spending = {
    activity,
    clock: activityClock(schedule, activity),
    curve: linear,
    done: { units: done, cost: 0 },
    left: { units: left, cost: 0 },
    inPeriod: ({ pct }) => ({ units: percentComplete === 0 ? 0 : (done * pct) / percentComplete, cost: 0 }),
  };
  const today = ownDataDate(schedule, activity.projectId) ?? wallClockNow();
  return { done: usesDone(schedule, spending, 'units', today), left: usesLeft(schedule, spending, 'units', today) };
}

/**
 * When an amount is to be used by the dates of an activity alone: those of its baseline, where it has any. That of an assignment
 * follows its curve. Null without dates.
 */
export function plannedOverTime(
  schedule: Schedule,
  activity: Activity,
  amount: number,
  { source = 'baseline', assignment }: { source?: DateSource; assignment?: Assignment } = {},
): Use | null {
  const { start, finish } = activityDates(activity, source);
  if (start === null || finish === null) return null;
  const clock = assignment ? clockOf(schedule, activity, assignment) : activityClock(schedule, activity);
  const curve = distributionById(schedule, assignment?.curveId);
  const { splits, originalDurationHours } = activity;
  // Pauses that came later are no part of the dates.
  const isPaused = splits && workBetween(clock, start, finish) > ((originalDurationHours ?? 0) + 0.01) * hourMs;
  const count: WorkCount = isPaused ? workCount(clock, activity, start, 0) : (time) => position(clock, time);
  return alongWork(amount, { from: start, to: finish }, count, curve);
}

/** Hands out the parts of a use that fall into some periods, which are in order. */
export function eachPart(
  { from, to, by }: Use,
  periods: readonly { start: Time; end: Time }[],
  take: (place: number, part: number) => void,
): void {
  let [reached, before] = [Number.NaN, 0];
  for (let i = firstIndex(periods, ({ end }) => end > from); i < periods.length && periods[i].start < to; i++) {
    const { start, end } = periods[i];
    const used = by(end);
    take(i, used - (start === reached ? before : by(start)));
    [reached, before] = [end, used];
  }
}

/** What units cost that are used over time, at the prices of each day. */
export function costAtPrices(use: Use, prices: Prices): number {
  return costBy(use, prices)(use.to);
}

/** What is known of an assignment, an expense or progress when it comes to time. */
interface Spending {
  activity: Activity;
  clock: WorkClock;
  curve: Distribution;
  done: UnitsAndCost;
  left: UnitsAndCost;
  /** What of it had been done by the end of a period. */
  inPeriod: (actuals: PeriodActuals) => UnitsAndCost;
  /** When its costs are due, if not along with the work. */
  accrual?: Accrual | undefined;
  /** Present where they change with the dates. */
  prices?: Prices | undefined;
  assignment?: Assignment;
}

function workSpending(schedule: Schedule, activity: Activity, assignment: Assignment): Spending {
  const { actualQty, actualCost, remainingQty, remainingCost, curveId, resourceId } = assignment;
  const prices = pricesOf(schedule, assignment);
  return {
    activity,
    clock: clockOf(schedule, activity, assignment),
    curve: distributionById(schedule, curveId),
    done: { units: actualQty, cost: actualCost },
    left: { units: remainingQty, cost: remainingCost },
    inPeriod: (actuals) => assignmentThen(schedule, assignment, actuals),
    accrual: byId(schedule.resources).get(resourceId)?.accrueAt,
    prices: prices?.holder.rates?.length ? prices : undefined,
    assignment,
  };
}

function clockOf(schedule: Schedule, activity: Activity, assignment: Assignment): WorkClock {
  return workClock(drivingCalendar(schedule, activity, assignment) ?? activityCalendar(schedule, activity));
}

function expenseSpending(schedule: Schedule, activity: Activity, expense: RegisterRow): Spending {
  const { actual, remaining } = expenseAmounts(expense);
  return {
    activity,
    clock: workClock(activityCalendar(schedule, activity)),
    curve: linear,
    done: { units: 0, cost: actual },
    left: { units: 0, cost: remaining },
    inPeriod: (actuals) => expenseThen(schedule, expense, actuals),
    accrual: expenseAccrual(expense),
  };
}

/** What has been done between two closed periods, or since the last, is dealt out over the time between. */
function usesDone(schedule: Schedule, spending: Spending, measure: Measure, today: Time): Use[] {
  const { activity, clock, curve, done, inPeriod } = spending;
  if (done.units === 0 && done.cost === 0) return [];
  const span = doneSpan(schedule, activity, today);
  const marks = [...doneByPeriod(schedule, activity, today, done, inPeriod)];
  const turn = span && turnOf(spending, span);
  if (turn && turn.date > (marks.at(-1)?.date ?? span.from)) marks.push(turn);
  marks.push({ date: Number.POSITIVE_INFINITY, ...done });

  const count = workCount(clock, activity, span?.from ?? today, 0);
  return marks.flatMap(({ date, units, cost }, place) => {
    const { date: since, ...before } = marks[place - 1] ?? { date: Number.NEGATIVE_INFINITY, ...nothing };
    const amounts = { units: units - before.units, cost: cost - before.cost };
    const when = (span && within(span, since, date, today)) ?? lastDayBefore(Math.min(date, today));
    return usesOf(spending, measure, amounts, [{ ...when, units: amounts.units }], count, curve);
  });
}

/** When work was done between two dates; null where it was not under way then. What is done at once has no length. */
function within({ from, to }: WorkSpan, since: Time, until: Time, today: Time): WorkSpan | null {
  const [first, last] = [Math.max(from, since), Math.min(to, until)];
  const isAtOnce = first === last && first !== Math.min(until, today);
  return first < last || isAtOnce ? { from: first, to: last } : null;
}

/** What was spent before any start, or after the end, has no dates of its own. */
function lastDayBefore(date: Time): WorkSpan {
  const to = utcDayStart(date);
  return { from: to - dayMs, to };
}

/** When somebody joined work that was under way, or left it, with what he had done by then. */
function turnOf({ activity, assignment, clock }: Spending, { from, to }: WorkSpan): DoneBy | null {
  const { hours, qty, cost } = assignment?.doneBefore ?? { hours: 0, qty: 0, cost: 0 };
  const all = activity.status === 'complete' ? (activity.originalDurationHours ?? 0) : hoursDone(activity);
  if (hours <= 0 || hours >= all) return null;
  return { date: workAfter(clock, from, Math.round((workBetween(clock, from, to) * hours) / all)), units: qty, cost };
}

function usesLeft(schedule: Schedule, spending: Spending, measure: Measure, today: Time): Use[] {
  const { activity, clock, curve, left, assignment } = spending;
  if (left.units === 0 && left.cost === 0) return [];
  const span = leftSpan(schedule, activity, today);
  // Work without dates needs nobody yet, but its money counts.
  if (!span) return measure === 'cost' && left.cost !== 0 ? [atOnce(left.cost, today)] : [];
  const count = workCount(clock, activity, span.from, hoursDone(activity));
  const buckets = assignment?.buckets ? placedBuckets(schedule, assignment, span.from) : [];
  const planned = sum(buckets.map(({ qty }) => qty));
  if (planned === 0) return usesOf(spending, measure, left, [{ ...span, units: left.units }], count, curve);
  const parts = buckets.map(({ start, finish, qty }) => ({
    ...duringWork(span, { from: start, to: finish }),
    units: (left.units * qty) / planned,
  }));
  return usesOf(spending, measure, left, parts, count, linear);
}

/** When that is done which is planned for a period. Beyond the end of the work, the whole period counts. */
function duringWork({ from, to }: WorkSpan, period: WorkSpan): WorkSpan {
  if (period.from >= to) return period;
  const first = Math.max(from, period.from);
  return { from: first, to: Math.max(first, Math.min(to, period.to)) };
}

/** The uses of some units, each in its own time, or of what all of them cost. */
function usesOf(
  { accrual, prices }: Spending,
  measure: Measure,
  { units, cost }: UnitsAndCost,
  parts: readonly (WorkSpan & { units: number })[],
  count: WorkCount,
  curve: Distribution,
): Use[] {
  const work = units === 0 ? [] : parts.map((part) => alongWork(part.units, part, count, curve));
  if (measure === 'units') return work;
  if (cost === 0) return [];
  const [from, to] = [parts[0].from, parts[parts.length - 1].to];
  if (accrual === 'start') return [atOnce(cost, from)];
  if (accrual === 'end') return [atOnce(cost, Math.max(from, to - 1))];
  if (units === 0) return [alongWork(cost, { from, to }, count, curve)];
  if (prices) {
    const priced = work.map((use) => ({ ...use, amount: costAtPrices(use, prices), by: costBy(use, prices) }));
    const whole = sum(priced.map(({ amount }) => amount));
    // A cost of its own is not that of the days.
    if (Math.abs(whole - cost) < 0.01 * (1 + parts.length)) return priced.map((use) => timesAsMuch(use, cost / whole));
  }
  return work.map((use) => timesAsMuch(use, cost / units));
}

function costBy(use: Use, { holder, level }: Prices): (time: Time) => number {
  const periods = ratePeriods(holder, use.from, use.to).map(([start, end]) => {
    return { start, end, before: use.by(start), price: priceAt(holder, start, level) };
  });
  return (time) =>
    sum(
      periods.map(({ start, end, before, price }) =>
        time > start ? price * (use.by(Math.min(time, end)) - before) : 0,
      ),
    );
}

function timesAsMuch({ from, to, amount, by }: Use, factor: number): Use {
  return { from, to, amount: amount * factor, by: (time) => by(time) * factor };
}

/** An amount that is used along with the work from one time to another; without any work, on the first day. */
function alongWork(amount: number, { from, to }: WorkSpan, count: WorkCount, curve: Distribution): Use {
  const before = count(from);
  const work = count(to) - before;
  if (work <= 0) return atOnce(amount, from);
  const by = (time: Time) => {
    if (time <= from) return 0;
    return time >= to ? amount : amount * curve((count(time) - before) / work);
  };
  return { amount, from, to, by };
}

function atOnce(amount: number, time: Time): Use {
  return { amount, from: time, to: time + 1, by: (until) => (until > time ? amount : 0) };
}
