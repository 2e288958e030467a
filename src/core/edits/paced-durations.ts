import { withList } from '../../basics/unchanged';
import { hoursToDo } from '../schedule/activity';
import { hasGoneAlong } from '../schedule/along-duration';
import { isPaceInForce } from '../schedule/driving-work';
import { findActivity, placeOfAssignment, stateFinder } from '../schedule/lookups';
import type { Assignment } from '../schedule/resources';
import { durationAtPace } from '../schedule/rest';
import type { Schedule } from '../schedule/schedule';
import { mapActivities, withPatch } from './change-activities';

/**
 * An edited project in which the duration of resource-dependent activities follows other remaining units, as far as these
 * set their dates. A duration that comes with the same edit holds.
 */
export function withPacedDurations(before: Schedule, after: Schedule): Schedule {
  const hours = new Map<string, number>();
  for (const [old, one] of changedAssignments(before.assignments, after.assignments)) {
    if (one.remainingPerHour === undefined || old.remainingQty === one.remainingQty) continue;
    const was = findActivity(before.activities, one.activityId);
    const now = findActivity(after.activities, one.activityId);
    if (!was || !now || hoursToDo(was) !== hoursToDo(now)) continue;
    const duration = durationAtPace(after, now);
    if (duration !== null) hours.set(now.id, duration);
  }
  if (hours.size === 0) return after;

  const lasting = mapActivities(after, (activity) => {
    const remainingDurationHours = hours.get(activity.id);
    if (remainingDurationHours === undefined) return activity;
    const isFresh = activity.status === 'not-started';
    return withPatch(activity, {
      remainingDurationHours,
      ...(isFresh && { originalDurationHours: remainingDurationHours }),
    });
  });
  const paced = after.assignments.map((one) => {
    const pacedDurationHours = one.remainingPerHour === undefined ? undefined : hours.get(one.activityId);
    return pacedDurationHours === undefined ? one : { ...one, pacedDurationHours };
  });
  return withList(lasting, 'assignments', paced);
}

/** The assignments that an edit has changed, before and after it. */
function* changedAssignments(before: readonly Assignment[], after: readonly Assignment[]) {
  if (before === after) return;
  const stateBefore = stateFinder(before, placeOfAssignment);
  for (const now of after) {
    const was = stateBefore(now);
    // With every key, nearly all are the very same.
    if (was && was !== now) yield [was, now] as const;
  }
}

/** A project whose work has gone as planned. Units that go along with the duration keep the pace that sets its dates. */
export function withPacesKept(before: Schedule, after: Schedule): Schedule {
  const assignments = after.assignments.map((one) => {
    if (one.pacedDurationHours === undefined) return one;
    const was = findActivity(before.activities, one.activityId);
    const now = findActivity(after.activities, one.activityId);
    if (!was || !now || was === now || !isPaceInForce(one, hoursToDo(was)) || !hasGoneAlong(was, one)) return one;
    return { ...one, pacedDurationHours: hoursToDo(now) };
  });
  return withList(after, 'assignments', assignments);
}
