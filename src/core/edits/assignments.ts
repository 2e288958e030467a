import { withFields } from '../../basics/unchanged';
import type { Assignment } from '../schedule/resources';
import type { Schedule } from '../schedule/schedule';
import { changeRecord } from './change-records';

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
