import { dayMs, monthStartPlus, type Time } from '../../../basics/time';
import type { Schedule } from '../../schedule/schedule';
import {
  baselineEnds,
  earliestStart,
  latestBaselineFinish,
  latestFinish,
  reportDate,
  reportedMonth,
} from '../../schedule/span';
import { workActivities } from '../lists/activity-tests';
import { progressOf, scheduledBy } from '../progress/group-progress';
import { progressCurve } from '../progress/progress-by-period';
import { activityWeights, type WeightedActivity, weightedShare } from '../progress/weights';
import { rememberedFigures } from '../remembered-figures';
import type { WeightBasis } from '../widget';

/** An average month, in which long durations are told. */
const monthMs = 30.4375 * dayMs;

/**
 * The weighted progress of a project, in per cent, and its dates and durations, in months. "Utm" is up to the end of
 * this month, "Ftm" what this month adds.
 */
export interface EppmMeasures {
  actualPct: number;
  blPlanPct: number;
  estPlanPct: number;
  blUtm: number;
  estUtm: number;
  estFtm: number;
  actFtm: number;
  /** The work done over that which the baseline has done by the end of the month. */
  sai: number | null;
  start: Time | null;
  finish: Time | null;
  blStart: Time | null;
  blFinish: Time | null;
  blDuration: number | null;
  estDuration: number | null;
  elapsed: number | null;
  remaining: number | null;
  overrun: number | null;
}

/** The measures by which a project is controlled from month to month. */
export function eppmMeasures(schedule: Schedule, basis: WeightBasis = 'cost'): EppmMeasures {
  return measuresOn(schedule, basis);
}

const measuresOn = rememberedFigures((schedule, basis: WeightBasis): EppmMeasures => {
  const date = reportDate(schedule);
  const monthBegin = reportedMonth(date);
  const monthEnd = monthStartPlus(monthBegin, 1) - 1;
  const items = activityWeights(schedule, basis);
  const now = progressOf(schedule, items, date);
  const planned = progressOf(schedule, items, monthEnd).plan;
  const curve = progressCurve(schedule, { basis, step: 'month' });
  const before = curve.findLast(({ t }) => t < monthBegin)?.actual ?? 0;
  const toAdd = Math.max(0, scheduledBetween(schedule, items, monthBegin, monthEnd));

  const work = workActivities(schedule.activities);
  const start = earliestStart(work);
  const finish = latestFinish(schedule.activities);
  const blStart = baselineEnds(work).start;
  const blFinish = latestBaselineFinish(schedule.activities);
  return {
    actualPct: now.actual * 100,
    blPlanPct: now.plan * 100,
    estPlanPct: now.forecast * 100,
    blUtm: planned * 100,
    // Work that is ahead of its dates would make it more than all.
    estUtm: Math.min(1, before + toAdd) * 100,
    estFtm: toAdd * 100,
    actFtm: Math.max(0, now.actual - before) * 100,
    sai: planned > 0 ? now.actual / planned : null,
    start,
    finish,
    blStart,
    blFinish,
    blDuration: monthsBetween(blStart, blFinish),
    estDuration: monthsBetween(start, finish),
    // Before the start nothing has elapsed.
    elapsed: monthsBetween(start, Math.max(start ?? date, date)),
    remaining: monthsBetween(date, finish),
    overrun: monthsBetween(blFinish, finish),
  };
});

/**
 * The share of the work that lies between two times by its present dates. Work that is complete counts where it was
 * done: otherwise what is finished this month would be missing from what the month adds.
 */
function scheduledBetween(schedule: Schedule, items: readonly WeightedActivity[], from: Time, to: Time): number {
  return weightedShare(
    items,
    (activity) => scheduledBy(schedule, activity, to) - scheduledBy(schedule, activity, from),
  );
}

function monthsBetween(from: Time | null, to: Time | null): number | null {
  return from === null || to === null ? null : (to - from) / monthMs;
}
