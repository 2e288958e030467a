import { groupedBy } from '../../basics/grouping';
import { firstIndex, roundTo, sum } from '../../basics/numbers';
import { earliest, monthStartPlus, monthsBetween, type Time } from '../../basics/time';
import { type Settings, withFields, withList, withSettings } from '../../basics/unchanged';
import { nextWork, workAfter, workBefore, workClock } from '../calendar/work-clock';
import { inWholeMinutes } from '../calendar/work-time';
import type { Activity } from '../schedule/activity';
import { doneSoFar } from '../schedule/along-duration';
import { activityCalendar, findActivity } from '../schedule/lookups';
import { ownProject } from '../schedule/own-project';
import { type Assignment, type AssignmentBucket, withoutBuckets } from '../schedule/resources';
import type { FinancialPeriod, Schedule } from '../schedule/schedule';
import { ownReportDate } from '../schedule/span';
import { leftSpan, plainCount, type WorkSpan } from '../schedule/work-spans';
import { currentPrice } from './assignment-costs';
import { besideUse } from './cost-of-use';
import { linear } from './curves';
import { periodsByStart } from './financial-periods';
import { alongWork } from './uses';

/**
 * Plans what remains of an assignment by period; without any quantity it is spread by its curve again. A unit costs what
 * it did before.
 */
export function setAssignmentBuckets(
  schedule: Schedule,
  assignmentId: string,
  buckets: readonly AssignmentBucket[],
): Schedule {
  const planned = buckets.filter(({ qty }) => qty > 0);
  const quantity = sum(planned.map(({ qty }) => qty));
  const assignments = schedule.assignments.map((assignment) => {
    if (assignment.id !== assignmentId) return assignment;
    if (planned.length === 0) return withoutBuckets(assignment);
    const changed = besideUse(schedule, assignment, (units) => withUnitsToCome(schedule, units, quantity));
    return withSettings(changed, { buckets: planned, ...planBegin(schedule, assignment) });
  });
  return withList(schedule, 'assignments', assignments);
}

/**
 * What an assignment has planned by period, once its work begins at a time: the plan moves along by as many whole periods as
 * lie between that and where the work was to begin. What would still lie before the work is done when it begins.
 */
export function placedBuckets(
  schedule: Partial<Schedule>,
  activity: Activity,
  { buckets = [], bucketsFrom }: Pick<Assignment, 'buckets' | 'bucketsFrom'>,
  begin: Time,
): readonly AssignmentBucket[] {
  if (buckets.length === 0) return buckets;
  const { placeOf, periodAt, positionOf } = endlessPeriods(schedule, activity);
  const planned = earliest(buckets.map(({ start }) => start))!;
  // Where a plan does not say when the work was to begin, it may well leave out the first periods.
  const from = bucketsFrom ?? Math.min(planned, begin);
  const first = placeOf(begin);
  const places = first - placeOf(from);
  if (places === 0) return buckets;
  // From the last days of a period into the next is no whole period.
  const periods = Math.round(positionOf(begin) - positionOf(from));
  const shift = Math.abs(periods) < Math.abs(places) ? periods : places;
  return joined(
    buckets.map(({ start, finish, qty }) => {
      const place = placeOf(start);
      const [was, now] = [place, Math.max(first, place + shift)].map(periodAt);
      const next = now.start + start - was.start;
      return { start: next, finish: finish === was.finish ? now.finish : next + finish - start, qty };
    }),
  );
}

/** Buckets of which each period has one. */
function joined(buckets: readonly AssignmentBucket[]): AssignmentBucket[] {
  return [...groupedBy(buckets, ({ start }) => start).values()].map((same) => ({
    ...same[0],
    qty: roundTo(sum(same.map(({ qty }) => qty)), 6),
  }));
}

/** When that is done which is planned for a period. Beyond the end of the work, the whole period counts. */
export function duringWork({ from, to }: WorkSpan, period: WorkSpan): WorkSpan {
  if (period.from >= to) return period;
  const first = Math.max(from, period.from);
  return { from: first, to: Math.max(first, Math.min(to, period.to)) };
}

/** What progress makes of a plan: the units that are done with it, what is left, and when that was to begin. */
interface PlanProgress {
  units: number;
  buckets: AssignmentBucket[];
  bucketsFrom: Time;
}

/** A plan for some hours of work from a time on, once a part of them is done: with all that was planned up to there. */
export function planGoneOn(
  schedule: Schedule,
  activity: Activity,
  plan: readonly AssignmentBucket[],
  from: Time,
  hoursToDo: number,
  hours: number,
): PlanProgress {
  const clock = workClock(activityCalendar(schedule, activity));
  const span = { from, to: workAfter(clock, from, inWholeMinutes(hoursToDo)) };
  const reached = workAfter(clock, from, inWholeMinutes(hours));
  const done = plan.map(({ start, finish, qty }) =>
    alongWork(qty, duringWork(span, { from: start, to: finish }), plainCount(clock), linear).by(reached),
  );
  const units = roundTo(sum(done), 6);
  return { units, buckets: planWithout(plan, units), bucketsFrom: nextWork(clock, reached) };
}

/** A plan from a time on, once some units of the hours before are not done after all: they are to be done where they were. */
export function planTakenBack(
  schedule: Schedule,
  activity: Activity,
  plan: readonly AssignmentBucket[],
  from: Time,
  hours: number,
  units: number,
): PlanProgress {
  const clock = workClock(activityCalendar(schedule, activity));
  const { placeOf, periodAt } = endlessPeriods(schedule, activity);
  const bucketsFrom = workBefore(clock, from, inWholeMinutes(hours));
  const use = alongWork(units, { from: bucketsFrom, to: from }, plainCount(clock), linear);
  const back: AssignmentBucket[] = [];
  for (let place = placeOf(bucketsFrom); place <= placeOf(from); place++) {
    const { start, finish } = periodAt(place);
    const qty = use.by(finish) - use.by(start);
    if (qty > 0) back.push({ start, finish, qty });
  }
  return { units: -units, buckets: joined([...back, ...plan]), bucketsFrom };
}

/** A plan without some units that are done: those that were planned first. */
export function planWithout(buckets: readonly AssignmentBucket[], units: number): AssignmentBucket[] {
  let done = units;
  return buckets
    .toSorted((a, b) => a.start - b.start)
    .flatMap((bucket) => {
      const left = roundTo(bucket.qty - done, 6);
      done = Math.max(0, -left);
      return left > 0 ? { ...bucket, qty: left } : [];
    });
}

/** The financial periods of an activity's project, after which calendar months go on; without any, these alone. */
function endlessPeriods(schedule: Partial<Schedule>, activity: Activity) {
  const own = periodsByStart(ownProject(schedule, activity).financialPeriods ?? []);
  const end = own.at(-1)?.finish ?? 0;
  const monthAt = (months: number) => (months === 0 ? end : monthStartPlus(end, months));
  const placeOf = (time: Time) =>
    time >= end || own.length === 0
      ? own.length + monthsBetween(end, time)
      : firstIndex(own, ({ finish }) => finish > time);
  const periodAt = (place: number): Pick<FinancialPeriod, 'start' | 'finish'> =>
    own[Math.max(0, place)] ?? { start: monthAt(place - own.length), finish: monthAt(place - own.length + 1) };
  const positionOf = (time: Time) => {
    const place = placeOf(time);
    const { start, finish } = periodAt(place);
    return place + (time - start) / (finish - start);
  };
  return { placeOf, periodAt, positionOf };
}

/** An assignment with other units to come, of which each costs what it did before. Costs without a price are a lump sum. */
function withUnitsToCome(schedule: Schedule, assignment: Assignment, remainingQty: number): Assignment {
  const priceOf = (cost: number, units: number) => (units === 0 ? undefined : cost / units);
  const budgeted = priceOf(assignment.budgetCost, assignment.budgetQty);
  const left = priceOf(assignment.remainingCost, assignment.remainingQty);
  const price = left ?? budgeted ?? currentPrice(schedule, assignment);
  const budgetQty = assignment.actualQty + remainingQty;
  const costs = price !== 0 && {
    remainingCost: roundTo(remainingQty * price, 2),
    budgetCost: roundTo(budgetQty * (budgeted || price), 2),
  };
  return withFields(assignment, { remainingQty, budgetQty, ...costs });
}

/** From where a plan by period counts: when the work is to go on, and what has been done of it until then. */
function planBegin(schedule: Schedule, assignment: Assignment): Settings<Assignment> {
  const activity = findActivity(schedule.activities, assignment.activityId);
  const bucketsFrom = activity && leftSpan(schedule, activity, ownReportDate(schedule, activity))?.from;
  const isBegun = activity !== undefined && activity.status !== 'not-started';
  return { bucketsFrom, doneBefore: isBegun ? doneSoFar(activity, assignment) : undefined };
}
