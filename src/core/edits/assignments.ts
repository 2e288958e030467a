import { withFields } from '../../basics/unchanged';
import { withPrice } from '../cost/rates';
import { byId } from '../schedule/lookups';
import type { Assignment } from '../schedule/resources';
import type { Schedule } from '../schedule/schedule';
import { changeRecord } from './change-records';

/** Gives an assignment to another resource, at its plain price. */
export function reassignResource(schedule: Schedule, assignmentId: string, resourceId: string): Schedule {
  const resource = byId(schedule.resources).get(resourceId);
  if (!resource) return schedule;
  return changeRecord(schedule, 'assignments', assignmentId, (assignment) =>
    withPrice(withFields(assignment, { resourceId }), resource.pricePerUnit),
  );
}

/** Takes the resource from an assignment, which leaves its role to be staffed. */
export function unstaffRole(schedule: Schedule, assignmentId: string): Schedule {
  return changeRecord(schedule, 'assignments', assignmentId, (one) => withFields(one, { resourceId: '' }));
}

/** An assignment whose resource sets the dates of a resource-dependent activity, or does not. */
export function withDrivesDates(assignment: Assignment, drives: boolean): Assignment {
  const { drivesDates = true, ...rest } = assignment;
  if (drives === drivesDates) return assignment;
  return drives ? rest : { ...rest, drivesDates: false };
}
