import { rekeyed } from '../../basics/grouping';
import { paired } from '../../basics/pairs';
import { expenseAmounts } from '../../core/cost/expenses';
import { withPartIds } from '../../core/merged-projects/period-ids';
import type { Renames } from '../../core/merged-projects/repointed';
import { renameTo } from '../../core/merged-projects/shared-ids';
import type { Assignment } from '../../core/schedule/resources';
import type { RegisterRow, Schedule } from '../../core/schedule/schedule';

/**
 * An updated project with the closed periods of the open one. Each still says what had been done by whom, and what had been
 * paid for what. Of what the file lacks, it does so under ids that nothing there has.
 */
export function withClosedPeriods(updated: Schedule, open: Schedule, to: Renames): Schedule {
  if (!open.periods) return updated;
  const activityOf = (one: Assignment | RegisterRow) => to.activities(one.activityId) ?? '';
  const work = open.assignments.map((one) => {
    return { ...one, activityId: activityOf(one), resourceId: to.resources(one.resourceId) ?? '' };
  });
  const bills = (open.registers?.expenses ?? []).map((one) => ({ ...one, activityId: activityOf(one) }));
  const { activities, assignments, registers: { expenses = [] } = {} } = updated;
  const workIds = newIds(work, assignments, {
    nameOf: ({ resourceId }) => resourceId,
    budgetOf: ({ budgetQty, budgetCost }) => [budgetQty, budgetCost],
  });
  const billIds = newIds(bills, expenses, {
    nameOf: ({ values }) => values['Expense Item'],
    budgetOf: (expense) => [expenseAmounts(expense).budget],
  });
  const ofActivity = renameTo(activities, new Map(open.activities.map(({ id }) => [id, to.activities(id)])));
  const [ofWork, ofBill] = [renameTo(assignments, workIds), renameTo(expenses, billIds)];
  const periods = open.periods.map((period) => {
    const actuals = Object.entries(rekeyed(period.actuals, ofActivity));
    return {
      ...period,
      actuals: Object.fromEntries(actuals.map(([id, one]) => [id, withPartIds(one, ofWork, ofBill)])),
    };
  });
  return { ...updated, periods };
}

interface Known<Item> {
  nameOf: (record: Item) => string | undefined;
  budgetOf: (record: Item) => readonly number[];
}

/**
 * In another database an id is that of another record: the same one is on the same activity, for the same thing. Where that has
 * another name by now, its id or its budget tells it.
 */
function newIds<Item extends Assignment | RegisterRow>(
  own: readonly Item[],
  updated: readonly Item[],
  { nameOf, budgetOf }: Known<Item>,
): ReadonlyMap<string, string> {
  const by =
    (...keysOf: ((one: Item) => unknown)[]) =>
    (one: Item) =>
      [one.activityId, ...keysOf.map((keyOf) => keyOf(one))].join('\t');
  const idOf = ({ id }: Item) => id;
  const byBudget = (one: Item) => {
    const budget = budgetOf(one).map(Math.round);
    return budget.some(Boolean) ? `${one.activityId}\t${budget}` : undefined;
  };
  const pairs = paired(own, updated, [by(idOf, nameOf), by(nameOf), by(idOf), byBudget]);
  return new Map([...pairs].map(([before, now]) => [before.id, now.id]));
}
