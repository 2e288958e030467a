import { roundTo, sum } from '../../basics/numbers';
import { earliest, type Time } from '../../basics/time';
import { haveSame, type Settings, withFields, withList, withSettings } from '../../basics/unchanged';
import { whereCalendarReaches } from '../calendar/work-clock';
import { withPricedUnits } from '../cost/assignment-costs';
import { costOfUseIn, isRecorded, withUse } from '../cost/cost-of-use';
import { paidByDay } from '../cost/costs-by-date';
import { placedBuckets, planGoneOn, planTakenBack, planWithout } from '../cost/period-plan';
import { type Activity, hoursToDo } from '../schedule/activity';
import { assignmentsOf } from '../schedule/activity-records';
import {
  type Amount,
  costOf,
  doneSoFar,
  hasGoneAlong,
  hoursSoFar,
  isSum,
  leftAlong,
  unitsOf,
} from '../schedule/along-duration';
import { findActivity, findAssignment } from '../schedule/lookups';
import { ownDataDate } from '../schedule/own-project';
import { durationPercent, leftAfter, percentByUnits } from '../schedule/percent-complete';
import { type Assignment, hasLeft, withoutBuckets } from '../schedule/resources';
import type { Schedule } from '../schedule/schedule';
import { leftSpan } from '../schedule/work-spans';
import { workOn } from '../schedule/work-units';
import { mapActivities } from './change-activities';
import {
  asSpanned,
  hasSpan,
  heldUntilRun,
  isDoneAtOtherTimes,
  isOfTimeSpanned,
  isStretched,
  needsTime,
  ofTimeSpanned,
  withTimeSpanned,
} from './time-of-efforts';
import { withBudgetOfSpan, withWorkOverDuration } from './work-over-duration';

/** An edit whose work is being booked. One that is typed key by key began with another project than that before the last key. */
export interface Edit {
  before: Schedule;
  after: Schedule;
  begun: Schedule;
  /** What becomes of the assignments that change with it, by their ids: nothing of those that go. */
  booked: Map<string, Assignment | []>;
}

/**
 * Books on the assignments of an activity, materials among them, what is done of it: on some as much as its percentage says,
 * else the share of its duration. Before it is complete, the latter is for work that has gone along with the duration.
 */
export function bookWork(edit: Edit, was: Activity, now: Activity, byPercent: Assignment[] = []) {
  const { before, after, begun, booked } = edit;
  // More may be left than it was to take, and nothing before it is complete: the share tells neither.
  const hasOtherRest = now.status === 'in-progress' && hoursToDo(was) !== hoursToDo(now);
  const isOther =
    hasOtherRest || was.status !== now.status || shareLeft(was) !== shareLeft(now) || isDoneAtOtherTimes(was, now);
  if (!isOther && byPercent.length === 0) return;
  const atFirst = findActivity(begun.activities, now.id) ?? was;
  const isRedated = isDoneAtOtherTimes(atFirst, now);
  const isWhole = isRedated || (now.status === 'complete') !== (atFirst.status === 'complete');
  const isOfThePast = saysWhatIsDone(edit, was, now, atFirst);
  const leftOf = leftAtPercent(
    now.percentComplete,
    byPercent.map((one) => unitsOf(asAtFirst(begun, one))),
  );
  for (const one of isOther ? assignmentsOf(after, now.id) : byPercent) {
    const earlier = findAssignment(before.assignments, one.id);
    // What the edit itself says of an assignment holds, and so does what it has booked along with a new duration.
    if (!earlier || !haveSame(workFields, [earlier], [one])) continue;
    const recorded = asAtFirst(begun, one);
    // Whoever has left an activity is only kept for what was done.
    if (now.status === 'not-started' && hasLeft(recorded)) {
      booked.set(one.id, []);
      continue;
    }
    if (isRedated && !isOfTimeSpanned(begun, atFirst, recorded)) {
      booked.set(one.id, recorded);
      continue;
    }
    const use = costOfUseIn(begun, recorded);
    const first = withUse(recorded, -use);
    // Of what has not begun, nothing was done before anything.
    const isNew = now.status === 'not-started';
    const budgeted = isNew ? withBudgetOfSpan(atFirst, first) : first;
    const planned = isNew || isRedated ? withSettings(budgeted, { doneBefore: undefined }) : first;
    const from = asSpanned(begun, atFirst, first);
    const open = withTimeSpanned(after, from, now, planned);
    const [units, cost] = [unitsOf(open), costOf(open)];
    const isAlong = hasGoneAlong(from, first);
    // How far a level of effort is, the next run says, which counts from what had been done before.
    const isLeftToRun = isStretched(now) && isAlong && (isWhole ? needsTime(after, from, first) : !isOfThePast);
    let next = open;
    if (byPercent.includes(one)) next = withLeft(after, open, leftOf(units), leftOf(cost));
    else if (isLeftToRun) next = heldUntilRun(begun, from, open);
    else if (isWhole) next = withLeft(after, open, leftAlong(now, units), leftAlong(now, cost));
    else if (isAlong && isOfThePast) next = goneOn(edit, from, now, first.buckets && open.buckets ? first : open);
    else if (isAlong && hasOtherHours(from, now)) next = goingOn(now, open);
    if (now.status === 'complete' && isAlong && needsTime(after, from, first)) next = ofTimeSpanned(after, now, next);
    const isUsed = now.status !== 'not-started' && (atFirst.status === 'not-started' || isRecorded(recorded));
    next = withUse(next, use, isUsed || isRecorded(next));
    if (next !== one) booked.set(one.id, next);
  }
}

/**
 * Whether an edit says what has been done of an activity: that it began or is done, a percentage, or that less is left than
 * before. All else, such as more left to do or another duration, leaves alone what is recorded.
 */
function saysWhatIsDone({ after }: Edit, was: Activity, now: Activity, atFirst: Activity): boolean {
  if (now.status !== atFirst.status) return true;
  const { percentComplete } = findActivity(after.activities, now.id) ?? was;
  // One that says something else than what is left does not count beside that.
  const isOfHours = !now.originalDurationHours || Math.abs(percentComplete - durationPercent(now)) <= 1;
  if (percentComplete !== was.percentComplete && isOfHours) return true;
  return hoursToDo(now) < hoursToDo(atFirst) && hoursGained(atFirst, now) > 0;
}

/** The hours by which more of the duration of an activity is done than before. */
const hoursGained = (was: Activity, now: Activity) => roundTo(hoursSoFar(now) - hoursSoFar(was), 2);

/** Books what the use of resources costs on an activity that has begun, though nothing has been done of it yet. */
export function bookUses({ after, booked }: Edit, activity: Activity) {
  for (const one of assignmentsOf(after, activity.id)) {
    const use = isRecorded(one) ? 0 : costOfUseIn(after, one);
    if (use !== 0) booked.set(one.id, withUse(withUse(one, -use), use, true));
  }
}

/**
 * A project after a run, which gives levels of effort and work with an expected finish other hours. What has gone along with the
 * duration goes on doing so. Levels of effort need as much work as they last, and as much of it is done as time has passed.
 */
export function withWorkGoingOn(before: Schedule, scheduled: Schedule): Schedule {
  const changed = new Map<string, [was: Activity, now: Activity]>();
  for (const [place, now] of scheduled.activities.entries()) {
    const was = before.activities[place];
    if (was !== now && was?.id === now.id && hasOtherHours(was, now)) changed.set(now.id, [was, now]);
  }
  if (changed.size === 0) return scheduled;
  const after = withWorkOverDuration(before, scheduled);
  const edit: Edit = { before, after, begun: before, booked: new Map() };
  const assignments = after.assignments.map((one) => {
    const [was, now] = changed.get(one.activityId) ?? [];
    if (!was || now?.status !== 'in-progress') return one;
    const from = asSpanned(before, was, one);
    const isAlong = hasGoneAlong(from, one);
    // Other work may end earlier than this was recorded, which stays.
    const isOver = hoursToDo(now) === 0 && hoursSoFar(now) < hoursSoFar(from);
    if (isOver && isAlong && needsTime(after, from, one)) {
      return heldUntilRun(before, from, withoutBuckets({ ...one, remainingQty: 0, remainingCost: 0 }));
    }
    const next = withTimeSpanned(after, from, now, one);
    if (!isAlong) return next;
    if (isStretched(now)) {
      const { actualQty, actualCost } = one;
      const along = goneOn(edit, from, now, next);
      // Before its first run, no time has passed that could be told.
      return hasSpan(was) ? paidAsTimePassed(edit, one, along) : goingOn(now, { ...along, actualQty, actualCost });
    }
    // What had been done before counts in hours of a duration that the run has changed.
    return !hasGoneAlong(now, next) || next.doneBefore !== undefined ? goingOn(now, next) : next;
  });
  const worked = withList(after, 'assignments', assignments);
  return mapActivities(worked, (one) =>
    changed.has(one.id) && isStretched(one) && one.pctType === 'units'
      ? withFields(one, { percentComplete: percentByUnits(one, workOn(worked, one.id)) })
      : one,
  );
}

/** The same work at the prices of the days that have passed, also where fewer have than before. The whole costs as much. */
function paidAsTimePassed({ before, after }: Edit, was: Assignment, now: Assignment): Assignment {
  const paid = paidByDay(before, was, after, now);
  const remainingCost = roundTo(now.actualCost + now.remainingCost - paid.actualCost, 2);
  return withFields(paid, { remainingCost });
}

/** Whether an activity lasts longer or shorter than before, or has other hours left. */
export function hasOtherHours(was: Activity, now: Activity): boolean {
  const { originalDurationHours, remainingDurationHours } = was;
  return originalDurationHours !== now.originalDurationHours || remainingDurationHours !== now.remainingDurationHours;
}

const workFields = ['actualQty', 'remainingQty', 'actualCost', 'remainingCost', 'doneBefore'] as const;

const shareLeft = (activity: Activity) => leftAlong(activity, { done: 0, left: 1 });

/** An assignment without what was booked on it for the keys before the last one. */
function asAtFirst(begun: Schedule, assignment: Assignment): Assignment {
  const first = findAssignment(begun.assignments, assignment.id) ?? assignment;
  const { actualQty, remainingQty, actualCost, remainingCost, buckets, bucketsFrom, doneBefore } = first;
  const amounts = { actualQty, remainingQty, actualCost, remainingCost };
  return withSettings(assignment, { ...amounts, buckets, bucketsFrom, doneBefore });
}

/**
 * Tells what is left of each amount once a percentage of all units is done. Whoever joined or left midway keeps what had been
 * done by then, unless the percentage is too low for that.
 */
function leftAtPercent(percent: number, units: readonly Amount[]): (amount: Amount) => number {
  const wholeOf = ({ done, left }: Amount) => done + left;
  const sinceOf = (amount: Amount) => wholeOf(amount) - (amount.before?.done ?? 0);
  const [whole, since] = [sum(units.map(wholeOf)), sum(units.map(sinceOf))];
  const left = leftAfter(whole, percent);
  if (since === whole || left > since) return (amount) => leftAfter(wholeOf(amount), percent);
  return (amount) => roundTo((sinceOf(amount) * left) / (since || 1), 6);
}

/** An assignment that goes on along with the duration of its activity, or by its plan. */
function goneOn(edit: Edit, was: Activity, now: Activity, assignment: Assignment): Assignment {
  if (assignment.buckets) return whereCalendarReaches(() => goneAlongPlan(edit, was, now, assignment), assignment);
  const { doneBefore, remainingQty, remainingCost } = assignment;
  // What was given for the whole of a level of effort is spread over the time that is left, however long that is now.
  const isSpread = isStretched(now) && !needsTime(edit.after, was, assignment) && hoursToDo(now) > 0;
  const hasRest = remainingQty !== 0 || remainingCost !== 0;
  const open = isSpread && hasRest && !doneBefore ? goingOn(was, assignment) : assignment;
  const left = leftAlong(now, unitsOf(open));
  const next = withLeft(edit.after, assignment, left, costLeftWith(now, open, left));
  return isStretched(now) && !hasGoneAlong(now, next) ? goingOn(now, next) : next;
}

/** The same where it is planned by period: what was planned up to the point that the activity has reached is done. */
function goneAlongPlan(edit: Edit, was: Activity, now: Activity, assignment: Assignment): Assignment {
  const { after } = edit;
  const isNew = !assignment.doneBefore && assignment.actualQty === 0;
  const before = assignment.doneBefore ?? (isNew ? { hours: 0, qty: 0 } : doneSoFar(was, assignment));
  const from = (isNew && now.actualStart) || beginOfPlan(edit, was, now, assignment);
  const plan = placedBuckets(after, now, assignment, from);
  const hours = doneSoFar(now, assignment).hours - before.hours;
  const hoursToDo = (now.originalDurationHours ?? 0) - before.hours;
  // More may be left than the activity was to take: then less than nothing of it was done.
  const hoursBefore = Math.max(0, before.hours);
  const takenBack = hoursBefore > 0 ? Math.min(1, -hours / hoursBefore) : 0;
  const undone = now.status === 'not-started' ? 1 : takenBack;
  const { units, ...rest } =
    undone > 0
      ? planTakenBack(after, now, plan, from, hoursBefore * undone, before.qty * undone)
      : planGoneOn(after, now, plan, from, hoursToDo, Math.max(0, hours));
  const left = roundTo(assignment.remainingQty - units, 6);
  const next = withLeft(after, assignment, left, costLeftWith(now, assignment, left));
  const doneBefore = now.status === 'not-started' ? undefined : doneSoFar(now, next);
  return withSettings(next, { ...(left > 0 && rest), doneBefore });
}

/**
 * When the work that has been recorded just now began, as its plan goes. What goes on after the data date was placed there by
 * the last run; what is only told late went on where it was planned before.
 */
function beginOfPlan({ begun, after }: Edit, was: Activity, now: Activity, assignment: Assignment): Time {
  const date = ownDataDate(after, now) ?? 0;
  const placed = leftSpan(begun, was, date)?.from ?? date;
  return placed < date ? placed : (assignment.bucketsFrom ?? earliest(assignment.buckets!.map(({ start }) => start))!);
}

/** What is done is no longer that share of the duration, and must still be told from what people enter. */
function goingOn(activity: Activity, assignment: Assignment): Assignment {
  return { ...assignment, doneBefore: doneSoFar(activity, assignment) };
}

/** What is left to pay of an assignment once other units are left: they take their part of the cost along. */
function costLeftWith(activity: Activity, assignment: Assignment, left: number): number {
  const { actualQty, remainingQty, actualCost, remainingCost } = assignment;
  if (isSum(assignment)) return leftAlong(activity, costOf(assignment));
  if (actualQty !== 0 && Math.abs(left) > Math.abs(remainingQty)) {
    return remainingCost + (actualCost * (left - remainingQty)) / actualQty;
  }
  return remainingQty === 0 ? remainingCost : (remainingCost * left) / remainingQty;
}

/** An assignment with other amounts left, of as much in all. Costs that nobody has worked out yet follow the price. */
function withLeft(schedule: Schedule, assignment: Assignment, unitsLeft: number, costLeft: number): Assignment {
  const { actualQty, remainingQty, actualCost, remainingCost } = assignment;
  if (unitsLeft === remainingQty && costLeft === remainingCost) return assignment;
  const done = roundTo(actualQty + remainingQty - unitsLeft, 6);
  const worked = withPricedUnits(
    schedule,
    withPricedUnits(schedule, assignment, 'actual', done),
    'remaining',
    unitsLeft,
  );
  const next = withSettings(worked, planLeft(assignment, unitsLeft));
  const cost = actualCost + remainingCost;
  if (cost === 0) return next;
  const rest = roundTo(costLeft, 2);
  return withFields(next, { actualCost: roundTo(cost - rest, 2), remainingCost: rest });
}

/** What is left where it was planned. More than was planned follows no plan. */
function planLeft({ buckets, bucketsFrom, remainingQty }: Assignment, unitsLeft: number): Settings<Assignment> {
  if (!buckets || unitsLeft <= 0 || unitsLeft >= remainingQty) return {};
  return { buckets: planWithout(buckets, remainingQty - unitsLeft), bucketsFrom };
}
