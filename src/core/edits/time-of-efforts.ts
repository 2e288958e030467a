import { roundTo } from '../../basics/numbers';
import { withSettings } from '../../basics/unchanged';
import { workHoursBetween } from '../calendar/work-time';
import { currentPrice, withPricedUnits } from '../cost/assignment-costs';
import { type Activity, durationTypeOf, isSummaryLike } from '../schedule/activity';
import { doneSoFar, hasGoneAlong, isSum } from '../schedule/along-duration';
import { activityCalendar } from '../schedule/lookups';
import { type Assignment, hasLeft, withoutBuckets } from '../schedule/resources';
import type { Schedule } from '../schedule/schedule';
import { unitsOver } from '../schedule/work-units';
import { isTypedAhead } from './work-over-duration';

/*
 * Levels of effort and WBS summaries last as long as other work does, which runs find out. Whoever works there does so all the
 * time, so he needs as many hours as it lasts, and has done as many as have passed.
 */

/** Whether an activity is under way that runs stretch, so that they say how much of it is done. */
export function isStretched(activity: Activity): boolean {
  return isSummaryLike(activity) && activity.status === 'in-progress';
}

/** Whether an activity has a time from one date to another. */
export function hasSpan({ start, finish }: Activity): boolean {
  return start !== null && finish !== null && start !== finish;
}

/** Whether a level of effort is complete, but was so at other times than before. */
export function isDoneAtOtherTimes(was: Activity, now: Activity): boolean {
  const isOther = was.actualStart !== now.actualStart || was.actualFinish !== now.actualFinish;
  return isOther && isSummaryLike(now) && was.status === 'complete' && now.status === 'complete';
}

/** An assignment on a complete level of effort that remembers to have been booked for all of its time, at one pace. */
export function ofTimeSpanned(schedule: Schedule, effort: Activity, assignment: Assignment): Assignment {
  return assignment.doneBefore ? assignment : heldUntilRun(schedule, effort, assignment);
}

/** Whether it was, and nobody has entered anything else since: then it takes other hours once the dates are corrected. */
export function isOfTimeSpanned(schedule: Schedule, effort: Activity, assignment: Assignment): boolean {
  return assignment.doneBefore?.qty === assignment.actualQty && needsTime(schedule, effort, assignment);
}

/** Whether an assignment needs more where its level of effort lasts longer: neither a sum nor a quantity was given for the whole. */
export function needsTime(schedule: Schedule, effort: Activity, assignment: Assignment): boolean {
  const isFixed = !durationTypeOf(effort).endsWith('-time') || isSum(assignment) || hasLeft(assignment);
  return isSummaryLike(effort) && !isFixed && !isTypedAhead(schedule, assignment, effort);
}

/**
 * An activity with the duration by which an assignment has gone along with it. Files keep that of a level of effort as it was
 * planned, however long it lasts by now, and then its dates tell it.
 */
export function asSpanned(schedule: Schedule, activity: Activity, assignment: Assignment): Activity {
  if (!isStretched(activity) || !hasSpan(activity) || hasGoneAlong(activity, assignment)) return activity;
  const spanned = { ...activity, originalDurationHours: hoursBetweenDates(schedule, activity) };
  return hasGoneAlong(spanned, assignment) ? spanned : activity;
}

/**
 * An assignment on a level of effort with the part for the hours by which that lasts longer or shorter than before. What people
 * have entered says nothing of its duration, so there only its end tells them.
 */
export function withTimeSpanned(schedule: Schedule, was: Activity, now: Activity, assignment: Assignment): Assignment {
  if (!needsTime(schedule, was, assignment) || !isSummaryLike(now)) return assignment;
  const { actualQty, remainingQty, remainingCost, doneBefore } = assignment;
  // More may have been recorded than it lasts by now.
  const lasted = Math.max(hoursSpanned(schedule, was), doneBefore?.hours ?? 0);
  const isEntered = hasSpan(was) && hasSpan(now) && !hasGoneAlong(was, assignment);
  const hours = isEntered
    ? workHoursBetween(activityCalendar(schedule, now), was.finish!, now.finish!)
    : hoursSpanned(schedule, now) - lasted;
  // Once all time is over, what has been done in it tells how much an hour needs.
  const isOver = doneBefore?.hours === lasted;
  const whole = { ...assignment, budgetQty: actualQty + remainingQty };
  const perHour = unitsOver(isOver ? withSettings(whole, { doneBefore: undefined }) : whole, lasted);
  const left = roundTo(remainingQty + perHour * hours, 6);
  if (Math.abs(left - remainingQty) < 0.01) return assignment;
  // Hours that it does not need after all were part of what is planned.
  const price =
    left < remainingQty && remainingQty > 0 ? remainingCost / remainingQty : currentPrice(schedule, assignment);
  const cost = Math.max(0, roundTo(remainingCost + (left - remainingQty) * price, 2));
  const next = withoutBuckets({ ...assignment, remainingQty: Math.max(0, left), remainingCost: left > 0 ? cost : 0 });
  if (left >= 0 || isEntered) return next;
  // It has ended before the date up to which its work was recorded.
  const done = Math.max(0, roundTo(actualQty + left, 6));
  const ended = withPricedUnits(schedule, next, 'actual', done);
  return doneBefore && doneBefore.qty > done ? withSettings(ended, { doneBefore: undefined }) : ended;
}

/** An assignment whose work went on until now, whatever duration its level of effort is given before the next run. */
export function heldUntilRun(schedule: Schedule, effort: Activity, assignment: Assignment): Assignment {
  const done = doneSoFar(effort, assignment);
  if (assignment.doneBefore?.qty === done.qty) return assignment;
  const hours = effort.status === 'complete' ? hoursSpanned(schedule, effort) : done.hours;
  return { ...assignment, doneBefore: { ...done, hours } };
}

/** The working hours that a level of effort lasts. Once it is complete, its dates tell them, and no longer its duration. */
function hoursSpanned(schedule: Schedule, activity: Activity): number {
  return activity.status === 'complete' ? hoursBetweenDates(schedule, activity) : (activity.originalDurationHours ?? 0);
}

function hoursBetweenDates(schedule: Schedule, activity: Activity): number {
  const { start, finish } = activity;
  return start === null || finish === null ? 0 : workHoursBetween(activityCalendar(schedule, activity), start, finish);
}
