import { withFields } from '../../basics/unchanged';
import { type Activity, isMilestone } from '../schedule/activity';
import { linksInto } from '../schedule/activity-records';
import { findActivity, isFromP6 } from '../schedule/lookups';
import { ownProject } from '../schedule/own-project';
import type { Schedule } from '../schedule/schedule';
import { mapActivities } from './change-activities';

/**
 * An edited project in which milestones are reached as the work before them ends, on Friday at 17:00, and not when the next
 * work begins. It is about those whose links or type the edit has changed. P6 leaves the choice to the planner.
 */
export function withEndMilestones(before: Schedule, after: Schedule): Schedule {
  const touched = new Set(changedLinks(before, after).map(({ successorId }) => successorId));
  for (const [place, now] of after.activities.entries()) {
    if (now === before.activities[place] || !isMilestone(now)) continue;
    if (findActivity(before.activities, now.id)?.type !== now.type) touched.add(now.id);
  }
  if (touched.size === 0) return after;
  const isFree = (activity: Activity) => {
    const { status, constraint, taskMode } = activity;
    const isPlanned = status === 'not-started' && constraint === null && taskMode !== 'manual';
    return isPlanned && !isFromP6(ownProject(after, activity));
  };
  return mapActivities(after, (activity) => {
    if (!touched.has(activity.id) || !isMilestone(activity) || !isFree(activity)) return activity;
    const followsWork = linksInto(after, activity.id).some(({ type }) => type === 'FS' || type === 'FF');
    return withFields(activity, { type: followsWork ? 'finish-milestone' : 'milestone' });
  });
}

/** The links that an edit has added, changed or removed. */
function changedLinks({ relationships: before }: Schedule, { relationships: after }: Schedule) {
  if (before === after) return [];
  const [old, now] = [new Set(before), new Set(after)];
  return [...before.filter((link) => !now.has(link)), ...after.filter((link) => !old.has(link))];
}
