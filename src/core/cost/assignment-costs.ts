import { makeId } from '../../basics/ids';
import { roundTo } from '../../basics/numbers';
import type { Time } from '../../basics/time';
import { type Settings, withFields, withSettings } from '../../basics/unchanged';
import { ownRecordId } from '../merged-projects/same-resource';
import type { Activity } from '../schedule/activity';
import { fromNowOn, hasJoined } from '../schedule/along-duration';
import { findActivity } from '../schedule/lookups';
import { ownDataDate } from '../schedule/own-project';
import { type Assignment, type Resource, type Role, withoutBuckets } from '../schedule/resources';
import type { Schedule } from '../schedule/schedule';
import { besideUse, isRecorded } from './cost-of-use';
import { hasPrice, hasUnits, priceAt, pricesOf } from './rates';

/** Which of its quantities, each with a cost of its own, an assignment is changed in. */
export const assignmentParts = ['budget', 'actual', 'remaining'] as const;
export type AssignmentPart = (typeof assignmentParts)[number];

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
  const dataDate = ownDataDate(schedule, activity) ?? 0;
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
  return besideUse(schedule, assignment, (units) => withPricedUnits(schedule, units, part, quantity));
}

/** The same where the costs are those of the units alone. */
export function withPricedUnits(
  schedule: Schedule,
  assignment: Assignment,
  part: AssignmentPart,
  quantity: number,
): Assignment {
  const cost = isPriced(schedule, assignment) && {
    [`${part}Cost`]: roundTo(costOfUnits(schedule, assignment, part, quantity), 2),
  };
  const changed = withFields(assignment, { [`${part}Qty`]: quantity, ...cost });
  return part === 'remaining' && quantity !== assignment.remainingQty ? withoutBuckets(changed) : changed;
}

/** An assignment with another quantity in all, and what that costs. What has been done of it stays. */
export function withWork(schedule: Schedule, assignment: Assignment, budgetQty: number): Assignment {
  const budgeted = withQuantity(schedule, assignment, 'budget', budgetQty);
  return withQuantity(schedule, budgeted, 'remaining', Math.max(0, roundTo(budgetQty - assignment.actualQty, 6)));
}

/**
 * An assignment with a quantity that a planner gives it. Until its work begins, what remains follows the budget. Whoever comes to
 * work under way begins with the first hour that he has recorded.
 */
export function withQuantityGiven(
  schedule: Schedule,
  assignment: Assignment,
  part: AssignmentPart,
  quantity: number,
): Assignment {
  if (quantity === assignment[`${part}Qty`]) return assignment;
  const status = findActivity(schedule.activities, assignment.activityId)?.status;
  const isNew = status === 'in-progress' && hasJoined(assignment) && !isRecorded(assignment);
  return part === 'budget' && (status === 'not-started' || isNew)
    ? withWork(schedule, assignment, quantity)
    : withQuantity(schedule, assignment, part, quantity);
}

function costOfUnits(schedule: Schedule, assignment: Assignment, part: AssignmentPart, quantity: number): number {
  const [units, cost] = [assignment[`${part}Qty`], assignment[`${part}Cost`]];
  // Where another price does not hold any more, units cost what they did: the price may be another by now.
  const isMarked = part === 'actual' && units === 0 && assignment.workMarks?.some(({ qty }) => qty > 0);
  const isKept = isMarked || (units !== 0 && cost !== 0 && !openParts(schedule, assignment).includes(part));
  if (!isKept) return quantity * currentPrice(schedule, assignment, part);
  return part === 'actual' ? costOfWorkDone(assignment, quantity) : (quantity * cost) / units;
}

/**
 * What another amount of work costs than was recorded. What had been paid by each mark tells that, also where less than by then
 * was typed before. Beyond all of them, it costs as much as what is left.
 */
export function costOfWorkDone(assignment: Assignment, quantity: number): number {
  const { actualQty, actualCost, remainingQty, remainingCost, workMarks = [] } = assignment;
  const paid = { qty: actualQty, cost: actualCost };
  const marks = workMarks.filter(({ qty, cost }) => qty < actualQty || (qty > actualQty && cost > actualCost));
  const known = [...marks, paid].filter(({ qty }) => qty > 0).sort((one, other) => one.qty - other.qty);
  const next = known.find(({ qty }) => qty >= quantity) ?? known.at(-1)!;
  const last = known.findLast(({ qty }) => qty < next.qty) ?? { qty: 0, cost: 0 };
  const isOfRest = quantity > next.qty && remainingQty !== 0 && remainingCost !== 0;
  const price = isOfRest ? remainingCost / remainingQty : (next.cost - last.cost) / (next.qty - last.qty);
  return next.cost + (quantity - next.qty) * price;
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

/** Whether units of an assignment ever cost anything. */
export function isPriced(schedule: Schedule, assignment: Assignment): boolean {
  const prices = pricesOf(schedule, assignment);
  return prices !== null && hasPrice(prices);
}

/** An assignment after a change of whose price it is charged at, or of which. A lump sum stays. */
export function chargedAnew(schedule: Schedule, assignment: Assignment, charge: Settings<Assignment>): Assignment {
  const charged = besideUse(schedule, assignment, (units) => {
    const changed = withSettings(units, charge);
    const isSum = !hasUnits(units) || !(isPriced(schedule, units) || isPriced(schedule, changed));
    return isSum ? changed : atPrice(schedule, changed);
  });
  const hasOpenBudget = openParts(schedule, assignment).includes('budget');
  return hasOpenBudget ? charged : withFields(charged, { budgetCost: assignment.budgetCost });
}

/** An assignment after an edit by which its work costs another amount. Costs that were not worked out from the price stay. */
export function repriced(
  before: Schedule,
  after: Schedule,
  assignment: Assignment,
  parts: readonly AssignmentPart[] = openParts(after, assignment),
): Assignment {
  const [old, next] = [before, after].map((schedule) =>
    besideUse(schedule, assignment, (units) => atPrice(schedule, units, parts)),
  );
  const costs = parts.flatMap((part) => {
    const cost = `${part}Cost` as const;
    // Files may hold parts of a cent.
    return Math.abs(assignment[cost] - old[cost]) < 0.01 ? [[cost, next[cost]]] : [];
  });
  return withFields(assignment, Object.fromEntries(costs));
}

/** An assignment whose units cost the price in force. */
function atPrice(schedule: Schedule, assignment: Assignment, parts = openParts(schedule, assignment)): Assignment {
  const costs = parts.map((part) => {
    const cost = assignment[`${part}Qty`] * currentPrice(schedule, assignment, part);
    return [`${part}Cost`, roundTo(cost, 2)];
  });
  return withFields(assignment, Object.fromEntries(costs));
}

/** Whose price an assignment is charged at. */
export type RateSource = 'resource' | NonNullable<Assignment['rateSource']>;

/** An assignment charged at another price. A price of its own begins as the one that was in force, so nothing jumps. */
export function withRateSource(schedule: Schedule, assignment: Assignment, source: RateSource): Assignment {
  if (source === (assignment.rateSource ?? 'resource')) return assignment;
  const override = source === 'override' && { priceOverride: currentPrice(schedule, assignment) };
  return chargedAnew(schedule, assignment, { rateSource: source === 'resource' ? undefined : source, ...override });
}

/** An assignment charged at another price level, from 1 to 5. */
export function withRateType(schedule: Schedule, assignment: Assignment, level: number): Assignment {
  if (level === (assignment.rateType ?? 1)) return assignment;
  return chargedAnew(schedule, assignment, { rateType: level === 1 ? undefined : level });
}

/** An assignment with another price of its own. */
export function withPriceOverride(schedule: Schedule, assignment: Assignment, price: number): Assignment {
  return chargedAnew(schedule, assignment, { priceOverride: Math.max(0, price) });
}

/** Who is assigned: a resource, or a role that has nobody yet. */
export type Assignee = { resource: Resource } | { role: Role };

/**
 * A resource or role newly at work on an activity of the project: on a number of units, and from now on. Its units may tell the
 * share of each working hour too. Of projects that share the resource, each pays its own price.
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
    resourceId: isRole ? '' : ownRecordId(schedule, activity, assignee.resource.id),
    ...(isRole && { roleId: assignee.role.id }),
    budgetQty: quantity,
    actualQty: 0,
    remainingQty: quantity,
    budgetCost: 0,
    actualCost: 0,
    remainingCost: 0,
    ...(units !== undefined && { units }),
  });
  return besideUse(schedule, newcomer, (units) => {
    const { remainingCost } = atPrice(schedule, units, ['remaining']);
    return { ...units, remainingCost, budgetCost: remainingCost };
  });
}

/** What somebody is first thought to give to an activity: one unit of a material, or all of its working hours. */
export function usualUnits(who: Resource | Role, activityHours: number | null): number {
  return 'type' in who && who.type === 'material' ? 1 : (activityHours ?? 0);
}
