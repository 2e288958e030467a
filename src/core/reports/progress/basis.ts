import { remembered } from '../../../basics/remembered';
import { type ActivityBudget, activityBudgets, type EvBasis } from '../../cost/earned-value';
import { type Activity, isMilestone } from '../../schedule/activity';
import { countedActivities } from '../../schedule/counted';
import type { Schedule } from '../../schedule/schedule';
import { isWeightedActivity } from '../lists/activity-tests';
import { rememberedFigures } from '../remembered-figures';
import type { WeightBasis } from '../widget';

/** The budgets of some activities, in money or in hours of labour. */
export type BudgetsIn = (measure: EvBasis) => readonly ActivityBudget[];

/**
 * By what activities really weigh: without any cost by their hours of labour, and without these by their durations. What
 * others cost, such as levels of effort, says nothing about them.
 */
export function basisAmong(budgetsIn: BudgetsIn, asked: WeightBasis): WeightBasis {
  if (asked !== 'cost' && asked !== 'hours') return asked;
  if (budgetsIn(asked).some(({ a, budget }) => budget > 0 && isWeightedActivity(a))) return asked;
  return asked === 'cost' ? basisAmong(budgetsIn, 'hours') : 'duration';
}

/** The same for all activities of a project. */
export const usedBasis = rememberedFigures(
  (schedule, asked: WeightBasis): WeightBasis => basisAmong((measure) => activityBudgets(schedule, measure), asked),
);

/** What stands beside a percentage for which all budgets count. */
export const basisTexts: Readonly<Record<WeightBasis, string>> = {
  cost: 'By cost',
  hours: 'By labour hours',
  duration: 'By duration',
  equal: 'All activities alike',
};

/** The kinds of activity whose budgets have no part in the weighted progress: "levels of effort and milestones". */
export function budgetsApart(schedule: Schedule, basis: WeightBasis): string {
  const budgets = basis === 'cost' || basis === 'hours' ? activityBudgets(schedule, basis) : [];
  return kindsApart(budgets.filter(({ budget }) => budget !== 0).map(({ a }) => a));
}

/** The kinds of activity that are not counted with the weighted ones, as far as a project has them. */
export const activitiesApart = remembered((activities: readonly Activity[]) =>
  kindsApart(countedActivities(activities).filter(({ type }) => type !== 'wbs-summary')),
);

function kindsApart(activities: readonly Activity[]): string {
  const apart = activities.filter((activity) => !isWeightedActivity(activity));
  const kinds = new Set(apart.map((activity) => (isMilestone(activity) ? 'milestones' : 'levels of effort')));
  return [...kinds].sort().join(' and ');
}
