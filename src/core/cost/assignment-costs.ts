import { makeId } from '../../basics/ids';
import { roundTo, sum } from '../../basics/numbers';
import type { Time } from '../../basics/time';
import { type Settings, withFields, withList, withSettings } from '../../basics/unchanged';
import type { Activity } from '../schedule/activity';
import { doneSoFar, fromNowOn } from '../schedule/along-duration';
import { ownDataDate } from '../schedule/data-dates';
import { byId, findActivity } from '../schedule/lookups';
import {
  type Assignment,
  type AssignmentBucket,
  type Resource,
  type Role,
  withoutBuckets,
} from '../schedule/resources';
import type { Schedule } from '../schedule/schedule';
import { reportDate } from '../schedule/span';
import { leftSpan } from '../schedule/work-spans';
import { unitsOver } from '../schedule/work-units';
import { hasPrice, hasUnits, priceAt, pricesOf } from './rates';

/** Which of its quantities, each with a cost of its own, an assignment is changed in. */
export type AssignmentPart = 'budget' | 'actual' | 'remaining';

/** What one unit of an assignment costs: of what is left, when that is worked on, and else when the work begins. */
export function currentPrice(schedule: Schedule, assignment: Assignment, part: AssignmentPart = 'remaining'): number {
  const prices = pricesOf(schedule, assignment);
  if (!prices) return 0;
  const activity = findActivity(schedule.activities, assignment.activityId);
  return priceAt(prices.holder, pricingTime(schedule, activity, part), prices.level);
}

/** The time whose prices hold for the work on an activity: when it begins, or the data date for the rest of work under way. */
export function pricingTime(
  schedule: Schedule,
  activity: Activity | undefined,
  part: AssignmentPart = 'remaining',
): Time {
  if (!activity) return schedule.dataDate ?? 0;
  const dataDate = ownDataDate(schedule, activity.projectId) ?? 0;
  const start = activity.start ?? dataDate;
  return part === 'remaining' && activity.status === 'in-progress' ? Math.max(start, dataDate) : start;
}

/**
 * An assignment with another quantity and what that costs. A cost without a price is a lump sum and stays. Another
 * remaining quantity is no longer the one that was planned by period, so that plan goes.
 */
export function withQuantity(
  schedule: Schedule,
  assignment: Assignment,
  part: AssignmentPart,
  quantity: number,
): Assignment {
  const changed = withFields(assignment, { [`${part}Qty`]: quantity });
  if (part === 'actual') return isPriced(schedule, changed) ? withWorkPaid(schedule, assignment, changed) : changed;
  const cost = isPriced(schedule, changed) && costLikeBefore(schedule, assignment, changed, part);
  const priced = cost === false ? changed : withFields(changed, { [`${part}Cost`]: cost });
  return part === 'remaining' && quantity !== assignment.remainingQty ? withoutBuckets(priced) : priced;
}

/** With the first work that is recorded the use of a resource is spent, and without any it is still to come. */
function withWorkPaid(schedule: Schedule, before: Assignment, assignment: Assignment): Assignment {
  const actualCost = costLikeBefore(schedule, before, { ...assignment, actualCost: 0 }, 'actual');
  const isPaid = isRecorded({ ...assignment, actualCost });
  if (isRecorded(before) === isPaid) return withFields(assignment, { actualCost });
  const use = costOfUseIn(schedule, before);
  return withFields(assignment, {
    actualCost,
    remainingCost: roundTo(before.remainingCost + (isPaid ? -use : use), 2),
  });
}

/**
 * What another quantity costs. Of what was paid, and of a budget once work has begun, each unit goes on costing what it did:
 * the price may be another by now.
 */
function costLikeBefore(schedule: Schedule, before: Assignment, changed: Assignment, part: AssignmentPart): number {
  const cost = costByPrice(schedule, changed, part);
  const old = openParts(schedule, before).includes(part) ? 0 : costByPrice(schedule, before, part);
  const paid = before[`${part}Cost`];
  return old === 0 || paid === 0 ? cost : roundTo((paid * cost) / old, 2);
}

/** An assignment with another quantity in all, and what that costs. What has been done of it stays. */
export function withWork(schedule: Schedule, assignment: Assignment, budgetQty: number): Assignment {
  const budgeted = withQuantity(schedule, assignment, 'budget', budgetQty);
  return withQuantity(schedule, budgeted, 'remaining', Math.max(0, budgetQty - assignment.actualQty));
}

/** An assignment that is charged at other prices than it was before. A lump sum stays. */
export function chargedAnew(
  schedule: Schedule,
  before: Assignment,
  assignment: Assignment,
  parts = openParts(schedule, assignment),
): Assignment {
  const { budgetCost, remainingCost } = assignment;
  const isSum =
    !hasUnits(assignment) && [budgetCost, remainingCost].some((cost) => cost !== costOfUse(schedule, before));
  if (isSum || !(isPriced(schedule, before) || isPriced(schedule, assignment))) return assignment;
  return parts.reduce((changed, part) => atPrice(schedule, changed, part), assignment);
}

/** An assignment after an edit by which its work costs another amount. Costs that were not worked out from the price stay. */
export function repriced(before: Schedule, after: Schedule, assignment: Assignment): Assignment {
  const costs = openParts(after, assignment).flatMap((part) => {
    const [old, cost] = [costByPrice(before, assignment, part), costByPrice(after, assignment, part)];
    // Files may hold parts of a cent.
    return Math.abs(assignment[`${part}Cost`] - old) < 0.01 ? [[`${part}Cost`, cost]] : [];
  });
  return withFields(assignment, Object.fromEntries(costs));
}

/**
 * For what of an assignment another price holds. Once work has begun that is what is left of it: what was paid stays, and so does
 * a budget.
 */
export function openParts({ activities }: Schedule, assignment: Assignment): readonly AssignmentPart[] {
  const activity = findActivity(activities, assignment.activityId);
  const isBegun = isRecorded(assignment) || (activity !== undefined && activity.status !== 'not-started');
  return isBegun && assignment.budgetCost !== 0 ? ['remaining'] : ['budget', 'remaining'];
}

/** Whether units of an assignment cost anything, or its resource does by being used at all. */
export function isPriced(schedule: Schedule, assignment: Assignment): boolean {
  const prices = pricesOf(schedule, assignment);
  return (prices !== null && hasPrice(prices)) || costOfUse(schedule, assignment) !== 0;
}

function atPrice(schedule: Schedule, assignment: Assignment, part: AssignmentPart): Assignment {
  return withFields(assignment, { [`${part}Cost`]: costByPrice(schedule, assignment, part) });
}

/** What a quantity of an assignment costs by the price in force. */
function costByPrice(schedule: Schedule, assignment: Assignment, part: AssignmentPart): number {
  const isUsed = part === 'budget' || (part === 'actual') === isRecorded(assignment);
  const ofUse = isUsed ? costOfUse(schedule, assignment) : 0;
  return roundTo(assignment[`${part}Qty`] * currentPrice(schedule, assignment, part) + ofUse, 2);
}

/**
 * What the use of a resource costs beside its units: for each of the people or machines that an assignment needs, and once for
 * a material. It is spent as soon as anything is recorded.
 */
export function costOfUse({ activities, resources }: Schedule, assignment: Assignment): number {
  const { type, costPerUse = 0 } = byId(resources).get(assignment.resourceId) ?? {};
  if (costPerUse === 0 || type === 'material') return costPerUse;
  const activity = findActivity(activities, assignment.activityId);
  return roundTo(costPerUse * unitsOver(assignment, activity?.originalDurationHours), 2);
}

/** The same as far as the costs of an assignment hold it: earlier builds have not counted it. */
export function costOfUseIn(schedule: Schedule, assignment: Assignment): number {
  const use = costOfUse(schedule, assignment);
  const { actualCost, remainingCost } = assignment;
  return use <= (isRecorded(assignment) ? actualCost : remainingCost) ? use : 0;
}

/** Whether anything has been done on an assignment, or paid for it. */
export function isRecorded({ actualQty, actualCost }: Assignment): boolean {
  return actualQty !== 0 || actualCost !== 0;
}

/** Whose price an assignment is charged at. */
export type RateSource = 'resource' | NonNullable<Assignment['rateSource']>;

/** An assignment charged at another price. A price of its own begins as the one that was in force, so nothing jumps. */
export function withRateSource(schedule: Schedule, assignment: Assignment, source: RateSource): Assignment {
  const { rateSource = 'resource', ...rest } = assignment;
  if (source === rateSource) return assignment;
  if (source === 'resource') return chargedAnew(schedule, assignment, rest);
  const override = source === 'override' && { priceOverride: currentPrice(schedule, assignment) };
  return chargedAnew(schedule, assignment, { ...rest, rateSource: source, ...override });
}

/** An assignment charged at another price level, from 1 to 5. */
export function withRateType(schedule: Schedule, assignment: Assignment, level: number): Assignment {
  const { rateType = 1, ...rest } = assignment;
  if (level === rateType) return assignment;
  return chargedAnew(schedule, assignment, level === 1 ? rest : { ...rest, rateType: level });
}

/** An assignment with another price of its own. */
export function withPriceOverride(schedule: Schedule, assignment: Assignment, price: number): Assignment {
  return chargedAnew(schedule, assignment, withFields(assignment, { priceOverride: Math.max(0, price) }));
}

/** Who is assigned: a resource, or a role that has nobody yet. */
export type Assignee = { resource: Resource } | { role: Role };

/**
 * A resource or role newly at work on an activity of the project: on a number of units, and from now on. Its units may tell the
 * share of each working hour too.
 */
export function plannedAssignment(
  schedule: Schedule,
  activity: Activity,
  assignee: Assignee,
  quantity: number,
  units?: number,
): Assignment {
  const isRole = 'role' in assignee;
  const newcomer = fromNowOn(activity, {
    id: makeId('asg'),
    activityId: activity.id,
    resourceId: isRole ? '' : assignee.resource.id,
    ...(isRole && { roleId: assignee.role.id }),
    budgetQty: quantity,
    actualQty: 0,
    remainingQty: quantity,
    budgetCost: 0,
    actualCost: 0,
    remainingCost: 0,
    ...(units !== undefined && { units }),
  });
  // Where nothing is left to do, nobody is used any more.
  if (activity.status === 'complete' && quantity === 0) return newcomer;
  const { remainingCost } = atPrice(schedule, newcomer, 'remaining');
  return { ...newcomer, remainingCost, budgetCost: remainingCost };
}

/** What somebody is first thought to give to an activity: one unit of a material, or all of its working hours. */
export function usualUnits(who: Resource | Role, activityHours: number | null): number {
  return 'type' in who && who.type === 'material' ? 1 : (activityHours ?? 0);
}

/**
 * Plans what remains of an assignment by period; without any quantity it is spread by its curve again. A unit costs what
 * it did before.
 */
export function setAssignmentBuckets(
  schedule: Schedule,
  assignmentId: string,
  buckets: readonly AssignmentBucket[],
): Schedule {
  const planned = buckets.filter(({ qty }) => qty > 0);
  const assignments = schedule.assignments.map((assignment) => {
    if (assignment.id !== assignmentId) return assignment;
    if (planned.length === 0) return withoutBuckets(assignment);
    const units = sum(planned.map(({ qty }) => qty));
    return withSettings(withUnitsAtOldPrice(schedule, assignment, units), {
      buckets: planned,
      ...planBegin(schedule, assignment),
    });
  });
  return withList(schedule, 'assignments', assignments);
}

/** An assignment with other units to come, of which each costs what it did before. Costs without a price are a lump sum. */
function withUnitsAtOldPrice(schedule: Schedule, assignment: Assignment, remainingQty: number): Assignment {
  const use = costOfUse(schedule, assignment);
  const useLeft = isRecorded(assignment) ? 0 : use;
  const { actualQty, remainingQty: left, remainingCost, budgetQty: planned, budgetCost } = assignment;
  const priceOf = (cost: number, units: number) => (units === 0 ? undefined : cost / units);
  const budgeted = priceOf(budgetCost - use, planned);
  const price = priceOf(remainingCost - useLeft, left) ?? budgeted ?? currentPrice(schedule, assignment);
  const budgetQty = actualQty + remainingQty;
  const costs = price !== 0 && {
    remainingCost: roundTo(remainingQty * price + useLeft, 2),
    budgetCost: roundTo(budgetQty * (budgeted || price) + use, 2),
  };
  return withFields(assignment, { remainingQty, budgetQty, ...costs });
}

/** From where a plan by period counts: when the work is to go on, and what has been done of it until then. */
function planBegin(schedule: Schedule, assignment: Assignment): Settings<Assignment> {
  const activity = findActivity(schedule.activities, assignment.activityId);
  const bucketsFrom = activity && leftSpan(schedule, activity, reportDate(schedule))?.from;
  const isBegun = activity !== undefined && activity.status !== 'not-started';
  return { bucketsFrom, doneBefore: isBegun ? doneSoFar(activity, assignment) : undefined };
}
