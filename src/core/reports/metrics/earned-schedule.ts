import { remembered } from '../../../basics/remembered';
import type { Time } from '../../../basics/time';
import { sCurveSeries } from '../../cost/s-curve';
import type { Schedule } from '../../schedule/schedule';
import { projectEarnedValue } from './project-progress';

/** How far the work has come along the planned curve, in milliseconds from its start. */
export interface EarnedSchedule {
  /** The time by which the plan had what is earned now. */
  es: number;
  /** The time that has really passed. */
  at: number;
  /** The one over the other; null before anything has passed. */
  spiT: number | null;
  start: Time;
  /** Until the plan has all of its value. */
  plannedDuration: number;
}

/** The earned schedule of a project, by cost or else by hours; null without budgets or without a data date. */
export const earnedSchedule = remembered((schedule: Schedule): EarnedSchedule | null => {
  const { dataDate } = schedule;
  if (dataDate === null) return null;
  const measure = projectEarnedValue(schedule, 'cost').bac > 0 ? 'cost' : 'hours';
  const points = sCurveSeries(schedule, measure, 1);
  if (points.length < 2) return null;

  const [{ t: start }] = points;
  const last = points[points.length - 1];
  // Sums that should be equal can differ in their last digits.
  const roundingError = last.pv * 1e-9;
  const earned = (points.findLast(({ ev }) => ev !== null)?.ev ?? 0) + roundingError;
  const ahead = points.findIndex(({ pv }) => pv > earned);
  const es =
    ahead < 0 ? last.t - start : ahead === 0 ? 0 : timeOfValue(points[ahead - 1], points[ahead], earned) - start;
  const at = dataDate - start;
  const planned = points.find(({ pv }) => pv >= last.pv - roundingError) ?? last;
  return { es, at, spiT: at > 0 ? es / at : null, start, plannedDuration: planned.t - start };
});

interface PlannedPoint {
  t: Time;
  pv: number;
}

function timeOfValue(before: PlannedPoint, after: PlannedPoint, value: number): Time {
  return before.t + ((value - before.pv) / (after.pv - before.pv)) * (after.t - before.t);
}
