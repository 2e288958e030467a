/*
 * Builds the grid columns of the cost account tree: ID, name and four amounts. The cells of the
 * selected account are inputs, those of other rows plain text. What is typed leaves through two
 * commits, one for the ID and one for the name, and the ID takes along the expenses that refer to
 * it by text.
 */
import { commitField, commitRecord } from '../../commands/commit-schedule';
import type { CostAccountRow } from '../../core/cost/cost-accounts';
import { expensesOfAccount, recodeCostAccount } from '../../core/edits/cost-accounts';
import { formatWholeNumber } from '../../core/fields/display';
import { costAccountPath } from '../../core/schedule/cost-accounts';
import type { CostAccount, Schedule } from '../../core/schedule/schedule';
import { TextInput } from '../../ui/controls/fields';
import type { GridColumn } from '../../ui/controls/grid';
import { TreeCell } from '../../ui/controls/tree-cell';
import { focusToRetype } from '../../ui/focus';
import { FollowedInput } from './followed-input';

/** The columns of the cost accounts. The selected one can be edited; the ID of a new one gets the focus. */
export function costAccountColumns(
  schedule: Schedule,
  selected: string | null,
  uncoded: string | null,
): GridColumn<CostAccountRow>[] {
  // The input holds the account's own code, while an unselected row shows its path, so the text of
  // a row can change when it is selected.
  const idOf = (account: CostAccount | null) => {
    if (!account) return '(none)';
    return account.id === selected ? (
      <FollowedInput
        ref={account.id === uncoded ? focusToRetype : undefined}
        title="Cost Account ID"
        value={account.code}
        findExpenses={() => expensesOfAccount(schedule, account.id)}
        onChange={(code, expenseIds) => recode(account, code, expenseIds)}
      />
    ) : (
      costAccountPath(schedule, account.id)
    );
  };
  // At Completion is worked out here and ignores the budget: 300 actual and 200 remaining give
  // 500.
  return [
    {
      head: 'Cost Account ID',
      width: 180,
      cell: ({ account, depth }) => (
        <TreeCell depth={depth}>
          {idOf(account)}
          {account && account.id === schedule.defaultCostAccountId && <span title="Default account"> ★</span>}
        </TreeCell>
      ),
    },
    {
      head: 'Cost Account Name',
      // The test for no account comes first, since the lines after it read the account's id and
      // name.
      cell: ({ account }) => {
        if (!account) return 'Not booked to an account';
        if (account.id !== selected) return account.name;
        return <TextInput title="Cost Account Name" value={account.name} onChange={(name) => rename(account, name)} />;
      },
    },
    moneyColumn('Budgeted Cost', ({ budget }) => budget),
    moneyColumn('Actual Cost', ({ actual }) => actual),
    moneyColumn('Remaining Cost', ({ remaining }) => remaining),
    moneyColumn('At Completion', ({ actual, remaining }) => actual + remaining),
  ];
}

function moneyColumn(head: string, amountOf: (row: CostAccountRow) => number): GridColumn<CostAccountRow> {
  return { head, width: 118, align: 'right', cell: (row) => formatWholeNumber(amountOf(row)) };
}

/**
 * The ids were settled when the field got the focus. On the way from 100 to 120 the text reads 12
 * for a moment, and the expenses of another account 12 are not in the set.
 */
function recode({ id, code: old }: CostAccount, code: string, expenseIds: ReadonlySet<string>): void {
  commitField((project) => recodeCostAccount(project, id, code, expenseIds), 'Cost account', { id, name: old });
}

/**
 * Takes no expense ids, since expenses match an account by its ID and not by its name.
 */
function rename(account: CostAccount, name: string): void {
  commitRecord('costAccounts', account, (edited) => ({ ...edited, name }), 'Cost account');
}
