import { groupedBy } from '../../../basics/grouping';
import { withList } from '../../../basics/unchanged';
import { mapActivities } from '../../edits/change-activities';
import { checkNewParent, inDistinctPlaces } from '../../edits/wbs';
import { wbsTree } from '../../schedule/lookups';
import type { Schedule, WbsNode } from '../../schedule/schedule';

export interface OutlineEditResult {
  schedule: Schedule;
  /** How many rows have moved. */
  moved: number;
  /** How many links and assignments have gone with tasks that became summary tasks. */
  dropped: number;
  /** Why no row has moved. */
  message?: string;
}

interface MovedRows {
  /** Tasks by their ids, each with the summary task that it comes under; null is the top level. */
  tasks: ReadonlyMap<string, string | null>;
  /** Summary tasks as they become, also new ones. */
  summaries: readonly WbsNode[];
}

/**
 * Moves rows below other summary tasks. Summary tasks that come together stand in an order of rows, in which each has
 * its place. Fails when several projects are open and one would lose what is its own.
 */
export function withMovedRows(
  schedule: Schedule,
  { tasks, summaries }: MovedRows,
  places: ReadonlyMap<string, number>,
): Schedule {
  for (const [id, parentId] of tasks) checkNewParent(schedule, id, parentId);
  for (const { id, parentId } of summaries) checkNewParent(schedule, id, parentId);
  const moved = mapActivities(schedule, (activity) => {
    const wbsId = tasks.get(activity.id);
    return wbsId === undefined || wbsId === activity.wbsId ? activity : { ...activity, wbsId };
  });
  return withList(moved, 'wbs', inOrderOf(places, moved.wbs, summaries));
}

/** The place of a summary task that comes behind all others under its parent. */
export function placeBehindChildren({ wbs }: Schedule, parentId: string | null): number {
  const last = wbsTree(wbs).childrenOf.get(parentId)?.at(-1);
  return last ? Math.max(0, last.seq + 1) : 0;
}

function inOrderOf(places: ReadonlyMap<string, number>, wbs: WbsNode[], changed: readonly WbsNode[]): WbsNode[] {
  const all = new Map(wbs.map((node) => [node.id, node]));
  for (const node of changed) all.set(node.id, node);
  const parents = new Set(changed.map(({ parentId }) => parentId));
  const gathered = [...all.values()].filter(({ parentId }) => parents.has(parentId));
  for (const siblings of groupedBy(gathered, ({ parentId }) => parentId).values()) {
    siblings.sort((a, b) => places.get(a.id)! - places.get(b.id)!);
    for (const node of inDistinctPlaces(siblings)) all.set(node.id, node);
  }
  return [...all.values()];
}
