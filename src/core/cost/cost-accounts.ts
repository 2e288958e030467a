import { entryOf } from '../../basics/grouping';
import { remembered } from '../../basics/remembered';
import { treeRows } from '../../basics/tree';
import { accountOf, costAccountTree } from '../schedule/cost-accounts';
import { countedSchedule } from '../schedule/counted';
import type { Assignment } from '../schedule/resources';
import type { CostAccount, RegisterRow, Schedule } from '../schedule/schedule';
import { type Amounts, addAmounts, noExpenses } from './activity-costs';
import { expenseAmounts } from './expenses';

export interface CostAccountRow extends Amounts {
  /** Null for the costs that belong to no account. */
  account: CostAccount | null;
  depth: number;
}

/** The costs of assignments and expenses by account, each with all accounts below it. */
export function costAccountRollup(schedule: Schedule): CostAccountRow[] {
  const { costAccounts = [] } = schedule;
  const tree = costAccountTree(costAccounts);
  const totals = ownTotals(countedSchedule(schedule));
  for (let i = tree.topDown.length - 1; i >= 0; i--) {
    const { id } = tree.topDown[i];
    const parent = tree.parentOf.get(id);
    if (parent) addAmounts(totals.get(parent.id)!, totals.get(id)!);
  }
  // Accounts that hang on a missing one are not part of the tree.
  const reached = new Set<string | null>([null]);
  for (const { id, parentId } of tree.topDown) if (reached.has(parentId ?? null)) reached.add(id);
  const rows: CostAccountRow[] = treeRows(tree)
    .filter(({ node }) => reached.has(node.id))
    .map(({ node, depth }) => ({ account: node, depth, ...totals.get(node.id)! }));
  const unassigned = totals.get(null)!;
  const hasUnassigned = unassigned.budget !== 0 || unassigned.actual !== 0 || unassigned.remaining !== 0;
  return hasUnassigned ? [...rows, { account: null, depth: 0, ...unassigned }] : rows;
}

/** What is booked to each account itself; under null what is booked to none. */
function ownTotals(schedule: Schedule): Map<string | null, Amounts> {
  const { assignments, costAccounts = [], defaultCostAccountId, registers } = schedule;
  const totals = new Map<string | null, Amounts>([[null, noCosts()]]);
  for (const { id } of costAccounts) totals.set(id, noCosts());
  const book = (accountId: string | null | undefined, amounts: Amounts) => {
    const account = totals.get(accountId || defaultCostAccountId || null);
    if (account) addAmounts(account, amounts);
  };
  for (const [accountId, amounts] of assignmentCosts(assignments)) book(accountId, amounts);
  for (const { expense, amounts } of expenseCosts(registers?.expenses ?? noExpenses)) {
    book(accountOf(schedule, expense)?.id, amounts);
  }
  return totals;
}

/*
 * The long lists are summed apart from the accounts, so that typing the name or the code of an account does not sum them
 * again.
 */

/** By the account that the assignments name. */
const assignmentCosts = remembered((assignments: readonly Assignment[]) => {
  const totals = new Map<string, Amounts>();
  for (const { costAccountId, budgetCost, actualCost, remainingCost } of assignments) {
    const amounts = { budget: budgetCost, actual: actualCost, remaining: remainingCost };
    addAmounts(entryOf(totals, costAccountId ?? '', noCosts), amounts);
  }
  return totals;
});

/** Those of expenses that name their account alike, with one of them. */
const expenseCosts = remembered((expenses: readonly RegisterRow[]) => {
  const totals = new Map<string, { expense: RegisterRow; amounts: Amounts }>();
  for (const expense of expenses) {
    const key = `${expense.costAccountId ?? ''}\n${expense.values['Cost Account'] ?? ''}`;
    addAmounts(entryOf(totals, key, () => ({ expense, amounts: noCosts() })).amounts, expenseAmounts(expense));
  }
  return [...totals.values()];
});

function noCosts(): Amounts {
  return { budget: 0, actual: 0, remaining: 0 };
}
