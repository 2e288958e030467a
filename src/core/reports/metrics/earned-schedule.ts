import { clamp, sum } from '../../../basics/numbers';
import { remembered } from '../../../basics/remembered';
import { dayMs, latest, type Time } from '../../../basics/time';
import type { EvBasis } from '../../cost/earned-value';
import { sCurveSeries } from '../../cost/s-curve';
import { eachAlone } from '../../schedule/project-alone';
import type { Schedule } from '../../schedule/schedule';
import { projectEarnedValue } from './project-figures';

interface EarnedSchedule {
  /** The time by which the plan had what is earned now, over that which has really passed; null before any has. */
  spiT: number | null;
  /** When all is earned at this pace; null where that lies ages ahead. */
  finish: Time | null;
}

/**
 * The earned schedule of a project, by cost or else by hours; null without budgets or without a data date. Several that are open
 * as one have each come along their own plan up to their own data date; together they count by their budgets.
 */
export const earnedSchedule = remembered((schedule: Schedule): EarnedSchedule | null => {
  const measure = projectEarnedValue(schedule, 'cost').bac > 0 ? 'cost' : 'hours';
  const reached = eachAlone(schedule).flatMap((project) => reachedOf(project, measure) ?? []);
  if (reached.length === 0) return null;
  const begun = reached.filter(({ at }) => at > 0);
  const passed = sum(begun.map(({ at, budget }) => at * budget));
  if (passed === 0) return { spiT: null, finish: null };
  const finishes = reached.map(({ start, es, at, plannedDuration }) => {
    const finish = start + plannedDuration / (at > 0 ? es / at : 1);
    return finish > start + longestForecast ? Number.POSITIVE_INFINITY : finish;
  });
  const finish = latest(finishes)!;
  return {
    spiT: sum(begun.map(({ es, budget }) => es * budget)) / passed,
    finish: Number.isFinite(finish) ? finish : null,
  };
});

/** With next to nothing earned, the forecast lies ages ahead. Dates have only two digits for the year. */
const longestForecast = 36_525 * dayMs;

/** How far the work has come along the planned curve, in milliseconds from its start. */
interface Reached {
  /** The time by which the plan had what is earned now. */
  es: number;
  /** The time that has really passed. */
  at: number;
  start: Time;
  /** Until the plan has all of its value. */
  plannedDuration: number;
  budget: number;
}

/** By what is planned and earned now: what closed periods have reported would make the curve begin with what is gone. */
function reachedOf({ periods: _reported, ...schedule }: Schedule, measure: EvBasis): Reached | null {
  const { dataDate } = schedule;
  if (dataDate === null) return null;
  const points = sCurveSeries(schedule, measure, 1, []);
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
  return {
    es: asPlanned - start,
    at: dataDate - start,
    start,
    plannedDuration: reached(last.pv) - start,
    budget: last.pv,
  };
}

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
