import { sum } from '../../basics/numbers';
import { dayMs, hourMs, type Time, utcDayStart, wallClockNow } from '../../basics/time';
import {
  previousEnd,
  type WorkClock,
  whereCalendarReaches,
  workAfter,
  workBetween,
  workClock,
} from '../calendar/work-clock';
import { inWholeMinutes } from '../calendar/work-time';
import { type Activity, hoursDone, isSummaryLike } from '../schedule/activity';
import { hoursSoFar } from '../schedule/along-duration';
import { drivingCalendar } from '../schedule/driving-work';
import { activityCalendar, byId } from '../schedule/lookups';
import { ownDataDate } from '../schedule/own-project';
import type { Assignment, Resource, WorkMark } from '../schedule/resources';
import type { RegisterRow, Schedule, UnitsAndCost } from '../schedule/schedule';
import { activityDates, type DateSource, ownReportDate } from '../schedule/span';
import {
  activityClock,
  doneSpan,
  leftSpan,
  plainCount,
  spanBetween,
  type WorkCount,
  type WorkSpan,
  workCount,
} from '../schedule/work-spans';
import { type Distribution, distributionById, linear } from './curves';
import { type Accrual, expenseAccrual, expenseAmounts } from './expenses';
import { duringWork, placedBuckets } from './period-plan';
import { atPrices } from './priced-uses';
import { type Prices, pricesOf } from './rates';
import { type DoneBy, doneByPeriod, type Item, nothing, wasReported } from './stored-actuals';
import { alongWork, atOnce, type Use } from './uses';

/*
 * How amounts fall into time. Whoever shows what is used in a day, a week or a month asks here, and takes the difference of two
 * answers.
 */

/** What has been used so far, and what is still to be used; either may come in several parts. */
interface OverTime {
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
  const today = ownDataDate(schedule, activity) ?? now ?? wallClockNow();
  if ('values' in item) {
    if (measure === 'units') return { done: none, left: none };
    const { actual, remaining } = expenseAmounts(item);
    const clock = workClock(activityCalendar(schedule, activity));
    const bill: Spending = { activity, item, measure, clock, curve: linear, accrual: expenseAccrual(item) };
    return {
      done: usesDone(schedule, bill, { units: 0, cost: actual }, today),
      left: usesLeft(schedule, bill, { units: 0, cost: remaining }, today),
    };
  }
  const { actualQty, actualCost, remainingQty, remainingCost, curveId, resourceId } = item;
  const done = { units: actualQty, cost: actualCost };
  const isCost = measure === 'cost';
  const work: Spending = {
    activity,
    item,
    measure,
    clock: clockOf(schedule, activity, item),
    curve: distributionById(schedule, curveId),
    accrual: isCost ? byId(schedule.resources).get(resourceId)?.accrueAt : undefined,
    prices: isCost ? pricesOf(schedule, item) : null,
  };
  return {
    // Others who come or leave change when a task is worked on, but not when he has worked there.
    done: usesDone(schedule, { ...work, clock: clockOf(schedule, activity, item, item) }, done, today),
    // Of what is complete, only bills may still come.
    left:
      activity.status === 'complete'
        ? none
        : usesLeft(schedule, work, { units: remainingQty, cost: remainingCost }, today),
  };
}

/** The same of what goes along with the progress of an activity. */
export function progressOverTime(schedule: Schedule, activity: Activity, done: number, left: number): OverTime {
  const clock = activityClock(schedule, activity);
  const progress: Spending = { activity, item: 'progress', measure: 'cost', clock, curve: linear };
  const today = ownReportDate(schedule, activity);
  return {
    done: usesDone(schedule, progress, { units: 0, cost: done }, today),
    left: usesLeft(schedule, progress, { units: 0, cost: left }, today),
  };
}

/** When an activity has earned its value, in hours of labour or in money. What it has lost again since is negative. */
export function earnedOverTime(
  schedule: Schedule,
  activity: Activity,
  earned: number,
  measure: Measure,
): readonly Use[] {
  if (earned === 0 && !wasReported(schedule, activity, 'earned')) return none;
  const clock = activityClock(schedule, activity);
  const value: Spending = { activity, item: 'earned', measure, clock, curve: linear };
  return usesDone(schedule, value, { ...nothing, [measure]: earned }, ownReportDate(schedule, activity));
}

/**
 * The activities on which something is used at times or prices of its own. All else on an activity can be added up before it is
 * asked when that is used.
 */
export function activitiesWithOwnTimes(schedule: Schedule): ReadonlySet<string | null> {
  const { activities, assignments, resources, roles = [], periods, projects, registers } = schedule;
  const isClosed = periods?.length || projects?.some(({ rest }) => rest.periods?.length);
  if (isClosed) return new Set(activities.map(({ id }) => id));
  const isApart = ({ rates, accrueAt }: Partial<Resource>) => rates?.length || (accrueAt && accrueAt !== 'prorated');
  const holders = new Set([...resources, ...roles].filter(isApart).map(({ id }) => id));
  const work = assignments.filter(
    ({ curveId, buckets, doneBefore, workMarks, resourceId, roleId }) =>
      curveId ||
      buckets ||
      doneBefore ||
      workMarks ||
      (holders.size > 0 && (holders.has(resourceId) || holders.has(roleId ?? ''))),
  );
  const bills = (registers?.expenses ?? []).filter((expense) => expenseAccrual(expense) !== 'prorated');
  const driven = activities.filter(({ type }) => type === 'resource-dependent');
  return new Set([...[...work, ...bills].map(({ activityId }) => activityId), ...driven.map(({ id }) => id)]);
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
  const { splits, originalDurationHours } = activity;
  // Pauses that came later are no part of the dates.
  const isPaused = splits && workBetween(clock, start, finish) > ((originalDurationHours ?? 0) + 0.01) * hourMs;
  const count = isPaused ? workCount(clock, activity, start, 0) : plainCount(clock);
  const span = spanBetween(schedule, activity, start, finish);
  return alongWork(amount, span, count, distributionById(schedule, assignment?.curveId));
}

/** When some units are used that are worked off evenly on an assignment, or by its curve, from one time to another. */
export function workedOverTime(
  schedule: Schedule,
  activity: Activity,
  item: Assignment,
  from: Time,
  to: Time,
  units = 1,
): Use {
  const span = spanBetween(schedule, activity, from, to);
  const count = workCount(clockOf(schedule, activity, item), activity, span.from, 0);
  return alongWork(units, span, count, distributionById(schedule, item.curveId));
}

/** What decides when amounts are used. */
interface Spending {
  activity: Activity;
  item: Item;
  measure: Measure;
  clock: WorkClock;
  curve: Distribution;
  /** When costs are due, if not along with the work. */
  accrual?: Accrual | undefined;
  prices?: Prices | null;
}

function clockOf(schedule: Schedule, activity: Activity, assignment: Assignment, worker?: Assignment): WorkClock {
  return workClock(drivingCalendar(schedule, activity, assignment) ?? activityCalendar(schedule, activity, worker));
}

const none: readonly Use[] = [];

/** What has been done between two closed periods, or since the last, is dealt out over the time between. */
function usesDone(schedule: Schedule, spending: Spending, done: UnitsAndCost, today: Time): readonly Use[] {
  const { activity, item, clock } = spending;
  if (done.units === 0 && done.cost === 0 && !wasReported(schedule, activity, item)) return none;
  const span = doneSpan(schedule, activity, today);
  const count = workCount(clock, activity, span?.from ?? today, 0);
  const marks = marksOf(schedule, spending, span, done, today);
  if (marks.length === 0) return usesOf(spending, done, span ?? lastDayBefore(today), count);
  let since: DoneBy = { date: Number.NEGATIVE_INFINITY, ...nothing };
  return [...marks, { date: Number.POSITIVE_INFINITY, ...done, begun: span?.from }].flatMap((mark) => {
    const { begun = since.begun, ended } = mark;
    // By now, the work may have begun or ended at another time, or not at all.
    const endsAsNow = ended === undefined || ended === Math.min(activity.actualFinish ?? mark.date, mark.date);
    const isAsNow = begun === undefined || (begun === activity.actualStart && endsAsNow);
    const work = isAsNow ? span : { from: begun, to: ended ?? span?.to ?? today };
    const until = Math.min(mark.date, today);
    const when = (work && within(work, since.date, mark.date, today)) ?? lastDayBefore(until, since.date);
    const amounts = { units: mark.units - since.units, cost: mark.cost - since.cost };
    since = { ...mark, begun };
    return usesOf(spending, amounts, when, isAsNow ? count : plainCount(clock));
  });
}

/**
 * What had been done by the end of each closed period and by each mark, in their order. A mark tells no more than what is done now
 * or was reported for a later date, and nothing of costs that are due at once.
 */
function marksOf(
  schedule: Schedule,
  { activity, item, measure, accrual = 'prorated' }: Spending,
  span: WorkSpan | null,
  done: UnitsAndCost,
  today: Time,
): readonly DoneBy[] {
  const closed = doneByPeriod(schedule, activity, item, done, today);
  const isWork = typeof item === 'object' && 'budgetQty' in item && (measure === 'units' || accrual === 'prorated');
  if (!isWork || span === null) return closed;
  const own = workMarksOf(schedule, activity, item, span).flatMap(({ date, qty, cost }) => {
    const next = closed.find((one) => one.date >= date) ?? { date: span.to, ...done };
    const last = closed.findLast((one) => one.date < date) ?? nothing;
    const mark: DoneBy = { date, units: Math.min(qty, next.units), cost: Math.min(cost, next.cost) };
    return mark[measure] >= last[measure] && date > span.from && date < next.date ? mark : [];
  });
  return [...closed, ...own].sort((one, other) => one.date - other.date);
}

/** When work was done between two dates; null where it was not under way then. What is done at once has no length. */
function within({ from, to }: WorkSpan, since: Time, until: Time, today: Time): WorkSpan | null {
  const [first, last] = [Math.max(from, since), Math.min(to, until)];
  const isAtOnce = first === last && first !== Math.min(until, today);
  return first < last || isAtOnce ? { from: first, to: last } : null;
}

/** What was spent before any start, or after the end, has no dates of its own: it was not before what is known of another date. */
export function lastDayBefore(date: Time, since = Number.NEGATIVE_INFINITY): WorkSpan {
  const to = utcDayStart(date);
  return to - dayMs < since ? { from: date - 1, to: date } : { from: to - dayMs, to };
}

/**
 * The marks of an assignment on which something has been done from one time to another. Earlier builds have stored none, but only
 * what had been done when somebody joined work that was under way, left it or found that more of it was left: the hours that have
 * been done since tell when.
 */
export function workMarksOf(
  schedule: Schedule,
  activity: Activity,
  assignment: Assignment,
  { from, to }: WorkSpan,
): readonly WorkMark[] {
  const { workMarks, doneBefore: turn } = assignment;
  if (workMarks || !turn) return marksSoFar(assignment) ?? [];
  const clock = activityClock(schedule, activity);
  const time = workBetween(clock, from, to);
  // How long a level of effort took, its dates say.
  const whole = isSummaryLike(activity) ? time / hourMs : (activity.originalDurationHours ?? 0);
  const all = activity.status === 'complete' ? whole : hoursSoFar(activity);
  if (turn.hours >= all) return [];
  const work = Math.max(0, time - inWholeMinutes(all - turn.hours));
  const date = whereCalendarReaches(() => workAfter(clock, from, work), from);
  return [{ date, qty: turn.qty, cost: turn.cost }];
}

/** The marks that an assignment has. Where less is done by now than had been recorded, the last weeks lose it. */
export function marksSoFar({ workMarks, actualQty: qty, actualCost: cost }: Assignment): Assignment['workMarks'] {
  if (!workMarks?.some((mark) => mark.qty > qty)) return workMarks;
  return workMarks.map((mark) => (mark.qty > qty ? { ...mark, qty, cost } : mark));
}

function usesLeft(schedule: Schedule, spending: Spending, left: UnitsAndCost, today: Time): readonly Use[] {
  if (left.units === 0 && left.cost === 0) return none;
  const { activity, item, measure, clock } = spending;
  const span = leftSpan(schedule, activity, today);
  // Work without dates needs nobody yet, but its money counts.
  if (!span) return measure === 'cost' && left.cost !== 0 ? [atOnce(left.cost, today)] : none;
  const count = workCount(clock, activity, span.from, hoursDone(activity));
  const buckets =
    typeof item === 'object' && 'buckets' in item ? placedBuckets(schedule, activity, item, span.from) : [];
  const planned = sum(buckets.map(({ qty }) => qty));
  if (planned === 0) return usesOf(spending, left, span, count);
  const parts = buckets.map(({ start, finish, qty }) => ({
    ...duringWork(span, { from: start, to: finish }),
    units: (left.units * qty) / planned,
  }));
  return usesOf({ ...spending, curve: linear }, left, span, count, parts);
}

/** The use of some units, or of what they cost, during a time; where units are planned by period, each has its own. */
function usesOf(
  { measure, clock, curve, accrual, prices }: Spending,
  { units, cost }: UnitsAndCost,
  span: WorkSpan,
  count: WorkCount,
  parts?: readonly (WorkSpan & { units: number })[],
): readonly Use[] {
  const amount = measure === 'units' ? units : cost;
  if (amount === 0) return none;
  if (measure === 'cost' && accrual === 'start') return [atOnce(cost, span.from)];
  // A data date in the morning ends the day before.
  if (measure === 'cost' && accrual === 'end') {
    return [atOnce(cost, Math.max(span.from, previousEnd(clock, span.to) - 1))];
  }
  const along = (whole: number) =>
    parts && units !== 0
      ? parts.map((part) => alongWork((whole * part.units) / units, part, count, curve))
      : [alongWork(whole, span, count, curve)];
  if (measure === 'cost' && units !== 0 && prices?.holder.rates?.length) {
    const atPricesOfDays = (whole: number) => along(whole).map((use) => atPrices(use, prices));
    const costOfDays = sum(atPricesOfDays(units).map((use) => use.amount));
    // A cost that somebody entered is not that of the days. Percentages are rounded, and so is when work was done by them.
    const isOfDays = costOfDays !== 0 && Math.abs(costOfDays - cost) <= 0.02 + Math.abs(cost) / 1000;
    if (isOfDays) return atPricesOfDays((units * cost) / costOfDays);
  }
  return along(amount);
}
