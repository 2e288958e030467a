import { roundTo, sum } from '../../basics/numbers';
import { haveSame, withFields, withList, withSettings } from '../../basics/unchanged';
import { withQuantity } from '../cost/assignment-costs';
import {
  type Activity,
  type ActivityPatch,
  hoursDone,
  hoursToDo,
  isSummaryLike,
  type PercentType,
} from '../schedule/activity';
import { assignmentsOf } from '../schedule/activity-records';
import { type Amount, costOf, doneSoFar, hasGoneAlong, isSum, leftAlong, unitsOf } from '../schedule/along-duration';
import { byId, findActivity, placeFinder } from '../schedule/lookups';
import { durationPercent, leftAfter, percentByDuration, unitsPercent } from '../schedule/percent-complete';
import { type Assignment, hasLeft } from '../schedule/resources';
import type { Schedule } from '../schedule/schedule';
import { withPatch } from './change-activities';

/**
 * An edited project in which the progress of work under way agrees with itself. P6 keeps no percentage of the types
 * Duration and Units, but works it out of what is left. So one that was typed changes what is left, and else follows it.
 * Units and costs that have gone along with the duration so far go on doing so; what people entered stays. What is typed key
 * by key is one edit, and began with another project than the one before the last key.
 */
export function withSettledProgress(before: Schedule, after: Schedule, begun = before): Schedule {
  if (before.activities === after.activities && before.assignments === after.assignments) return after;
  const otherWork = activitiesWithOtherWork(before.assignments, after.assignments);
  const changed = new Map<number, Activity>();
  const edit: Edit = { before, after, begun, booked: new Map() };
  // This runs with every key that is typed into a field, so what is the same is passed over as quickly as can be.
  for (let place = 0; place < after.activities.length; place++) {
    const now = after.activities[place];
    const beside = before.activities[place];
    if (now === beside && !(now.pctType === 'units' && otherWork.has(now.id))) continue;
    const was = beside?.id === now.id ? beside : (byId(before.activities).get(now.id) ?? wholeIfNew(now));
    if (!was) continue;
    const settled = now.pctType === 'units' ? settledByUnits(edit, was, now) : settledByItself(edit, was, now);
    if (settled !== now) changed.set(place, settled);
  }
  const { booked } = edit;
  if (changed.size + booked.size === 0) return after;
  return {
    ...after,
    activities: after.activities.map((one, place) => changed.get(place) ?? one),
    assignments: booked.size === 0 ? after.assignments : after.assignments.flatMap((one) => booked.get(one.id) ?? one),
  };
}

/**
 * A project after a run, which gives levels of effort and work with an expected finish other hours. Nobody has worked
 * meanwhile, but what has gone along with the duration goes on doing so.
 */
export function withWorkGoingOn(before: Schedule, after: Schedule): Schedule {
  const changed = new Map<string, [was: Activity, now: Activity]>();
  for (const [place, now] of after.activities.entries()) {
    const was = before.activities[place];
    if (was !== now && was?.id === now.id && now.status === 'in-progress' && hasOtherHours(was, now)) {
      changed.set(now.id, [was, now]);
    }
  }
  if (changed.size === 0) return after;
  const assignments = after.assignments.map((one) => {
    const [was, now] = changed.get(one.activityId) ?? [];
    return was && now && hasGoneAlong(was, one) && !hasGoneAlong(now, one) ? goingOn(now, one) : one;
  });
  return withList(after, 'assignments', assignments);
}

interface Edit {
  before: Schedule;
  after: Schedule;
  begun: Schedule;
  /** What becomes of the assignments that change with it, by their ids: nothing of those that go. */
  booked: Map<string, Assignment | []>;
}

function activitiesWithOtherWork(before: readonly Assignment[], after: readonly Assignment[]): ReadonlySet<string> {
  const ids = new Set<string>();
  if (before === after) return ids;
  for (let place = 0; place < Math.max(before.length, after.length); place++) {
    const [was, now] = [before[place], after[place]];
    if (was !== now) for (const one of [was, now]) if (one) ids.add(one.activityId);
  }
  return ids;
}

/** A new activity to which nobody gave a percentage, with all still to do. */
function wholeIfNew(activity: Activity): Activity | undefined {
  const { percentComplete, originalDurationHours } = activity;
  return percentComplete === 0 ? { ...activity, remainingDurationHours: originalDurationHours } : undefined;
}

const percentType = ({ pctType }: Activity): PercentType => pctType ?? 'duration';

const hasOtherHours = (was: Activity, now: Activity) =>
  !haveSame(['originalDurationHours', 'remainingDurationHours'], [was], [now]);

/** What of an edit the other one goes by: the percentage or what is left. Null where the edit is about neither. */
function decisiveOf(was: Activity, now: Activity, hasOtherRest: boolean): 'percent' | 'rest' | null {
  if (!hasOtherRest && now.percentComplete !== was.percentComplete) return 'percent';
  return hasOtherRest || now.status !== was.status || percentType(now) !== percentType(was) ? 'rest' : null;
}

/** An edited activity whose progress does not go by its units. */
function settledByItself(edit: Edit, was: Activity, now: Activity): Activity {
  const settled = now.status === 'in-progress' ? withPatch(now, ownProgress(was, now)) : now;
  if (!onlyBegins(was, now)) bookWork(edit, was, settled);
  return settled;
}

function ownProgress(was: Activity, now: Activity): ActivityPatch {
  const { originalDurationHours: hours, physicalPercent, percentComplete } = now;
  const decisive = decisiveOf(was, now, hasOtherHours(was, now));
  if (now.pctType === 'physical') {
    // Steps may have come far before the work itself was recorded.
    const isNew =
      was.pctType !== 'physical' || (was.status === 'not-started' && percentComplete === was.percentComplete);
    // Nothing is what it says where nobody has measured.
    return isNew && decisive === 'rest' ? { percentComplete: physicalPercent || percentComplete } : {};
  }
  if (decisive === 'percent') return hours ? { remainingDurationHours: leftAfter(hours, percentComplete) } : {};
  return decisive === 'rest' ? { ...physicalSoFar(was), percentComplete: percentByDuration(now) } : {};
}

/** The same where it does: the assignments take over a percentage that was typed, or make one. */
function settledByUnits(edit: Edit, was: Activity, now: Activity): Activity {
  const { before, after, booked } = edit;
  const work = workOn(after, now.id);
  const hasOtherUnits = !haveSame(['actualQty', 'remainingQty'], workOn(before, now.id), work);
  const isTyped = decisiveOf(was, now, hasOtherUnits) === 'percent' && !isOfHours(was, now);
  if (!onlyBegins(was, now)) bookWork(edit, was, now, isTyped ? work : []);
  if (isTyped || now.status !== 'in-progress') return now;
  if (!decisiveOf(was, now, hasOtherUnits || hasOtherHours(was, now))) return now;
  const units = work.flatMap((one) => booked.get(one.id) ?? one);
  const [actual, remaining] = [sum(units.map(({ actualQty }) => actualQty)), sum(units.map((one) => one.remainingQty))];
  const own = actual + remaining > 0 && { percentComplete: unitsPercent(actual, remaining) };
  return withPatch(now, { ...physicalSoFar(was), ...own });
}

/** Whether a percentage only repeats what the other hours of the same edit say, to a whole one. */
function isOfHours(was: Activity, now: Activity): boolean {
  if (now.status !== 'in-progress' || !hasOtherHours(was, now)) return false;
  return Math.abs(now.percentComplete - durationPercent(now)) <= 1;
}

/** An activity that is no longer measured physically keeps what was measured. */
function physicalSoFar({ pctType, percentComplete }: Activity): ActivityPatch {
  return pctType === 'physical' ? { physicalPercent: percentComplete } : {};
}

/** The assignments of an activity whose units are work, and not those of a material. */
function workOn(schedule: Schedule, activityId: string): Assignment[] {
  const resources = byId(schedule.resources);
  return assignmentsOf(schedule, activityId).filter(({ resourceId }) => resources.get(resourceId)?.type !== 'material');
}

const workFields = ['actualQty', 'remainingQty', 'actualCost', 'remainingCost'] as const;

/**
 * Books on the assignments of an activity, materials among them, what is done of it: on some as much as its percentage says,
 * else the share of its duration. Before it is complete, the latter is for work that has gone along with the duration.
 */
function bookWork({ before, after, begun, booked }: Edit, was: Activity, now: Activity, byPercent: Assignment[] = []) {
  // Of work that has more left than it was to take, no share is done; and one with nothing left is not complete yet.
  const hasOtherRest = now.status === 'in-progress' && hoursToDo(was) !== hoursToDo(now);
  const isOther = hasOtherRest || was.status !== now.status || shareLeft(was) !== shareLeft(now);
  if (!isOther && byPercent.length === 0) return;
  const atFirst = findActivity(begun.activities, now.id) ?? was;
  const isWhole = (now.status === 'complete') !== (atFirst.status === 'complete');
  const leftOf = leftAtPercent(
    now.percentComplete,
    byPercent.map((one) => unitsOf(asAtFirst(begun, one))),
  );
  for (const one of isOther ? assignmentsOf(after, now.id) : byPercent) {
    const earlier = findAssignment(before, one.id);
    // What the edit itself says of an assignment holds.
    if (!earlier || !haveSame(workFields, [earlier], [one])) continue;
    const first = asAtFirst(begun, one);
    // Whoever has left an activity is only kept for what was done.
    if (now.status === 'not-started' && hasLeft(first)) {
      booked.set(one.id, []);
      continue;
    }
    // Of what has not begun, nothing was done before anything.
    const open = now.status === 'not-started' ? withSettings(first, { doneBefore: undefined }) : first;
    const [units, cost] = [unitsOf(open), costOf(open)];
    let next = open;
    if (byPercent.includes(one)) next = withLeft(after, open, leftOf(units), leftOf(cost));
    else if (isWhole) next = withLeft(after, open, leftAlong(now, units), leftAlong(now, cost));
    else if (hasGoneAlong(atFirst, first)) next = goneAlong(after, atFirst, now, open);
    if (next !== one) booked.set(one.id, next);
  }
}

const shareLeft = (activity: Activity) => leftAlong(activity, { done: 0, left: 1 });

const placeOfAssignment = placeFinder<Assignment>(({ id }) => id);

/** Each booking makes the list anew, so nothing is to be remembered by it. */
function findAssignment({ assignments }: Schedule, id: string): Assignment | undefined {
  const place = placeOfAssignment(assignments, id);
  return place === undefined ? undefined : assignments[place];
}

/** Whether all that an edit says is that work has begun. That does none of it, even where less is left than planned. */
function onlyBegins(was: Activity, now: Activity): boolean {
  const begins = was.status === 'not-started' && now.status === 'in-progress';
  return begins && now.percentComplete === was.percentComplete && !hasOtherHours(was, now);
}

/** An assignment without what was booked on it for the keys before the last one. */
function asAtFirst(begun: Schedule, assignment: Assignment): Assignment {
  const first = findAssignment(begun, assignment.id) ?? assignment;
  const { actualQty, remainingQty, actualCost, remainingCost, buckets, doneBefore } = first;
  return withSettings(assignment, { actualQty, remainingQty, actualCost, remainingCost, buckets, doneBefore });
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

/** An assignment that goes on along with the duration of its activity. */
function goneAlong(schedule: Schedule, was: Activity, now: Activity, assignment: Assignment): Assignment {
  // Scheduling runs stretch levels of effort.
  const isStretched = isSummaryLike(now) && now.status === 'in-progress';
  if (!isStretched && isOnlyPlannedAnew(was, now)) return goingOn(now, assignment);
  const open = isStretched && !assignment.doneBefore ? goingOn(was, assignment) : assignment;
  const left = leftAlong(now, unitsOf(open));
  const next = withLeft(schedule, open, left, costLeftWith(now, open, left));
  return isStretched ? goingOn(now, next) : next;
}

/** What is done is no longer that share of the duration, and must still be told from what people enter. */
function goingOn(activity: Activity, assignment: Assignment): Assignment {
  return { ...assignment, doneBefore: doneSoFar(activity, assignment) };
}

/** Whether work under way is to last longer or shorter, while as much of it is done or left as before: nobody has worked. */
function isOnlyPlannedAnew(was: Activity, now: Activity): boolean {
  if (was.status !== now.status || was.originalDurationHours === now.originalDurationHours) return false;
  return [hoursDone, hoursToDo].some((hours) => Math.abs(hours(was) - hours(now)) <= 0.01);
}

/** What is left to pay of an assignment once other units are left: they take their part of the cost along. */
function costLeftWith(activity: Activity, assignment: Assignment, left: number): number {
  const { actualQty, remainingQty, actualCost, remainingCost } = assignment;
  if (isSum(assignment)) return leftAlong(activity, costOf(assignment));
  if (left > remainingQty) return remainingCost + (actualCost * (left - remainingQty)) / actualQty;
  return remainingQty === 0 ? remainingCost : (remainingCost * left) / remainingQty;
}

/** An assignment with other amounts left, of as much in all. Costs that nobody has worked out yet follow the price. */
function withLeft(schedule: Schedule, assignment: Assignment, unitsLeft: number, costLeft: number): Assignment {
  const { actualQty, remainingQty, actualCost, remainingCost } = assignment;
  if (unitsLeft === remainingQty && costLeft === remainingCost) return assignment;
  const done = roundTo(actualQty + remainingQty - unitsLeft, 6);
  const next = withQuantity(schedule, withQuantity(schedule, assignment, 'actual', done), 'remaining', unitsLeft);
  const cost = actualCost + remainingCost;
  if (cost === 0) return next;
  const rest = roundTo(costLeft, 2);
  return withFields(next, { actualCost: roundTo(cost - rest, 2), remainingCost: rest });
}
