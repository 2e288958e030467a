import { entryOf } from '../../basics/grouping';
import { remembered } from '../../basics/remembered';
import { pathTo, treeRows } from '../../basics/tree';
import { accountOf, costAccountTree } from '../schedule/cost-accounts';
import type { Assignment } from '../schedule/resources';
import type { CostAccount, RegisterRow, Schedule } from '../schedule/schedule';
import { expenseAmounts } from './expenses';

export interface CostAccountRow {
  /** Null for the costs that belong to no account. */
  account: CostAccount | null;
  depth: number;
  budget: number;
  actual: number;
  remaining: number;
}

type Totals = Pick<CostAccountRow, 'budget' | 'actual' | 'remaining'>;

/** The costs of assignments and expenses by account, each with all accounts below it. */
export function costAccountRollup(schedule: Schedule): CostAccountRow[] {
  const { costAccounts = [] } = schedule;
  const tree = costAccountTree(costAccounts);
  const totals = ownTotals(schedule);
  for (let i = tree.topDown.length - 1; i >= 0; i--) {
    const { id } = tree.topDown[i];
    const parent = tree.parentOf.get(id);
    if (parent) addTo(totals.get(parent.id)!, totals.get(id)!);
  }
  // Accounts that hang on a missing one are not part of the tree.
  const isReached = (id: string) => pathTo(tree, id)[0].parentId == null;
  const rows: CostAccountRow[] = treeRows(tree)
    .filter(({ node }) => isReached(node.id))
    .map(({ node, depth }) => ({ account: node, depth, ...totals.get(node.id)! }));
  const unassigned = totals.get(null)!;
  const hasUnassigned = unassigned.budget !== 0 || unassigned.actual !== 0 || unassigned.remaining !== 0;
  return hasUnassigned ? [...rows, { account: null, depth: 0, ...unassigned }] : rows;
}

/** What is booked to each account itself; under null what is booked to none. */
function ownTotals(schedule: Schedule): Map<string | null, Totals> {
  const { assignments, costAccounts = [], defaultCostAccountId, registers } = schedule;
  const totals = new Map<string | null, Totals>([[null, noCosts()]]);
  for (const { id } of costAccounts) totals.set(id, noCosts());
  const book = (accountId: string | null | undefined, amounts: Totals) => {
    const account = totals.get(accountId || defaultCostAccountId || null);
    if (account) addTo(account, amounts);
  };
  for (const [accountId, amounts] of assignmentCosts(assignments)) book(accountId, amounts);
  for (const { expense, amounts } of expenseCosts(registers?.expenses ?? noExpenses)) {
    book(accountOf(schedule, expense)?.id, amounts);
  }
  return totals;
}

const noExpenses: readonly RegisterRow[] = [];

/*
 * The long lists are summed apart from the accounts, so that typing the name or the code of an account does not sum them
 * again.
 */

/** By the account that the assignments name. */
const assignmentCosts = remembered((assignments: readonly Assignment[]) => {
  const totals = new Map<string, Totals>();
  for (const { costAccountId, budgetCost, actualCost, remainingCost } of assignments) {
    const amounts = { budget: budgetCost, actual: actualCost, remaining: remainingCost };
    addTo(entryOf(totals, costAccountId ?? '', noCosts), amounts);
  }
  return totals;
});

/** Those of expenses that name their account alike, with one of them. */
const expenseCosts = remembered((expenses: readonly RegisterRow[]) => {
  const totals = new Map<string, { expense: RegisterRow; amounts: Totals }>();
  for (const expense of expenses) {
    const key = `${expense.costAccountId ?? ''}\n${expense.values['Cost Account'] ?? ''}`;
    addTo(entryOf(totals, key, () => ({ expense, amounts: noCosts() })).amounts, expenseAmounts(expense));
  }
  return [...totals.values()];
});

function noCosts(): Totals {
  return { budget: 0, actual: 0, remaining: 0 };
}

function addTo(totals: Totals, { budget, actual, remaining }: Totals): void {
  totals.budget += budget;
  totals.actual += actual;
  totals.remaining += remaining;
}
