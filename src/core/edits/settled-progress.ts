import { roundTo, sum } from '../../basics/numbers';
import { haveSame } from '../../basics/unchanged';
import { currentPrice, withQuantity } from '../cost/assignment-costs';
import type { Activity, ActivityPatch, PercentType } from '../schedule/activity';
import { assignmentsOf } from '../schedule/activity-records';
import { byId, findActivity } from '../schedule/lookups';
import { leftAfter, percentByDuration, unitsPercent } from '../schedule/percent-complete';
import type { Assignment } from '../schedule/resources';
import type { Schedule } from '../schedule/schedule';
import { withPatch } from './change-activities';

/**
 * An edited project in which the progress of work under way agrees with itself. P6 keeps no percentage of the types
 * Duration and Units, but works it out of what is left. So one that was typed changes what is left, and else follows it.
 * Units and costs follow: those of work that goes by its duration by its percentage, and all of what is done. What is typed
 * key by key is one edit, and began with another project than the one before the last key.
 */
export function withSettledProgress(before: Schedule, after: Schedule, begun = before): Schedule {
  const hasOtherWork = before.assignments !== after.assignments;
  if (before.activities === after.activities && !hasOtherWork) return after;
  const changed = new Map<number, Activity>();
  const booked = new Map<string, Assignment>();
  // This runs with every key that is typed into a field, so what is the same is passed over as quickly as can be.
  for (let place = 0; place < after.activities.length; place++) {
    const now = after.activities[place];
    const beside = before.activities[place];
    if (now === beside && !(hasOtherWork && now.pctType === 'units')) continue;
    const was = beside?.id === now.id ? beside : (byId(before.activities).get(now.id) ?? wholeIfNew(now));
    if (!was) continue;
    const isOfUnits = now.pctType === 'units';
    let settled = now;
    // Units are booked or taken back with the last and the first of the work too.
    if (now.status === 'in-progress' || (isOfUnits && now.status !== was.status)) {
      const patch = isOfUnits ? unitsProgress(before, after, was, now, booked) : ownProgress(was, now);
      settled = withPatch(now, patch);
      if (settled !== now) changed.set(place, settled);
    }
    bookWork(before, after, begun, was, settled, booked);
  }
  if (changed.size + booked.size === 0) return after;
  return {
    ...after,
    activities: after.activities.map((one, place) => changed.get(place) ?? one),
    assignments: booked.size === 0 ? after.assignments : after.assignments.map((one) => booked.get(one.id) ?? one),
  };
}

/** A new activity to which nobody gave a percentage, with all still to do. */
function wholeIfNew(activity: Activity): Activity | undefined {
  const { percentComplete, originalDurationHours } = activity;
  return percentComplete === 0 ? { ...activity, remainingDurationHours: originalDurationHours } : undefined;
}

const percentType = ({ pctType }: Activity): PercentType => pctType ?? 'duration';

/** What of an edit the other one goes by: the percentage or what is left. Null where the edit is about neither. */
function decisiveOf(was: Activity, now: Activity, hasOtherRest: boolean): 'percent' | 'rest' | null {
  if (!hasOtherRest && now.percentComplete !== was.percentComplete) return 'percent';
  return hasOtherRest || now.status !== was.status || percentType(now) !== percentType(was) ? 'rest' : null;
}

/** What an edit changes besides in an activity whose progress does not go by its units. */
function ownProgress(was: Activity, now: Activity): ActivityPatch {
  const { originalDurationHours: hours, physicalPercent, percentComplete } = now;
  const hasOtherHours = !haveSame(['originalDurationHours', 'remainingDurationHours'], [was], [now]);
  const decisive = decisiveOf(was, now, hasOtherHours);
  if (now.pctType === 'physical') {
    // Steps may have come far before the work itself was recorded.
    const isNew =
      was.pctType !== 'physical' || (was.status === 'not-started' && percentComplete === was.percentComplete);
    return isNew && decisive === 'rest' ? { percentComplete: physicalPercent ?? percentComplete } : {};
  }
  if (decisive === 'percent') return hours ? { remainingDurationHours: leftAfter(hours, percentComplete) } : {};
  return decisive === 'rest' ? { ...physicalSoFar(was), percentComplete: percentByDuration(now) } : {};
}

const workFields = ['actualQty', 'remainingQty', 'actualCost', 'remainingCost'] as const;

/**
 * Books on the assignments of an activity, materials among them, what is done of it. Before it is complete, that is so for
 * work that goes by its duration, and only as far as nobody has given other actuals.
 */
function bookWork(
  before: Schedule,
  after: Schedule,
  begun: Schedule,
  was: Activity,
  now: Activity,
  booked: Map<string, Assignment>,
): void {
  const [from, to] = [percentDone(was), percentDone(now)];
  const isWhole = (now.status === 'complete') !== (was.status === 'complete');
  if (!isWhole && (from === to || percentType(now) !== 'duration')) return;
  const known = byId(before.assignments);
  const atFirst = findActivity(begun.activities, now.id) ?? was;
  for (const one of assignmentsOf(after, now.id)) {
    const earlier = known.get(one.id);
    // What the edit itself says of an assignment holds.
    if (!earlier || !haveSame(workFields, [earlier], [one])) continue;
    const first = byId(begun.assignments).get(one.id) ?? one;
    if (isWhole || goesAlong(begun, atFirst, first)) booked.set(one.id, doneTo(to, one, after));
  }
}

function percentDone({ status, percentComplete }: Activity): number {
  if (status === 'in-progress') return percentComplete;
  return status === 'complete' ? 100 : 0;
}

/**
 * Whether the actuals of an assignment are those of its activity's duration, or there are none. Work that somebody planned by
 * period stays as it was planned.
 */
function goesAlong(schedule: Schedule, activity: Activity, assignment: Assignment): boolean {
  const { actualQty, remainingQty, actualCost, remainingCost, buckets } = assignment;
  const { originalDurationHours, remainingDurationHours } = activity;
  // Files may round the percentage to a whole one, but not what is left.
  const shareLeft = (remainingDurationHours ?? Number.NaN) / (originalDurationHours ?? Number.NaN);
  const isPart = (actual: number, remaining: number) => {
    const whole = actual + remaining;
    const left = [leftAfter(whole, percentDone(activity)), whole * shareLeft];
    return actual === 0 || left.some((one) => isNear(one, remaining));
  };
  if (buckets || !isPart(actualQty, remainingQty)) return false;
  // What is still to come may have another price.
  return isPart(actualCost, remainingCost) || isNear(actualCost, actualQty * currentPrice(schedule, assignment));
}

const isNear = (one: number, other: number) => Math.abs(one - other) <= 0.01;

/** The same where it does: the assignments take over a percentage that was typed, or make one. */
function unitsProgress(
  before: Schedule,
  after: Schedule,
  was: Activity,
  now: Activity,
  booked: Map<string, Assignment>,
): ActivityPatch {
  const work = workOn(after, now.id);
  const decisive = decisiveOf(was, now, !haveSame(['actualQty', 'remainingQty'], workOn(before, now.id), work));
  if (decisive === 'percent') for (const one of work) booked.set(one.id, doneTo(now.percentComplete, one, after));
  if (decisive !== 'rest' || now.status !== 'in-progress') return {};
  const [actual, remaining] = [sum(work.map(({ actualQty }) => actualQty)), sum(work.map((one) => one.remainingQty))];
  return { ...physicalSoFar(was), ...(actual + remaining > 0 && { percentComplete: unitsPercent(actual, remaining) }) };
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

/**
 * An assignment of whose units and costs a percentage is done; together they stay what they were. Costs that nobody has
 * worked out yet follow the price.
 */
function doneTo(percent: number, assignment: Assignment, schedule: Schedule): Assignment {
  const units = assignment.actualQty + assignment.remainingQty;
  const left = leftAfter(units, percent);
  const booked = withQuantity(
    schedule,
    withQuantity(schedule, assignment, 'actual', roundTo(units - left, 6)),
    'remaining',
    left,
  );
  const cost = assignment.actualCost + assignment.remainingCost;
  if (cost === 0) return booked;
  const remainingCost = roundTo(leftAfter(cost, percent), 2);
  return { ...booked, actualCost: roundTo(cost - remainingCost, 2), remainingCost };
}
