import { entryOf } from '../../basics/grouping';
import { remembered } from '../../basics/remembered';
import type { Relationship } from '../schedule/activity';

/** An activity with all that lead to it and all that follow from it, over some levels of links. */
export function traceSet(
  { relationships }: { relationships: readonly Relationship[] },
  activityId: string,
  levelsBack: number,
  levelsForward: number,
): Set<string> {
  const { predecessors, successors } = neighbours(relationships);
  const traced = new Set([activityId]);
  follow(predecessors, activityId, levelsBack, traced);
  follow(successors, activityId, levelsForward, traced);
  return traced;
}

/** The ids at the other ends of an activity's links, by its own id. */
type Neighbours = ReadonlyMap<string, readonly string[]>;

const neighbours = remembered((relationships: readonly Relationship[]) => {
  const predecessors = new Map<string, string[]>();
  const successors = new Map<string, string[]>();
  for (const { predecessorId, successorId } of relationships) {
    entryOf(predecessors, successorId, () => []).push(predecessorId);
    entryOf(successors, predecessorId, () => []).push(successorId);
  }
  return { predecessors, successors };
});

/** What has been traced already is not followed again. */
function follow(next: Neighbours, from: string, levels: number, traced: Set<string>): void {
  let frontier = [from];
  for (let level = 0; level < levels && frontier.length > 0; level++) {
    const reached = new Set(frontier.flatMap((id) => next.get(id) ?? []).filter((id) => !traced.has(id)));
    for (const id of reached) traced.add(id);
    frontier = [...reached];
  }
}
