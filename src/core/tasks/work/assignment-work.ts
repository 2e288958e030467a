import { roundTo } from '../../../basics/numbers';
import { currentPrice, withQuantity } from '../../cost/assignment-costs';
import { byId, findActivity } from '../../schedule/lookups';
import type { Assignment } from '../../schedule/resources';
import type { Schedule } from '../../schedule/schedule';
import { taskHours } from '../dates/task-hours';
import { wholeUnits } from '../texts/resource-names';

/** Whether the quantity of an assignment is work, as that of people and machines is, and not of a material. */
export function isWork({ resources }: Pick<Schedule, 'resources'>, { resourceId }: Assignment): boolean {
  const resource = byId(resources).get(resourceId);
  return resource !== undefined && resource.type !== 'material';
}

/** An assignment with another quantity in all, and what that costs. What has been done of it stays. */
export function withWork(schedule: Schedule, assignment: Assignment, budgetQty: number): Assignment {
  const budgeted = withQuantity(schedule, assignment, 'budget', budgetQty);
  return withQuantity(schedule, budgeted, 'remaining', Math.max(0, budgetQty - assignment.actualQty));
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
 * The units of an assignment as planners see and type them. A quantity of a material and a mere cost are no share of the
 * working time, so they have only units that were typed.
 */
export function shownUnits({ activities, resources }: Schedule, assignment: Assignment): number {
  const { activityId, resourceId, budgetQty, units = 1 } = assignment;
  const task = findActivity(activities, activityId);
  const isShare = budgetQty > 0 && byId(resources).get(resourceId)?.type !== 'material';
  return task && isShare ? unitsOver(assignment, taskHours(task)) : units;
}

/** The same as a text: "50%". */
export function unitsText(schedule: Schedule, assignment: Assignment): string {
  return `${wholeUnits(shownUnits(schedule, assignment))}%`;
}

/**
 * The share of each working hour that an assignment takes of a duration. Units are rounded, so where the work agrees with
 * them it says more exactly how much that is. Where there are no units, the work alone tells.
 */
export function unitsOver({ units, budgetQty }: Assignment, hours: number | null | undefined): number {
  const worked = hours ? budgetQty / hours : undefined;
  if (worked === undefined) return units ?? 1;
  return units === undefined || wholeUnits(units) === wholeUnits(worked) ? worked : units;
}

/** An assignment at other units. The pace that its source gave it would have the task take as long as before. */
export function atUnits(assignment: Assignment, units: number): Assignment {
  const hasPace = assignment.remainingPerHour !== undefined;
  return { ...assignment, units, ...(hasPace && { pacedDurationHours: 0 }) };
}

/** An assignment that keeps its share of each working hour when its work and the duration no longer tell it. */
export function withOwnUnits(assignment: Assignment, hours: number): Assignment {
  const isTold = assignment.units !== undefined || assignment.budgetQty === 0;
  return isTold ? assignment : { ...assignment, units: unitsOver(assignment, hours) };
}

/** An assignment that takes the share of each working hour at which its work fills a duration. */
export function withUnitsFromWork(assignment: Assignment, hours: number): Assignment {
  if (hours <= 0 || assignment.budgetQty === 0) return assignment;
  const units = roundTo(assignment.budgetQty / hours, 3);
  return units === (assignment.units ?? 1) ? assignment : atUnits(assignment, units);
}
