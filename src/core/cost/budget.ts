import { groupedBy } from '../../basics/grouping';
import { sum } from '../../basics/numbers';
import { keptWhile, remembered, rememberedLast, rememberedTogether } from '../../basics/remembered';
import { monthStartPlus, type Time, utcDayStart, wallClockNow } from '../../basics/time';
import { subtreeIds } from '../../basics/tree';
import { changedFields, sameJson } from '../../basics/unchanged';
import { memberBudgets } from '../merged-projects/member-budgets';
import type { Activity } from '../schedule/activity';
import { countedActivities } from '../schedule/counted';
import { byId, wbsTree } from '../schedule/lookups';
import type { BudgetChange, FundingEntry, Schedule, SpendingPlanEntry, WbsNode } from '../schedule/schedule';
import { type ActivityCost, activityCosts } from './activity-costs';
import { monthKey } from './financial-periods';
import { usageByPeriod } from './usage';

/*
 * Budgets belong to a WBS node or, with null for its id, to the whole project.
 */

/** The activities in and below a WBS node. */
function activitiesUnderWbs(
  { activities, wbs }: Pick<Schedule, 'activities' | 'wbs'>,
  wbsId: string | null,
): Activity[] {
  if (wbsId === null) return activities;
  const ids = subtreeIds(wbsTree(wbs), wbsId);
  return activities.filter((activity) => activity.wbsId !== null && ids.has(activity.wbsId));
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
  const { originalBudget, wbs, projects } = schedule;
  const { budgetChanges = [], funding = [], spendingPlan = [] } = projects?.length ? memberBudgets(projects) : schedule;
  const original = (wbsId === null ? originalBudget : byId(wbs).get(wbsId)?.originalBudget) ?? 0;
  const approvedChanges = approvedSums(budgetChanges, wbsId);
  const pendingChanges = pendingSums(budgetChanges, wbsId);
  const current = original + approvedChanges;
  const children = wbsTree(wbs).childrenOf.get(wbsId) ?? [];
  const distributed = sum(children.map((child) => (child.originalBudget ?? 0) + approvedSums(budgetChanges, child.id)));
  const funded = fundedSums(funding, wbsId);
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
    spendingPlan: spendingSums(spendingPlan, wbsId),
  };
}

const approvedSums = sumsByOwner(({ status, amount }: BudgetChange) => (status === 'approved' ? amount : 0));
const pendingSums = sumsByOwner(({ status, amount }: BudgetChange) => (status === 'pending' ? amount : 0));
const fundedSums = sumsByOwner(({ amount }: FundingEntry) => amount);
const spendingSums = sumsByOwner(({ spending }: SpendingPlanEntry) => spending);

/** Gives the sum of the entries that belong to a node. A list is summed once, for as many nodes as are asked for. */
function sumsByOwner<Entry extends { wbsId: string | null }>(amountOf: (entry: Entry) => number) {
  const sums = remembered((entries: readonly Entry[]) => {
    const byOwner = new Map<string | null, number>();
    for (const entry of entries) {
      const owner = entry.wbsId ?? null;
      byOwner.set(owner, (byOwner.get(owner) ?? 0) + amountOf(entry));
    }
    return byOwner;
  });
  return (entries: readonly Entry[], wbsId: string | null) => sums(entries).get(wbsId) ?? 0;
}

export function belongsTo(entry: { wbsId: string | null }, wbsId: string | null): boolean {
  return (entry.wbsId ?? null) === wbsId;
}

function plannedCost(schedule: Schedule, wbsId: string | null): number {
  const own = ownPlannedCosts(schedule.activities, activityCosts(schedule));
  return wbsId === null ? sum([...own.values()]) : (rolledUpCosts(schedule.wbs, own).get(wbsId) ?? 0);
}

/** The planned cost of the activities directly in each WBS node. */
const ownPlannedCosts = rememberedTogether(
  (activities: readonly Activity[], costs: ReadonlyMap<string, ActivityCost>) => {
    const byNode = new Map<string | null, number>();
    for (const { id, wbsId } of countedActivities(activities)) {
      const cost = costs.get(id);
      if (cost) byNode.set(wbsId, (byNode.get(wbsId) ?? 0) + cost.budget);
    }
    return byNode;
  },
);

/** The costs of each WBS node with all that is below it. */
const rolledUpCosts = rememberedTogether((wbs: readonly WbsNode[], own: ReadonlyMap<string | null, number>) => {
  const { topDown, parentOf } = wbsTree(wbs);
  const costs = new Map(topDown.map(({ id }) => [id, own.get(id) ?? 0]));
  for (let i = topDown.length - 1; i >= 0; i--) {
    const parent = parentOf.get(topDown[i].id);
    if (parent) costs.set(parent.id, costs.get(parent.id)! + costs.get(topDown[i].id)!);
  }
  return costs;
});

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
  const own = (schedule.spendingPlan ?? []).filter((entry) => belongsTo(entry, wbsId));
  const entries = groupedBy(own, ({ month }) => month);
  const months = monthsBetween([...planned.keys(), ...entries.keys()]);
  let cumSpending = 0;
  let cumPlanned = 0;
  return months.map((month) => {
    const { spending, benefit } = spendingTotals(entries.get(month) ?? []);
    const cost = planned.get(month) ?? 0;
    cumSpending += spending;
    cumPlanned += cost;
    return { month, spending, benefit, cumSpending, planned: cost, cumPlanned, variance: cumSpending - cumPlanned };
  });
}

/** What some entries come to: a file can have several for one month. */
export function spendingTotals(entries: readonly SpendingPlanEntry[]): { spending: number; benefit: number } {
  return {
    spending: sum(entries.map((entry) => entry.spending)),
    benefit: sum(entries.map((entry) => entry.benefit ?? 0)),
  };
}

function plannedByMonth(schedule: Schedule, wbsId: string | null): ReadonlyMap<string, number> {
  return costsByMonth(schedule.activities)(schedule, wbsId, schedule.dataDate ?? utcDayStart(wallClockNow()));
}

/** Only the node looked at last is remembered: it is asked for with each key typed into its plan. */
const costsByMonth = remembered((_: readonly Activity[]) => {
  const withoutBudgets = keptWhile<Schedule>((kept, next) =>
    changedFields(kept, next).every((field) => budgetFields.has(field)),
  );
  const compute = rememberedLast((schedule: Schedule, wbsId: string | null, now: Time) => {
    const chosen = wbsId !== null && { activityIds: new Set(activitiesUnderWbs(schedule, wbsId).map(({ id }) => id)) };
    const options = { by: 'resource', step: 'month', measure: 'cost', mostRows: 0, ...chosen } as const;
    const { periods, totals } = usageByPeriod(schedule, options, now);
    return new Map(periods.map(({ start }, index) => [monthKey(start), totals[index]]));
  });
  return (schedule: Schedule, wbsId: string | null, now: Time) => compute(withoutBudgets(schedule), wbsId, now);
});

const budgetFields: ReadonlySet<keyof Schedule> = new Set([
  'originalBudget',
  'budgetChanges',
  'fundingSources',
  'funding',
  'spendingPlan',
]);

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
