import { clamp } from '../../../basics/numbers';
import { remembered } from '../../../basics/remembered';
import type { Time } from '../../../basics/time';
import { sCurveSeries } from '../../cost/s-curve';
import type { Schedule } from '../../schedule/schedule';
import { projectEarnedValue } from './project-figures';

/** How far the work has come along the planned curve, in milliseconds from its start. */
interface EarnedSchedule {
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
  const last = points.at(-1);
  if (points.length < 2 || !last || last.pv <= 0) return null;

  const [{ t: start }] = points;
  const earned = points.findLast(({ ev }) => ev !== null)?.ev ?? 0;
  // Sums that should be equal can differ in their last digits.
  const roundingError = last.pv * 1e-9;
  const ahead = points.findIndex(({ pv }) => pv > earned + roundingError);
  const reached = (value: number) => (points.find(({ pv }) => pv >= value - roundingError) ?? last).t;
  // Work that is on plan stays so while the plan stands still, as over a weekend.
  const asPlanned =
    ahead < 0
      ? last.t
      : clamp(dataDate, reached(earned), timeOfValue(points[ahead - 1] ?? points[0], points[ahead], earned));
  const es = asPlanned - start;
  const at = dataDate - start;
  return { es, at, spiT: at > 0 ? es / at : null, start, plannedDuration: reached(last.pv) - start };
});

interface PlannedPoint {
  t: Time;
  pv: number;
}

/** When the plan came to a value, between two points of which only the later is above it. */
function timeOfValue(before: PlannedPoint, after: PlannedPoint, value: number): Time {
  return value <= before.pv
    ? before.t
    : before.t + ((value - before.pv) / (after.pv - before.pv)) * (after.t - before.t);
}
