import { roundTo, sum } from '../../basics/numbers';
import type { Time } from '../../basics/time';
import { withFields, withList } from '../../basics/unchanged';
import { whereCalendarReaches } from '../calendar/work-clock';
import { addWorkHours, workHoursBetween } from '../calendar/work-time';
import { type Activity, hoursDone, hoursToDo } from '../schedule/activity';
import {
  activityCalendar,
  byId,
  findActivity,
  placeOfActivity,
  placeOfAssignment,
  stateFinder,
} from '../schedule/lookups';
import { ownDataDate, ownProject } from '../schedule/own-project';
import { type Assignment, hasLeft, type WorkMark } from '../schedule/resources';
import { endOfWorkDone, restEnd } from '../schedule/rest';
import type { Schedule } from '../schedule/schedule';
import { withSoundBaseline } from '../schedule/stray-dates';
import { doneSpan, type WorkSpan } from '../schedule/work-spans';
import { openParts, pricingTime } from './assignment-costs';
import { besideUse, costOfUseIn, withUse } from './cost-of-use';
import { distributionById } from './curves';
import { overTime, plannedOverTime, workedOverTime } from './over-time';
import { atPrices, averagePrice, costOfFirst } from './priced-uses';
import { hasPrice, hasUnits, type Prices, priceAt, pricesOf, pricesOverTime } from './rates';
import type { Use } from './uses';

/**
 * Prices the work of every assignment anew, by the dates on which it falls. Once something was paid, that is only what is left
 * of it.
 */
export function recalculateAssignmentCosts(schedule: Schedule): { schedule: Schedule; changed: number } {
  const activities = byId(withSoundBaseline(schedule.activities));
  let changed = 0;
  const assignments = schedule.assignments.map((assignment) => {
    const activity = activities.get(assignment.activityId);
    // Costs without units are lump sums.
    if (!activity || !hasUnits(assignment)) return assignment;
    const priced = besideUse(schedule, assignment, (units) => pricedByDate(schedule, activity, units));
    if (priced !== assignment) changed++;
    return priced;
  });
  return { schedule: changed === 0 ? schedule : { ...schedule, assignments }, changed };
}

/**
 * A project in which the work that was recorded since an earlier one costs what the days cost on which it was done, where prices
 * change over time. What was paid for the days before stays, and so does a cost that nobody has worked out from these prices.
 * What is typed key by key costs what it would if it had been typed at once.
 */
export function withWorkPaidByDay(earlier: Schedule, schedule: Schedule, isTyped = false): Schedule {
  const { activities, assignments: before } = earlier;
  if (before === schedule.assignments && activities === schedule.activities) return schedule;
  if (![...earlier.resources, ...(earlier.roles ?? [])].some(({ rates }) => rates?.length)) return schedule;
  const activityBefore = stateFinder(activities, placeOfActivity);
  const edited = new Set(schedule.activities.flatMap((one) => (activityBefore(one) === one ? [] : one.id)));
  const stateBefore = stateFinder(before, placeOfAssignment);
  const assignments = schedule.assignments.map((one) => {
    const was = stateBefore(one);
    if (one === was && !edited.has(one.activityId)) return one;
    return was ? paidByDay(earlier, was, schedule, one, isTyped) : one;
  });
  return withList(schedule, 'assignments', assignments);
}

/** The same of a single assignment, which may have another id than in the earlier project. */
export function paidByDay(
  earlier: Schedule,
  was: Assignment,
  schedule: Schedule,
  now: Assignment,
  isTyped = false,
): Assignment {
  const prices = pricesOf(earlier, was);
  const isDated = Boolean(prices?.holder.rates?.length);
  const then = isDated ? daysWorked(earlier, was) : null;
  const days = isDated ? daysWorked(schedule, now, then) : null;
  const isSame = now.actualQty === was.actualQty;
  if (!prices || !days || (isSame && hasLeft(now))) return now;
  const isMoved = then === null || isToldAnew(then, days);
  // What an edit itself says of a cost holds, and so does what was paid for the same days.
  if (isSame && !isTyped && (!isMoved || now.actualCost !== was.actualCost)) return now;
  const before = withUse(was, -costOfUseIn(earlier, was));
  return besideUse(schedule, now, (work) => {
    if (!isWorkedOut(before, prices)) return work;
    const done = { date: then?.to ?? Number.NEGATIVE_INFINITY, qty: before.actualQty, cost: before.actualCost };
    const goesOn = work.actualQty > done.qty && then?.from === days.from && then.asOf < days.asOf;
    const mark = goesOn ? done : paidForOtherDays(before, work, prices, isSame || then?.from !== days.from);
    if (isSame) {
      const old = then && mark ? costOfDays(then, before, mark, prices) : done.cost;
      // Only what had cost as much as its days did costs what the others do.
      const isOfDays = mark && isMoved && Math.abs(old - done.cost) <= 0.02 + done.cost / 1000;
      const cost = done.cost + (isOfDays ? costOfDays(days, work, mark, prices) - old : 0);
      // What is typed back leaves as much to pay as before, too.
      const isBack = isTyped && work.remainingQty === before.remainingQty;
      return withCosts(work, cost, (isBack ? before : work).remainingCost);
    }
    const isLess = work.actualQty < done.qty;
    if (isLess && (!mark || before.buckets)) return work;
    const cost = costOfDays(days, work, mark ?? done, prices);
    const rest = costOfDaysLeft(earlier, before, work, prices, then?.to ?? days.from);
    // What was planned by period is not done evenly.
    const isByPeriod = before.buckets !== undefined && rest !== null;
    // Of what was all done, the rest costs what had been paid for it.
    const whole = work.actualCost + work.remainingCost;
    const isUndone = isLess && before.remainingQty === 0 && work.remainingQty > 0;
    const unpaid = isUndone ? Math.max(0, roundTo(whole - cost, 2)) : work.remainingCost;
    return withCosts(work, isByPeriod ? done.cost + before.remainingCost - rest : cost, rest ?? unpaid);
  });
}

function withCosts(work: Assignment, paid: number, remainingCost = work.remainingCost): Assignment {
  const { doneBefore, actualQty } = work;
  const actualCost = roundTo(paid, 2);
  const isUntilNow = doneBefore?.qty === actualQty;
  return withFields(work, {
    actualCost,
    remainingCost,
    ...(isUntilNow && { doneBefore: { ...doneBefore, cost: actualCost } }),
  });
}

/** On which days all was done that is recorded of an activity. */
interface DaysWorked extends WorkSpan {
  asOf: Time;
  schedule: Schedule;
  activity: Activity;
}

/** Null before the work has begun. */
function daysWorked(schedule: Schedule, work: Assignment, then: DaysWorked | null = null): DaysWorked | null {
  const { activityId, actualQty, workMarks } = work;
  const activity = findActivity(schedule.activities, activityId);
  if (!activity || activity.actualStart === null) return null;
  const { actualStart: from, actualFinish } = activity;
  const asOf = ownDataDate(schedule, activity) ?? from;
  const { to } = doneSpan(schedule, activity, asOf)!;
  const days = { schedule, activity, asOf, from };
  const mark = workMarks?.findLast(({ date, qty }) => date >= to && qty < actualQty);
  // Far more than there was time for was done after that date.
  const isAhead = hoursDone(activity) > 1.5 * workHoursBetween(activityCalendar(schedule, activity), from, to);
  if (actualFinish !== null || (to > from && !mark && !isAhead)) return { ...days, to };
  // Some record what was done by the next data date before they set that.
  if (!mark || !then) return { ...days, to: endOfWorkDone(schedule, activity, from) };
  const hours = Math.max(0, hoursDone(activity) - hoursDone(then.activity));
  const end = () => addWorkHours(activityCalendar(schedule, activity), mark.date, hours);
  return { ...days, to: whereCalendarReaches(end, mark.date) };
}

/** Whether an edit says that work was done on other days: more left to do, or another duration, does not. */
function isToldAnew(then: DaysWorked, now: DaysWorked): boolean {
  const isDone = now.activity.status === 'complete' && now.to !== then.to;
  return now.from !== then.from || isDone || hoursToDo(now.activity) < hoursToDo(then.activity);
}

/** What the work costs that was done on some days, beside what had been paid by one of them. */
function costOfDays({ schedule, activity, to }: DaysWorked, work: Assignment, paid: WorkMark, prices: Prices) {
  if (work.actualQty === paid.qty) return paid.cost;
  // Marks for the same days that tell other hours do not count beside it.
  const isBeside = ({ date, qty }: WorkMark) =>
    date < paid.date ? qty <= paid.qty : date > paid.date && qty >= paid.qty;
  const others = (work.workMarks ?? []).filter(isBeside);
  const workMarks = [...others, paid].sort((one, other) => one.date - other.date);
  const { done } = overTime(schedule, { ...activity, actualFinish: to }, { ...work, workMarks }, 'units');
  // More than was marked for the last day counts with the hours before.
  const since = done.filter(({ from }) => from >= paid.date);
  return paid.cost + (work.actualQty - paid.qty) * averagePrice(since.length > 0 ? since : done.slice(-1), prices);
}

/** Whether the work that is left costs what prices that change over time may come to. Any other cost was entered. */
function isWorkedOut({ actualCost, remainingQty, remainingCost }: Assignment, prices: Prices): boolean {
  return remainingQty === 0 || actualCost + remainingCost === 0 || isWithinPrices(remainingQty, remainingCost, prices);
}

function isWithinPrices(units: number, cost: number, prices: Prices): boolean {
  const costs = pricesOverTime(prices).map((price) => price * units);
  return cost > Math.min(...costs) - 0.02 && cost < Math.max(...costs) + 0.02;
}

/**
 * What had been done and paid before some days for which other hours are recorded now. These are priced anew with all that were
 * there, back to when something else about the work had changed, or to its start if it has other dates now. Null if somebody has
 * entered what they cost.
 */
function paidForOtherDays(before: Assignment, now: Assignment, prices: Prices, isRedated: boolean): WorkMark | null {
  const most = Math.min(before.actualQty, now.actualQty);
  const marks = isRedated ? [] : before.workMarks;
  const mark = marks?.findLast(({ qty }) => qty <= most) ?? {
    date: Number.NEGATIVE_INFINITY,
    qty: 0,
    cost: 0,
  };
  return isWithinPrices(before.actualQty - mark.qty, before.actualCost - mark.cost, prices) ? mark : null;
}

/**
 * What the rest costs of the days for which work was planned, once the first of it is done. If that has not cost what its days
 * do, each hour costs as much as before. Null if other work is left.
 */
function costOfDaysLeft(
  earlier: Schedule,
  before: Assignment,
  now: Assignment,
  prices: Prices,
  reached: Time,
): number | null {
  const activity = findActivity(earlier.activities, before.activityId);
  const { remainingQty, remainingCost } = before;
  const units = now.actualQty - before.actualQty;
  if (!activity || remainingQty === 0 || Math.abs(remainingQty - units - now.remainingQty) > 0.01) return null;
  const endFrom = (from: Time) => whereCalendarReaches(() => restEnd(earlier, activity, from), from);
  const usesFrom = (from: Time) => (item: Assignment) =>
    item.buckets ? [] : [workedOverTime(earlier, activity, item, from, endFrom(from), remainingQty)];
  // Where the data date was set first, a run has put off since then what had its price.
  const { earlierPlan } = ownProject(earlier, activity);
  const plans: ((item: Assignment) => readonly Use[])[] = [
    (item) => overTime(earlier, activity, item, 'units').left,
    ...[reached, earlierPlan?.dataDate ?? reached].map(usesFrom),
  ];
  const plan = plans.find((uses) => Math.abs(costOfFirst(remainingQty, uses(before), prices) - remainingCost) <= 0.02);
  if (!plan && before.buckets) return null;
  if (!plan) return roundTo((remainingCost * now.remainingQty) / remainingQty, 2);
  const work = inTurn(earlier, before, units, plan) ?? plan(before);
  return roundTo(costOfFirst(remainingQty, work, prices) - costOfFirst(units, work, prices), 2);
}

/**
 * The units that are left of an assignment with a curve, once some of them are done. They go along with the duration, so
 * these take the first part of the time, and the others the rest: each part follows the whole curve. Null without a curve.
 */
function inTurn(
  schedule: Schedule,
  assignment: Assignment,
  units: number,
  plan: (item: Assignment) => readonly Use[],
): readonly Use[] | null {
  const { curveId, buckets, remainingQty } = assignment;
  if (!curveId || buckets || units < 0 || units >= remainingQty) return null;
  const curve = distributionById(schedule, curveId);
  const by = (even: number) =>
    even < units
      ? units * curve(even / units)
      : units + (remainingQty - units) * curve((even - units) / (remainingQty - units));
  const left = plan({ ...assignment, curveId: null });
  return left.map((use) => ({ from: use.from, to: use.to, amount: use.amount, by: (time) => by(use.by(time)) }));
}

function pricedByDate(schedule: Schedule, activity: Activity, assignment: Assignment): Assignment {
  const prices = pricesOf(schedule, assignment);
  // And so are those without a price.
  if (!prices || !hasPrice(prices)) return assignment;
  const { budgetQty, actualQty, remainingQty } = assignment;
  const { done, left } = overTime(schedule, activity, assignment, 'units');
  const costOf = (uses: readonly Use[], units: number) => {
    // Work that has no dates yet goes by the price that is in force.
    const rest = units - sum(uses.map(({ amount }) => amount));
    const price = priceAt(prices.holder, pricingTime(schedule, activity), prices.level);
    return roundTo(sum(uses.map((use) => atPrices(use, prices).amount)) + rest * price, 2);
  };
  const remainingCost = costOf(left, remainingQty);
  // Without a baseline, what has not begun is budgeted as it is planned.
  const isPlan = activity.status === 'not-started' && activity.baselineStart === null && budgetQty === remainingQty;
  const budget = plannedOverTime(schedule, activity, budgetQty, { assignment });
  const isBudgetOpen = openParts(schedule, assignment).includes('budget');
  return withFields(assignment, {
    remainingCost,
    ...(isBudgetOpen && { budgetCost: isPlan ? remainingCost : costOf(budget ? [budget] : [], budgetQty) }),
    ...(assignment.actualCost === 0 && { actualCost: costOf(done, actualQty) }),
  });
}
