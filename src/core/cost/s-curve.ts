import { firstIndex } from '../../basics/numbers';
import { dayMs, type Time, utcDayStart } from '../../basics/time';
import { chartRange } from '../schedule/bar-dates';
import type { Schedule } from '../schedule/schedule';
import { reportDate } from '../schedule/span';
import { spentSpan } from './activity-costs';
import { activityBudgets, type EvBasis, plannedSpan } from './earned-value';
import { RunningTotal } from './running-total';

/** Planned, earned and spent so far at a time. What is earned and spent is known up to the data date. */
export interface SCurvePoint {
  t: Time;
  pv: number;
  ev: number | null;
  ac: number | null;
  /** The cost at this time if the rest goes as scheduled. */
  forecast: number;
}

/** The running totals of the project from its first day to its last, every so many days and at the data date. */
export function sCurveSeries(schedule: Schedule, basis: EvBasis = 'cost', stepDays = 7): SCurvePoint[] {
  const rows = activityBudgets(schedule, basis);
  const dataDate = reportDate(schedule);
  const activities = rows.map(({ a }) => a);
  // Money can be spent long before the first activity begins.
  const ahead = rows.find(({ a, actual }) => a.actualStart === null && actual !== 0);
  const range = chartRange({ activities, dataDate: ahead ? spentSpan(ahead.a, dataDate).from : null });
  if (!range) return [];
  let to = range.finish;

  // What begins with the last moment, such as a payment for the final milestone, counts only after it.
  const isLast = (time: Time | null) => time === to;
  if (rows.some(({ a }) => isLast(plannedSpan(a).from) || isLast(a.start) || isLast(a.actualStart))) to++;

  const step = stepDays * dayMs;
  // What should be spent by now and is not comes after the data date.
  const isOverdue = to <= dataDate && rows.some(({ a, remaining }) => remaining !== 0 || a.status !== 'complete');
  if (isOverdue && chartRange({ activities, dataDate })?.finish === dataDate) to = dataDate + step;
  const times = withDataDate(pointTimes(utcDayStart(range.start), to, step), dataDate);
  const known = Math.min(dataDate, to);
  const planned = new RunningTotal(times);
  const earned = new RunningTotal(times, dataDate);
  const spent = new RunningTotal(times, dataDate);
  const toSpend = new RunningTotal(times);
  for (const { a, budget, actual, remaining } of rows) {
    const span = plannedSpan(a);
    planned.add(budget, span.from, span.to);
    const actuals = spentSpan(a, dataDate);
    // What is recorded has happened by the data date, even where it bears a later one.
    const begin = actuals.from < known ? actuals.from : known - dayMs;
    const end = Math.min(actuals.to, known);
    earned.add((budget * a.percentComplete) / 100, begin, end);
    spent.add(actual, begin, end);
    const start = Math.max(a.start ?? dataDate, dataDate);
    toSpend.add(remaining, start, a.finish ?? start);
  }
  const [pv, ev, ac, rest] = [planned, earned, spent, toSpend].map((total) => total.values());
  return times.map((t, i) => {
    const isKnown = t <= dataDate;
    return { t, pv: pv[i], ev: isKnown ? ev[i] : null, ac: isKnown ? ac[i] : null, forecast: ac[i] + rest[i] };
  });
}

function pointTimes(start: Time, end: Time, step: number): Time[] {
  const times: Time[] = [start];
  while (times[times.length - 1] < end) times.push(Math.min(start + times.length * step, end));
  return times;
}

/** Progress is known up to the data date, not only up to the step before it. A step on the same day gives way to it. */
function withDataDate(times: readonly Time[], dataDate: Time): readonly Time[] {
  const next = firstIndex(times, (time) => time > dataDate);
  if (next === 0 || next === times.length) return times;
  const before = times[next - 1] === utcDayStart(dataDate) ? next - 1 : next;
  return [...times.slice(0, before), dataDate, ...times.slice(next)];
}
