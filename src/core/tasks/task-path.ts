import { groupedBy } from '../../basics/grouping';
import { remembered } from '../../basics/remembered';
import type { Relationship } from '../schedule/activity';

/** Activity ids, without that of the task itself. */
export interface TaskPathSets {
  predecessors: ReadonlySet<string>;
  /** Those whose links set the dates. */
  driving: ReadonlySet<string>;
  successors: ReadonlySet<string>;
}

type LinksByTask = ReadonlyMap<string, readonly Relationship[]>;

const linksInto = remembered(
  (links: readonly Relationship[]): LinksByTask => groupedBy(links, (link) => link.successorId),
);
const linksOutOf = remembered(
  (links: readonly Relationship[]): LinksByTask => groupedBy(links, (link) => link.predecessorId),
);

/** All tasks that lead to a task, and all that follow from it. */
export function taskPathSets(
  { relationships }: { relationships: readonly Relationship[] },
  taskId: string,
): TaskPathSets {
  const incoming = linksInto(relationships);
  return {
    predecessors: reached(taskId, incoming, (link) => link.predecessorId),
    driving: reached(taskId, incoming, (link) => (link.driving ? link.predecessorId : null)),
    successors: reached(taskId, linksOutOf(relationships), (link) => link.successorId),
  };
}

/** The tasks to which any number of links lead; null where a link is not followed. */
function reached(taskId: string, links: LinksByTask, next: (link: Relationship) => string | null): Set<string> {
  const found = new Set([taskId]);
  // The loop also meets the tasks that it adds; one that is there already is not added again, so loops end.
  for (const id of found) {
    for (const link of links.get(id) ?? []) {
      const other = next(link);
      if (other !== null) found.add(other);
    }
  }
  found.delete(taskId);
  return found;
}
