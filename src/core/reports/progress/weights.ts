import { groupedBy } from '../../../basics/grouping';
import { sum } from '../../../basics/numbers';
import { type ActivityBudget, activityBudgets } from '../../cost/earned-value';
import type { Activity } from '../../schedule/activity';
import type { Schedule } from '../../schedule/schedule';
import { isWeightedActivity } from '../lists/activity-tests';
import { rememberedFigures } from '../remembered-figures';
import { dimensionReader } from './dimensions';

/** By what activities weigh in the progress of the project: budget, hours of labour, duration, or all alike. */
export type WeightBasis = 'cost' | 'hours' | 'duration' | 'equal';

/** An activity that counts, with its weight. */
export interface WeightedActivity {
  activity: Activity;
  weight: number;
}

/** The activities that have a weight in the progress of a project. */
export const activityWeights = rememberedFigures((schedule, basis: WeightBasis): readonly WeightedActivity[] =>
  weigh(schedule.activities, budgetsFor(schedule, basis), basis),
);

/** The same by the value under a dimension, each group weighed as if it were the whole project. */
export function weightedGroups(
  schedule: Schedule,
  dimension: string,
  basis: WeightBasis,
): ReadonlyMap<string, readonly WeightedActivity[]> {
  const read = dimensionReader(schedule, dimension);
  const budgets = groupedBy(budgetsFor(schedule, basis), ({ a }) => read(a));
  const groups = groupedBy(schedule.activities, read);
  return new Map([...groups].map(([value, activities]) => [value, weigh(activities, budgets.get(value) ?? [], basis)]));
}

export function totalWeight(items: readonly WeightedActivity[]): number {
  return sum(items.map(({ weight }) => weight));
}

/** The share of some work that a fraction of each activity makes up. */
export function weightedShare(items: readonly WeightedActivity[], fractionOf: (activity: Activity) => number): number {
  return sum(items.map(({ activity, weight }) => weight * fractionOf(activity))) / (totalWeight(items) || 1);
}

/** The budgets that activities weigh by; none where the weight does not come from them. */
function budgetsFor(schedule: Schedule, basis: WeightBasis): readonly ActivityBudget[] {
  return basis === 'cost' || basis === 'hours' ? activityBudgets(schedule, basis) : [];
}

function weigh(
  activities: readonly Activity[],
  budgets: readonly ActivityBudget[],
  basis: WeightBasis,
): readonly WeightedActivity[] {
  // Where nothing has a budget, activities weigh by their durations. Budgets of milestones and the like count as such.
  const weights = budgets.some(({ budget }) => budget !== 0)
    ? budgets.map(({ a, budget }) => ({ activity: a, weight: budget }))
    : activities.map((activity) => ({ activity, weight: ownWeight(activity, basis) }));
  return weights.filter(({ activity, weight }) => weight !== 0 && isWeightedActivity(activity));
}

function ownWeight({ originalDurationHours }: Activity, basis: WeightBasis): number {
  return basis === 'equal' ? 1 : Math.max(0, originalDurationHours ?? 0);
}
