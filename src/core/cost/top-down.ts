import { groupedBy } from '../../basics/grouping';
import { makeId } from '../../basics/ids';
import { roundTo, sum } from '../../basics/numbers';
import { subtreeIds } from '../../basics/tree';
import { withFields, withList } from '../../basics/unchanged';
import { hoursToDo, isMilestone } from '../schedule/activity';
import { byId, wbsTree } from '../schedule/lookups';
import type { Assignment } from '../schedule/resources';
import type { Schedule } from '../schedule/schedule';
import { withoutBuckets } from './assignment-costs';

/** Units of a resource, or of a role, to be shared out over the WBS by weight. */
export interface TopDownSpec {
  resourceId?: string | null;
  roleId?: string | null;
  /** By WBS id. */
  weights: Readonly<Record<string, number>>;
  totalUnits: number;
}

export interface TopDownResult {
  schedule: Schedule;
  /** How many activities took part. */
  activities: number;
  /** The units that each WBS node received. */
  byWbs: Record<string, number>;
}

/** Shares units out over WBS nodes by their weights, and there over the open activities by what remains of them. */
export function topDownEstimate(schedule: Schedule, spec: TopDownSpec): TopDownResult {
  const resource = spec.resourceId ? byId(schedule.resources).get(spec.resourceId) : undefined;
  const role = spec.roleId ? schedule.roles && byId(schedule.roles).get(spec.roleId) : undefined;
  const holder = spec.resourceId ? resource : role;
  if (!holder) return { schedule, activities: 0, byWbs: {} };

  const weighted = Object.entries(spec.weights).filter(([, weight]) => weight > 0);
  const total = sum(weighted.map(([, weight]) => weight));
  const byWbs = Object.fromEntries(weighted.map(([id, weight]) => [id, (spec.totalUnits * weight) / total]));
  const units = unitsByActivity(schedule, byWbs);
  const price = holder.pricePerUnit;
  const matches = ({ resourceId, roleId }: Assignment) =>
    resource ? resourceId === resource.id : resourceId === '' && roleId === holder.id;

  const waiting = new Map([...units].map(([id, share]) => [id, roundTo(share, 2)]));
  const assignments = schedule.assignments.map((assignment) => {
    const remainingQty = waiting.get(assignment.activityId);
    if (remainingQty === undefined || !matches(assignment)) return assignment;
    waiting.delete(assignment.activityId);
    return withUnits(assignment, remainingQty, price);
  });
  for (const [activityId, quantity] of waiting) {
    if (quantity === 0) continue;
    const work = { resourceId: resource?.id ?? '', ...(!resource && { roleId: holder.id }) };
    const nothing = { budgetQty: 0, actualQty: 0, remainingQty: 0, budgetCost: 0, actualCost: 0, remainingCost: 0 };
    assignments.push(withUnits({ id: makeId('asg'), activityId, ...work, ...nothing }, quantity, price));
  }
  return { schedule: withList(schedule, 'assignments', assignments), activities: units.size, byWbs };
}

function withUnits(assignment: Assignment, remainingQty: number, price: number): Assignment {
  const budgetQty = assignment.actualQty + remainingQty;
  return withFields(withoutBuckets(assignment), {
    remainingQty,
    budgetQty,
    remainingCost: roundTo(remainingQty * price, 2),
    budgetCost: roundTo(budgetQty * price, 2),
  });
}

/** The share of each activity; one below several of the nodes receives from all of them. */
function unitsByActivity(schedule: Schedule, byWbs: Readonly<Record<string, number>>): Map<string, number> {
  const tree = wbsTree(schedule.wbs);
  const open = schedule.activities.filter(
    (activity) => activity.status !== 'complete' && activity.type !== 'wbs-summary' && !isMilestone(activity),
  );
  const byNode = groupedBy(open, ({ wbsId }) => wbsId);
  const shares = new Map<string, number>();
  for (const [wbsId, units] of Object.entries(byWbs)) {
    const activities = [...subtreeIds(tree, wbsId)].flatMap((id) => byNode.get(id) ?? []);
    const hours = sum(activities.map(hoursToDo));
    for (const activity of activities) {
      const share = hours > 0 ? hoursToDo(activity) / hours : 1 / activities.length;
      shares.set(activity.id, (shares.get(activity.id) ?? 0) + units * share);
    }
  }
  return shares;
}
