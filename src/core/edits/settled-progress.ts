import { haveSame } from '../../basics/unchanged';
import { withWorkPaidByDay } from '../cost/costs-by-date';
import type { Activity, ActivityPatch, PercentType } from '../schedule/activity';
import { byId, placeOfAssignment } from '../schedule/lookups';
import { durationPercent, leftAfter, percentByDuration, percentByUnits } from '../schedule/percent-complete';
import type { Assignment } from '../schedule/resources';
import type { Schedule } from '../schedule/schedule';
import { workOn } from '../schedule/work-units';
import { bookUses, bookWork, type Edit, hasOtherHours } from './booked-work';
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
  const isTyped = begun !== before && !entersCosts(before.assignments, after.assignments);
  if (changed.size + booked.size === 0) return withWorkPaidByDay(begun, after, isTyped);
  const activities = [...after.activities];
  for (const [place, one] of changed) activities[place] = one;
  const assignments = withBooked(after.assignments, booked);
  return withWorkPaidByDay(begun, { ...after, activities, assignments }, isTyped);
}

/** Whether an edit says itself what the same work costs. */
function entersCosts(before: readonly Assignment[], after: readonly Assignment[]): boolean {
  return after.some((one, place) => {
    const was = before[place];
    if (one === was || one.id !== was?.id || !haveSame(['actualQty', 'remainingQty'], [was], [one])) return false;
    return !haveSame(['actualCost', 'remainingCost'], [was], [one]);
  });
}

/** The assignments with what was booked on some of them. Of those that go, nothing is left. */
function withBooked(assignments: Assignment[], booked: Edit['booked']): Assignment[] {
  if (booked.size === 0) return assignments;
  const next: (Assignment | [])[] = [...assignments];
  for (const [id, one] of booked) next[placeOfAssignment(assignments, id)!] = one;
  return next.filter((one) => 'id' in one);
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

/** What of an edit the other one goes by: the percentage or what is left. Null where the edit is about neither. */
function decisiveOf(was: Activity, now: Activity, hasOtherRest: boolean): 'percent' | 'rest' | null {
  if (!hasOtherRest && now.percentComplete !== was.percentComplete) return 'percent';
  return hasOtherRest || now.status !== was.status || percentType(now) !== percentType(was) ? 'rest' : null;
}

/** An edited activity whose progress does not go by its units. */
function settledByItself(edit: Edit, was: Activity, now: Activity): Activity {
  const settled = now.status === 'in-progress' ? withPatch(now, ownProgress(was, now)) : now;
  if (onlyBegins(was, now)) bookUses(edit, now);
  else bookWork(edit, was, settled);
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
  if (onlyBegins(was, now)) bookUses(edit, now);
  else bookWork(edit, was, now, isTyped ? work : []);
  if (isTyped || now.status !== 'in-progress') return now;
  if (!decisiveOf(was, now, hasOtherUnits || hasOtherHours(was, now))) return now;
  const units = work.flatMap((one) => booked.get(one.id) ?? one);
  return withPatch(now, { ...physicalSoFar(was), percentComplete: percentByUnits(now, units) });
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

/** Whether all that an edit says is that work has begun. That does none of it, even where less is left than planned. */
function onlyBegins(was: Activity, now: Activity): boolean {
  const begins = was.status === 'not-started' && now.status === 'in-progress';
  return begins && now.percentComplete === was.percentComplete && !hasOtherHours(was, now);
}
