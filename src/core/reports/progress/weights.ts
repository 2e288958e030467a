import { groupedBy } from '../../../basics/grouping';
import type { Activity } from '../../schedule/activity';
import { byId } from '../../schedule/lookups';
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
export const weightedActivities = rememberedFigures((schedule, basis: WeightBasis): readonly WeightedActivity[] =>
  weigh(schedule.activities, assignedWeights(schedule, basis), basis),
);

/** The same by the value under a dimension, each group weighed as if it were the whole project. */
export function weightedGroups(
  schedule: Schedule,
  dimension: string,
  basis: WeightBasis,
): ReadonlyMap<string, readonly WeightedActivity[]> {
  const groups = groupedBy(schedule.activities, dimensionReader(schedule, dimension));
  const assigned = assignedWeights(schedule, basis);
  return new Map([...groups].map(([value, activities]) => [value, weigh(activities, assigned, basis)]));
}

type Weights = ReadonlyMap<string, number>;

/** What the assignments of each activity weigh; nothing where the weight does not come from them. */
const assignedWeights = rememberedFigures((schedule, basis: WeightBasis): Weights => {
  const weights = new Map<string, number>();
  if (basis !== 'cost' && basis !== 'hours') return weights;
  const resources = byId(schedule.resources);
  for (const { activityId, resourceId, budgetCost, budgetQty } of schedule.assignments) {
    const hours = () => (resources.get(resourceId)?.type === 'labor' ? budgetQty : 0);
    const weight = basis === 'cost' ? budgetCost : hours();
    if (weight !== 0) weights.set(activityId, (weights.get(activityId) ?? 0) + weight);
  }
  return weights;
});

function weigh(activities: readonly Activity[], assigned: Weights, basis: WeightBasis): readonly WeightedActivity[] {
  // Where nothing has a budget, activities weigh by their durations. Budgets of milestones and the like count as such.
  const isAssigned = assigned.size > 0 && activities.some(({ id }) => (assigned.get(id) ?? 0) !== 0);
  const weightOf = ({ id, originalDurationHours }: Activity) => {
    if (isAssigned) return assigned.get(id) ?? 0;
    return basis === 'equal' ? 1 : Math.max(0, originalDurationHours ?? 0);
  };
  const weighted: WeightedActivity[] = [];
  for (const activity of activities) {
    const weight = isWeightedActivity(activity) ? weightOf(activity) : 0;
    if (weight !== 0) weighted.push({ activity, weight });
  }
  return weighted;
}
