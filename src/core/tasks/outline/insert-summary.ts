import { makeId } from '../../../basics/ids';
import { firstFree } from '../../../basics/texts';
import { byId, findActivity } from '../../schedule/lookups';
import type { Schedule, WbsNode } from '../../schedule/schedule';
import { placeBehindChildren, withMovedRows } from './moved-rows';
import { currentOutlineRows, idsOfKind, type RowRef, rowNumberMaps } from './outline-rows';

/**
 * Puts rows, which are given in the order of the outline, side by side under a new summary task. It stands before the
 * first of them when that is a summary task, else behind all summary tasks beside it.
 */
export function insertSummaryTask(
  schedule: Schedule,
  selected: readonly RowRef[],
): { schedule: Schedule; wbsId: string } {
  const { activities, wbs } = schedule;
  const nodes = byId(wbs);
  const [first] = selected;
  const before = first?.kind === 'wbs' ? nodes.get(first.id) : undefined;
  const parentId = (before ? before.parentId : first && findActivity(activities, first.id)?.wbsId) ?? null;
  const codes = wbs.map(({ code }) => code);
  const summary: WbsNode = {
    id: makeId('wbs'),
    parentId,
    code: firstFree('S', wbs.length + 1, codes),
    name: '<New Summary Task>',
    seq: before ? before.seq - 0.5 : placeBehindChildren(schedule, parentId),
  };
  const places = new Map(rowNumberMaps(currentOutlineRows(schedule)).wbs);
  places.set(summary.id, before ? places.get(before.id)! - 0.5 : places.size + activities.length + 1);
  const below = [...idsOfKind(selected, 'wbs')].map((id) => ({ ...nodes.get(id)!, parentId: summary.id }));
  const tasks = new Map([...idsOfKind(selected, 'activity')].map((id) => [id, summary.id]));
  return { schedule: withMovedRows(schedule, { tasks, summaries: [...below, summary] }, places), wbsId: summary.id };
}
