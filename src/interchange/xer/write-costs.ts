import { freeId } from '../../basics/ids';
import { accountOf } from '../../core/schedule/cost-accounts';
import { byId } from '../../core/schedule/lookups';
import type { RegisterRow, Schedule, XerRow } from '../../core/schedule/schedule';
import { parseMoney } from '../../core/schedule/typed-text';
import { rowsOf } from '../../core/schedule/xer-source';
import { encoded } from '../values';
import { accrualTypes, budgetStatuses } from './codes';
import { listRows, type XerExport } from './export-state';
import { categoryName, xerSpendingPlanRows } from './read-costs';
import { goneIds, KeyedRows, removeXerRows, replaceXerRows, upsertXerRows } from './row-edits';
import { formatXerAmount, formatXerDate, formatXerPrice, numberOf } from './rows';

export function writeCostAccounts(work: XerExport): void {
  const { tables, schedule } = work;
  const rows = listRows(work, 'costAccounts');
  upsertXerRows(tables, {
    ...rows,
    fields: ({ parentId, code, name }) => ({
      parent_acct_id: work.ids.costAccounts(parentId),
      acct_short_name: code,
      acct_name: name,
    }),
    defaults: { acct_seq_num: '0' },
  });
  // The account that the project itself names is not read, and would keep a deleted one in the file.
  const gone = goneIds(rows);
  tables.PROJECT = rowsOf(tables, 'PROJECT').map((row) =>
    row.proj_id === schedule.projectId && gone.has(row.acct_id) ? { ...row, acct_id: '' } : row,
  );
}

export function writeExpenses(work: XerExport): void {
  const { tables, schedule, asRead, ids } = work;
  const { expenseCategories = [] } = schedule;
  const expenses = schedule.registers?.expenses ?? [];
  const categories = new KeyedRows(tables, { table: 'COSTTYPE', idField: 'cost_type_id', keyOf: categoryName });
  for (const name of [...expenseCategories, ...expenses.map(({ values }) => values.Category)]) {
    if (name && !categories.find(name)) categories.put(name, { cost_type: name, seq_num: '0' });
  }

  const isAsRead = new Set(asRead.registers?.expenses);
  replaceXerRows(tables, {
    ...listRows(work, 'expenses'),
    now: expensesOfActivities(schedule),
    fields: (expense, old) => {
      const { activityId, values } = expense;
      const budget = amountText(values['Budgeted Cost']) ?? old?.target_cost ?? '0';
      return {
        task_id: ids.activities(activityId),
        proj_id: schedule.projectId,
        cost_type_id: categories.find(values.Category)?.cost_type_id ?? '',
        // An expense can go on naming an account that has been deleted: only as it was read does it still have that.
        acct_id: ids.costAccounts(accountOf(isAsRead.has(expense) ? asRead : schedule, expense)?.id),
        cost_name: values['Expense Item'] ?? '',
        vendor_name: values.Vendor ?? '',
        target_cost: budget,
        ...unitsAndPrice(Number(budget), old),
        act_cost: amountText(values['Actual Cost']) ?? old?.act_cost ?? '0',
        remain_cost: amountText(values['Remaining Cost']) ?? old?.remain_cost ?? '0',
        cost_load_type: encoded(accrualTypes, values['Accrual Type']) ?? 'CL_Uniform',
      };
    },
    defaults: { auto_compute_act_flag: 'N' },
  });

  // All projects share the categories, so what was deleted here leaves only when no expense has it.
  const kept = new Set(expenseCategories);
  const used = new Set(rowsOf(tables, 'PROJCOST').map((row) => row.cost_type_id));
  removeXerRows(tables, 'COSTTYPE', (row) => !kept.has(categoryName(row)) && !used.has(row.cost_type_id));
}

/** P6 has a budget as units at a price: another one is another price for the same units, and a new expense is one unit. */
function unitsAndPrice(budget: number, old: XerRow | undefined): XerRow {
  if (old && budget === numberOf(old, 'target_cost')) return {};
  const units = numberOf(old, 'target_qty');
  return units
    ? { cost_per_qty: formatXerPrice(budget, units) }
    : { target_qty: '1', cost_per_qty: formatXerPrice(budget, 1) };
}

/** The expenses that an export writes: P6 has only those of activities. */
export function expensesOfActivities({ registers, activities }: Schedule): RegisterRow[] {
  return (registers?.expenses ?? []).filter(
    ({ activityId }) => activityId !== null && byId(activities).has(activityId),
  );
}

/** A typed amount as it stands in a file; null when it cannot be read. No amount at all is 0. */
function amountText(typed = ''): string | null {
  const amount = typed.trim() === '' ? 0 : parseMoney(typed);
  return amount === null ? null : formatXerAmount(amount);
}

export function writeBudgetChanges(work: XerExport): void {
  const { tables, schedule, ids } = work;
  const { budgetChanges = [] } = schedule;
  const positions = new Map(budgetChanges.map(({ id }, index) => [id, String(index + 1)]));
  replaceXerRows(tables, {
    ...listRows(work, 'budgetChanges'),
    fields: ({ id, wbsId, date, reason, amount, responsible, status }) => ({
      proj_id: schedule.projectId,
      wbs_id: ids.wbs(wbsId),
      chng_date: formatXerDate(date),
      chng_short_name: reason.slice(0, 40) || positions.get(id)!,
      chng_descr: reason,
      cost: formatXerAmount(amount),
      chng_by_name: responsible,
      status_code: encoded(budgetStatuses, status) ?? '',
    }),
  });
}

/** P6 takes funding for whole projects only. */
export function writeFunding(work: XerExport): void {
  const { tables, schedule, ids } = work;
  upsertXerRows(tables, {
    ...listRows(work, 'fundingSources'),
    fields: ({ parentId, name, description = '' }) => ({
      parent_fund_id: ids.fundingSources(parentId),
      fund_name: name,
      fund_descr: description,
    }),
    defaults: { seq_num: '0' },
  });
  replaceXerRows(tables, {
    ...listRows(work, 'funding'),
    now: (schedule.funding ?? []).filter(({ wbsId }) => !wbsId),
    fields: ({ sourceId, amount }) => ({
      proj_id: schedule.projectId,
      fund_id: ids.fundingSources(sourceId),
      fund_cost: formatXerAmount(amount),
    }),
    defaults: { fund_wt: '' },
  });
}

export function writeSpendingPlan({ tables, schedule, asRead, ids }: XerExport): void {
  const read = identifiedEntries(asRead);
  const readIds = new Map(xerSpendingPlanRows(tables, schedule.projectId).map((row, index) => [row, read[index].id]));
  replaceXerRows(tables, {
    table: 'WBSBUDG',
    idField: 'wbs_budg_id',
    now: identifiedEntries(schedule),
    asRead: read,
    recordIdOf: (row) => readIds.get(row),
    fields: ({ wbsId, month, spending, benefit = 0 }) => ({
      proj_id: schedule.projectId,
      wbs_id: ids.wbs(wbsId),
      start_date: `${month}-01 00:00`,
      spend_cost: formatXerAmount(spending),
      benefit_cost: formatXerAmount(benefit),
    }),
  });
}

/** The entries of a spending plan are known by their month and their WBS node. */
function identifiedEntries({ spendingPlan = [] }: Schedule) {
  const used = new Set<string>();
  return spendingPlan.map((entry) => ({ ...entry, id: freeId(`${entry.month} ${entry.wbsId ?? ''}`, used) }));
}
