/*
 * Turns the cost tables of a file into accounts, the OBS tree, expenses, budget changes, funding
 * and the spending plan. Each reader takes the raw tables and builds new objects, with no state
 * kept between calls. Tables that belong to a project are first narrowed to its rows, and
 * references to parents or WBS elements that were not read become null. Expenses also draw on the
 * accounts and categories read here, so that their texts agree with those lists.
 */
import { monthKey } from '../../core/cost/financial-periods';
import { accountNames } from '../../core/schedule/cost-accounts';
import type {
  BudgetChange,
  CostAccount,
  FundingEntry,
  FundingSource,
  ObsNode,
  RegisterRow,
  SpendingPlanEntry,
  XerRow,
  XerTables,
} from '../../core/schedule/schedule';
import { rowsOf } from '../../core/schedule/xer-source';
import { compact, decoded, nonZero } from '../values';
import { accrualTypes, budgetStatuses } from './codes';
import { firstText, identified, numberOf, ownDescription, parseXerDate, parseXerNumber, projectRows } from './rows';

/** The parent, unless no row of the table has its id. */
function knownParent(rows: readonly XerRow[], idField: string): (parentId: string | undefined) => string | null {
  const ids = new Set(rows.map((row) => row[idField]));
  // A missing, empty or unknown parent gives null, which puts the row at the top of its tree
  // instead of under something that does not exist.
  return (parentId) => (parentId && ids.has(parentId) ? parentId : null);
}

export function readCostAccounts(tables: XerTables): CostAccount[] {
  const rows = identified(rowsOf(tables, 'ACCOUNT'), 'acct_id');
  const parent = knownParent(rows, 'acct_id');
  return rows.map((row) => ({
    id: row.acct_id,
    parentId: parent(row.parent_acct_id),
    code: firstText(row, 'acct_short_name', 'acct_id'),
    name: firstText(row, 'acct_name', 'acct_short_name', 'acct_id'),
  }));
}

export function readObs(tables: XerTables): ObsNode[] {
  const rows = identified(rowsOf(tables, 'OBS'), 'obs_id');
  const parent = knownParent(rows, 'obs_id');
  return rows.map((row) =>
    compact<ObsNode>({
      id: row.obs_id,
      parentId: parent(row.parent_obs_id),
      name: firstText(row, 'obs_name', 'obs_id'),
      description: ownDescription(row.obs_descr, row.obs_name),
    }),
  );
}

/**
 * Shared by the list of categories and the expenses, so that an expense names its category just as
 * the list does.
 */
export const categoryName = (row: XerRow) => firstText(row, 'cost_type', 'cost_type_id');

export function readExpenseCategories(tables: XerTables): string[] {
  // Categories of the same name become one, at the place of the first.
  return [...new Set(rowsOf(tables, 'COSTTYPE').map(categoryName))];
}

/**
 * Expenses of activities that are not in the given map are dropped; only its keys matter.
 */
export function readExpenses(
  tables: XerTables,
  projectId: string,
  activities: ReadonlyMap<string, unknown>,
): RegisterRow[] {
  const categories = new Map(rowsOf(tables, 'COSTTYPE').map((row) => [row.cost_type_id, categoryName(row)]));
  const accounts = accountNames(readCostAccounts(tables));
  // The amounts stay texts as the file has them, since the values of a register row are strings;
  // an empty one becomes '0'.
  const amount = (row: XerRow, field: string) => firstText(row, field) || '0';
  return identified(projectRows(tables, 'PROJCOST', projectId), 'cost_item_id')
    .filter((row) => activities.has(row.task_id))
    .map((row) => {
      const account = accounts.get(row.acct_id);
      const values: Record<string, string> = {
        'Expense Item': row.cost_name ?? '',
        Category: categories.get(row.cost_type_id) ?? '',
        Vendor: row.vendor_name ?? '',
        'Budgeted Cost': amount(row, 'target_cost'),
        'Actual Cost': amount(row, 'act_cost'),
        'Remaining Cost': amount(row, 'remain_cost'),
        'Accrual Type': decoded(accrualTypes, row.cost_load_type) ?? '',
      };
      const expense: RegisterRow = { id: row.cost_item_id, activityId: row.task_id, values };
      // Without a known account the expense gets neither the id nor the text of one, so the two
      // never disagree.
      if (account === undefined) return expense;
      // The expense holds this same values object, so the account added here is also in the copy
      // returned below.
      values['Cost Account'] = account;
      return { ...expense, costAccountId: row.acct_id };
    });
}

/**
 * The short name, unless it was cut off after 40 characters; the description then has all of it. A number that stands
 * alone only counts the changes, as P6 takes none without a short name.
 */
function budgetReason(row: XerRow): string {
  // A short name '12' without a description gives no reason, while 'Extra crane' is kept. One of
  // exactly 40 characters gives way to the description if that begins with it; an empty one does
  // so whatever the description says.
  const short = firstText(row, 'chng_short_name');
  const description = firstText(row, 'chng_descr');
  // Has to come before the choice below, which would return the bare number as the reason.
  if (description === '' && /^\d+$/.test(short)) return '';
  return short === '' || (short.length === 40 && description.startsWith(short)) ? description : short;
}

/**
 * A change without a readable date gets the date 0 and one with an unknown status counts as
 * pending, so no row is lost for either.
 */
export function readBudgetChanges(tables: XerTables, projectId: string, wbsIds: ReadonlySet<string>): BudgetChange[] {
  return identified(projectRows(tables, 'BUDGCHNG', projectId), 'budg_chng_id').map((row) => ({
    id: row.budg_chng_id,
    wbsId: wbsIds.has(row.wbs_id) ? row.wbs_id : null,
    date: parseXerDate(row.chng_date) ?? 0,
    amount: numberOf(row, 'cost'),
    reason: budgetReason(row),
    responsible: firstText(row, 'chng_by_name'),
    status: decoded(budgetStatuses, row.status_code) ?? 'pending',
  }));
}

export function readFundingSources(tables: XerTables): FundingSource[] {
  const rows = identified(rowsOf(tables, 'FUNDSRC'), 'fund_id');
  const parent = knownParent(rows, 'fund_id');
  return rows.map((row) =>
    compact<FundingSource>({
      id: row.fund_id,
      parentId: parent(row.parent_fund_id),
      name: firstText(row, 'fund_name', 'fund_id'),
      description: row.fund_descr || undefined,
    }),
  );
}

/**
 * These entries belong to the project as a whole, hence no WBS element.
 */
export function readFunding(tables: XerTables, projectId: string): FundingEntry[] {
  return identified(projectRows(tables, 'PROJFUND', projectId), 'proj_fund_id').map((row) => ({
    id: row.proj_fund_id,
    wbsId: null,
    sourceId: firstText(row, 'fund_id'),
    amount: numberOf(row, 'fund_cost'),
  }));
}

/** The rows that make the entries of a project's spending plan, one each. */
export function xerSpendingPlanRows(tables: XerTables, projectId: string): XerRow[] {
  // Rows without a readable start date have no month to stand in. Whoever matches rows with
  // entries needs this same filter, as the row at an index makes the entry at that index.
  return projectRows(tables, 'WBSBUDG', projectId).filter((row) => parseXerDate(row.start_date) !== null);
}

export function readSpendingPlan(
  tables: XerTables,
  projectId: string,
  wbsIds: ReadonlySet<string>,
): SpendingPlanEntry[] {
  // The start date can be taken as present, because the filter above let no other rows through.
  // Two rows of one month stay two entries.
  return xerSpendingPlanRows(tables, projectId).map((row) =>
    compact<SpendingPlanEntry>({
      wbsId: wbsIds.has(row.wbs_id) ? row.wbs_id : null,
      month: monthKey(parseXerDate(row.start_date)!),
      spending: numberOf(row, 'spend_cost'),
      benefit: nonZero(parseXerNumber(row.benefit_cost)),
    }),
  );
}
