import type { Activity } from '../schedule/activity';
import { sameJson, withList } from '../schedule/same-items';
import type { Schedule } from '../schedule/schedule';

/** New values for some fields of an activity; undefined removes an optional one. */
export type ActivityPatch = { [Field in keyof Activity]?: Activity[Field] | undefined };

/** The activity with a patch laid over it; the very same one when nothing differs. */
export function withPatch(activity: Activity, patch: ActivityPatch): Activity {
  const fields = Object.keys(patch) as (keyof Activity)[];
  if (fields.every((field) => sameJson(patch[field], activity[field]))) return activity;
  const changed: ActivityPatch = { ...activity, ...patch };
  for (const field of fields) if (changed[field] === undefined) delete changed[field];
  return changed as Activity;
}

/** The schedule with each activity replaced by what the change makes of it. */
export function mapActivities(schedule: Schedule, change: (activity: Activity) => Activity): Schedule {
  return withList(schedule, 'activities', schedule.activities.map(change));
}
