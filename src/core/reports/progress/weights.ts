import { groupedBy } from '../../../basics/grouping';
import { sum } from '../../../basics/numbers';
import { activityBudgets, type EvBasis } from '../../cost/earned-value';
import type { Activity } from '../../schedule/activity';
import { isWeightedActivity } from '../lists/activity-tests';
import { rememberedFigures } from '../remembered-figures';
import type { WeightBasis } from '../widget';
import { type BudgetsIn, basisAmong, basisTexts, budgetsApart, usedBasis } from './basis';
import { dimensionReader } from './dimensions';

/** An activity that counts, with its weight. */
export interface WeightedActivity {
  activity: Activity;
  weight: number;
}

/** The activities that have a weight in the progress of a project. */
export const activityWeights = rememberedFigures(
  (schedule, basis: WeightBasis): readonly WeightedActivity[] =>
    weigh(schedule.activities, (measure) => activityBudgets(schedule, measure), basis).items,
);

/** What stands in place of the weighted progress where no activity has a weight, or those that have one have no dates. */
export const noWeightsText = 'No weighted activities.';

/** What stands beside percentages of the weighted progress, in which some budgets have no part; empty where nothing weighs. */
export const weightsText = rememberedFigures((schedule, asked: WeightBasis): string => {
  if (activityWeights(schedule, asked).length === 0) return '';
  const basis = usedBasis(schedule, asked);
  const apart = budgetsApart(schedule, basis);
  return basisTexts[basis] + (apart && `, without ${apart}`);
});

/** Some work with what it weighs by. */
interface WeightedWork {
  basis: WeightBasis;
  items: readonly WeightedActivity[];
}

export interface Grouping {
  dimension: string;
  basis: WeightBasis;
}

/** The same by the value under a dimension, each group weighed as if it were the whole project. */
export const weightedGroups = rememberedFigures(
  (schedule, { dimension, basis }: Grouping): ReadonlyMap<string, WeightedWork> => {
    const read = dimensionReader(schedule, dimension);
    const grouped = (measure: EvBasis) => groupedBy(activityBudgets(schedule, measure), ({ a }) => read(a));
    const budgets = { cost: grouped('cost'), hours: grouped('hours') };
    const groups = [...groupedBy(schedule.activities, read)].map(
      ([value, activities]) =>
        [value, weigh(activities, (measure) => budgets[measure].get(value) ?? [], basis)] as const,
    );
    return new Map(groups.filter(([, { items }]) => items.length > 0));
  },
);

export function totalWeight(items: readonly WeightedActivity[]): number {
  return sum(items.map(({ weight }) => weight));
}

/** The share of some work that a fraction of each activity makes up. */
export function weightedShare(items: readonly WeightedActivity[], fractionOf: (activity: Activity) => number): number {
  return sum(items.map(({ activity, weight }) => weight * fractionOf(activity))) / (totalWeight(items) || 1);
}

function weigh(activities: readonly Activity[], budgetsIn: BudgetsIn, asked: WeightBasis): WeightedWork {
  const basis = basisAmong(budgetsIn, asked);
  const weights =
    basis === 'cost' || basis === 'hours'
      ? budgetsIn(basis).map(({ a, budget }) => ({ activity: a, weight: budget }))
      : activities.map((activity) => ({ activity, weight: ownWeight(activity, basis) }));
  return { basis, items: weights.filter(({ activity, weight }) => weight !== 0 && isWeightedActivity(activity)) };
}

function ownWeight({ originalDurationHours }: Activity, basis: WeightBasis): number {
  return basis === 'equal' ? 1 : Math.max(0, originalDurationHours ?? 0);
}
