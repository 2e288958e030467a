import { sameJson, withList } from '../../basics/unchanged';
import type { Activity, ActivityPatch } from '../schedule/activity';
import { placeOfActivity } from '../schedule/lookups';
import type { Schedule } from '../schedule/schedule';

/**
 * The activity with a patch laid over it; the very same one when nothing differs. Under another WBS node, its place among
 * the rows no longer counts.
 */
export function withPatch(activity: Activity, patch: ActivityPatch): Activity {
  const fields = Object.keys(patch) as (keyof Activity)[];
  if (fields.every((field) => sameJson(patch[field], activity[field]))) return activity;
  const changed: Record<string, unknown> = { ...activity };
  const removed = new Set<string>();
  for (const field of fields) {
    if (patch[field] !== undefined) changed[field] = patch[field];
    else if (field in activity) removed.add(field);
  }
  if (activity.seq !== undefined && changed.wbsId !== activity.wbsId && !fields.includes('seq')) removed.add('seq');
  // Deleting fields would make the record slow to work with.
  const whole =
    removed.size === 0 ? changed : Object.fromEntries(Object.entries(changed).filter(([f]) => !removed.has(f)));
  return whole as unknown as Activity;
}

/** The schedule with a patch laid over one of its activities; the very same one when that changes nothing. */
export function patchActivity(schedule: Schedule, id: string, patch: ActivityPatch): Schedule {
  const { activities } = schedule;
  const place = placeOfActivity(activities, id);
  if (place === undefined) return schedule;
  const changed = withPatch(activities[place], patch);
  return changed === activities[place] ? schedule : { ...schedule, activities: activities.with(place, changed) };
}

/** The schedule with each activity replaced by what the change makes of it. */
export function mapActivities(schedule: Schedule, change: (activity: Activity) => Activity): Schedule {
  return withList(schedule, 'activities', schedule.activities.map(change));
}
