import { drivingLinksInto } from '../../engine/driving-links';
import { linksInto, linksOutOf } from '../../schedule/activity-records';
import type { Schedule } from '../../schedule/schedule';

/** Which tasks a path holds: all that lead to a task, those of them that set its dates, or all that follow from it. */
export type TaskPathKind = 'predecessors' | 'driving' | 'successors';

/** The ids of the tasks on a path, without that of the task itself. */
export function taskPath(schedule: Schedule, taskId: string, kind: TaskPathKind): ReadonlySet<string> {
  const found = new Set([taskId]);
  // The loop also meets the tasks that it adds; one that is there already is not added again, so loops end.
  for (const id of found) for (const other of nextTasks[kind](schedule, id)) found.add(other);
  found.delete(taskId);
  return found;
}

const nextTasks: Record<TaskPathKind, (schedule: Schedule, id: string) => string[]> = {
  predecessors: (schedule, id) => linksInto(schedule, id).map((link) => link.predecessorId),
  driving: (schedule, id) => drivingLinksInto(schedule, id).map((link) => link.predecessorId),
  successors: (schedule, id) => linksOutOf(schedule, id).map((link) => link.successorId),
};
