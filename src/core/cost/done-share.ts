import { sum } from '../../basics/numbers';
import { remembered } from '../../basics/remembered';
import type { Activity } from '../schedule/activity';
import { isSum } from '../schedule/along-duration';
import { assigneeType } from '../schedule/lookups';
import { type Assignment, hasLeft, type Resource } from '../schedule/resources';
import type { ActivityCost } from './activity-costs';

/** The assignments of each activity that somebody has left after he had recorded work there. */
const crewsLeft = remembered((assignments: readonly Assignment[]): ReadonlyMap<string, readonly Assignment[]> => {
  const crews = new Map<string, Assignment[]>();
  for (const one of assignments) if (hasLeft(one)) crews.set(one.activityId, []);
  if (crews.size > 0) for (const one of assignments) crews.get(one.activityId)?.push(one);
  return crews;
});

/**
 * The share of its budget that an activity has done by its percentage. Whoever has left has done all that his budget is for now.
 * As far as others have come for the rest, or a baseline still counts it, the percentage holds for them together.
 */
export function doneShare(
  { assignments, resources }: { assignments: readonly Assignment[]; resources: readonly Resource[] },
  { id, percentComplete, baselineBudget }: Activity,
  planned: ActivityCost | undefined,
  measure: 'cost' | 'labor',
): number {
  const share = percentComplete / 100;
  const crew = crewsLeft(assignments).get(id);
  if (!crew || !planned) return share;
  const budgetOf = (one: Assignment) => {
    if (measure === 'cost') return one.budgetCost;
    return assigneeType(resources, one) === 'labor' ? one.budgetQty : 0;
  };
  // How much more of each budget is done than the percentage says, which also counts what those at work had missed.
  const ahead = crew.map((one) => {
    if (hasLeft(one)) return budgetOf(one) * (1 - share);
    return one.doneBefore ? budgetOf(one) * Math.min(0, doneOf(one) - share) : 0;
  });
  const now = measure === 'cost' ? planned.budget : planned.budgetUnits;
  const budget = baselineBudget?.[measure] ?? now;
  const more = sum(ahead) - share * Math.max(0, budget - now);
  return more > 0 && budget > 0 ? Math.min(1, share + more / budget) : share;
}

function doneOf(assignment: Assignment): number {
  const { actualQty, remainingQty, actualCost, remainingCost } = assignment;
  const [done, left] = isSum(assignment) ? [actualCost, remainingCost] : [actualQty, remainingQty];
  return done === 0 ? 0 : done / (done + left);
}
