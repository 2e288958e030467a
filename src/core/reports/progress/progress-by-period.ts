import { dayMs, monthStartPlus, type Time, utcDayStart } from '../../../basics/time';
import { plannedOverTime, progressOverTime } from '../../cost/over-time';
import { RunningTotal } from '../../cost/running-total';
import { chartRange } from '../../schedule/bar-dates';
import type { Schedule } from '../../schedule/schedule';
import { reportDate } from '../../schedule/span';
import { rememberedFigures } from '../remembered-figures';
import type { WeightBasis } from '../widget';
import { dimensionValues } from './dimensions';
import { type ProgressShares, progressOf } from './group-progress';
import { activityWeights, totalWeight, type WeightedActivity, weightedGroups } from './weights';

export interface ProgressCurveOptions {
  basis: WeightBasis;
  step: 'week' | 'month';
}

/** Shares of the whole that are done by the end of a period, from 0 to 1. What is achieved is known up to the data date. */
export interface ProgressPoint {
  t: Time;
  plan: number;
  actual: number | null;
  forecast: number;
  /** What the period itself adds. */
  periodPlan: number;
  periodActual: number | null;
}

/** The progress of a project from period to period; empty when nothing in it has a weight or a date. */
export const progressCurve = rememberedFigures(
  (schedule, { basis, step }: ProgressCurveOptions): readonly ProgressPoint[] =>
    curveOf(schedule, activityWeights(schedule, basis), reportDate(schedule), step),
);

interface PhaseProgress {
  key: string;
  /** By what its activities weigh: without a cost of its own by something else than the others. */
  basis: WeightBasis;
  curve: readonly ProgressPoint[];
  /** At the data dates of its activities. */
  now: ProgressShares;
}

export interface PhaseOptions extends ProgressCurveOptions {
  dimension: string;
  most: number;
}

/** The same for each of the first groups under a dimension, as if it were the whole project. */
export const phaseProgress = rememberedFigures(
  (schedule: Schedule, options: PhaseOptions): readonly PhaseProgress[] => {
    const { dimension, basis, step, most } = options;
    const date = reportDate(schedule);
    const groups = weightedGroups(schedule, { dimension, basis });
    return dimensionValues(schedule, dimension)
      .slice(0, most)
      .flatMap((key) => {
        const group = groups.get(key);
        if (!group) return [];
        const { basis, items } = group;
        return { key, basis, curve: curveOf(schedule, items, date, step), now: progressOf(schedule, items) };
      })
      .filter(({ curve }) => curve.length > 0);
  },
);

function curveOf(
  schedule: Schedule,
  weighted: readonly WeightedActivity[],
  date: Time,
  step: 'week' | 'month',
): ProgressPoint[] {
  // A credit would make the curve fall, and end above the whole.
  const items = weighted.filter(({ weight }) => weight > 0);
  const whole = totalWeight(items);
  const times = whole > 0 ? pointTimes(items, step) : [];
  const planned = new RunningTotal(times);
  const achieved = new RunningTotal(times);
  const toDo = new RunningTotal(times);
  for (const { activity, weight } of items) {
    const plan = plannedOverTime(schedule, activity, weight);
    if (plan) planned.add(plan);
    const share = activity.percentComplete / 100;
    const { done, left } = progressOverTime(schedule, activity, weight * share, weight * (1 - share));
    for (const use of done) achieved.add(use);
    for (const use of left) toDo.add(use);
  }
  const [plan, actual, rest] = [planned, achieved, toDo].map((total) => total.values());
  return times.map((t, i) => {
    const isKnown = t <= date + dayMs;
    return {
      t,
      plan: plan[i] / whole,
      actual: isKnown ? actual[i] / whole : null,
      forecast: (actual[i] + rest[i]) / whole,
      periodPlan: (plan[i] - (plan[i - 1] ?? 0)) / whole,
      periodActual: isKnown ? (actual[i] - (actual[i - 1] ?? 0)) / whole : null,
    };
  });
}

/** The ends of the months, or of weeks that begin on the weekday of the first date. */
function pointTimes(items: readonly WeightedActivity[], step: 'week' | 'month'): Time[] {
  const range = chartRange({ activities: items.map(({ activity }) => activity), dataDate: null });
  const times: Time[] = [];
  if (!range) return times;
  const { start: first, finish: last } = range;
  if (step === 'week') {
    for (let t = utcDayStart(first) + 7 * dayMs; t < last + 7 * dayMs; t += 7 * dayMs) times.push(t);
  } else {
    for (let t = monthStartPlus(first, 1); t <= monthStartPlus(last, 1); t = monthStartPlus(t, 1)) times.push(t - 1);
  }
  return times;
}
