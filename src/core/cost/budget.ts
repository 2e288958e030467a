import { sum } from '../../basics/numbers';
import { monthStartPlus } from '../../basics/time';
import { subtreeIds } from '../../basics/tree';
import { sameJson } from '../../basics/unchanged';
import type { Activity } from '../schedule/activity';
import { byId, wbsTree } from '../schedule/lookups';
import type { BudgetChange, Schedule } from '../schedule/schedule';
import { parseAmount } from '../schedule/typed-text';
import { monthKey } from './financial-periods';
import { usageByPeriod } from './usage';

/*
 * Budgets belong to a WBS node or, with null for its id, to the whole project.
 */

/** The activities in and below a WBS node. */
export function activitiesUnderWbs(schedule: Schedule, wbsId: string | null): Activity[] {
  if (wbsId === null) return schedule.activities;
  const ids = subtreeIds(wbsTree(schedule.wbs), wbsId);
  return schedule.activities.filter((activity) => activity.wbsId !== null && ids.has(activity.wbsId));
}

export interface WbsBudgetSummary {
  original: number;
  approvedChanges: number;
  pendingChanges: number;
  /** With the approved changes. */
  current: number;
  /** With the pending changes too. */
  proposed: number;
  /** What the nodes directly below have received. */
  distributed: number;
  undistributed: number;
  funded: number;
  unfunded: number;
  plannedCost: number;
  spendingPlan: number;
}

export function wbsBudgetSummary(schedule: Schedule, wbsId: string | null): WbsBudgetSummary {
  const { originalBudget, wbs, funding = [], spendingPlan = [] } = schedule;
  const original = (wbsId === null ? originalBudget : byId(wbs).get(wbsId)?.originalBudget) ?? 0;
  const approvedChanges = budgetChanges(schedule, wbsId, 'approved');
  const pendingChanges = budgetChanges(schedule, wbsId, 'pending');
  const current = original + approvedChanges;
  const children = wbsTree(wbs).childrenOf.get(wbsId) ?? [];
  const distributed = sum(
    children.map((child) => (child.originalBudget ?? 0) + budgetChanges(schedule, child.id, 'approved')),
  );
  const funded = sum(funding.filter((entry) => belongsTo(entry, wbsId)).map(({ amount }) => amount));
  return {
    original,
    approvedChanges,
    pendingChanges,
    current,
    proposed: current + pendingChanges,
    distributed,
    undistributed: current - distributed,
    funded,
    unfunded: current - funded,
    plannedCost: plannedCost(schedule, wbsId),
    spendingPlan: sum(spendingPlan.filter((entry) => belongsTo(entry, wbsId)).map(({ spending }) => spending)),
  };
}

function budgetChanges({ budgetChanges = [] }: Schedule, wbsId: string | null, status: BudgetChange['status']): number {
  const own = budgetChanges.filter((change) => belongsTo(change, wbsId) && change.status === status);
  return sum(own.map(({ amount }) => amount));
}

function belongsTo(entry: { wbsId: string | null }, wbsId: string | null): boolean {
  return (entry.wbsId ?? null) === wbsId;
}

function plannedCost(schedule: Schedule, wbsId: string | null): number {
  const ids = new Set(activitiesUnderWbs(schedule, wbsId).map(({ id }) => id));
  const work = schedule.assignments.filter(({ activityId }) => ids.has(activityId));
  const expenses = (schedule.registers?.expenses ?? []).filter(({ activityId }) => activityId && ids.has(activityId));
  return (
    sum(work.map(({ budgetCost }) => budgetCost)) +
    sum(expenses.map(({ values }) => parseAmount(values['Budgeted Cost'])))
  );
}

export interface SpendingPlanRow {
  /** "yyyy-mm" */
  month: string;
  spending: number;
  benefit: number;
  cumSpending: number;
  planned: number;
  cumPlanned: number;
  variance: number;
}

/** The spending plan beside the planned cost, for every month from the first to the last of either. */
export function spendingPlanRows(schedule: Schedule, wbsId: string | null): SpendingPlanRow[] {
  const planned = plannedByMonth(schedule, wbsId);
  const entries = new Map((schedule.spendingPlan ?? []).filter((e) => belongsTo(e, wbsId)).map((e) => [e.month, e]));
  const months = monthsBetween([...planned.keys(), ...entries.keys()]);
  let cumSpending = 0;
  let cumPlanned = 0;
  return months.map((month) => {
    const { spending = 0, benefit = 0 } = entries.get(month) ?? {};
    const cost = planned.get(month) ?? 0;
    cumSpending += spending;
    cumPlanned += cost;
    return { month, spending, benefit, cumSpending, planned: cost, cumPlanned, variance: cumSpending - cumPlanned };
  });
}

function plannedByMonth(schedule: Schedule, wbsId: string | null): Map<string, number> {
  const activityIds = new Set(activitiesUnderWbs(schedule, wbsId).map(({ id }) => id));
  const sheet = usageByPeriod(schedule, { by: 'resource', step: 'month', measure: 'cost', activityIds });
  return new Map(sheet.periods.map(({ start }, index) => [monthKey(start), sheet.totals[index]]));
}

/** Every month from the first to the last of some, as "yyyy-mm". */
function monthsBetween(months: readonly string[]): string[] {
  const sorted = months.filter((month) => /^\d{4}-(0[1-9]|1[0-2])$/.test(month)).sort();
  if (sorted.length === 0) return [];
  const last = sorted[sorted.length - 1];
  const between: string[] = [];
  for (let start = Date.parse(`${sorted[0]}-01T00:00Z`); monthKey(start) <= last; start = monthStartPlus(start, 1)) {
    between.push(monthKey(start));
  }
  return between;
}

/** Replaces the spending plan of a node by its planned cost. */
export function fillSpendingPlan(schedule: Schedule, wbsId: string | null): Schedule {
  const { spendingPlan = [] } = schedule;
  const own = spendingPlan.filter((entry) => belongsTo(entry, wbsId));
  const filled = [...plannedByMonth(schedule, wbsId)]
    .filter(([, cost]) => cost !== 0)
    .map(([month, cost]) => ({ wbsId, month, spending: Math.round(cost) }));
  if (sameJson(own, filled)) return schedule;
  return { ...schedule, spendingPlan: [...spendingPlan.filter((entry) => !belongsTo(entry, wbsId)), ...filled] };
}
