import { withText } from '../../basics/keyed-texts';
import { plannedAssignment, usualUnits } from '../cost/assignment-costs';
import type { Activity } from '../schedule/activity';
import { findActivity } from '../schedule/lookups';
import type { Assignment, Resource, Role } from '../schedule/resources';
import type { CodeType, Schedule } from '../schedule/schedule';
import { mapActivities } from './change-activities';
import { codeTypeScope } from './code-types';

interface Assigned {
  schedule: Schedule;
  added: number;
}

/** Puts a resource to work on those of some activities that lack it. */
export function assignResource(schedule: Schedule, activityIds: readonly string[], resource: Resource): Assigned {
  return assignTo(schedule, activityIds, {
    isThere: ({ resourceId }) => resourceId === resource.id,
    planned: ({ id, originalDurationHours }) =>
      plannedAssignment(id, { resource }, usualUnits(resource, originalDurationHours)),
  });
}

/** Plans a role on activities for their whole duration, except where it is waiting for a resource already. */
export function assignRole(schedule: Schedule, activityIds: readonly string[], role: Role): Assigned {
  return assignTo(schedule, activityIds, {
    isThere: ({ roleId, resourceId }) => roleId === role.id && resourceId === '',
    planned: ({ id, originalDurationHours }) => plannedAssignment(id, { role }, originalDurationHours ?? 0),
  });
}

interface Assigning {
  /** Tells the assignments whose activities need no other. */
  isThere: (assignment: Assignment) => boolean;
  planned: (activity: Activity) => Assignment;
}

function assignTo(schedule: Schedule, activityIds: readonly string[], { isThere, planned }: Assigning): Assigned {
  const { activities, assignments } = schedule;
  const having = new Set(assignments.filter(isThere).map(({ activityId }) => activityId));
  const added = activityIds.flatMap((id) => {
    const activity = having.has(id) ? undefined : findActivity(activities, id);
    return activity ? planned(activity) : [];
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
