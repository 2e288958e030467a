import { roundTo } from '../../basics/numbers';
import { withList, withSettings } from '../../basics/unchanged';
import { withWork } from '../cost/assignment-costs';
import { besideUse } from '../cost/cost-of-use';
import { type Activity, durationTypeOf, hoursDone, isMilestone, isSummaryLike } from '../schedule/activity';
import { doneSoFar } from '../schedule/along-duration';
import { findActivity, findAssignment } from '../schedule/lookups';
import type { Assignment } from '../schedule/resources';
import type { Schedule } from '../schedule/schedule';
import { isWork, shareOfWork, withOwnUnits, workOver } from '../schedule/work-units';
import { mapActivities } from './change-activities';

/**
 * A project after an edit or a run, in which the work on an activity that has not begun follows its new duration, where its type
 * keeps the units per time. What an edit itself says of that work holds. What is typed key by key is one edit, and began with
 * another project than the one before the last key.
 */
export function withWorkOverDuration(before: Schedule, after: Schedule, begun = before): Schedule {
  const lasting = new Map<string, [first: Activity, hours: number]>();
  for (const [was, now] of withOtherDurations(before, after)) {
    if (!keepsUnitsPerTime(now)) continue;
    lasting.set(now.id, [findActivity(begun.activities, now.id) ?? was, now.originalDurationHours ?? 0]);
  }
  if (lasting.size === 0) return after;
  const assignments = after.assignments.map((one) => {
    const [activity, hours = 0] = lasting.get(one.activityId) ?? [];
    if (!activity || findAssignment(before.assignments, one.id) !== one) return one;
    const first = findAssignment(begun.assignments, one.id) ?? one;
    if (isSummaryLike(activity)) return withWorkSpanned(after, first, activity, hours);
    return isWork(after, one) ? withWorkOver(after, first, activity.originalDurationHours ?? 0, hours) : one;
  });
  return withList(after, 'assignments', assignments);
}

/**
 * An edit that gives activities another duration and tells progress of them too, as two edits: what has been done is a part of the
 * work that goes with the new duration. Null for any other edit.
 */
export function durationsFirst(before: Schedule, after: Schedule): { planned: Schedule; told: Schedule } | null {
  const lasting = new Map<string, number | null>();
  for (const [, now] of withOtherDurations(before, after))
    if (now.status !== 'not-started') lasting.set(now.id, now.originalDurationHours);
  if (lasting.size === 0) return null;
  const lengthened = mapActivities(before, (activity) => {
    const hours = lasting.get(activity.id);
    return hours === undefined
      ? activity
      : { ...activity, originalDurationHours: hours, remainingDurationHours: hours };
  });
  const planned = withWorkOverDuration(before, lengthened);
  const assignments = after.assignments.map((one) => {
    const isAsBefore = findAssignment(before.assignments, one.id) === one;
    return isAsBefore ? findAssignment(planned.assignments, one.id)! : one;
  });
  return { planned, told: withList(after, 'assignments', assignments) };
}

/** The activities that had not begun and have another duration than before, as far as their work follows it. */
function* withOtherDurations(before: Schedule, after: Schedule): Generator<[was: Activity, now: Activity]> {
  if (before.activities === after.activities) return;
  for (const [place, now] of after.activities.entries()) {
    const beside = before.activities[place];
    if (now === beside) continue;
    const was = beside?.id === now.id ? beside : findActivity(before.activities, now.id);
    if (was && was.originalDurationHours !== now.originalDurationHours && keepsUnitsPerTime(was)) yield [was, now];
  }
}

/** What a level of effort needs over other hours. Materials are used there as time goes by, too. Without any time, its work stays. */
function withWorkSpanned(schedule: Schedule, assignment: Assignment, effort: Activity, hours: number): Assignment {
  if (isTypedAhead(schedule, assignment, effort)) return assignment;
  const previousHours = effort.originalDurationHours ?? 0;
  return hours > 0
    ? withWorkOver(schedule, assignment, previousHours, hours)
    : withShareKept(schedule, assignment, previousHours);
}

/**
 * Whether the work on a level of effort was typed before any run has given that its time. Then it is what is needed in all, as
 * the duration until then tells nothing.
 */
export function isTypedAhead(schedule: Schedule, assignment: Assignment, effort: Activity): boolean {
  const { units, budgetQty } = assignment;
  const hours = effort.originalDurationHours ?? 0;
  const hadTime = (effort.start !== effort.finish && !effort.unspanned) || hoursDone(effort) > 0;
  // Units are kept where a run has left it no time.
  if (hadTime || (hours === 0 && units !== undefined)) return false;
  return !isWork(schedule, assignment) || Math.abs(budgetQty - (units ?? 1) * hours) > 0.01;
}

/**
 * An assignment of which nothing counts as done any more. The budget of a level of effort stayed while runs moved its end, so
 * whoever was to work at one pace all the time needs as much as that comes to.
 */
export function withBudgetOfSpan(effort: Activity, assignment: Assignment): Assignment {
  const { actualQty, remainingQty, budgetQty, budgetCost } = assignment;
  const hours = effort.originalDurationHours ?? 0;
  const done = assignment.doneBefore ?? doneSoFar(effort, assignment);
  if (!isSummaryLike(effort) || !durationTypeOf(effort).endsWith('-time') || !done.hours || !hours) return assignment;
  const need = actualQty + remainingQty;
  // One that ended early was still planned for its duration.
  if (effort.status === 'complete' && need < budgetQty) return assignment;
  const isAtOnePace = Math.abs((done.qty * hours) / done.hours - need) < 0.01;
  if (!isAtOnePace || need === budgetQty || budgetQty === 0) return assignment;
  return { ...assignment, budgetQty: need, budgetCost: roundTo((budgetCost * need) / budgetQty, 2) };
}

/** An assignment whose work keeps its share of the duration of its activity. */
export function withWorkOver(
  schedule: Schedule,
  assignment: Assignment,
  previousHours: number,
  hours: number,
): Assignment {
  const work = workOver(assignment, previousHours, hours);
  if (Math.abs(work - assignment.budgetQty) < 0.01) return assignment;
  if (hours <= 0) return withWork(schedule, withShareKept(schedule, assignment, previousHours), work);
  // Until both have changed, the work and the duration do not tell how many there are.
  const changed = withWork(schedule, withOwnUnits(assignment, previousHours), work);
  return withSettings(changed, { units: assignment.units });
}

/** An assignment whose units tell the share of each hour that its work has taken, as its activity has no time any more. */
function withShareKept(schedule: Schedule, assignment: Assignment, previousHours: number): Assignment {
  const own = withOwnUnits(assignment, previousHours);
  const units = shareOfWork(own, previousHours);
  return own.budgetQty === 0 ? own : besideUse(schedule, own, (one) => ({ ...one, units }));
}

function keepsUnitsPerTime(activity: Activity): boolean {
  const isOpen = activity.status === 'not-started' && !isMilestone(activity);
  return isOpen && durationTypeOf(activity).endsWith('-time');
}
