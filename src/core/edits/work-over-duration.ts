import { withList, withSettings } from '../../basics/unchanged';
import { withWork } from '../cost/assignment-costs';
import { type Activity, durationTypeOf, isMilestone, isSummaryLike } from '../schedule/activity';
import { findActivity, findAssignment } from '../schedule/lookups';
import type { Assignment } from '../schedule/resources';
import type { Schedule } from '../schedule/schedule';
import { isWork, withOwnUnits, workOver } from '../schedule/work-units';

/**
 * An edited project in which the work on an activity that has not begun follows its new duration, where its type keeps the
 * units per time. What the edit itself says of that work holds. What is typed key by key is one edit, and began with another
 * project than the one before the last key.
 */
export function withWorkOverDuration(before: Schedule, after: Schedule, begun = before): Schedule {
  if (before.activities === after.activities) return after;
  const lasting = new Map<string, [previous: number, hours: number]>();
  for (const [place, now] of after.activities.entries()) {
    const beside = before.activities[place];
    if (now === beside || !keepsUnitsPerTime(now)) continue;
    const was = beside?.id === now.id ? beside : findActivity(before.activities, now.id);
    if (!was || was.originalDurationHours === now.originalDurationHours || !keepsUnitsPerTime(was)) continue;
    const first = findActivity(begun.activities, now.id) ?? was;
    lasting.set(now.id, [first.originalDurationHours ?? 0, now.originalDurationHours ?? 0]);
  }
  if (lasting.size === 0) return after;
  const assignments = after.assignments.map((one) => {
    const hours = lasting.get(one.activityId);
    if (!hours || findAssignment(before.assignments, one.id) !== one || !isWork(after, one)) return one;
    return withWorkOver(after, findAssignment(begun.assignments, one.id) ?? one, ...hours);
  });
  return withList(after, 'assignments', assignments);
}

/** An assignment whose work follows the duration of its activity, at the same units. */
export function withWorkOver(
  schedule: Schedule,
  assignment: Assignment,
  previousHours: number,
  hours: number,
): Assignment {
  const work = workOver(assignment, previousHours, hours);
  if (Math.abs(work - assignment.budgetQty) < 0.01) return assignment;
  // Until both have changed, the work and the duration do not tell how many there are; without any time, they never do.
  const changed = withWork(schedule, withOwnUnits(assignment, previousHours), work);
  return hours > 0 ? withSettings(changed, { units: assignment.units }) : changed;
}

function keepsUnitsPerTime(activity: Activity): boolean {
  const isOpen = activity.status === 'not-started' && !isMilestone(activity) && !isSummaryLike(activity);
  return isOpen && durationTypeOf(activity).endsWith('-time');
}
