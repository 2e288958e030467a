import { entryOf, groupedBy } from '../../basics/grouping';
import type { Activity, Relationship } from '../../core/schedule/activity';
import { byId } from '../../core/schedule/lookups';
import type { WbsNode } from '../../core/schedule/schedule';

/** One link between two summary tasks of 3,000 unlinked tasks each would be nine million. */
const mostSpreadLinks = 500_000;

const deepestOutline = 64;

/** The id of the WBS node that a summary task becomes. */
export const summaryId = (uid: string) => `w${uid}`;

/**
 * The links of a file as links between activities. A link of a summary task goes to the activities with which it
 * starts or finishes. Of several links between two activities, the first holds.
 */
export function spreadSummaryLinks(
  links: readonly Relationship[],
  activities: readonly Activity[],
  wbs: readonly WbsNode[],
): Relationship[] {
  const startsOf = edges(activities, wbs, links, 'successorId', 'predecessorId');
  const finishesOf = edges(activities, wbs, links, 'predecessorId', 'successorId');
  const relationships: Relationship[] = [];
  const linked = new Map<string, Set<string>>();
  let spread = 0;
  for (const link of links) {
    const predecessors = (link.type[0] === 'S' ? startsOf : finishesOf)(link.predecessorId);
    const successors = (link.type[1] === 'S' ? startsOf : finishesOf)(link.successorId);
    spread += Math.max(0, predecessors.length * successors.length - 1);
    if (spread > mostSpreadLinks) {
      throw new Error(
        'The links of summary tasks stand for more than 500,000 links between tasks. In Microsoft Project, link milestones in their place.',
      );
    }
    for (const predecessorId of predecessors) {
      const known = entryOf(linked, predecessorId, () => new Set<string>());
      for (const successorId of successors) {
        if (successorId === predecessorId || known.has(successorId)) continue;
        known.add(successorId);
        const isOwnPair = predecessorId === link.predecessorId && successorId === link.successorId;
        const id = `${link.id}-${predecessorId}-${successorId}`;
        relationships.push(isOwnPair ? link : { ...link, id, predecessorId, successorId });
      }
    }
  }
  return relationships;
}

type End = 'predecessorId' | 'successorId';

/**
 * Gives the activities that a task stands for on one side: an activity itself, and a summary task those below it that
 * are not that end of a link with another one below it.
 */
function edges(
  activities: readonly Activity[],
  wbs: readonly WbsNode[],
  links: readonly Relationship[],
  end: End,
  otherEnd: End,
): (uid: string) => readonly string[] {
  const known = new Map<string, string[]>();
  let linksOf: Map<string, Relationship[]> | undefined;
  let leavesOf: Map<string, Set<string>> | undefined;
  return (uid) => {
    const activity = byId(activities).get(uid);
    if (activity) return [activity.id];
    if (!byId(wbs).has(summaryId(uid))) return [];
    return entryOf(known, uid, () => {
      linksOf ??= groupedBy(links, (link) => link[end]);
      leavesOf ??= leavesByWbs(activities, wbs);
      const leaves = leavesOf.get(summaryId(uid)) ?? new Set();
      return [...leaves].filter((id) => !linksOf!.get(id)?.some((link) => leaves.has(link[otherEnd])));
    });
  };
}

function leavesByWbs(activities: readonly Activity[], wbs: readonly WbsNode[]): Map<string, Set<string>> {
  const nodes = byId(wbs);
  const leaves = new Map<string, Set<string>>();
  for (const { id, wbsId } of activities) {
    let above = wbsId;
    for (let step = 0; above !== null && step < deepestOutline; step++) {
      entryOf(leaves, above, () => new Set<string>()).add(id);
      above = nodes.get(above)?.parentId ?? null;
    }
  }
  return leaves;
}
