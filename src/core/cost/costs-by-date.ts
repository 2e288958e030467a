import { roundTo, sum } from '../../basics/numbers';
import { withFields } from '../../basics/unchanged';
import type { Activity } from '../schedule/activity';
import { byId, findActivity } from '../schedule/lookups';
import type { Assignment } from '../schedule/resources';
import type { Schedule } from '../schedule/schedule';
import { withSoundBaseline } from '../schedule/stray-dates';
import { openParts, pricingTime } from './assignment-costs';
import { besideUse } from './cost-of-use';
import { distributionById } from './curves';
import { overTime, plannedOverTime } from './over-time';
import { atPrices, costOfFirst } from './priced-uses';
import { hasPrice, hasUnits, priceAt, pricesOf } from './rates';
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
 * An assignment of which more has been done than before, in an earlier project. Where its price changes over time and it cost what
 * these prices say, what was done has the prices of the days for which it was planned.
 */
export function paidByDay(earlier: Schedule, before: Assignment, assignment: Assignment): Assignment {
  const prices = pricesOf(earlier, before);
  if (!prices?.holder.rates?.length || assignment.actualQty <= before.actualQty) return assignment;
  const activity = findActivity(earlier.activities, before.activityId);
  if (!activity) return assignment;
  const { left } = overTime(earlier, activity, before, 'units');
  const whole = costOfFirst(before.remainingQty, left, prices);
  if (Math.abs(whole - before.remainingCost) > 0.02) return assignment;
  const units = assignment.actualQty - before.actualQty;
  const work = inTurn(earlier, activity, before, units) ?? left;
  const actualCost = roundTo(before.actualCost + costOfFirst(units, work, prices), 2);
  const costOfDays = costOfFirst(before.remainingQty, work, prices) - whole;
  const remainingCost = roundTo(assignment.actualCost + assignment.remainingCost + costOfDays - actualCost, 2);
  const { doneBefore } = assignment;
  const isAnew = doneBefore !== undefined && doneBefore !== before.doneBefore;
  return withFields(assignment, {
    actualCost,
    remainingCost,
    ...(isAnew && { doneBefore: { ...doneBefore, cost: actualCost } }),
  });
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
