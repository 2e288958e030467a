import { withList } from '../../basics/unchanged';
import { hoursToDo } from '../schedule/activity';
import { hasGoneAlong } from '../schedule/along-duration';
import { isPaceInForce } from '../schedule/driving-work';
import { byId, findActivity } from '../schedule/lookups';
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
  const follow = (one: Assignment, place: number) => {
    const beside = before.assignments[place];
    if (one === beside || one.remainingPerHour === undefined) return;
    const old = beside?.id === one.id ? beside : byId(before.assignments).get(one.id);
    if (!old || old.remainingQty === one.remainingQty) return;
    const was = findActivity(before.activities, one.activityId);
    const now = findActivity(after.activities, one.activityId);
    if (!was || !now || hoursToDo(was) !== hoursToDo(now)) return;
    const duration = durationAtPace(after, now);
    if (duration !== null) hours.set(now.id, duration);
  };
  if (before.assignments !== after.assignments) after.assignments.forEach(follow);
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
