import type { RowRef } from '../../edits/row-places';
import { wbsTree } from '../../schedule/lookups';
import { isMemberRoot } from '../../schedule/member-ids';
import type { Schedule } from '../../schedule/schedule';
import { idsOfKind } from './outline-rows';

/** The ids of tasks and of summary tasks. */
export interface MeantRows {
  tasks: ReadonlySet<string>;
  summaries: ReadonlySet<string>;
}

/**
 * What a command means that takes selected rows with all that is under them. While only some tasks pass the filters and the
 * search, a summary task is the heading of those, be it open or closed: they alone are meant, and the summary task with them
 * once nothing is left under it. Null lets all pass.
 */
export function meantRows(
  { activities, wbs, projects }: Schedule,
  selected: readonly RowRef[],
  passing: ReadonlySet<string> | null,
): MeantRows {
  const { topDown, parentOf } = wbsTree(wbs);
  const tasks = idsOfKind(selected, 'activity');
  const summaries = idsOfKind(selected, 'wbs');
  for (const { id } of topDown) if (summaries.has(parentOf.get(id)?.id ?? '')) summaries.add(id);
  /** Summary tasks under which something is meant, and those under which something is left. */
  const headings = new Set<string>();
  const holding = new Set<string>();
  for (const { id, wbsId } of activities) {
    if (wbsId === null || !summaries.has(wbsId)) continue;
    if (!passing || passing.has(id)) tasks.add(id);
    (tasks.has(id) ? headings : holding).add(wbsId);
  }
  // Empty summary tasks head nothing. Selected by themselves they are meant, but not beside what a search has found.
  if (!passing || tasks.size + holding.size === 0) return { tasks, summaries };

  for (const { id } of topDown.toReversed()) {
    if (!summaries.has(id)) continue;
    // What stands for one of several open projects stays, also when that is empty.
    const isMeant = headings.has(id) && !holding.has(id) && !(projects?.length && isMemberRoot(id));
    if (!isMeant) summaries.delete(id);
    (isMeant ? headings : holding).add(parentOf.get(id)?.id ?? '');
  }
  return { tasks, summaries };
}
