import { withText } from '../../basics/keyed-texts';
import { plannedAssignment, usualUnits } from '../cost/assignment-costs';
import { findActivity } from '../schedule/lookups';
import type { Resource } from '../schedule/resources';
import type { CodeType, Schedule } from '../schedule/schedule';
import { mapActivities } from './change-activities';
import { codeTypeScope } from './code-types';

/** Puts a resource to work on those of some activities that lack it. */
export function assignResource(
  schedule: Schedule,
  activityIds: readonly string[],
  resource: Resource,
): { schedule: Schedule; added: number } {
  const { activities, assignments } = schedule;
  const having = new Set(assignments.filter((one) => one.resourceId === resource.id).map((one) => one.activityId));
  const added = activityIds.flatMap((id) => {
    const activity = having.has(id) ? undefined : findActivity(activities, id);
    if (!activity) return [];
    return [plannedAssignment(id, { resource }, usualUnits(resource, activity.originalDurationHours))];
  });
  if (added.length === 0) return { schedule, added: 0 };
  return { schedule: { ...schedule, assignments: [...assignments, ...added] }, added: added.length };
}

/**
 * Gives activities a value of a code type, or takes it from them when the value is empty. A shared type that the project
 * has no copy of is taken over from those that were offered.
 */
export function assignActivityCode(
  schedule: Schedule,
  activityIds: readonly string[],
  type: string,
  value: string,
  offered: readonly CodeType[],
): Schedule {
  const ids = new Set(activityIds);
  const coded = mapActivities(schedule, (activity) => {
    const codes = ids.has(activity.id) ? withText(activity.codes, type, value) : activity.codes;
    return codes === activity.codes ? activity : { ...activity, codes };
  });
  const { codeTypes = [] } = schedule;
  const shared = offered.find((one) => one.name === type && codeTypeScope(one) !== 'project');
  if (!shared || codeTypes.some(({ name }) => name === type)) return coded;
  return { ...coded, codeTypes: [...codeTypes, shared] };
}
