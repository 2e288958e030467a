import { linksInto, linksOutOf } from '../../schedule/activity-records';
import type { Schedule } from '../../schedule/schedule';

/** Activity ids, without that of the task itself. */
interface TaskPathSets {
  predecessors: ReadonlySet<string>;
  /** Those whose links set the dates. */
  driving: ReadonlySet<string>;
  successors: ReadonlySet<string>;
}

/** All tasks that lead to a task, and all that follow from it. */
export function taskPathSets(schedule: Schedule, taskId: string): TaskPathSets {
  const before = (id: string) => linksInto(schedule, id);
  return {
    predecessors: reached(taskId, (id) => before(id).map((link) => link.predecessorId)),
    driving: reached(taskId, (id) => before(id).flatMap((link) => (link.driving ? link.predecessorId : []))),
    successors: reached(taskId, (id) => linksOutOf(schedule, id).map((link) => link.successorId)),
  };
}

/** The tasks to which any number of steps lead. */
function reached(taskId: string, next: (id: string) => readonly string[]): Set<string> {
  const found = new Set([taskId]);
  // The loop also meets the tasks that it adds; one that is there already is not added again, so loops end.
  for (const id of found) for (const other of next(id)) found.add(other);
  found.delete(taskId);
  return found;
}
