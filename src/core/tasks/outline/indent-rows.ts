import { entryOf } from '../../../basics/grouping';
import { makeId } from '../../../basics/ids';
import { deleteActivities } from '../../edits/activity-sets';
import { projectsOfRows, type RowRef, withMovedRows, withRowPlaces } from '../../edits/row-places';
import { withOwnCodes } from '../../edits/wbs';
import type { Activity } from '../../schedule/activity';
import type { OutlineRow } from '../../schedule/outline';
import type { Schedule, WbsNode } from '../../schedule/schedule';
import type { OutlineEditResult } from './outline-edit';
import { currentOutlineRows, idsOfKind } from './outline-rows';

interface IndentResult extends OutlineEditResult {
  /** The rows that take others in, as they were. Tasks among them become summary tasks. */
  under: readonly OutlineRow[];
  /** How many links and assignments go with these tasks. */
  dropped: number;
}

/**
 * Puts each row under the one that stands above it at its level and stays there: rows that follow each other come under the
 * same one. Where that is a task, it becomes a summary task. What is selected under a summary task that moves goes along.
 */
export function indentRows(unplaced: Schedule, selected: readonly RowRef[]): IndentResult {
  const schedule = withRowPlaces(unplaced, projectsOfRows(unplaced, selected));
  const { groups, moved } = movesBelowNeighbours(currentOutlineRows(schedule), selected);
  if (moved === 0) {
    const message = 'Nothing to indent under: the task is already the first at its level.';
    return { schedule: unplaced, moved, under: [], dropped: 0, message };
  }
  const under = [...groups.keys()];
  const tasks = under.flatMap((row) => (row.kind === 'activity' ? row.activity : []));
  const { schedule: left, summaries, dropped } = convertTasksToSummaries(schedule, tasks);
  const moves = [...groups].map(([{ kind, id }, rows]) => ({
    rows,
    parentId: kind === 'wbs' ? id : summaries.get(id)!.id,
  }));
  return { schedule: withMovedRows(left, moves), moved, under, dropped };
}

/** The rows that move, by the row that each comes under. */
function movesBelowNeighbours(rows: readonly OutlineRow[], selected: readonly RowRef[]) {
  const ids = { activity: idsOfKind(selected, 'activity'), wbs: idsOfKind(selected, 'wbs') };
  const groups = new Map<OutlineRow, OutlineRow[]>();
  /** At each level, the last row so far that stays there. */
  const above: OutlineRow[] = [];
  let moved = 0;
  let movingFrom = Number.POSITIVE_INFINITY;
  for (const row of rows) {
    const { kind, id, depth } = row;
    const isSelected = ids[kind].has(id);
    if (depth > movingFrom) {
      if (isSelected) moved++;
      continue;
    }
    above.length = Math.min(above.length, depth + 1);
    const under = isSelected ? above[depth] : undefined;
    movingFrom = under ? depth : Number.POSITIVE_INFINITY;
    if (under) {
      entryOf(groups, under, () => []).push(row);
      moved++;
    } else above[depth] = row;
  }
  return { groups, moved };
}

/** Makes summary tasks of tasks, in their places. Only codes and names stay; `dropped` counts links and assignments. */
function convertTasksToSummaries(schedule: Schedule, tasks: readonly Activity[]) {
  const summaries = new Map(
    tasks.map(({ id, wbsId, code, name, seq }): [string, WbsNode] => [
      id,
      { id: makeId('wbs'), parentId: wbsId, code, name, seq: seq! },
    ]),
  );
  const left = deleteActivities(schedule, summaries.keys());
  const countOf = ({ relationships, assignments }: Schedule) => relationships.length + assignments.length;
  const wbs = summaries.size === 0 ? left.wbs : withOwnCodes(left.wbs, [...left.wbs, ...summaries.values()]);
  return { schedule: { ...left, wbs }, summaries, dropped: countOf(schedule) - countOf(left) };
}
