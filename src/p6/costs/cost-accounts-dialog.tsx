/*
 * Shows the cost accounts as a tree with rolled-up amounts, and adds, deletes and marks them as
 * default. The id of the current account drives the rest: it decides which row has inputs and
 * which buttons work. Each change is a commit on the schedule, and the selection moves only after
 * an addition or deletion has been accepted. Below the grid, a line names the expenses whose
 * amounts could not be read.
 */
import { formatDay } from '../../basics/dates';
import { makeId } from '../../basics/ids';
import { counted } from '../../basics/texts';
import { subtreeIds } from '../../basics/tree';
import { commitSchedule } from '../../commands/commit-schedule';
import { scheduleIfConfirmed } from '../../commands/questions';
import { costAccountRollup } from '../../core/cost/cost-accounts';
import { expenseAmounts, unreadableExpenses } from '../../core/cost/expenses';
import { addCostAccount, deleteCostAccount } from '../../core/edits/cost-accounts';
import { costAccountPath, costAccountTree } from '../../core/schedule/cost-accounts';
import { byId } from '../../core/schedule/lookups';
import type { CostAccount, RegisterRow, Schedule } from '../../core/schedule/schedule';
import { P6DialogFrame } from '../../panes/dialog/p6-dialog';
import { SideButton, SideGap } from '../../panes/dialog/side-buttons';
import { closeP6Dialog } from '../../state/p6-ui-store';
import { noneYet } from '../../ui/controls/empty-list';
import { Grid } from '../../ui/controls/grid';
import { useCurrentRecord } from '../../ui/use-current-record';
import { costAccountColumns } from './cost-account-columns';
import './costs.css';

/** Maintains the tree of accounts that assignments and expenses are booked to, with what is booked to each. */
export function CostAccountsDialog({ schedule }: { schedule: Schedule }) {
  const { current, unnamed, select, selectNew } = useCurrentRecord();
  const { costAccounts = [], defaultCostAccountId } = schedule;
  // Looked up again on each render. Once the account has gone from the schedule this is undefined,
  // and the buttons that need an account are disabled.
  const account = current === null ? undefined : byId(costAccounts).get(current);

  // The id is made before the commit, so that the new account can be selected by it afterwards. A
  // parent of null puts the account at the top level.
  const add = (parentId: string | null) => {
    const id = makeId('cacct');
    if (commitSchedule((project) => addCostAccount(project, id, parentId), 'Add cost account')) selectNew(id);
  };
  const remove = async ({ id, name }: CostAccount) => {
    // The subtree counts the account itself, hence the 1 taken off: an account with two children,
    // one of which has a child of its own, gives 4 ids and 3 child accounts.
    const below = subtreeIds(costAccountTree(costAccounts), id).size - 1;
    // An account whose path is empty is called by its name in the question.
    const gone = `${costAccountPath(schedule, id) || name} and ${counted(below, 'child account')}`;
    if (!(await scheduleIfConfirmed(`Delete ${gone}? Assignments booked to them lose the account.`))) return;
    // Works on the project handed in by the commit, not on the schedule drawn before the question,
    // which may have changed while the answer was awaited.
    if (commitSchedule((project) => deleteCostAccount(project, id), 'Delete cost account')) select(null);
  };
  // Stores just the id, so another account loses the mark without being touched itself.
  const makeDefault = ({ id }: CostAccount) =>
    commitSchedule((project) => ({ ...project, defaultCostAccountId: id }), 'Default cost account');

  const foot = (
    <>
      <SideButton label="Add" onClick={() => add(null)} />
      <SideButton label="Add child" disabled={!account} onClick={() => account && add(account.id)} />
      <SideButton
        label="Set default"
        kind="default"
        disabled={!account || account.id === defaultCostAccountId}
        onClick={() => account && makeDefault(account)}
      />
      <SideButton label="Delete" disabled={!account} onClick={() => account && void remove(account)} />
      <SideGap />
      <SideButton label="Close" primary onClick={closeP6Dialog} />
    </>
  );
  // The row without an account has the empty key, and selecting it sets the selection to null.
  // That disables Add child, Set default and Delete, while Add still works.
  return (
    <P6DialogFrame title="Cost Accounts" width={1060} foot={foot}>
      <Grid
        label="Cost Accounts"
        columns={costAccountColumns(schedule, current, unnamed)}
        rows={costAccountRollup(schedule)}
        keyOf={(row) => row.account?.id ?? ''}
        isSelected={(row) => row.account !== null && row.account.id === current}
        onSelect={(row) => select(row.account?.id ?? null)}
        isList
        isLong
        height={380}
        empty={noneYet(
          'cost accounts',
          'Add accounts (for example 100 Labour, 200 Plant, 300 Materials), book assignments to them in the Assignments window and expenses through their Cost Account field. ★ marks the default account used when none is set.',
        )}
      />
      <UnreadableExpenses schedule={schedule} />
      <p className="muted">
        Totals roll up the hierarchy. Expense rows match an account by its ID in their Cost Account column, or by its
        full ID, such as 2.1, where several have that. Data date {formatDay(schedule.dataDate) || '—'}.
      </p>
    </P6DialogFrame>
  );
}

/**
 * Limits the names, not the count: of 25 unreadable expenses the line says 25 and names the first
 * 20.
 */
const mostNamed = 20;

/** Names the expenses that are missing from the totals, in one line. */
function UnreadableExpenses({ schedule }: { schedule: Schedule }) {
  const expenses = unreadableExpenses(schedule.registers?.expenses ?? noExpenses);
  if (expenses.length === 0) return null;
  // Each name is followed by what expenseAmounts lists as unreadable in that row, so the planner
  // can see where to look.
  const named = expenses
    .slice(0, mostNamed)
    .map((row) => `${row.values['Expense Item'] || 'unnamed'} (${expenseAmounts(row).unreadable.join(', ')})`);
  const text = `${counted(expenses.length, 'expense has', 'expenses have')} an amount that cannot be read and counts as 0: ${named.join('; ')}`;
  return (
    <p className="bad unreadable-expenses" title={text}>
      {text}
    </p>
  );
}

/**
 * One list for every render of a schedule that has no expenses.
 */
const noExpenses: readonly RegisterRow[] = [];
