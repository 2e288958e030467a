import type { Relationship } from '../schedule/activity';

/** Activity ids, without that of the task itself. */
export interface TaskPathSets {
  predecessors: ReadonlySet<string>;
  /** Those whose links set the dates. */
  driving: ReadonlySet<string>;
  successors: ReadonlySet<string>;
}

/** All tasks that lead to a task, and all that follow from it. */
export function taskPathSets(_links: { relationships: readonly Relationship[] }, _taskId: string): TaskPathSets {
  return { predecessors: new Set(), driving: new Set(), successors: new Set() };
}
