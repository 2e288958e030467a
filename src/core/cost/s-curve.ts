import { widenedSpan } from '../../basics/date-span';
import { firstIndex } from '../../basics/numbers';
import { dayMs, type Time, utcDayStart } from '../../basics/time';
import type { Activity } from '../schedule/activity';
import { chartRange } from '../schedule/bar-dates';
import { byId } from '../schedule/lookups';
import type { Assignment } from '../schedule/resources';
import type { Schedule } from '../schedule/schedule';
import { reportDate } from '../schedule/span';
import { activityBudgets, type EvBasis } from './earned-value';
import { overTime, plannedOverTime, progressOverTime, type Use } from './over-time';
import { runningTotal } from './running-total';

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
  const dataDate = reportDate(schedule);
  const { planned, earned, spent, toSpend } = usesOf(schedule, basis);
  const known = [earned, spent].map((uses) => uses.map((use) => knownBy(use, dataDate)));
  const activities = activityBudgets(schedule, basis).map(({ a }) => a);
  // Money can be spent long before the first activity begins, and after the last one has ended.
  const range = widenedSpan(chartRange({ activities, dataDate: null }), (add) => {
    for (const { from, to } of [planned, ...known, toSpend].flat()) {
      add(from);
      add(to);
    }
  });
  if (!range) return [];
  const times = withDataDate(pointTimes(utcDayStart(range.start), range.finish, stepDays * dayMs), dataDate);
  const [pv, ev, ac, rest] = [planned, ...known, toSpend].map((uses) => runningTotal(times, uses));
  return times.map((t, i) => {
    const isKnown = t <= dataDate;
    return { t, pv: pv[i], ev: isKnown ? ev[i] : null, ac: isKnown ? ac[i] : null, forecast: ac[i] + rest[i] };
  });
}

function usesOf(schedule: Schedule, basis: EvBasis) {
  const [planned, earned, spent, toSpend]: Use[][] = [[], [], [], []];
  const activities = new Map<string | null, Activity>();
  for (const { a, budget, earned: own } of activityBudgets(schedule, basis)) {
    activities.set(a.id, a);
    const plan = budget === 0 ? null : plannedOverTime(schedule, a, budget);
    if (plan) planned.push(plan);
    earned.push(...progressOverTime(schedule, a, own, 0).done);
  }
  const { assignments, resources, registers } = schedule;
  const isMeant = ({ resourceId }: Assignment) => basis === 'cost' || byId(resources).get(resourceId)?.type === 'labor';
  for (const item of [...assignments.filter(isMeant), ...(registers?.expenses ?? [])]) {
    const activity = activities.get(item.activityId);
    if (!activity) continue;
    const { done, left } = overTime(schedule, activity, item, basis === 'cost' ? 'cost' : 'units');
    spent.push(...done);
    toSpend.push(...left);
  }
  return { planned, earned, spent, toSpend };
}

/** What is recorded has happened by the data date, even where it bears a later one. */
function knownBy(use: Use, dataDate: Time): Use {
  if (use.to <= dataDate) return use;
  const by = (time: Time) => (time >= dataDate ? use.amount : use.by(time));
  return { amount: use.amount, from: Math.min(use.from, dataDate - 1), to: dataDate, by };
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
