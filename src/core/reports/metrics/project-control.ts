import { sum } from '../../../basics/numbers';
import { dayMs, monthStartPlus, type Time } from '../../../basics/time';
import { plannedBy } from '../../cost/earned-value';
import { progressOverTime } from '../../cost/over-time';
import type { Activity } from '../../schedule/activity';
import type { Schedule } from '../../schedule/schedule';
import {
  baselineEnds,
  earliestStart,
  latestBaselineFinish,
  latestFinish,
  ownReportDate,
  reportDate,
  reportedMonth,
} from '../../schedule/span';
import { workActivities } from '../lists/activity-tests';
import { progressOf, scheduledBy } from '../progress/group-progress';
import { activityWeights, weightedShare } from '../progress/weights';
import { rememberedFigures } from '../remembered-figures';
import type { WeightBasis } from '../widget';

/** An average month, in which long durations are told. */
const monthMs = 30.4375 * dayMs;

/**
 * The weighted progress of a project, in per cent, and its dates and durations, in months. "Utm" is up to the end of
 * this month, "Ftm" what this month adds. Of several that are open as one, each is in the month of its own data date.
 * Where nothing weighs, there are no percentages.
 */
export interface EppmMeasures {
  actualPct: number | null;
  blPlanPct: number | null;
  estPlanPct: number | null;
  blUtm: number | null;
  estUtm: number | null;
  estFtm: number | null;
  actFtm: number | null;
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
  const monthOf = (activity: Activity) => reportedMonth(ownReportDate(schedule, activity));
  const monthEnd = (activity: Activity) => monthStartPlus(monthOf(activity), 1) - 1;
  const items = activityWeights(schedule, basis);
  const now = progressOf(schedule, items);
  const planned = weightedShare(items, (activity) => plannedBy(schedule, activity, 1, monthEnd(activity)));
  const before = weightedShare(items, (activity) => achievedBy(schedule, activity, monthOf(activity) - 1));
  // Work that is complete counts where it was done: otherwise what is finished this month would be missing from what it adds.
  const scheduled = (activity: Activity, time: Time) => scheduledBy(schedule, activity, time);
  const ofMonth = (one: Activity) => scheduled(one, monthEnd(one)) - scheduled(one, monthOf(one));
  const toAdd = Math.max(0, weightedShare(items, ofMonth));

  const work = workActivities(schedule.activities);
  const start = earliestStart(work);
  const finish = latestFinish(schedule.activities);
  const blStart = baselineEnds(work).start;
  const blFinish = latestBaselineFinish(schedule.activities);
  const percent = (share: number) => (items.length > 0 ? share * 100 : null);
  return {
    actualPct: percent(now.actual),
    blPlanPct: percent(now.plan),
    estPlanPct: percent(now.forecast),
    blUtm: percent(planned),
    // Work that is ahead of its dates would make it more than all.
    estUtm: percent(Math.min(1, before + toAdd)),
    estFtm: percent(toAdd),
    actFtm: percent(Math.max(0, now.actual - before)),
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

/** The share of an activity that was done by a time. */
function achievedBy(schedule: Schedule, activity: Activity, time: Time): number {
  return sum(progressOverTime(schedule, activity, activity.percentComplete / 100, 0).done.map((use) => use.by(time)));
}

function monthsBetween(from: Time | null, to: Time | null): number | null {
  return from === null || to === null ? null : (to - from) / monthMs;
}
