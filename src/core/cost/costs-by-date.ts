import { roundTo, sum } from '../../basics/numbers';
import { withFields } from '../../basics/unchanged';
import type { Activity } from '../schedule/activity';
import { assignmentsOf } from '../schedule/activity-records';
import { byId, findActivity } from '../schedule/lookups';
import type { Assignment } from '../schedule/resources';
import type { Schedule } from '../schedule/schedule';
import { withSoundBaseline } from '../schedule/stray-dates';
import { costOfUse, isPriced, isRecorded, openParts, pricingTime } from './assignment-costs';
import { distributionById } from './curves';
import { overTime, plannedOverTime } from './over-time';
import { atPrices, costOfFirst } from './priced-uses';
import { hasUnits, type Prices, priceAt, pricesOf } from './rates';
import type { Use } from './uses';

/**
 * Prices the work of every assignment anew, by the dates on which it falls. A price without dates does not say what was paid
 * before it was changed: once work has begun, it holds for what is left.
 */
export function recalculateAssignmentCosts(schedule: Schedule): { schedule: Schedule; changed: number } {
  const activities = byId(withSoundBaseline(schedule.activities));
  let changed = 0;
  const assignments = schedule.assignments.map((assignment) => {
    const activity = activities.get(assignment.activityId);
    const prices = pricesOf(schedule, assignment);
    // Costs without units or a price are lump sums.
    if (!activity || !prices || !hasUnits(assignment) || !isPriced(schedule, assignment)) return assignment;
    const { budgetCost, actualCost, remainingCost } = costsByDate(schedule, activity, assignment, prices);
    const isDated = Boolean(prices.holder.rates?.length);
    const priced = withFields(assignment, {
      remainingCost,
      ...((isDated || openParts(schedule, assignment).includes('budget')) && { budgetCost }),
      ...((isDated || assignment.actualCost === 0) && { actualCost }),
    });
    if (priced !== assignment) changed++;
    return priced;
  });
  return { schedule: changed === 0 ? schedule : { ...schedule, assignments }, changed };
}

/**
 * An assignment of which more has been done than in an earlier project. Where its price changes over time and it cost what these
 * prices say, what was done has the prices of the days for which it was planned.
 */
export function paidByDay(earlier: Schedule, assignment: Assignment): Assignment {
  const prices = pricesOf(earlier, assignment);
  if (!prices?.holder.rates?.length) return assignment;
  const activity = findActivity(earlier.activities, assignment.activityId);
  const before = assignmentsOf(earlier, assignment.activityId).find(({ id }) => id === assignment.id);
  if (!activity || !before || assignment.actualQty <= before.actualQty) return assignment;
  const { left } = overTime(earlier, activity, before, 'units');
  const whole = costOfFirst(before.remainingQty, left, prices);
  const ofUse = isRecorded(before) ? 0 : costOfUse(earlier, before);
  if (Math.abs(whole + ofUse - before.remainingCost) > 0.02) return assignment;
  const units = assignment.actualQty - before.actualQty;
  const work = inTurn(earlier, activity, before, units) ?? left;
  const actualCost = roundTo(before.actualCost + ofUse + costOfFirst(units, work, prices), 2);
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

type Costs = Pick<Assignment, 'budgetCost' | 'actualCost' | 'remainingCost'>;

function costsByDate(schedule: Schedule, activity: Activity, assignment: Assignment, prices: Prices): Costs {
  const { budgetQty, actualQty, remainingQty } = assignment;
  const { done, left } = overTime(schedule, activity, assignment, 'units');
  const costOf = (uses: readonly Use[], units: number) => {
    // Work that has no dates yet goes by the price that is in force.
    const rest = units - sum(uses.map(({ amount }) => amount));
    const price = priceAt(prices.holder, pricingTime(schedule, activity), prices.level);
    return sum(uses.map((use) => atPrices(use, prices).amount)) + rest * price;
  };
  const ofUse = costOfUse(schedule, assignment);
  const isUsed = isRecorded(assignment);
  const remainingCost = roundTo(costOf(left, remainingQty) + (isUsed ? 0 : ofUse), 2);
  // Without a baseline, what has not begun is budgeted as it is planned.
  const isPlan = activity.status === 'not-started' && activity.baselineStart === null && budgetQty === remainingQty;
  const budget = plannedOverTime(schedule, activity, budgetQty, { assignment });
  return {
    budgetCost: isPlan ? remainingCost : roundTo(costOf(budget ? [budget] : [], budgetQty) + ofUse, 2),
    actualCost: roundTo(costOf(done, actualQty) + (isUsed ? ofUse : 0), 2),
    remainingCost,
  };
}
