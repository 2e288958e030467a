import { remembered } from '../../../basics/remembered';
import { type EvBasis, type EvMetrics, projectEvMetrics } from '../../cost/earned-value';
import type { Assignment } from '../../schedule/resources';
import type { Schedule } from '../../schedule/schedule';
import { latestBaselineFinish, latestFinish } from '../../schedule/span';
import { workActivities } from '../lists/activity-tests';
import { daysLate } from '../lists/list-days';
import { rememberedFigures } from '../remembered-figures';

/** The earned value of a project at its data date, the same that the earned value analysis shows. */
export const projectEarnedValue = rememberedFigures(
  (schedule, measure: EvBasis): EvMetrics => projectEvMetrics(schedule, measure),
);

/** Whether some work has a budget in money, or in quantities of any kind. */
export function hasMeasure({ assignments }: Schedule, measure: EvBasis): boolean {
  return budgetedMeasures(assignments)[measure];
}

/** In what the earned value of a project is told: as asked if there is a budget in it, else in money, else in hours. */
export function projectMeasure(schedule: Schedule, asked?: EvBasis): EvBasis {
  if (asked && hasMeasure(schedule, asked)) return asked;
  return hasMeasure(schedule, 'cost') ? 'cost' : 'hours';
}

/** The share of the project that is done. What has no budget, as work done by machines alone, goes by durations. */
export function projectProgress(schedule: Schedule, measure: EvBasis): number {
  const { bac, earnedPct } = projectEarnedValue(schedule, measure);
  return bac === 0 ? durationWeightedProgress(schedule) : earnedPct;
}

/** The share of the project that is done when activities weigh by their durations; 0 without any. */
function durationWeightedProgress({ activities }: Schedule): number {
  let whole = 0;
  let done = 0;
  for (const { originalDurationHours, percentComplete } of workActivities(activities)) {
    const hours = originalDurationHours ?? 0;
    whole += hours;
    done += (hours * percentComplete) / 100;
  }
  return whole === 0 ? 0 : done / whole;
}

/** How many days later than by the baseline the project finishes; null when it lacks either date. */
export function finishVarianceDays({ activities }: Schedule): number | null {
  return daysLate(latestFinish(activities), latestBaselineFinish(activities));
}

const budgetedMeasures = remembered((assignments: readonly Assignment[]) => ({
  cost: assignments.some(({ budgetCost }) => budgetCost > 0),
  hours: assignments.some(({ budgetQty }) => budgetQty > 0),
}));
