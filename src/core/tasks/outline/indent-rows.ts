import { makeId } from '../../../basics/ids';
import { deleteActivities } from '../../edits/activity-sets';
import type { Activity } from '../../schedule/activity';
import { byId, wbsTree } from '../../schedule/lookups';
import type { ActivityRow, OutlineRow } from '../../schedule/outline';
import type { Schedule, WbsNode } from '../../schedule/schedule';
import { type OutlineEditResult, placeBehindChildren, withMovedRows } from './moved-rows';
import { currentOutlineRows, idsOfKind, type RowRef, rowNumberMaps } from './outline-rows';

/**
 * Puts each row under the one that stands above it at its level. Where that is a task, it becomes a summary task, unless
 * it is to move itself: of tasks that follow each other, only the first moves. What is selected under a summary task that
 * moves goes along as it stands.
 */
export function indentRows(schedule: Schedule, selected: readonly RowRef[]): OutlineEditResult {
  const rows = currentOutlineRows(schedule);
  const { moves, along } = movesBelowNeighbours(rows, selected);
  if (moves.length === 0) {
    const message = 'Nothing to indent under: the task is already the first at its level.';
    return { schedule, moved: 0, dropped: 0, message };
  }
  const parents = moves.flatMap(({ under }) => (under.kind === 'activity' ? [under.activity] : []));
  const { schedule: left, summaries: converted, dropped } = convertTasksToSummaries(schedule, parents);
  const numbers = rowNumberMaps(rows);
  const places = new Map(numbers.wbs);
  for (const [taskId, { id }] of converted) places.set(id, numbers.activity.get(taskId)!);

  const tasks = new Map<string, string>();
  const summaries = [...converted.values()];
  const nodes = byId(schedule.wbs);
  for (const { row, under } of moves) {
    const parentId = under.kind === 'wbs' ? under.id : converted.get(under.id)!.id;
    if (row.kind === 'activity') tasks.set(row.id, parentId);
    else summaries.push({ ...nodes.get(row.id)!, parentId, seq: placeBehindChildren(schedule, parentId) });
  }
  return { schedule: withMovedRows(left, { tasks, summaries }, places), moved: moves.length + along, dropped };
}

interface Move {
  row: OutlineRow;
  under: OutlineRow;
}

/** What stands last at a level so far. Tasks stand before all summary tasks, also those that tasks become. */
interface Level {
  task: ActivityRow | null;
  /** The last one that stays; it may still be a task, which becomes one. */
  summary: OutlineRow | null;
}

function movesBelowNeighbours(rows: readonly OutlineRow[], selected: readonly RowRef[]) {
  const ids = { activity: idsOfKind(selected, 'activity'), wbs: idsOfKind(selected, 'wbs') };
  const isSelected = ({ kind, id }: RowRef) => ids[kind].has(id);
  const levels: Level[] = [];
  const moves: Move[] = [];
  let along = 0;
  let movingFrom = Number.POSITIVE_INFINITY;
  for (const row of rows) {
    if (row.depth > movingFrom) {
      if (isSelected(row)) along++;
      continue;
    }
    levels.length = Math.min(levels.length, row.depth + 1);
    levels[row.depth] ??= { task: null, summary: null };
    const level = levels[row.depth];
    const under = isSelected(row) ? neighbourAbove(row, level, isSelected) : null;
    if (under) {
      moves.push({ row, under });
      level.summary = under;
    } else if (row.kind === 'wbs') level.summary = row;
    if (row.kind === 'activity') level.task = row;
    movingFrom = under ? row.depth : Number.POSITIVE_INFINITY;
  }
  return { moves, along };
}

function neighbourAbove(
  row: OutlineRow,
  { task, summary }: Level,
  isSelected: (row: RowRef) => boolean,
): OutlineRow | null {
  if (row.kind === 'wbs' && summary) return summary;
  return task && !isSelected(task) ? task : null;
}

/** Makes summary tasks of tasks. Only their codes and names stay; `dropped` counts their links and assignments. */
function convertTasksToSummaries(schedule: Schedule, tasks: readonly Activity[]) {
  const summaries = new Map(tasks.map((task) => [task.id, summaryLike(schedule, task)]));
  const left = deleteActivities(schedule, summaries.keys());
  const countOf = ({ relationships, assignments }: Schedule) => relationships.length + assignments.length;
  return { schedule: left, summaries, dropped: countOf(schedule) - countOf(left) };
}

/** The summary task that a task becomes: the first of those beside it. */
function summaryLike({ wbs }: Schedule, { wbsId, code, name }: Activity): WbsNode {
  const first = wbsTree(wbs).childrenOf.get(wbsId)?.at(0);
  return { id: makeId('wbs'), parentId: wbsId, code, name, seq: first ? first.seq - 1 : 0 };
}
