import { withList } from '../../basics/unchanged';
import { plannedFinish } from '../engine/planned-dates';
import { hoursToDo, isScheduledByHand } from '../schedule/activity';
import { findActivity } from '../schedule/lookups';
import type { Schedule } from '../schedule/schedule';
import { withPatch } from './change-activities';

/**
 * An edited project in which work that is scheduled by hand lasts as long as it was told to. No run moves its finish, so a
 * duration that came without one would be lost.
 */
export function withManualFinishes(before: Schedule, after: Schedule): Schedule {
  if (before.activities === after.activities) return after;
  const activities = after.activities.map((now, place) => {
    if (now === before.activities[place] || !isScheduledByHand(now)) return now;
    const was = findActivity(before.activities, now.id);
    if (!was || was.finish !== now.finish) return now;
    // Work that had begun may have been put off by a run.
    if (hoursToDo(was) === hoursToDo(now) && was.status === now.status) return now;
    return withPatch(now, { finish: plannedFinish(after, now) });
  });
  return withList(after, 'activities', activities);
}
