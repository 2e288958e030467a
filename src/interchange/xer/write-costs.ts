import { freeId } from '../../core/portfolio/members';
import { byId } from '../../core/schedule/lookups';
import type { Schedule } from '../../core/schedule/schedule';
import { parseAmount } from '../../core/schedule/typed-text';
import { encoded } from '../values';
import { accrualTypes, budgetStatuses } from './codes';
import { listRows, type XerExport } from './export-state';
import { categoryName, spendingPlanRows } from './read-costs';
import { KeyedRows, replaceXerRows, upsertXerRows } from './row-edits';
import { formatXerAmount, formatXerDate } from './rows';

/* A schedule that has nothing at all of a kind, such as no budget changes, leaves the rows of that kind as they are. */

export function writeCostAccounts(work: XerExport): void {
  upsertXerRows(work.tables, {
    ...listRows(work, 'costAccounts'),
    fields: ({ parentId, code, name }) => ({
      parent_acct_id: work.ids.costAccounts(parentId),
      acct_short_name: code,
      acct_name: name,
    }),
    defaults: { acct_seq_num: '0' },
  });
}

export function writeExpenses({ tables, schedule, asRead, ids }: XerExport): void {
  const { expenseCategories = [], costAccounts = [] } = schedule;
  const expenses = schedule.registers?.expenses ?? [];
  if (expenses.length === 0 && expenseCategories.length === 0) return;
  const categories = new KeyedRows(tables, { table: 'COSTTYPE', idField: 'cost_type_id', keyOf: categoryName });
  for (const name of [...expenseCategories, ...expenses.map(({ values }) => values.Category)]) {
    if (name && !categories.find(name)) categories.put(name, { cost_type: name, seq_num: '0' });
  }

  const accountKey = (code = '') => code.trim().toLowerCase();
  const accounts = new Map(
    [...(asRead.costAccounts ?? []), ...costAccounts].map(({ code, id }) => [accountKey(code), id]),
  );
  const amount = (text: string | undefined) => formatXerAmount(parseAmount(text));
  replaceXerRows(tables, {
    table: 'PROJCOST',
    idField: 'cost_item_id',
    now: expenses.filter(({ activityId }) => activityId !== null && byId(schedule.activities).has(activityId)),
    asRead: asRead.registers?.expenses ?? [],
    fields: ({ activityId, values }) => ({
      task_id: ids.activities(activityId),
      proj_id: schedule.projectId,
      cost_type_id: categories.find(values.Category)?.cost_type_id ?? '',
      acct_id: ids.costAccounts(accounts.get(accountKey(values['Cost Account'] ?? ''))),
      cost_name: values['Expense Item'] ?? '',
      vendor_name: values.Vendor ?? '',
      target_cost: amount(values['Budgeted Cost']),
      act_cost: amount(values['Actual Cost']),
      remain_cost: amount(values['Remaining Cost']),
      cost_load_type: encoded(accrualTypes, values['Accrual Type']) ?? 'CL_Uniform',
    }),
    defaults: { auto_compute_act_flag: 'N' },
  });
}

export function writeBudgetChanges({ tables, schedule, asRead, ids }: XerExport): void {
  if (!schedule.budgetChanges?.length) return;
  const positions = new Map(schedule.budgetChanges.map(({ id }, index) => [id, String(index + 1)]));
  replaceXerRows(tables, {
    table: 'BUDGCHNG',
    idField: 'budg_chng_id',
    now: schedule.budgetChanges,
    asRead: asRead.budgetChanges ?? [],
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
  const { tables, schedule, asRead, ids } = work;
  if (!schedule.fundingSources?.length) return;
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
    table: 'PROJFUND',
    idField: 'proj_fund_id',
    now: (schedule.funding ?? []).filter(({ wbsId }) => !wbsId),
    asRead: asRead.funding ?? [],
    fields: ({ sourceId, amount }) => ({
      proj_id: schedule.projectId,
      fund_id: ids.fundingSources(sourceId),
      fund_cost: formatXerAmount(amount),
    }),
    defaults: { fund_wt: '' },
  });
}

export function writeSpendingPlan({ tables, schedule, asRead, ids }: XerExport): void {
  if (!schedule.spendingPlan?.length) return;
  const read = identifiedEntries(asRead);
  const readIds = new Map(spendingPlanRows(tables, schedule.projectId).map((row, index) => [row, read[index].id]));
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
