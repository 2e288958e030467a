import { roundTo } from '../../basics/numbers';
import { withSettings } from '../../basics/unchanged';
import { byId, findActivity } from '../schedule/lookups';
import type { Assignment } from '../schedule/resources';
import type { Schedule } from '../schedule/schedule';
import { unitsOver } from '../schedule/work-units';

/*
 * An assignment costs its units, and beside them something for the use of its resource. Of the budget that is always a part. It
 * is spent as soon as anything is recorded, and is still to come until then.
 */

/** What the use of a resource costs: for each of the people or machines that an assignment needs, and once for a material. */
export function costOfUse({ activities, resources }: Schedule, assignment: Assignment): number {
  const { type, costPerUse = 0 } = byId(resources).get(assignment.resourceId) ?? {};
  if (costPerUse === 0) return 0;
  const activity = findActivity(activities, assignment.activityId);
  // Whoever has done nothing is not used any more.
  if (activity?.status === 'complete' && !isRecorded(assignment)) return 0;
  if (type === 'material') return costPerUse;
  return roundTo(costPerUse * unitsOver(assignment, activity?.originalDurationHours), 2);
}

/** The same as far as the costs of an assignment hold it: earlier builds have not counted it. */
export function costOfUseIn(schedule: Schedule, assignment: Assignment): number {
  const { actualCost, remainingCost } = assignment;
  const use = costOfUse(schedule, assignment);
  return use <= (isRecorded(assignment) ? actualCost : remainingCost) ? use : 0;
}

/** Whether anything has been done on an assignment, or paid for it. */
export function isRecorded({ actualQty, actualCost }: Assignment): boolean {
  return actualQty !== 0 || actualCost !== 0;
}

/**
 * An assignment after a change that sees the costs of its units alone. Other units may be used for another amount, but what was
 * spent stays.
 */
export function besideUse(
  schedule: Schedule,
  assignment: Assignment,
  change: (units: Assignment) => Assignment,
): Assignment {
  const before = costOfUseIn(schedule, assignment);
  const units = withUse(assignment, -before);
  const changed = change(units);
  const isSpent = isRecorded(assignment);
  const after = isSpent ? before : costOfUse(schedule, changed);
  if (changed === units && after === before) return assignment;
  // Work may have begun without any of it done.
  const hasBegun = findActivity(schedule.activities, assignment.activityId)?.status !== 'not-started';
  return withUse(changed, after, isRecorded(changed) || (hasBegun && isSpent));
}

/** An assignment whose use costs more by an amount. */
export function withUse(assignment: Assignment, amount: number, isSpent = isRecorded(assignment)): Assignment {
  if (amount === 0) return assignment;
  const { budgetCost, actualCost, remainingCost, doneBefore, workMarks } = assignment;
  const more = (cost: number) => roundTo(cost + amount, 2);
  const marked = workMarks?.map((mark) => (mark.qty === 0 ? mark : { ...mark, cost: more(mark.cost) }));
  return withSettings(assignment, {
    budgetCost: more(budgetCost),
    ...(isSpent
      ? {
          actualCost: more(actualCost),
          doneBefore: doneBefore && { ...doneBefore, cost: more(doneBefore.cost) },
          workMarks: marked,
        }
      : { remainingCost: more(remainingCost) }),
  });
}
