import { groupedBy } from '../../../basics/grouping';
import { makeId } from '../../../basics/ids';
import type { Time } from '../../../basics/time';
import { type RowRef, withMovedRows, withOwnIds } from '../../edits/row-places';
import { byId, findActivity, isFromP6, wbsTree } from '../../schedule/lookups';
import { rowsUnder } from '../../schedule/outline';
import { ownProject } from '../../schedule/own-project';
import type { Schedule, WbsNode } from '../../schedule/schedule';
import { newTaskRecord } from './new-task';
import type { OutlineEditResult } from './outline-edit';
import { topmostRows } from './outline-rows';

/**
 * Puts rows, which are given in the order of the outline, right behind the summary task that they stand under. One that has
 * nothing left under it is a task again.
 */
export function outdentRows(schedule: Schedule, selected: readonly RowRef[], now: Time): OutlineEditResult {
  const tree = wbsTree(schedule.wbs);
  const parentIdOf = ({ kind, id }: RowRef) =>
    (kind === 'wbs' ? tree.parentOf.get(id)?.id : findActivity(schedule.activities, id)?.wbsId) ?? null;
  const rows = topmostRows(schedule, selected).filter((row) => tree.byId.has(parentIdOf(row) ?? ''));
  if (rows.length === 0) {
    return { schedule, moved: 0, message: 'The task is already at the top outline level.' };
  }
  const groups = groupedBy(rows, (row) => parentIdOf(row)!);
  const moves = [...groups].map(([id, under]) => {
    const former: RowRef = { kind: 'wbs', id };
    return { rows: under, parentId: parentIdOf(former), behind: former };
  });
  const moved = withMovedRows(schedule, moves);
  return { schedule: withTasksOfEmptied(moved, [...groups.keys()], now), moved: rows.length };
}

/** P6 keeps elements for the work to come, and what more is known of one than its name would be lost with it. */
function withTasksOfEmptied(schedule: Schedule, ids: readonly string[], now: Time): Schedule {
  const nodes = byId(schedule.wbs);
  const isPlain = (node: WbsNode) => Object.keys(node).every((field) => plainFields.has(field));
  const isOfP6 = (node: WbsNode) => isFromP6(ownProject(schedule, { wbsId: node.id }));
  const isEmpty = (node: WbsNode) => rowsUnder(schedule, node.id).length === 0;
  const emptied = new Set(
    ids.map((id) => nodes.get(id)!).filter((node) => !isOfP6(node) && isPlain(node) && isEmpty(node)),
  );
  if (emptied.size === 0) return schedule;
  const tasks = [...emptied].map(({ parentId, code, name, seq }) => ({
    ...newTaskRecord(schedule, parentId, { id: makeId('t'), name, now }),
    code,
    seq,
  }));
  const wbs = schedule.wbs.filter((node) => !emptied.has(node));
  const added = byId(tasks);
  return withOwnIds({ ...schedule, wbs, activities: [...schedule.activities, ...tasks] }, ({ id }) => added.has(id));
}

const plainFields: ReadonlySet<string> = new Set<keyof WbsNode>(['id', 'parentId', 'code', 'name', 'seq']);
