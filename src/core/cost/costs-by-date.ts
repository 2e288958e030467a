import { roundTo, sum } from '../../basics/numbers';
import type { Time } from '../../basics/time';
import { withFields, withList } from '../../basics/unchanged';
import type { Activity } from '../schedule/activity';
import { byId, findActivity, findAssignment } from '../schedule/lookups';
import type { Assignment, WorkMark } from '../schedule/resources';
import { endOfWorkDone } from '../schedule/rest';
import type { Schedule } from '../schedule/schedule';
import { withSoundBaseline } from '../schedule/stray-dates';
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
 */
export function withWorkPaidByDay(earlier: Schedule, schedule: Schedule): Schedule {
  if (earlier.assignments === schedule.assignments) return schedule;
  const assignments = schedule.assignments.map((one, place) => {
    const beside = earlier.assignments[place];
    if (one === beside) return one;
    const before = beside?.id === one.id ? beside : findAssignment(earlier.assignments, one.id);
    return before ? paidByDay(earlier, before, schedule, one) : one;
  });
  return withList(schedule, 'assignments', assignments);
}

/** The same of a single assignment, which may have another id than in the earlier project. */
export function paidByDay(earlier: Schedule, was: Assignment, schedule: Schedule, now: Assignment): Assignment {
  const prices = pricesOf(earlier, was);
  if (!prices?.holder.rates?.length || now.actualQty === was.actualQty) return now;
  const activity = findActivity(schedule.activities, now.activityId);
  const end = workedUntil(schedule, activity);
  if (activity?.actualStart == null || end === null) return now;
  const reached = workedUntil(earlier, findActivity(earlier.activities, was.activityId)) ?? Number.NEGATIVE_INFINITY;
  // Progress that is taken back gives back its part of what was paid.
  if (now.actualQty < was.actualQty && reached !== end) return now;
  const [before, start] = [withUse(was, -costOfUseIn(earlier, was)), activity.actualStart];
  return besideUse(schedule, now, (assignment) => {
    if (!isWithinPrices(before, assignment, prices)) return assignment;
    const done = { date: reached, qty: before.actualQty, cost: before.actualCost };
    const paid = reached < end ? done : (paidForOtherDays(before, assignment, prices) ?? done);
    const price = averagePrice(workedOverTime(schedule, activity, assignment, start, end), paid.date, prices);
    const rest = costOfDaysLeft(earlier, before, assignment, prices);
    // What was planned by period is not done evenly.
    const isByPeriod = before.buckets !== undefined && rest !== null;
    const spent = isByPeriod
      ? before.actualCost + before.remainingCost - rest
      : paid.cost + (assignment.actualQty - paid.qty) * price;
    const actualCost = roundTo(spent, 2);
    const { doneBefore } = assignment;
    return withFields(assignment, {
      actualCost,
      remainingCost: rest ?? assignment.remainingCost,
      ...(doneBefore?.qty === assignment.actualQty && { doneBefore: { ...doneBefore, cost: actualCost } }),
    });
  });
}

/** Until when all was done that is recorded of an activity; null before it has begun. */
function workedUntil(schedule: Schedule, activity: Activity | undefined): Time | null {
  if (!activity || activity.actualStart === null) return null;
  return activity.actualFinish ?? endOfWorkDone(schedule, activity, activity.actualStart);
}

type Paid = Pick<Assignment, 'actualQty' | 'actualCost'>;

/** Whether what has been done since then costs what prices that change over time may come to. Any other cost was entered. */
function isWithinPrices(then: Paid, now: Paid, prices: Prices): boolean {
  const [units, cost] = [now.actualQty - then.actualQty, now.actualCost - then.actualCost];
  const costs = pricesOverTime(prices).map((price) => price * units);
  return cost > Math.min(...costs) - 0.02 && cost < Math.max(...costs) + 0.02;
}

/**
 * What had been done and paid before some days for which other hours are recorded now. These are priced anew with all that were
 * there, back to when something else about the work had changed. Null if somebody has entered what they cost.
 */
function paidForOtherDays(before: Assignment, now: Assignment, prices: Prices): WorkMark | null {
  const most = Math.min(before.actualQty, now.actualQty);
  const mark = before.workMarks?.findLast(({ qty }) => qty <= most) ?? {
    date: Number.NEGATIVE_INFINITY,
    qty: 0,
    cost: 0,
  };
  return isWithinPrices({ actualQty: mark.qty, actualCost: mark.cost }, before, prices) ? mark : null;
}

/**
 * What the rest costs of the days for which work was planned, once the first of it is done. Null if that has not cost what its
 * days do, or if other work is left.
 */
function costOfDaysLeft(earlier: Schedule, before: Assignment, now: Assignment, prices: Prices): number | null {
  const activity = findActivity(earlier.activities, before.activityId);
  const units = now.actualQty - before.actualQty;
  if (!activity || Math.abs(before.remainingQty - units - now.remainingQty) > 0.01) return null;
  const { left } = overTime(earlier, activity, before, 'units');
  const whole = costOfFirst(before.remainingQty, left, prices);
  if (Math.abs(whole - before.remainingCost) > 0.02) return null;
  const work = inTurn(earlier, activity, before, units) ?? left;
  return roundTo(costOfFirst(before.remainingQty, work, prices) - costOfFirst(units, work, prices), 2);
}

/**
 * The units that are left of an assignment with a curve, once some of them are done. They go along with the duration, so
 * these take the first part of the time, and the others the rest: each part follows the whole curve. Null without a curve.
 */
function inTurn(schedule: Schedule, activity: Activity, assignment: Assignment, units: number): readonly Use[] | null {
  const { curveId, buckets, remainingQty } = assignment;
  if (!curveId || buckets || units >= remainingQty) return null;
  const curve = distributionById(schedule, curveId);
  const { left } = overTime(schedule, activity, { ...assignment, curveId: null }, 'units');
  const by = (even: number) =>
    even < units
      ? units * curve(even / units)
      : units + (remainingQty - units) * curve((even - units) / (remainingQty - units));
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
