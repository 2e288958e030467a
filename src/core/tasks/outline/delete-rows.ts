import { subtreeIds } from '../../../basics/tree';
import { deleteActivities } from '../../edits/activity-sets';
import type { RowRef } from '../../edits/row-places';
import { withoutElements } from '../../edits/wbs';
import { wbsTree } from '../../schedule/lookups';
import type { Schedule } from '../../schedule/schedule';
import { idsOfKind } from './outline-rows';

/** Removes tasks, and summary tasks with all that is under them; tells how many tasks went only for that. */
export function deleteRows(schedule: Schedule, rows: readonly RowRef[]): { schedule: Schedule; tasksUnder: number } {
  const withoutTasks = deleteActivities(schedule, idsOfKind(rows, 'activity'));
  const tree = wbsTree(schedule.wbs);
  const summaries = new Set([...idsOfKind(rows, 'wbs')].flatMap((id) => [...subtreeIds(tree, id)]));
  if (summaries.size === 0) return { schedule: withoutTasks, tasksUnder: 0 };
  const under = withoutTasks.activities.filter(({ wbsId }) => wbsId !== null && summaries.has(wbsId));
  const left = deleteActivities(
    withoutTasks,
    under.map(({ id }) => id),
  );
  return { schedule: withoutElements(left, summaries), tasksUnder: under.length };
}
