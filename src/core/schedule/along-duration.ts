import { clamp, roundTo } from '../../basics/numbers';
import { type Activity, hoursToDo } from './activity';
import { durationPercent, leftAfter } from './percent-complete';
import type { Assignment, DoneBefore } from './resources';

/*
 * Units, costs and physical percentages go along with the duration of their activity until somebody enters something else:
 * of each, the same share is done.
 */

/** What is done of something and what is left, and what had been done when it came to go along with the duration. */
export interface Amount {
  done: number;
  left: number;
  before?: { hours: number; done: number } | undefined;
}

export function unitsOf({ actualQty, remainingQty, doneBefore }: Assignment): Amount {
  const before = doneBefore && { hours: doneBefore.hours, done: doneBefore.qty };
  return { done: actualQty, left: remainingQty, before };
}

export function costOf({ actualCost, remainingCost, doneBefore }: Assignment): Amount {
  const before = doneBefore && { hours: doneBefore.hours, done: doneBefore.cost };
  return { done: actualCost, left: remainingCost, before };
}

/** What has been done by now on an assignment that goes along with the duration from here on. */
export function doneSoFar(
  activity: Activity,
  { actualQty: qty, actualCost: cost }: Pick<Assignment, 'actualQty' | 'actualCost'>,
): DoneBefore {
  return { hours: hoursSoFar(activity), qty, cost };
}

/** The hours of its duration that an activity has behind it: less than none where more is left than it was to take. */
export function hoursSoFar(activity: Activity): number {
  return activity.status === 'not-started' ? 0 : (activity.originalDurationHours ?? 0) - hoursToDo(activity);
}

/** An assignment of somebody at work that from now on goes along with what is left of its activity. */
export function fromNowOn(activity: Activity, assignment: Assignment): Assignment {
  const { doneBefore: _, takenOff, ...rest } = assignment;
  const hasRest = assignment.remainingQty !== 0 || assignment.remainingCost !== 0;
  const doneBefore = doneSoFar(activity, rest);
  return hasRest && doneBefore.hours !== 0 ? { ...rest, doneBefore } : rest;
}

/** Whether somebody has come to an activity that was under way, or had at least begun. */
export function hasJoined({ doneBefore, workMarks }: Assignment): boolean {
  return workMarks?.[0]?.qty === 0 || (doneBefore !== undefined && doneBefore.hours !== 0 && doneBefore.qty === 0);
}

/** What would be left of an amount, of which some is done by now, if it went along with the duration of its activity. */
export function leftAlong(activity: Activity, { done, left, before }: Amount): number {
  const { status, originalDurationHours, percentComplete } = activity;
  const whole = done + left;
  if (status !== 'in-progress') return status === 'complete' ? 0 : whole;
  const hours = (originalDurationHours ?? 0) - (before?.hours ?? 0);
  const since = whole - (before?.done ?? 0);
  const undone = hoursToDo(activity) - hours;
  // Of what had been done by then, a part is not done after all. Whoever left the work then has nothing to do with that.
  if (before && before.hours > 0 && undone > 0 && since !== 0) {
    return roundTo(since + before.done * Math.min(1, undone / before.hours), 6);
  }
  // Without a duration, only the percentage tells anything.
  const share = hours > 0 ? clamp(hoursToDo(activity) / hours, 0, 1) : 1 - percentComplete / 100;
  return roundTo(since * share, 6);
}

/**
 * Whether an amount has gone along with the duration of its activity so far, or nothing has been done of it yet. If so,
 * nobody has entered anything else, and it goes on doing so.
 */
export function goesAlong(activity: Activity, amount: Amount): boolean {
  const { done, left, before } = amount;
  if (isNear(done, before?.done ?? 0) || isNear(left, leftAlong(activity, amount))) return true;
  // Files may round the percentage to a whole one, and the units with it, but not what is left.
  const { status, pctType = 'duration', percentComplete } = activity;
  const isByPercent = !before && status === 'in-progress' && pctType === 'duration';
  return isByPercent && isNear(left, leftAfter(done + left, percentComplete));
}

/** The same of an assignment. Costs go with their units, whatever these cost. */
export function hasGoneAlong(activity: Activity, assignment: Assignment): boolean {
  if (assignment.buckets) return hasFollowedPlan(activity, assignment);
  return goesAlong(activity, isSum(assignment) ? costOf(assignment) : unitsOf(assignment));
}

/** The same of one that is planned by period: nothing else has been entered since its plan was made, or last gone by. */
function hasFollowedPlan(activity: Activity, assignment: Assignment): boolean {
  const { doneBefore } = assignment;
  // Plans of earlier builds do not say what had been done.
  if (!doneBefore) return goesAlong(activity, unitsOf(assignment));
  const { qty, hours } = doneSoFar(activity, assignment);
  return isNear(qty, doneBefore.qty) && isNear(hours, doneBefore.hours);
}

/** Whether an assignment is a sum of money without any units. */
export function isSum({ actualQty, remainingQty }: Assignment): boolean {
  return actualQty + remainingQty === 0;
}

/** The same of a physical percentage: neither steps tell it nor has anybody measured another. */
export function isEstimated(activity: Activity): boolean {
  const { pctType, percentComplete, steps } = activity;
  if (pctType !== 'physical' || steps?.length) return false;
  // Files may know only whole ones.
  const isRounded = percentComplete === Math.round(durationPercent(activity));
  return isRounded || goesAlong(activity, { done: percentComplete, left: 100 - percentComplete });
}

const isNear = (one: number, other: number) => Math.abs(one - other) <= 0.01;
