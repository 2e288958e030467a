import { groupedBy } from '../../basics/grouping';
import { roundTo, sum } from '../../basics/numbers';
import { remembered } from '../../basics/remembered';
import { subtreeIds } from '../../basics/tree';
import { withList } from '../../basics/unchanged';
import { sameResource } from '../merged-projects/same-resource';
import { type Activity, hoursToDo, isMilestone } from '../schedule/activity';
import { fromNowOn } from '../schedule/along-duration';
import { datedActivities } from '../schedule/counted';
import { byId, wbsTree } from '../schedule/lookups';
import { type Assignment, withoutBuckets } from '../schedule/resources';
import type { Schedule } from '../schedule/schedule';
import { plannedAssignment, withWork } from './assignment-costs';

/** Units of a resource, or of a role, to be shared out over the WBS by weight. */
interface TopDownSpec {
  resourceId?: string | null;
  roleId?: string | null;
  /** By WBS id. */
  weights: Readonly<Record<string, number>>;
  totalUnits: number;
}

interface TopDownResult {
  schedule: Schedule;
  /** How many activities took part. */
  activities: number;
  /** The share of each WBS node, also where no activity could take it. */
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
  const matches = ({ resourceId, roleId }: Assignment) =>
    resource ? sameResource(schedule, resourceId, resource.id) : resourceId === '' && roleId === holder.id;

  const shares = unitsByActivity(schedule, byWbs);
  const waiting = roundedShares(shares);
  const activities = byId(schedule.activities);
  const assignments = schedule.assignments.map((assignment) => {
    const units = waiting.get(assignment.activityId);
    if (units === undefined || !matches(assignment)) return assignment;
    waiting.delete(assignment.activityId);
    const estimated = withWork(schedule, withoutBuckets(assignment), assignment.actualQty + units);
    return fromNowOn(activities.get(assignment.activityId)!, estimated);
  });
  const assignee = resource ? { resource } : { role: role! };
  for (const [activityId, units] of waiting) {
    if (units > 0) assignments.push(plannedAssignment(schedule, activities.get(activityId)!, assignee, units));
  }
  return { schedule: withList(schedule, 'assignments', assignments), activities: shares.size, byWbs };
}

/** The top WBS nodes of which no activity can take any units, by their id, each with the reason. */
export const closedElements = remembered((schedule: Schedule): ReadonlyMap<string, string> => {
  const closed = new Map<string, string>();
  for (const { id } of wbsTree(schedule.wbs).childrenOf.get(null) ?? []) {
    const activities = activitiesBelow(schedule, id);
    if (activities.some(isOpen)) continue;
    const why = activities.every(isMilestone) ? 'only milestones' : 'complete';
    closed.set(id, activities.length === 0 ? 'no activities' : why);
  }
  return closed;
});

const isOpen = (activity: Activity) => activity.status !== 'complete' && !isMilestone(activity);

/**
 * Shares with two decimals whose sum stays: what one of them loses, the next ones make up for. Else a hundred units over
 * thousands of activities would round to none.
 */
function roundedShares(shares: ReadonlyMap<string, number>): Map<string, number> {
  let total = 0;
  const rounded = new Map<string, number>();
  for (const [id, share] of shares) {
    const before = roundTo(total, 2);
    total += share;
    rounded.set(id, roundTo(roundTo(total, 2) - before, 2));
  }
  return rounded;
}

/** The share of each activity; one below several of the nodes receives from all of them. */
function unitsByActivity(schedule: Schedule, byWbs: Readonly<Record<string, number>>): Map<string, number> {
  const shares = new Map<string, number>();
  for (const [wbsId, units] of Object.entries(byWbs)) {
    const activities = activitiesBelow(schedule, wbsId).filter(isOpen);
    const hours = sum(activities.map(hoursToDo));
    for (const activity of activities) {
      const share = hours > 0 ? hoursToDo(activity) / hours : 1 / activities.length;
      shares.set(activity.id, (shares.get(activity.id) ?? 0) + units * share);
    }
  }
  return shares;
}

function activitiesBelow({ wbs, activities }: Schedule, wbsId: string): Activity[] {
  const byNode = activitiesByNode(activities);
  return [...subtreeIds(wbsTree(wbs), wbsId)].flatMap((id) => byNode.get(id) ?? []);
}

const activitiesByNode = remembered((activities: readonly Activity[]) =>
  groupedBy(datedActivities(activities), ({ wbsId }) => wbsId),
);
