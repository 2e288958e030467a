import { changeRecord } from '../../edits/change-records';
import { byId, findActivity } from '../../schedule/lookups';
import type { Schedule } from '../../schedule/schedule';
import { taskHours } from '../dates/task-hours';
import { inOtherHands } from './assignment-work';
import { newTaskAssignment } from './task-assignments';

/** An assignment with its task, or a task that has none. */
export interface HandedWork {
  taskId: string;
  assignmentId: string | null;
}

/** Gives work to a resource: an assignment goes over to it, and a task without one gets one for all of its hours. */
export function handWorkTo(schedule: Schedule, { taskId, assignmentId }: HandedWork, resourceId: string): Schedule {
  const { activities, resources, assignments } = schedule;
  const resource = byId(resources).get(resourceId);
  if (!resource) return schedule;
  if (assignmentId !== null) {
    return changeRecord(schedule, 'assignments', assignmentId, (assignment) =>
      assignment.resourceId === resourceId ? assignment : inOtherHands(schedule, assignment, resourceId),
    );
  }
  const task = findActivity(activities, taskId);
  if (!task) return schedule;
  return {
    ...schedule,
    assignments: [...assignments, newTaskAssignment(schedule, task, resource, 1, taskHours(task))],
  };
}
