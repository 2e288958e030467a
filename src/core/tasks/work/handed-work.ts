import { joining, withAssignments } from '../../edits/assigning';
import { reassignResource } from '../../edits/assignments';
import { byId, findActivity } from '../../schedule/lookups';
import type { Schedule } from '../../schedule/schedule';

/** An assignment with its task, or a task that has none. */
export interface HandedWork {
  taskId: string;
  assignmentId: string | null;
}

/** Gives work to a resource: what is left of an assignment, or of a task on which nobody works. */
export function handWorkTo(schedule: Schedule, { taskId, assignmentId }: HandedWork, resourceId: string): Schedule {
  if (assignmentId !== null) return reassignResource(schedule, assignmentId, resourceId);
  const task = findActivity(schedule.activities, taskId);
  const resource = byId(schedule.resources).get(resourceId);
  return task && resource ? withAssignments(schedule, [joining(schedule, task, { resource }, 1)]) : schedule;
}
