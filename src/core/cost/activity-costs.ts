import { entryOf } from '../../basics/grouping';
import { rememberedTogether } from '../../basics/remembered';
import { nameOrCode } from '../../basics/texts';
import type { Activity } from '../schedule/activity';
import { assigneeType, byId } from '../schedule/lookups';
import type { Assignment, Resource } from '../schedule/resources';
import type { RegisterRow, Schedule } from '../schedule/schedule';
import { expenseAmounts } from './expenses';

/** An amount as it was planned, as far as it is spent, and what is still to come. */
export interface Amounts {
  budget: number;
  actual: number;
  remaining: number;
}

/** What an activity costs and takes. Its assignments and its expenses are its costs, wherever these are told. */
export interface ActivityCost extends Amounts {
  /** What of the remaining amount is that of expenses. Bills may still come when the work is done. */
  unpaid: number;
  /** The hours of labour. */
  budgetUnits: number;
  actualUnits: number;
  remainingUnits: number;
  /** The hours of people and equipment. */
  budgetWork: number;
  actualWork: number;
  remainingWork: number;
}

export function noCost(): ActivityCost {
  return {
    budget: 0,
    actual: 0,
    remaining: 0,
    unpaid: 0,
    budgetUnits: 0,
    actualUnits: 0,
    remainingUnits: 0,
    budgetWork: 0,
    actualWork: 0,
    remainingWork: 0,
  };
}

/** By the id of the activity; none for one without assignments and expenses. */
export function activityCosts({
  assignments,
  resources,
  registers,
}: Pick<Schedule, 'assignments' | 'resources' | 'registers'>): ReadonlyMap<Activity['id'], ActivityCost> {
  return costsOf(assignments, resources, registers?.expenses ?? noExpenses);
}

export const noExpenses: readonly RegisterRow[] = [];

/** The same of any assignments and expenses. */
export const costsOf = rememberedTogether(
  (assignments: readonly Assignment[], resources: readonly Resource[], expenses: readonly RegisterRow[]) => {
    const costs = new Map<Activity['id'], ActivityCost>();
    for (const assignment of assignments) {
      addAssignment(entryOf(costs, assignment.activityId, noCost), assignment, resources);
    }
    for (const expense of expenses) {
      if (expense.activityId) addExpense(entryOf(costs, expense.activityId, noCost), expense);
    }
    return costs as ReadonlyMap<Activity['id'], ActivityCost>;
  },
);

/**
 * The share of each resource in what activities cost and take, by the id of the activity and the name of the resource, also
 * of those who have left. What is nobody's, such as expenses, stands under null.
 */
export function sharesOfResources(
  assignments: readonly Assignment[],
  resources: readonly Resource[],
  expenses: readonly RegisterRow[],
): ReadonlyMap<Activity['id'], ReadonlyMap<string | null, ActivityCost>> {
  const shares = new Map<Activity['id'], Map<string | null, ActivityCost>>();
  const shareOf = (activityId: string, owner: string | null) => {
    const ofActivity = entryOf(shares, activityId, () => new Map());
    return entryOf(ofActivity, owner, noCost);
  };
  for (const assignment of assignments) {
    const resource = byId(resources).get(assignment.resourceId);
    addAssignment(shareOf(assignment.activityId, resource ? nameOrCode(resource) : null), assignment, resources);
  }
  for (const expense of expenses) if (expense.activityId) addExpense(shareOf(expense.activityId, null), expense);
  return shares;
}

function addAssignment(total: ActivityCost, assignment: Assignment, resources: readonly Resource[]): void {
  total.budget += assignment.budgetCost;
  total.actual += assignment.actualCost;
  total.remaining += assignment.remainingCost;
  const type = assigneeType(resources, assignment);
  if (type === undefined || type === 'material') return;
  total.budgetWork += assignment.budgetQty;
  total.actualWork += assignment.actualQty;
  total.remainingWork += assignment.remainingQty;
  if (type !== 'labor') return;
  total.budgetUnits += assignment.budgetQty;
  total.actualUnits += assignment.actualQty;
  total.remainingUnits += assignment.remainingQty;
}

function addExpense(total: ActivityCost, expense: RegisterRow): void {
  const amounts = expenseAmounts(expense);
  addAmounts(total, amounts);
  total.unpaid += amounts.remaining;
}

export function addAmounts(total: Amounts, { budget, actual, remaining }: Amounts): void {
  total.budget += budget;
  total.actual += actual;
  total.remaining += remaining;
}
