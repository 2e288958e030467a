import { makeId } from '../../basics/ids';
import { roundTo, sum } from '../../basics/numbers';
import type { Time } from '../../basics/time';
import { type Settings, withFields, withList, withSettings } from '../../basics/unchanged';
import type { Activity } from '../schedule/activity';
import { doneSoFar } from '../schedule/along-duration';
import { findActivity } from '../schedule/lookups';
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
import { hasPrice, priceAt, pricesOf, withPrice } from './rates';

/** What one unit of an assignment costs at the start of its activity. */
export function currentPrice(schedule: Schedule, assignment: Assignment): number {
  const activity = findActivity(schedule.activities, assignment.activityId);
  const prices = pricesOf(schedule, assignment);
  return prices ? priceAt(prices.holder, pricingTime(schedule, activity), prices.level) : 0;
}

/** Whether an assignment was given a price in place of the usual one of whoever is assigned. */
export function hasOwnPrice({ rateSource, rateType = 1 }: Assignment): boolean {
  return rateSource !== undefined || rateType !== 1;
}

/** The time whose prices hold for all the work on an activity. */
export function pricingTime({ dataDate }: Schedule, activity: Activity | undefined): Time {
  return activity?.start ?? dataDate ?? 0;
}

/** Which of its quantities, each with a cost of its own, an assignment is changed in. */
export type AssignmentPart = 'budget' | 'actual' | 'remaining';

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
  const prices = pricesOf(schedule, assignment);
  const isPriced = prices !== null && hasPrice(prices);
  const cost = isPriced && { [`${part}Cost`]: roundTo(quantity * currentPrice(schedule, assignment), 2) };
  const changed = withFields(assignment, { [`${part}Qty`]: quantity, ...cost });
  return part === 'remaining' && quantity !== assignment.remainingQty ? withoutBuckets(changed) : changed;
}

/** Whose price an assignment is charged at. */
export type RateSource = 'resource' | NonNullable<Assignment['rateSource']>;

/** An assignment charged at another price. A price of its own begins as the one that was in force, so nothing jumps. */
export function withRateSource(schedule: Schedule, assignment: Assignment, source: RateSource): Assignment {
  const { rateSource = 'resource', ...rest } = assignment;
  if (source === rateSource) return assignment;
  if (source === 'resource') return atCurrentPrice(schedule, rest);
  const override = source === 'override' && { priceOverride: currentPrice(schedule, assignment) };
  return atCurrentPrice(schedule, { ...rest, rateSource: source, ...override });
}

/** An assignment charged at another price level, from 1 to 5. */
export function withRateType(schedule: Schedule, assignment: Assignment, level: number): Assignment {
  const { rateType = 1, ...rest } = assignment;
  if (level === rateType) return assignment;
  return atCurrentPrice(schedule, level === 1 ? rest : { ...rest, rateType: level });
}

/** An assignment with another price of its own. */
export function withPriceOverride(schedule: Schedule, assignment: Assignment, price: number): Assignment {
  return atCurrentPrice(schedule, withFields(assignment, { priceOverride: Math.max(0, price) }));
}

function atCurrentPrice(schedule: Schedule, assignment: Assignment): Assignment {
  return withPrice(assignment, currentPrice(schedule, assignment));
}

/** Who is assigned: a resource, or a role that has nobody yet. */
export type Assignee = { resource: Resource } | { role: Role };

/** A resource or role newly at work on an activity with a number of units, at its plain price. */
export function plannedAssignment(activityId: string, assignee: Assignee, units: number): Assignment {
  const isRole = 'role' in assignee;
  const cost = roundTo(units * (isRole ? assignee.role : assignee.resource).pricePerUnit, 2);
  return {
    id: makeId('asg'),
    activityId,
    resourceId: isRole ? '' : assignee.resource.id,
    ...(isRole && { roleId: assignee.role.id }),
    budgetQty: units,
    actualQty: 0,
    remainingQty: units,
    budgetCost: cost,
    actualCost: 0,
    remainingCost: cost,
  };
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
    const price = unitPrice(assignment) ?? currentPrice(schedule, assignment);
    const units = sum(planned.map(({ qty }) => qty));
    return withSettings(withRemainingUnits(assignment, units, price), {
      buckets: planned,
      ...planBegin(schedule, assignment),
    });
  });
  return withList(schedule, 'assignments', assignments);
}

/** An assignment with other units to come, of which each has a price. Costs without a price are a lump sum and stay. */
export function withRemainingUnits(assignment: Assignment, remainingQty: number, price: number): Assignment {
  const budgetQty = assignment.actualQty + remainingQty;
  const cost = (units: number) => roundTo(units * price, 2);
  const costs = price !== 0 && { remainingCost: cost(remainingQty), budgetCost: cost(budgetQty) };
  return withFields(assignment, { remainingQty, budgetQty, ...costs });
}

/** From where a plan by period counts: when the work is to go on, and what has been done of it until then. */
function planBegin(schedule: Schedule, assignment: Assignment): Settings<Assignment> {
  const activity = findActivity(schedule.activities, assignment.activityId);
  const bucketsFrom = activity && leftSpan(schedule, activity, reportDate(schedule))?.from;
  const isBegun = activity !== undefined && activity.status !== 'not-started';
  return { bucketsFrom, doneBefore: isBegun ? doneSoFar(activity, assignment) : undefined };
}

/** What one unit costs, from the quantities and costs of an assignment; null when it has no units. */
function unitPrice({ remainingQty, remainingCost, budgetQty, budgetCost }: Assignment): number | null {
  if (remainingQty !== 0) return remainingCost / remainingQty;
  return budgetQty === 0 ? null : budgetCost / budgetQty;
}
