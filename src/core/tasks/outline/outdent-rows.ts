import { groupedBy } from '../../../basics/grouping';
import { type RowRef, withMovedRows } from '../../edits/row-places';
import { findActivity, wbsTree } from '../../schedule/lookups';
import type { Schedule } from '../../schedule/schedule';
import type { OutlineEditResult } from './outline-edit';
import { topmostRows } from './outline-rows';

/** Puts rows, which are given in the order of the outline, right behind the summary task that they stand under. */
export function outdentRows(schedule: Schedule, selected: readonly RowRef[]): OutlineEditResult {
  const { parentOf, byId } = wbsTree(schedule.wbs);
  const parentIdOf = ({ kind, id }: RowRef) =>
    (kind === 'wbs' ? parentOf.get(id)?.id : findActivity(schedule.activities, id)?.wbsId) ?? null;
  const tops = topmostRows(schedule, selected).filter((row) => byId.has(parentIdOf(row) ?? ''));
  if (tops.length === 0) {
    return { schedule, moved: 0, dropped: 0, message: 'The task is already at the top outline level.' };
  }
  const moves = [...groupedBy(tops, parentIdOf)].map(([id, rows]) => {
    const former: RowRef = { kind: 'wbs', id: id! };
    return { rows, parentId: parentIdOf(former), behind: former };
  });
  return { schedule: withMovedRows(schedule, moves), moved: tops.length, dropped: 0 };
}
