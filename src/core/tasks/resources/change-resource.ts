import { roundTo } from '../../../basics/numbers';
import { withFields, withList } from '../../../basics/unchanged';
import { currentPrice } from '../../cost/assignment-costs';
import { changeRecord } from '../../edits/change-records';
import { withRepeatedRates } from '../../edits/dated-rates';
import type { Assignment, Resource } from '../../schedule/resources';
import type { Schedule } from '../../schedule/schedule';

/**
 * The project with a resource changed. Where its price is another, so is what its work will cost. What has been spent
 * stays, and so do costs that were not worked out from the price.
 */
export function changeResource(schedule: Schedule, id: string, change: (resource: Resource) => Resource): Schedule {
  const changed = changeRecord(schedule, 'resources', id, (resource) => withRepeatedRates(resource, change(resource)));
  if (changed === schedule) return schedule;
  const assignments = schedule.assignments.map((assignment) =>
    assignment.resourceId === id ? repriced(schedule, changed, assignment) : assignment,
  );
  return withList(changed, 'assignments', assignments);
}

function repriced(before: Schedule, after: Schedule, assignment: Assignment): Assignment {
  const [old, price] = [currentPrice(before, assignment), currentPrice(after, assignment)];
  if (old === price) return assignment;
  const { budgetQty, budgetCost, remainingQty, remainingCost } = assignment;
  const costOf = (quantity: number, cost: number) =>
    // Files may hold parts of a cent.
    Math.abs(cost - quantity * old) < 0.01 ? roundTo(quantity * price, 2) : cost;
  return withFields(assignment, {
    budgetCost: costOf(budgetQty, budgetCost),
    remainingCost: costOf(remainingQty, remainingCost),
  });
}
