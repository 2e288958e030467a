/*
 * Copies rows of the outline to a clipboard and pastes them between two rows. Copying takes a set
 * of tasks and adds the summary tasks and the topmost rows to it. Pasting adds the tasks, makes
 * summary tasks with new ids, hangs the new tasks under them, and then moves the topmost rows as
 * any move does. That order matters, since a row can only be moved once it is in the schedule.
 */
import { makeId } from '../../../basics/ids';
import { withList } from '../../../basics/unchanged';
import { type ActivityClipboard, copyActivitySet, pasteActivitySet } from '../../edits/activity-sets';
import { mapActivities } from '../../edits/change-activities';
import type { RowRef } from '../../edits/row-places';
import { withOwnCodes } from '../../edits/wbs';
import { byId, wbsTree } from '../../schedule/lookups';
import type { Schedule, WbsNode } from '../../schedule/schedule';
import type { MeantRows } from './meant-rows';
import { moveRowsBetween } from './move-rows';
import { currentOutlineRows, idsOfKind, topmostRows } from './outline-rows';

/** Copies tasks and summary tasks, in the order of the outline. */
export function copyRows(schedule: Schedule, { tasks, summaries }: MeantRows): ActivityClipboard {
  const rows = currentOutlineRows(schedule).flatMap(({ kind, id }): RowRef[] =>
    (kind === 'wbs' ? summaries : tasks).has(id) ? [{ kind, id }] : [],
  );
  // Parents must come before their children, as pasting looks up the new id of a parent when it
  // reaches the child.
  const wbs = wbsTree(schedule.wbs).topDown.filter(({ id }) => summaries.has(id));
  return {
    ...copyActivitySet(schedule, idsOfKind(rows, 'activity')),
    outline: { wbs, rows: topmostRows(schedule, rows) },
  };
}

/** Puts copies between two rows that follow each other, as rows are moved; tells which rows they are. */
export function pasteRows(
  schedule: Schedule,
  clipboard: ActivityClipboard,
  above: RowRef | null,
  below: RowRef | null,
): { schedule: Schedule; rows: RowRef[] } {
  const { schedule: withTasks, ids } = pasteActivitySet(schedule, clipboard);
  // Pairs by position, so the new ids must come in the order of the copied tasks.
  const sources = new Map(ids.map((id, place) => [id, clipboard.activities[place]]));
  const newIds = {
    activity: new Map([...sources].map(([id, source]) => [source.id, id])),
    wbs: new Map<string, string>(),
  };
  // Without an outline the clipboard holds tasks alone, and each is a topmost row.
  const { wbs: copied, rows: topmost } = clipboard.outline ?? {
    wbs: [],
    rows: clipboard.activities.map(({ id }) => ({ kind: 'activity' as const, id })),
  };
  const wbs = [...schedule.wbs];
  for (const { id, parentId, code, name, seq } of copied) {
    const node: WbsNode = { id: makeId('wbs'), parentId: newIds.wbs.get(parentId ?? '') ?? null, code, name, seq };
    // Until it is moved, it keeps its level beside its source.
    if (node.parentId === null && byId(schedule.wbs).has(parentId ?? '')) node.parentId = parentId;
    newIds.wbs.set(id, node.id);
    wbs.push(node);
  }
  const placed = mapActivities(withTasks, (activity) => {
    const source = sources.get(activity.id);
    // Undefined where the summary task was not copied too; the task then stays as it was pasted.
    const wbsId = newIds.wbs.get(source?.wbsId ?? '');
    return source && wbsId !== undefined
      ? { ...activity, wbsId, ...(source.seq !== undefined && { seq: source.seq }) }
      : activity;
  });
  const rows = topmost.map(({ kind, id }): RowRef => ({ kind, id: newIds[kind].get(id)! }));
  const moved = moveRowsBetween({ ...placed, wbs }, rows, above, below);
  const added = idsOfKind(rows, 'wbs');
  // Codes are compared after the move, because the new place decides which siblings they can clash
  // with.
  const others = moved.wbs.filter(({ id }) => !added.has(id));
  return { schedule: withList(moved, 'wbs', withOwnCodes(others, moved.wbs)), rows };
}
