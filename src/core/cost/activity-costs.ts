import { entryOf } from '../../basics/grouping';
import { rememberedTogether } from '../../basics/remembered';
import type { Activity } from '../schedule/activity';
import { assigneeType } from '../schedule/lookups';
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
      const own = entryOf(costs, assignment.activityId, noCost);
      own.budget += assignment.budgetCost;
      own.actual += assignment.actualCost;
      own.remaining += assignment.remainingCost;
      const type = assigneeType(resources, assignment);
      if (type === undefined || type === 'material') continue;
      own.budgetWork += assignment.budgetQty;
      own.actualWork += assignment.actualQty;
      own.remainingWork += assignment.remainingQty;
      if (type !== 'labor') continue;
      own.budgetUnits += assignment.budgetQty;
      own.actualUnits += assignment.actualQty;
      own.remainingUnits += assignment.remainingQty;
    }
    for (const expense of expenses) {
      if (!expense.activityId) continue;
      const own = entryOf(costs, expense.activityId, noCost);
      const amounts = expenseAmounts(expense);
      addAmounts(own, amounts);
      own.unpaid += amounts.remaining;
    }
    return costs as ReadonlyMap<Activity['id'], ActivityCost>;
  },
);

export function addAmounts(total: Amounts, { budget, actual, remaining }: Amounts): void {
  total.budget += budget;
  total.actual += actual;
  total.remaining += remaining;
}
