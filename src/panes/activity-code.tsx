import { inactiveNote } from '../core/schedule/counted';
import { findActivity } from '../core/schedule/lookups';
import { projectStore } from '../state/project-store';

interface ActivityCodeProps {
  id: string;
  /** Stands in for the Activity ID of one that is gone. */
  missing?: string;
}

/** The Activity ID of an activity, struck out while that is inactive. */
export function ActivityCode({ id, missing = '?' }: ActivityCodeProps) {
  const activity = projectStore.useValue(({ schedule }) => schedule && findActivity(schedule.activities, id));
  if (!activity) return missing;
  return activity.inactive ? <s title={inactiveNote(activity)}>{activity.code}</s> : activity.code;
}
