import { entryOf } from '../../basics/grouping';
import { remembered } from '../../basics/remembered';
import { compareNatural } from '../../basics/texts';
import { makeTree, pathTo, treeRows } from '../../basics/tree';
import type { CostAccount, Schedule } from '../schedule/schedule';
import { parseAmount, parseMoney } from '../schedule/typed-text';

const treeOf = remembered((accounts: readonly CostAccount[]) =>
  makeTree(accounts, (a, b) => compareNatural(a.code, b.code)),
);

/** The codes from the top account down to one, joined by dots. */
export function costAccountPath(
  { costAccounts = [] }: Pick<Schedule, 'costAccounts'>,
  id: string | null | undefined,
): string {
  return pathTo(treeOf(costAccounts), id)
    .map(({ code }) => code)
    .join('.');
}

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
  const tree = treeOf(costAccounts);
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
function ownTotals({
  assignments,
  costAccounts = [],
  defaultCostAccountId,
  registers,
}: Schedule): Map<string | null, Totals> {
  const totals = new Map<string | null, Totals>([[null, { budget: 0, actual: 0, remaining: 0 }]]);
  for (const { id } of costAccounts) totals.set(id, { budget: 0, actual: 0, remaining: 0 });
  const book = (accountId: string | null | undefined, amounts: Totals) => {
    const account = totals.get(accountId || defaultCostAccountId || null);
    if (account) addTo(account, amounts);
  };
  for (const { costAccountId, budgetCost, actualCost, remainingCost } of assignments) {
    book(costAccountId, { budget: budgetCost, actual: actualCost, remaining: remainingCost });
  }
  const idsByCode = new Map<string, string | null>([['', null]]);
  for (const { code, id } of costAccounts) entryOf(idsByCode, code.trim().toLowerCase(), () => id);
  for (const { values } of registers?.expenses ?? []) {
    book(idsByCode.get((values['Cost Account'] ?? '').trim().toLowerCase()), {
      budget: parseAmount(values['Budgeted Cost']),
      actual: parseAmount(values['Actual Cost']),
      remaining: parseAmount(values['Remaining Cost']),
    });
  }
  return totals;
}

function addTo(totals: Totals, { budget, actual, remaining }: Totals): void {
  totals.budget += budget;
  totals.actual += actual;
  totals.remaining += remaining;
}

/** The amounts of expenses that cannot be read and count as nothing, as "<title>: <text>". */
export function unreadableExpenses({ registers }: Schedule): string[] {
  const titles = ['Budgeted Cost', 'Actual Cost', 'Remaining Cost'];
  return (registers?.expenses ?? []).flatMap(({ values }) =>
    titles
      .filter((title) => (values[title] ?? '').trim() !== '' && parseMoney(values[title]) === null)
      .map((title) => `${title}: ${values[title]}`),
  );
}
