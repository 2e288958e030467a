import { ownRecordId } from '../merged-projects/same-resource';
import { byId, findActivity } from '../schedule/lookups';
import { type Assignment, hasLeft } from '../schedule/resources';
import type { Schedule } from '../schedule/schedule';
import { handedOver, leaving, withAssignments } from './assigning';

/** Gives what is left of an assignment to another resource. */
export function reassignResource(schedule: Schedule, assignmentId: string, resourceId: string): Schedule {
  return byId(schedule.resources).has(resourceId) ? inHands(schedule, assignmentId, resourceId) : schedule;
}

/** Takes the resource from an assignment, which leaves its role to be staffed. */
export function unstaffRole(schedule: Schedule, assignmentId: string): Schedule {
  return inHands(schedule, assignmentId, '');
}

function inHands(schedule: Schedule, assignmentId: string, resourceId: string): Schedule {
  const assignment = byId(schedule.assignments).get(assignmentId);
  const activity = assignment && findActivity(schedule.activities, assignment.activityId);
  const taker = activity ? ownRecordId(schedule, activity, resourceId) : resourceId;
  if (!assignment || assignment.resourceId === taker) return schedule;
  return withAssignments(schedule, handedOver(schedule, assignment, taker), assignment);
}

/** Takes somebody off an activity. What he has recorded there goes once he is removed again. */
export function removeAssignment(schedule: Schedule, assignment: Assignment): Schedule {
  const activity = findActivity(schedule.activities, assignment.activityId);
  const kept = activity && !hasLeft(assignment) ? leaving(schedule, activity, assignment) : [];
  return withAssignments(schedule, kept, assignment);
}

/** An assignment whose resource sets the dates of a resource-dependent activity, or does not. */
export function withDrivesDates(assignment: Assignment, drives: boolean): Assignment {
  const { drivesDates = true, ...rest } = assignment;
  if (drives === drivesDates) return assignment;
  return drives ? rest : { ...rest, drivesDates: false };
}
