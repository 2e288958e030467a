import { roundTo } from '../../basics/numbers';
import { type AssignmentPart, assignmentParts } from '../../core/cost/assignment-costs';
import type { Assignment } from '../../core/schedule/resources';

/**
 * What an updated assignment costs. Costs go along with hours, so what a unit costs tells whether somebody has changed them:
 * the price of here holds for the hours of the newer issue, unless that has another one than the older issue.
 */
export function settledCosts(older: Assignment | undefined, newer: Assignment, own: Assignment): Partial<Assignment> {
  if (assignmentParts.every((part) => isAsDear(older, own, part))) return {};
  const kept = assignmentParts.filter((part) => isAsDear(older, newer, part));
  return Object.fromEntries(kept.map((part) => [`${part}Cost`, costOf(own, part, newer[`${part}Qty`])]));
}

interface Amount {
  units: number;
  cost: number;
}

const amountOf = (one: Assignment, part: AssignmentPart): Amount => ({
  units: one[`${part}Qty`],
  cost: one[`${part}Cost`],
});

/** An amount by which the price of some part can be told: that of the part itself, or else of another that has units. */
function pricedAmount(one: Assignment, part: AssignmentPart): Amount {
  const own = amountOf(one, part);
  if (own.units !== 0 || own.cost !== 0) return own;
  const others = (['remaining', 'budget', 'actual'] as const).map((other) => amountOf(one, other));
  return others.find(({ units }) => units !== 0) ?? own;
}

/** Whether a unit costs the same in both; without units, the sums are compared. What is not known has had no price. */
function isAsDear(before: Assignment | undefined, after: Assignment, part: AssignmentPart): boolean {
  const now = pricedAmount(after, part);
  const was = before ? pricedAmount(before, part) : { units: now.units, cost: 0 };
  // Files round each cost to a cent.
  if (was.units === 0 || now.units === 0) return Math.abs(was.cost - now.cost) <= 0.01;
  const rounding = 0.01 * (Math.abs(was.units) + Math.abs(now.units));
  return Math.abs(was.cost * now.units - now.cost * was.units) <= rounding;
}

/** What a number of units costs by the price of an assignment. What was paid stays, and more work costs what the rest did. */
function costOf(own: Assignment, part: AssignmentPart, units: number): number {
  const { units: before, cost } = amountOf(own, part);
  if (units === before) return cost;
  const isMoreDone = part === 'actual' && units > before;
  const price = pricedAmount(own, isMoreDone ? 'remaining' : part);
  if (price.units === 0) return cost;
  const [paid, rest] = isMoreDone ? [cost, units - before] : [0, units];
  return roundTo(paid + (rest * price.cost) / price.units, 2);
}
