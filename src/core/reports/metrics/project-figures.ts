import { remembered } from '../../../basics/remembered';
import { activityBudgets, type EvBasis, type EvMetrics, projectEvMetrics } from '../../cost/earned-value';
import { openProjects } from '../../schedule/own-project';
import type { Schedule, StoredPeriod } from '../../schedule/schedule';
import { latestBaselineFinish, latestFinish } from '../../schedule/span';
import { daysLate } from '../lists/list-days';
import { activityWeights, weightedShare } from '../progress/weights';
import { rememberedFigures } from '../remembered-figures';

/** The earned value of a project at its data date, the same that the earned value analysis shows. */
export const projectEarnedValue = rememberedFigures(
  (schedule, measure: EvBasis): EvMetrics => projectEvMetrics(schedule, measure),
);

/** Whether some work has a budget in money, or in hours of labour. */
export function hasMeasure(schedule: Schedule, measure: EvBasis): boolean {
  return activityBudgets(schedule, measure).some(({ budget }) => budget > 0);
}

/** Whether closed periods tell of money that was spent, or of hours of labour, also where no work with a budget is left. */
export function wasSpent(schedule: Schedule, measure: EvBasis): boolean {
  return openProjects(schedule).some(({ periods }) => periods && spentIn(periods)[measure]);
}

const spentIn = remembered((periods: readonly StoredPeriod[]): Record<EvBasis, boolean> => {
  const isTold = (sum: 'actualCost' | 'actualUnits') =>
    periods.some(({ actuals }) => Object.values(actuals).some((then) => then[sum] !== 0));
  return { cost: isTold('actualCost'), hours: isTold('actualUnits') };
});

/**
 * In what the earned value of a project is told: as asked if there is a budget in it, else in money, else in hours. Without any
 * budget, it is what was spent.
 */
export function projectMeasure(schedule: Schedule, asked: EvBasis = 'cost'): EvBasis {
  const measures = [asked, 'cost', 'hours'] as const;
  return (
    measures.find((measure) => hasMeasure(schedule, measure)) ??
    measures.find((measure) => wasSpent(schedule, measure)) ??
    'hours'
  );
}

/**
 * The share of the project that is done by the percentages of its activities, however these earn their budgets. It is weighed
 * like the weighted progress where nothing has a budget.
 */
export function projectProgress(schedule: Schedule, measure: EvBasis): number | null {
  const items = hasMeasure(schedule, measure)
    ? activityBudgets(schedule, measure).map(({ a, budget }) => ({ activity: a, weight: budget }))
    : activityWeights(schedule, measure);
  return items.length > 0 ? weightedShare(items, ({ percentComplete }) => percentComplete / 100) : null;
}

/** How many days later than by the baseline the project finishes; null when it lacks either date. */
export function finishVarianceDays({ activities }: Schedule): number | null {
  return daysLate(latestFinish(activities), latestBaselineFinish(activities));
}
