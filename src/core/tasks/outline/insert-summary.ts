import { makeId } from '../../../basics/ids';
import { firstFree } from '../../../basics/texts';
import { type RowRef, withMovedRows } from '../../edits/row-places';
import { findActivity, wbsTree } from '../../schedule/lookups';
import type { Schedule, WbsNode } from '../../schedule/schedule';
import { topmostRows } from './outline-rows';

/**
 * Puts rows, which are given in the order of the outline, side by side under a new summary task in the place of the first.
 * What is selected under one of them goes along as it stands.
 */
export function insertSummaryTask(
  schedule: Schedule,
  selected: readonly RowRef[],
): { schedule: Schedule; wbsId: string } {
  const rows = topmostRows(schedule, selected);
  const [first] = rows;
  const { activities, wbs } = schedule;
  const parentId =
    (first?.kind === 'wbs' ? wbsTree(wbs).parentOf.get(first.id)?.id : findActivity(activities, first?.id)?.wbsId) ??
    null;
  const codes = wbs.map(({ code }) => code);
  const summary: WbsNode = {
    id: makeId('wbs'),
    parentId,
    code: firstFree('S', wbs.length + 1, codes),
    name: '<New Summary Task>',
    seq: 0,
  };
  const moves = [
    { rows, parentId: summary.id },
    { rows: [{ kind: 'wbs' as const, id: summary.id }], parentId, before: first },
  ];
  return { schedule: withMovedRows({ ...schedule, wbs: [...wbs, summary] }, moves), wbsId: summary.id };
}
