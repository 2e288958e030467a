import { entryOf } from '../../basics/grouping';
import { makeId } from '../../basics/ids';
import { withText } from '../../basics/keyed-texts';
import { roundTo, sum } from '../../basics/numbers';
import { withList, withSettings } from '../../basics/unchanged';
import { type Assignee, chargedAnew, isPriced, plannedAssignment, usualUnits } from '../cost/assignment-costs';
import { costOfUseIn, isRecorded, withUse } from '../cost/cost-of-use';
import { wasReported } from '../cost/stored-actuals';
import { sameResource } from '../merged-projects/same-resource';
import { type Activity, hoursToDo, isMilestone } from '../schedule/activity';
import { assignmentsOf } from '../schedule/activity-records';
import { doneSoFar, fromNowOn, hasJoined } from '../schedule/along-duration';
import { byId, findActivity } from '../schedule/lookups';
import { type Assignment, hasLeft, type Resource, type Role, withoutBuckets } from '../schedule/resources';
import type { CodeType, Schedule } from '../schedule/schedule';
import { mapActivities } from './change-activities';
import { codeTypeScope } from './code-types';

interface Assigned {
  schedule: Schedule;
  added: number;
}

/** Puts a resource to work on those of some activities on which it is not. */
export function assignResource(schedule: Schedule, activityIds: readonly string[], resource: Resource): Assigned {
  return assignTo(schedule, activityIds, { resource }, ({ resourceId }) =>
    sameResource(schedule, resourceId, resource.id),
  );
}

/** Plans a role on activities, except where it is waiting for a resource already. */
export function assignRole(schedule: Schedule, activityIds: readonly string[], role: Role): Assigned {
  const isWaiting = ({ roleId, resourceId }: Assignment) => roleId === role.id && resourceId === '';
  return assignTo(schedule, activityIds, { role }, isWaiting);
}

function assignTo(
  schedule: Schedule,
  activityIds: readonly string[],
  assignee: Assignee,
  isThere: (assignment: Assignment) => boolean,
): Assigned {
  const there = schedule.assignments.filter((one) => isThere(one) && !hasLeft(one));
  const having = new Set(there.map(({ activityId }) => activityId));
  const joined = activityIds.flatMap((id) => {
    const activity = having.has(id) ? undefined : findActivity(schedule.activities, id);
    return activity ? joining(schedule, activity, assignee) : [];
  });
  return { schedule: withAssignments(schedule, joined), added: joined.length };
}

/**
 * Somebody who comes to work on an activity: on all that is left of it, or at some units, which are the share of each working
 * hour. Whoever had left it goes on, in the assignment that he had.
 */
export function joining(schedule: Schedule, activity: Activity, assignee: Assignee, units?: number): Assignment {
  const who = 'role' in assignee ? assignee.role : assignee.resource;
  const most = activity.status === 'complete' ? 0 : usualUnits(who, hoursOpen(activity));
  const quantity = roundTo((units ?? 1) * most, 2);
  return takingUp(schedule, activity, plannedAssignment(schedule, activity, assignee, quantity, units));
}

/**
 * What is kept of somebody who leaves an activity: what he has recorded there, with nothing left to do. Without any of
 * that, it is nothing.
 */
export function leaving(schedule: Schedule, activity: Activity, assignment: Assignment): Assignment[] {
  if (!isRecorded(assignment)) return [];
  const ended = { ...budgetDone(schedule, assignment), remainingQty: 0, remainingCost: 0 };
  return [{ ...withoutBuckets(assignment), ...ended, doneBefore: doneSoFar(activity, assignment), takenOff: true }];
}

/**
 * The assignments of a project once somebody leaves all of his. What he has recorded there stays, and goes only if there was
 * nothing else left for him to leave. So does the budget of work under way, until somebody comes for the rest of it.
 */
export function leavingAll(schedule: Schedule, isHis: (assignment: Assignment) => boolean): Assignment[] {
  const isGoing = schedule.assignments.every((one) => !isHis(one) || hasLeft(one));
  return schedule.assignments.flatMap((one) => {
    if (!isHis(one)) return one;
    if (hasLeft(one)) return isGoing ? [] : one;
    const activity = findActivity(schedule.activities, one.activityId);
    return activity ? leaving(schedule, activity, one).map((left) => withOpenBudget(schedule, one, left)) : [];
  });
}

/** What is kept of an assignment, with the budget for the rest of its work, as far as nobody has come for that yet. */
function withOpenBudget({ assignments }: Schedule, before: Assignment, left: Assignment): Assignment {
  const isThere = (one: Assignment) => one.activityId === before.activityId && one !== before && !hasLeft(one);
  const others = assignments.filter((one) => isThere(one) && hasJoined(one));
  const openOf = (budget: 'budgetQty' | 'budgetCost') =>
    Math.max(0, before[budget] - left[budget] - sum(others.map((one) => one[budget])));
  const openBudget = { qty: openOf('budgetQty'), cost: openOf('budgetCost') };
  const budgetQty = roundTo(left.budgetQty + openBudget.qty, 6);
  return { ...left, budgetQty, budgetCost: roundTo(left.budgetCost + openBudget.cost, 2), openBudget };
}

/** What remains of the budget of an assignment without the part for what is left to do. The use has been paid for as a whole. */
function budgetDone(schedule: Schedule, assignment: Assignment) {
  const use = costOfUseIn(schedule, assignment);
  const { budgetQty, remainingQty, budgetCost, remainingCost } = withUse(assignment, -use);
  const doneOf = (budget: number, left: number) => (budget > left ? (budget - left) / budget : 0);
  const share = budgetQty === 0 ? doneOf(budgetCost, remainingCost) : doneOf(budgetQty, remainingQty);
  return { budgetQty: roundTo(budgetQty * share, 6), budgetCost: roundTo(budgetCost * share + use, 2) };
}

/**
 * What an assignment becomes when another resource takes over, or none, which leaves its role to be staffed: the work that
 * is left, at the price of the other, and beside it what the first has recorded. What was recorded of a mere role goes along.
 */
export function handedOver(
  schedule: Schedule,
  assignment: Assignment,
  resourceId: string,
): [taken: Assignment, ...kept: Assignment[]] {
  const activity = findActivity(schedule.activities, assignment.activityId);
  if (!activity || (assignment.resourceId === '' && isRecorded(assignment))) {
    return [inHandsOf(schedule, assignment, resourceId)];
  }
  const kept = leaving(schedule, activity, assignment);
  const [before] = kept;
  const { workMarks: _, ...work } = assignment;
  const handed = before && {
    ...work,
    id: makeId('asg'),
    budgetQty: roundTo(assignment.budgetQty - before.budgetQty, 6),
    budgetCost: roundTo(assignment.budgetCost - before.budgetCost, 2),
    actualQty: 0,
    actualCost: 0,
  };
  // What closed periods tell of the first is not done by the other.
  const isReported = wasReported(schedule, activity, assignment);
  const whole = isReported ? { ...assignment, id: makeId('asg') } : assignment;
  return [takingUp(schedule, activity, inHandsOf(schedule, handed ?? whole, resourceId)), ...kept];
}

/** The working hours in which somebody can still work on an activity. */
export function hoursOpen(activity: Activity): number {
  if (isMilestone(activity) || activity.status === 'complete') return 0;
  return activity.status === 'not-started' ? (activity.originalDurationHours ?? 0) : hoursToDo(activity);
}

/**
 * The project with some assignments, each in the place of the one with its id, or else at the end. One that they replace goes
 * if none of them has its id.
 */
export function withAssignments(schedule: Schedule, changed: readonly Assignment[], replaced?: Assignment): Schedule {
  if (changed.length === 0 && !replaced) return schedule;
  const waiting = new Map(changed.map((one) => [one.id, one]));
  const assignments = schedule.assignments.flatMap((one) => {
    const after = waiting.get(one.id);
    waiting.delete(one.id);
    return after ?? (one === replaced ? [] : one);
  });
  const newcomers = [...waiting.values()];
  const crewed = { ...schedule, assignments: [...assignments, ...newcomers] };
  // Whoever takes the place of another has his budget from there.
  return replaced ? crewed : withBudgetsHandedOn(crewed, newcomers);
}

/**
 * A project in which some have just come to work: whoever had left the same activity hands on his budget for the rest of it, as
 * far as they need that.
 */
export function withBudgetsHandedOn(schedule: Schedule, newcomers: readonly Assignment[]): Schedule {
  const needs = new Map<string, { qty: number; cost: number }>();
  for (const { activityId, budgetQty, budgetCost } of newcomers) {
    const need = entryOf(needs, activityId, () => ({ qty: 0, cost: 0 }));
    need.qty += budgetQty;
    need.cost += budgetCost;
  }
  const assignments = schedule.assignments.map((one) => {
    const { openBudget: open } = one;
    const need = needs.get(one.activityId);
    if (!open || !need) return one;
    const [qty, cost] = [Math.min(open.qty, need.qty), Math.min(open.cost, need.cost)];
    need.qty -= qty;
    need.cost -= cost;
    const openBudget = { qty: open.qty - qty, cost: open.cost - cost };
    const budgetQty = roundTo(one.budgetQty - qty, 6);
    return { ...one, budgetQty, budgetCost: roundTo(one.budgetCost - cost, 2), openBudget };
  });
  return withList(schedule, 'assignments', assignments);
}

/** What somebody is to do on an activity; if he had left it, together with what he has recorded there. */
function takingUp(schedule: Schedule, activity: Activity, newcomer: Assignment): Assignment {
  const nameOf = ({ resourceId, roleId }: Assignment) => resourceId || roleId;
  const isSame = (one: Assignment) => hasLeft(one) && nameOf(one) === nameOf(newcomer) && one.id !== newcomer.id;
  const earlier = assignmentsOf(schedule, activity.id).find(isSame);
  if (!earlier) return fromNowOn(activity, newcomer);
  const { openBudget = { qty: 0, cost: 0 }, ...before } = earlier;
  const { id, actualQty, actualCost } = before;
  // His use has been paid for.
  const units = withUse(newcomer, -costOfUseIn(schedule, newcomer));
  const budgetQty = before.budgetQty + Math.max(0, units.budgetQty - openBudget.qty);
  const budgetCost = before.budgetCost + Math.max(0, units.budgetCost - openBudget.cost);
  const back = { ...before, ...units, id, actualQty, actualCost, budgetQty, budgetCost };
  return fromNowOn(activity, chargedAnew(schedule, back, {}));
}

/**
 * A role that has nobody any more keeps its costs until it is staffed. Whoever comes for it is charged at his own price, if he has
 * one, and nobody at a rate type that would make his work free.
 */
function inHandsOf(schedule: Schedule, assignment: Assignment, resourceId: string): Assignment {
  if (!byId(schedule.resources).has(resourceId)) return { ...assignment, resourceId };
  const isStaffed = assignment.resourceId === '' && assignment.rateSource === 'role';
  const atUsualLevel = { resourceId, rateType: undefined };
  const charges = [...(isStaffed ? [{ resourceId, rateSource: undefined }] : []), { resourceId }];
  const charge = charges.find((one) => isPriced(schedule, withSettings(assignment, one)));
  return chargedAnew(schedule, assignment, charge ?? atUsualLevel);
}

/**
 * Gives activities a value of a code type, or takes it from them when the value is empty. A shared type that the project
 * has no copy of is taken over from those that were offered.
 */
export function assignActivityCode(
  schedule: Schedule,
  activityIds: readonly string[],
  type: string,
  value: string,
  offered: readonly CodeType[],
): Schedule {
  const ids = new Set(activityIds);
  const coded = mapActivities(schedule, (activity) => {
    const codes = ids.has(activity.id) ? withText(activity.codes, type, value) : activity.codes;
    return codes === activity.codes ? activity : { ...activity, codes };
  });
  const { codeTypes = [] } = schedule;
  const shared = offered.find((one) => one.name === type && codeTypeScope(one) !== 'project');
  if (!shared || codeTypes.some(({ name }) => name === type)) return coded;
  return { ...coded, codeTypes: [...codeTypes, shared] };
}
