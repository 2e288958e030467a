import { clamp, sum } from '../../basics/numbers';
import { rememberedTogether } from '../../basics/remembered';
import type { Time } from '../../basics/time';
import type { Activity } from '../schedule/activity';
import { countedActivities } from '../schedule/counted';
import { wbsTree } from '../schedule/lookups';
import type { Schedule, WbsNode } from '../schedule/schedule';
import { reportDate } from '../schedule/span';
import { withSoundBaseline } from '../schedule/stray-dates';
import { type ActivityCost, type Amounts, activityCosts } from './activity-costs';

/** Whether budgets are amounts of money or hours of labour. */
export type EvBasis = 'cost' | 'hours';

export interface ActivityBudget extends Amounts {
  a: Activity;
}

/** Plan, progress and cost against each other. Ratios are 1 on plan, and null when they cannot be formed. */
export interface EvMetrics {
  bac: number;
  pv: number;
  ev: number;
  ac: number;
  sv: number;
  cv: number;
  spi: number | null;
  cpi: number | null;
  eac: number;
  eacCpi: number | null;
  etc: number;
  vac: number;
  tcpi: number | null;
  plannedPct: number;
  earnedPct: number;
}

/** What each activity has to spend, has spent and still needs; activities without any of it are left out. */
export function activityBudgets(schedule: Schedule, basis: EvBasis): readonly ActivityBudget[] {
  return budgetsOn[basis](schedule.activities, activityCosts(schedule));
}

/** Remembered by what they come from, as this outlasts edits of all else. */
const budgetsOn = {
  cost: budgetsOf(({ budget, actual, remaining, unpaid }, isDone) => ({
    budget,
    actual,
    remaining: isDone ? unpaid : remaining,
  })),
  hours: budgetsOf(({ budgetUnits: budget, actualUnits: actual, remainingUnits }, isDone) => ({
    budget,
    actual,
    remaining: isDone ? 0 : remainingUnits,
  })),
};

function budgetsOf(amountsOf: (cost: ActivityCost, isDone: boolean) => Amounts) {
  return rememberedTogether(
    (activities: readonly Activity[], costs: ReadonlyMap<string, ActivityCost>): readonly ActivityBudget[] =>
      withSoundBaseline(countedActivities(activities)).flatMap((a) => {
        const cost = a.type === 'wbs-summary' ? undefined : costs.get(a.id);
        const own = cost && { a, ...amountsOf(cost, a.status === 'complete') };
        return own && (own.budget || own.actual || own.remaining) ? own : [];
      }),
  );
}

/** How far a time lies on the way from one time to another, from 0 to 1. */
export function linearFraction(time: Time, from: Time | null, to: Time | null): number {
  if (from === null || to === null || time <= from) return 0;
  return time >= to || to <= from ? 1 : (time - from) / (to - from);
}

/** When the budget of an activity is to be spent: by the baseline where there is one. */
export function plannedSpan({ baselineStart, start, baselineFinish, finish }: Activity) {
  return { from: baselineStart ?? start, to: baselineFinish ?? finish };
}

export function projectEvMetrics(
  schedule: Schedule,
  basis: EvBasis = 'cost',
  time: Time = reportDate(schedule),
): EvMetrics {
  const sums = noSums();
  for (const row of activityBudgets(schedule, basis)) addRow(sums, row, time);
  return metricsOf(sums);
}

/** The sums that metrics and techniques need, so that those of a WBS node follow from those of its children. */
interface EvSums {
  budget: number;
  planned: number;
  earned: number;
  actual: number;
  remaining: number;
  /** The budgets of complete activities and of those that are under way. */
  complete: number;
  started: number;
}

const noSums = (): EvSums => ({
  budget: 0,
  planned: 0,
  earned: 0,
  actual: 0,
  remaining: 0,
  complete: 0,
  started: 0,
});

function addRow(sums: EvSums, { a, budget, actual, remaining }: ActivityBudget, time: Time): void {
  const { from, to } = plannedSpan(a);
  sums.budget += budget;
  sums.planned += budget * linearFraction(time, from, to);
  sums.earned += (budget * a.percentComplete) / 100;
  sums.actual += actual;
  sums.remaining += remaining;
  if (a.status === 'complete') sums.complete += budget;
  if (a.status === 'in-progress') sums.started += budget;
}

function metricsOf({ budget, planned, earned, actual, remaining }: EvSums): EvMetrics {
  const eac = actual + remaining;
  const fixed = { bac: budget, pv: planned, ac: actual, etc: remaining, eac, vac: budget - eac };
  return withEarnedValue({ ...fixed, plannedPct: budget === 0 ? 0 : planned / budget }, earned);
}

/** The metrics with another earned value and all that follows from it. */
function withEarnedValue(
  metrics: Pick<EvMetrics, 'bac' | 'pv' | 'ac' | 'etc' | 'eac' | 'vac' | 'plannedPct'>,
  ev: number,
): EvMetrics {
  const { bac, pv, ac } = metrics;
  const cpi = ac > 0 ? ev / ac : null;
  return {
    ...metrics,
    ev,
    sv: ev - pv,
    cv: ev - ac,
    spi: pv > 0 ? ev / pv : null,
    cpi,
    eacCpi: cpi ? bac / cpi : null,
    tcpi: bac === ac ? null : (bac - ev) / (bac - ac),
    earnedPct: bac === 0 ? 0 : ev / bac,
  };
}

/** The share of a WBS node's budget that counts as earned, by the node's own technique. */
function earnedFraction(node: WbsNode, { budget, earned, complete, started }: EvSums): number {
  const { evTechnique, evCustomStartPct = 50, milestones = [] } = node;
  if (evTechnique === 'wbs-milestones') {
    const weights = milestones.map(({ weight }) => Math.max(0, weight));
    const total = sum(weights);
    return total === 0 ? 0 : sum(weights.filter((_, index) => milestones[index].done)) / total;
  }
  if (budget === 0) return 0;
  switch (evTechnique) {
    case '0-100':
      return complete / budget;
    case '50-50':
      return (complete + started / 2) / budget;
    case 'custom':
      return (complete + started * clamp(evCustomStartPct / 100, 0, 1)) / budget;
    default:
      return earned / budget;
  }
}

export function wbsEarnedFraction(schedule: Schedule, wbsId: string): number {
  const node = wbsTree(schedule.wbs).byId.get(wbsId);
  return node ? earnedFraction(node, sumsOfWbs(schedule, 'cost').get(wbsId)!) : 0;
}

/** The metrics of every WBS node that has a budget or costs, with all that is below it. */
export function wbsEvTable(schedule: Schedule, basis: EvBasis = 'cost'): { wbs: WbsNode; metrics: EvMetrics }[] {
  const sums = sumsOfWbs(schedule, basis);
  return schedule.wbs
    .map((node) => ({ wbs: node, metrics: nodeMetrics(node, sums.get(node.id)!) }))
    .filter(({ metrics }) => metrics.bac !== 0 || metrics.ac !== 0);
}

/** The sums of every WBS node with all that is below it. */
function sumsOfWbs(schedule: Schedule, basis: EvBasis): ReadonlyMap<string, EvSums> {
  const time = reportDate(schedule);
  const { topDown, parentOf } = wbsTree(schedule.wbs);
  const sums = new Map(topDown.map(({ id }) => [id, noSums()]));
  for (const row of activityBudgets(schedule, basis)) {
    const own = row.a.wbsId !== null && sums.get(row.a.wbsId);
    if (own) addRow(own, row, time);
  }
  for (let i = topDown.length - 1; i >= 0; i--) {
    const parent = parentOf.get(topDown[i].id);
    if (parent) addSums(sums.get(parent.id)!, sums.get(topDown[i].id)!);
  }
  return sums;
}

function nodeMetrics(node: WbsNode, sums: EvSums): EvMetrics {
  const metrics = metricsOf(sums);
  if (!node.evTechnique || node.evTechnique === 'activity-pct') return metrics;
  return withEarnedValue(metrics, metrics.bac * earnedFraction(node, sums));
}

function addSums(total: EvSums, part: EvSums): void {
  for (const key of Object.keys(part) as (keyof EvSums)[]) total[key] += part[key];
}
