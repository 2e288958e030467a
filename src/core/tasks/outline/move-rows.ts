import { pathTo } from '../../../basics/tree';
import { type RowRef, withMovedRows } from '../../edits/row-places';
import { wbsTree } from '../../schedule/lookups';
import type { Schedule } from '../../schedule/schedule';
import { summaryAbove } from './new-task';
import { currentOutlineRows, idsOfKind, rowNumberMaps, topmostRows } from './outline-rows';

/**
 * Puts rows between two that follow each other in the sheet; null is its end. Where a branch ends there, they keep their
 * level as far as they can. What would come beside or under itself stays where it is.
 */
export function moveRowsBetween(
  schedule: Schedule,
  selected: readonly RowRef[],
  above: RowRef | null,
  below: RowRef | null,
): Schedule {
  const rows = topmostRows(schedule, selected);
  const outline = currentOutlineRows(schedule);
  const numbers = rowNumberMaps(outline);
  const depthOf = ({ kind, id }: RowRef) => outline[numbers[kind].get(id)! - 1].depth;
  if (rows.length === 0) return schedule;

  let before = below;
  let behind = above;
  if (above && (!below || depthOf(below) < depthOf(above))) {
    const level = Math.max(depthOf(rows[0]), below ? depthOf(below) : 0);
    for (let depth = depthOf(above); depth > level; depth--) {
      behind = { kind: 'wbs', id: summaryAbove(schedule, behind!)! };
    }
    before = null;
  }
  const beside = before ?? behind;
  if (!beside) return schedule;
  const isItself = (row: RowRef | null) => row?.kind === rows[0].kind && row.id === rows[0].id;
  if (rows.length === 1 && (isItself(above) || isItself(beside))) return schedule;
  const parentId = summaryAbove(schedule, beside);
  const moved = idsOfKind(rows, 'wbs');
  if (pathTo(wbsTree(schedule.wbs), parentId).some(({ id }) => moved.has(id))) return schedule;
  return withMovedRows(schedule, [{ rows, parentId, ...(before ? { before } : { behind: beside }) }]);
}
