import { roundTo } from '../../../basics/numbers';
import { withFields } from '../../../basics/unchanged';
import { currentPrice, withoutBuckets, withQuantity } from '../../cost/assignment-costs';
import { byId } from '../../schedule/lookups';
import type { Assignment } from '../../schedule/resources';
import type { Schedule } from '../../schedule/schedule';
import { unitsPercent } from '../texts/resource-names';

/** Whether the quantity of an assignment is work, as that of people and machines is, and not of a material. */
export function isWork({ resources }: Pick<Schedule, 'resources'>, { resourceId }: Assignment): boolean {
  const resource = byId(resources).get(resourceId);
  return resource !== undefined && resource.type !== 'material';
}

/**
 * An assignment with another quantity and its costs at the start of the task. What has been done stays. Costs without a
 * price are a lump sum and stay too, and a plan by period does not hold for another remaining quantity.
 */
export function withWork(schedule: Schedule, assignment: Assignment, budgetQty: number): Assignment {
  const remainingQty = Math.max(0, budgetQty - assignment.actualQty);
  const price = currentPrice(schedule, assignment);
  const costs = price !== 0 && {
    budgetCost: roundTo(budgetQty * price, 2),
    remainingCost: roundTo(remainingQty * price, 2),
  };
  const changed = withFields(assignment, { budgetQty, remainingQty, ...costs });
  return remainingQty === assignment.remainingQty ? changed : withoutBuckets(changed);
}

/** The same work in other hands, at their price. What has been done stays as it was paid. */
export function inOtherHands(schedule: Schedule, assignment: Assignment, resourceId: string): Assignment {
  // A lump sum stays, but not what the price of the one before has made.
  const isPriced = currentPrice(schedule, assignment) !== 0;
  const moved = { ...assignment, resourceId, ...(isPriced && { budgetCost: 0, remainingCost: 0 }) };
  const budgeted = withQuantity(schedule, moved, 'budget', moved.budgetQty);
  return withQuantity(schedule, budgeted, 'remaining', moved.remainingQty);
}

/**
 * The share of each working hour that an assignment takes of a duration. Units are rounded, so where the work agrees with
 * them it says more exactly how much that is. Where there are no units, the work alone tells.
 */
export function unitsOver({ units, budgetQty }: Assignment, hours: number | null | undefined): number {
  const worked = hours ? budgetQty / hours : undefined;
  if (worked === undefined) return units ?? 1;
  return units === undefined || unitsPercent(units) === unitsPercent(worked) ? worked : units;
}

/** An assignment that takes the share of each working hour at which its work fills a duration. */
export function withUnitsFromWork(assignment: Assignment, hours: number): Assignment {
  if (hours <= 0) return assignment;
  const units = roundTo(assignment.budgetQty / hours, 3);
  return units === (assignment.units ?? 1) ? assignment : { ...assignment, units };
}
