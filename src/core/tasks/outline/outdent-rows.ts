import { findActivity, wbsTree } from '../../schedule/lookups';
import type { Schedule, WbsNode } from '../../schedule/schedule';
import { type OutlineEditResult, withMovedRows } from './moved-rows';
import { currentOutlineRows, type RowRef, rowNumberMaps } from './outline-rows';

/**
 * Puts each row beside the summary task that it stands under, in the order given: rows of one branch end up side by
 * side.
 */
export function outdentRows(schedule: Schedule, selected: readonly RowRef[]): OutlineEditResult {
  const tree = wbsTree(schedule.wbs);
  const tasks = new Map<string, string | null>();
  const summaries = new Map<string, WbsNode>();
  const parentNow = (id: string): string | null => {
    const moved = summaries.get(id);
    return moved ? moved.parentId : (tree.parentOf.get(id)?.id ?? null);
  };
  for (const { kind, id } of selected) {
    const parentId = kind === 'wbs' ? parentNow(id) : findActivity(schedule.activities, id)?.wbsId;
    const parent = summaries.get(parentId ?? '') ?? tree.byId.get(parentId ?? '');
    if (!parent) continue;
    const above = parentNow(parent.id);
    if (kind === 'activity') tasks.set(id, above);
    else summaries.set(id, { ...tree.byId.get(id)!, parentId: above, seq: parent.seq + 0.5 });
  }
  const moved = tasks.size + summaries.size;
  if (moved === 0) {
    return { schedule, moved, dropped: 0, message: 'The task is already at the top outline level.' };
  }
  const places = rowNumberMaps(currentOutlineRows(schedule)).wbs;
  const outdented = withMovedRows(schedule, { tasks, summaries: [...summaries.values()] }, places);
  return { schedule: outdented, moved, dropped: 0 };
}
