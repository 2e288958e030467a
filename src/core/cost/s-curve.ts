import { firstIndex } from '../../basics/numbers';
import { dayMs, type Time, utcDayStart } from '../../basics/time';
import type { Activity } from '../schedule/activity';
import { chartRange } from '../schedule/bar-dates';
import { datedActivities } from '../schedule/counted';
import { assigneeType, byId } from '../schedule/lookups';
import { openProjects } from '../schedule/own-project';
import { asPartOf, wholeProject } from '../schedule/part-of-project';
import type { Assignment } from '../schedule/resources';
import type { RegisterRow, Schedule } from '../schedule/schedule';
import { reportDate } from '../schedule/span';
import { type ActivityBudget, activityBudgets, type EvBasis } from './earned-value';
import {
  activitiesWithOwnTimes,
  earnedOverTime,
  type Measure,
  overTime,
  plannedOverTime,
  progressOverTime,
} from './over-time';
import { removedOverTime } from './removed-work';
import { RunningTotal } from './running-total';
import { summedOver, type Use } from './uses';

/** Planned, earned and spent so far at a time. What is earned and spent is known up to the data date. */
export interface SCurvePoint {
  t: Time;
  pv: number;
  ev: number | null;
  ac: number | null;
  /** The cost at this time if the rest goes as scheduled. */
  forecast: number;
}

/**
 * The running totals of the project from its first day to its last: every so many days, at the data date, and at those for which
 * a period was closed.
 */
export function sCurveSeries(
  schedule: Schedule,
  basis: EvBasis = 'cost',
  stepDays = 7,
  closed: readonly Time[] = closedDates(schedule),
): SCurvePoint[] {
  const rows = activityBudgets(schedule, basis);
  const measure: Measure = basis === 'cost' ? 'cost' : 'units';
  const dataDate = reportDate(schedule);
  const dates = chartRange({ activities: rows.map(({ a }) => a), dataDate: null });
  const reported = closedDates(schedule).filter((date) => date < dataDate);
  if (!dates && reported.length === 0) return [];
  const known = [...closed.filter((date) => date < dataDate), dataDate];
  // Others may have had a budget, and spent or earned some of it, in a closed period.
  const worked = withoutSummaries(schedule);
  const others = reported.length > 0 ? withoutBudget(worked, rows) : [];
  const apart = activitiesWithOwnTimes(schedule);
  const itemsApart = itemsOn(schedule, apart, [...rows.map(({ a }) => a), ...others], basis);
  const points = summedOver(dates ?? { start: reported[0], finish: dataDate }, ({ start, finish }, seen) => {
    const times = known.reduce(withDate, pointTimes(utcDayStart(start), finish, stepDays * dayMs));
    const [planned, earned, spent, toSpend] = [1, 2, 3, 4].map(() => new RunningTotal(times));
    const add = (total: RunningTotal, uses: readonly Use[]) => {
      for (const use of uses) {
        const told = total === earned || total === spent ? knownBy(use, dataDate) : use;
        seen(told);
        total.add(told);
      }
    };
    add(spent, removedOverTime(worked, basis === 'cost' ? 'cost' : 'labor'));
    add(earned, removedOverTime(worked, basis === 'cost' ? 'earnedCost' : 'earnedHours'));
    for (const a of others) add(earned, earnedOverTime(schedule, a, 0, measure));
    for (const { a, budget, earned: own, actual, remaining } of rows) {
      const plan = plannedOverTime(schedule, a, budget);
      if (plan) add(planned, [plan]);
      add(earned, earnedOverTime(schedule, a, own, measure));
      if (apart.has(a.id)) continue;
      const { done, left } = progressOverTime(schedule, a, actual, remaining);
      add(spent, done);
      add(toSpend, left);
    }
    for (const { a, item } of itemsApart) {
      const { done, left } = overTime(schedule, a, item, measure);
      add(spent, done);
      add(toSpend, left);
    }
    const [pv, ev, ac, rest] = [planned, earned, spent, toSpend].map((total) => total.values());
    return times.map((t, i) => {
      const isKnown = t <= dataDate;
      return { t, pv: pv[i], ev: isKnown ? ev[i] : null, ac: isKnown ? ac[i] : null, forecast: ac[i] + rest[i] };
    });
  });
  return dates || points.some(({ ev, ac }) => ev || ac) ? points : [];
}

/** A project without its WBS summaries, whose own work counts for no earned value. */
function withoutSummaries(schedule: Schedule): Schedule {
  const activities = datedActivities(schedule.activities);
  if (activities === schedule.activities) return schedule;
  const dated = { ...schedule, activities };
  return wholeProject(schedule) === schedule ? dated : asPartOf(schedule, dated);
}

function withoutBudget({ activities }: Schedule, rows: readonly ActivityBudget[]): readonly Activity[] {
  const ids = new Set(rows.map(({ a }) => a.id));
  return activities.filter(({ id }) => !ids.has(id));
}

/** What is used on some activities, each with its own. */
function itemsOn(
  { assignments, resources, registers }: Schedule,
  activities: ReadonlySet<string | null>,
  counted: readonly Activity[],
  basis: EvBasis,
): { a: Activity; item: Assignment | RegisterRow }[] {
  if (activities.size === 0) return [];
  const known: ReadonlyMap<string | null, Activity> = byId(counted);
  const isMeant = (one: Assignment) => basis === 'cost' || assigneeType(resources, one) === 'labor';
  const items = [...assignments.filter(isMeant), ...(registers?.expenses ?? [])];
  return items.flatMap((item) => {
    const a = activities.has(item.activityId) && known.get(item.activityId);
    return a ? { a, item } : [];
  });
}

/** What is recorded has happened by the data date, even where it bears a later one. */
function knownBy(use: Use, dataDate: Time): Use {
  if (use.to <= dataDate) return use;
  const by = (time: Time) => (time >= dataDate ? use.amount : use.by(time));
  return { amount: use.amount, from: Math.min(use.from, dataDate - 1), to: dataDate, by };
}

/** The dates for which periods of the open projects were closed. */
function closedDates(schedule: Schedule): readonly Time[] {
  return openProjects(schedule).flatMap(({ periods = [] }) => periods.map(({ date }) => date));
}

function pointTimes(start: Time, end: Time, step: number): readonly Time[] {
  const times: Time[] = [start];
  while (times[times.length - 1] < end) times.push(Math.min(start + times.length * step, end));
  return times;
}

/** Progress is known up to a date, not only up to the step before it. A step on the same day gives way to it. */
function withDate(times: readonly Time[], date: Time): readonly Time[] {
  const next = firstIndex(times, (time) => time > date);
  if (next === 0 || next === times.length || times[next - 1] === date) return times;
  const before = times[next - 1] === utcDayStart(date) ? next - 1 : next;
  return [...times.slice(0, before), date, ...times.slice(next)];
}
