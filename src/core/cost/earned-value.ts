import { clamp, sum } from '../../basics/numbers';
import { remembered, rememberedTogether } from '../../basics/remembered';
import type { Time } from '../../basics/time';
import type { Activity, AgreedBudget } from '../schedule/activity';
import { countedActivities } from '../schedule/counted';
import { wbsTree } from '../schedule/lookups';
import type { Resource } from '../schedule/resources';
import type { Schedule, WbsNode } from '../schedule/schedule';
import { ownReportDate } from '../schedule/span';
import { withSoundBaseline } from '../schedule/stray-dates';
import { type ActivityCost, type Amounts, activityCosts, noCost } from './activity-costs';
import { plannedOverTime } from './over-time';

/** Whether budgets are amounts of money or hours of labour. */
export type EvBasis = 'cost' | 'hours';

export interface ActivityBudget extends Amounts {
  a: Activity;
  earned: number;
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

/**
 * What an activity has to spend: what was agreed on with its baseline, so that an overrun raises no budget. What was not agreed
 * on counts as it is planned now.
 */
export function agreedBudget({ baselineBudget }: Activity, planned: ActivityCost): Required<AgreedBudget> {
  return {
    cost: baselineBudget?.cost ?? planned.budget,
    work: baselineBudget?.work ?? planned.budgetWork,
    labor: baselineBudget?.labor ?? planned.budgetUnits,
  };
}

/**
 * How much of the work that is planned now was agreed on. A baseline knows the hours of labour and those of equipment, but
 * not who works them, so an overrun counts for all alike.
 */
export function agreedShareOfWork({ baselineBudget }: Activity, planned: ActivityCost, type: Resource['type']): number {
  if (!baselineBudget || type === 'material') return 1;
  const { work = 0, labor = 0 } = baselineBudget;
  const { budgetWork, budgetUnits } = planned;
  const [agreed, now] = type === 'labor' ? [labor, budgetUnits] : [work - labor, budgetWork - budgetUnits];
  return agreed > 0 && now > 0 ? agreed / now : 1;
}

/** What each activity has to spend, has earned and spent, and still needs; activities without any of it are left out. */
export function activityBudgets(schedule: Schedule, basis: EvBasis): readonly ActivityBudget[] {
  return budgetsOn[basis](schedule.activities, activityCosts(schedule), schedule.wbs);
}

/** Remembered by what they come from, as this outlasts edits of all else. */
const budgetsOn = {
  cost: budgetsOf('cost', ({ actual, remaining, unpaid }, isDone) => ({
    actual,
    remaining: isDone ? unpaid : remaining,
  })),
  hours: budgetsOf('labor', ({ actualUnits: actual, remainingUnits }, isDone) => ({
    actual,
    remaining: isDone ? 0 : remainingUnits,
  })),
};

function budgetsOf(
  measure: keyof AgreedBudget,
  amountsOf: (cost: ActivityCost, isDone: boolean) => Omit<Amounts, 'budget'>,
) {
  return rememberedTogether(
    (
      activities: readonly Activity[],
      costs: ReadonlyMap<string, ActivityCost>,
      wbs: readonly WbsNode[],
    ): readonly ActivityBudget[] =>
      withSoundBaseline(countedActivities(activities)).flatMap((a) => {
        const cost = costs.get(a.id) ?? (a.baselineBudget && noCost());
        if (!cost || a.type === 'wbs-summary') return [];
        const budget = agreedBudget(a, cost)[measure];
        const { actual, remaining } = amountsOf(cost, a.status === 'complete');
        if (!budget && !actual && !remaining) return [];
        return { a, budget, earned: budget * earnedShare(a, earningNode(wbs, a.wbsId)), actual, remaining };
      }),
  );
}

/** The nearest WBS node, from each one upwards, that says how the activities below it earn. */
const earningNodes = remembered((wbs: readonly WbsNode[]): ReadonlyMap<string, WbsNode | undefined> => {
  const { topDown, parentOf } = wbsTree(wbs);
  const nodes = new Map<string, WbsNode | undefined>();
  for (const node of topDown) nodes.set(node.id, node.evTechnique ? node : nodes.get(parentOf.get(node.id)?.id ?? ''));
  return nodes;
});

/** The WBS node by whose technique the activities in a node earn; without any, they earn by their percentages. */
export function earningNode(wbs: readonly WbsNode[], wbsId: string | null): WbsNode | undefined {
  return earningNodes(wbs).get(wbsId ?? '');
}

/** The share of its budget that an activity has earned. */
export function earnedShare({ status, percentComplete }: Activity, node: WbsNode | undefined): number {
  const ofStarted = (share: number) => (status === 'complete' ? 1 : status === 'in-progress' ? share : 0);
  switch (node?.evTechnique) {
    case 'wbs-milestones':
      return shareOfMilestones(node);
    case '0-100':
      return ofStarted(0);
    case '50-50':
      return ofStarted(0.5);
    case 'custom':
      return ofStarted(clamp((node.evCustomStartPct ?? 50) / 100, 0, 1));
    default:
      return percentComplete / 100;
  }
}

function shareOfMilestones({ milestones = [] }: WbsNode): number {
  const weights = milestones.map(({ weight }) => Math.max(0, weight));
  const total = sum(weights);
  return total === 0 ? 0 : sum(weights.filter((_, index) => milestones[index].done)) / total;
}

/** What of an amount an activity was to have done by a time: where none is chosen, by the data date of its own project. */
export function plannedBy(
  schedule: Schedule,
  activity: Activity,
  amount: number,
  time: Time = ownReportDate(schedule, activity),
): number {
  return plannedOverTime(schedule, activity, amount)?.by(time) ?? 0;
}

export function projectEvMetrics(schedule: Schedule, basis: EvBasis = 'cost', time?: Time): EvMetrics {
  const sums = noSums();
  for (const row of activityBudgets(schedule, basis)) addRow(schedule, sums, row, time);
  return metricsOf(sums);
}

/** The sums that metrics need, so that those of a WBS node follow from those of its children. */
interface EvSums extends Amounts {
  planned: number;
  earned: number;
}

const noSums = (): EvSums => ({ budget: 0, planned: 0, earned: 0, actual: 0, remaining: 0 });

function addRow(
  schedule: Schedule,
  sums: EvSums,
  { a, budget, earned, actual, remaining }: ActivityBudget,
  time?: Time,
) {
  addSums(sums, { budget, planned: plannedBy(schedule, a, budget, time), earned, actual, remaining });
}

function metricsOf({ budget: bac, planned: pv, earned: ev, actual: ac, remaining: etc }: EvSums): EvMetrics {
  const eac = ac + etc;
  const cpi = ac > 0 ? ev / ac : null;
  return {
    ...{ bac, pv, ev, ac, etc, eac, cpi },
    sv: ev - pv,
    cv: ev - ac,
    spi: pv > 0 ? ev / pv : null,
    eacCpi: cpi ? bac / cpi : null,
    vac: bac - eac,
    tcpi: bac === ac ? null : (bac - ev) / (bac - ac),
    plannedPct: bac === 0 ? 0 : pv / bac,
    earnedPct: bac === 0 ? 0 : ev / bac,
  };
}

/** The share of its budget that a WBS node has earned. Its milestones tell it even without any budget. */
export function wbsEarnedFraction(schedule: Schedule, wbsId: string): number {
  const node = wbsTree(schedule.wbs).byId.get(wbsId);
  if (!node) return 0;
  const { budget, earned } = sumsOfWbs(schedule, 'cost').get(wbsId)!;
  if (budget !== 0) return earned / budget;
  return node.evTechnique === 'wbs-milestones' ? shareOfMilestones(node) : 0;
}

/** The metrics of every WBS node that has a budget or costs, with all that is below it. */
export function wbsEvTable(schedule: Schedule, basis: EvBasis = 'cost'): { wbs: WbsNode; metrics: EvMetrics }[] {
  const sums = sumsOfWbs(schedule, basis);
  return schedule.wbs
    .map((node) => ({ wbs: node, metrics: metricsOf(sums.get(node.id)!) }))
    .filter(({ metrics }) => metrics.bac !== 0 || metrics.ac !== 0);
}

/** The sums of every WBS node with all that is below it. */
function sumsOfWbs(schedule: Schedule, basis: EvBasis): ReadonlyMap<string, EvSums> {
  const { topDown, parentOf } = wbsTree(schedule.wbs);
  const sums = new Map(topDown.map(({ id }) => [id, noSums()]));
  for (const row of activityBudgets(schedule, basis)) {
    const own = row.a.wbsId !== null && sums.get(row.a.wbsId);
    if (own) addRow(schedule, own, row);
  }
  for (let i = topDown.length - 1; i >= 0; i--) {
    const parent = parentOf.get(topDown[i].id);
    if (parent) addSums(sums.get(parent.id)!, sums.get(topDown[i].id)!);
  }
  return sums;
}

function addSums(total: EvSums, part: EvSums): void {
  for (const key of Object.keys(part) as (keyof EvSums)[]) total[key] += part[key];
}
