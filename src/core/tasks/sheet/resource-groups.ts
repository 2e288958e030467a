import { rememberedTogether } from '../../../basics/remembered';
import { type ActivityCost, noCost, sharesOfResources } from '../../cost/activity-costs';
import { assignmentsUnder, expensesUnder } from '../../schedule/activity-records';
import { byId } from '../../schedule/lookups';
import { type Assignment, hasLeft, type Resource } from '../../schedule/resources';
import type { RegisterRow, Schedule } from '../../schedule/schedule';
import { withShare } from './figures';
import { type TaskRow, taskRowsUnder } from './task-rows';

/** A row of a task, and the key of the group in which it stands. */
export type GroupedRow = readonly [group: string, row: TaskRow];

/** The rows that the tasks directly under a summary task have in the groups of their resources, by the id of the task. */
export function resourceRowsUnder(schedule: Schedule, wbsId: string | null, depth: number) {
  const tasks = taskRowsUnder(schedule, wbsId, depth);
  return rowsByTask(tasks, assignmentsUnder(schedule, wbsId), schedule.resources, expensesUnder(schedule, wbsId));
}

const rowsByTask = rememberedTogether(
  (
    tasks: readonly TaskRow[],
    assignments: readonly Assignment[],
    resources: readonly Resource[],
    expenses: readonly RegisterRow[],
  ): ReadonlyMap<string, readonly GroupedRow[]> => {
    const shares = sharesOfResources(assignments, resources, expenses);
    const crew = assignments.filter((one) => !hasLeft(one) && byId(resources).has(one.resourceId));
    const staffed = new Set(crew.map(({ activityId }) => activityId));
    return new Map(tasks.map((task) => [task.id, rowsOf(task, shares.get(task.id) ?? noShares, staffed.has(task.id))]));
  },
);

type Shares = ReadonlyMap<string | null, ActivityCost>;

const noShares: Shares = new Map();

/** In each group, a task has only what its resource costs and works there. */
function rowsOf(task: TaskRow, shares: Shares, isStaffed: boolean): GroupedRow[] {
  const names = [...shares.keys()].filter((owner) => owner !== null);
  return (isStaffed ? names : [...names, null]).map((owner, place) => {
    const group = owner === null ? '2 No Resource Assigned' : `1 ${owner}`;
    const hasAll = shares.size === (shares.has(owner) ? 1 : 0);
    if (hasAll) return [group, task];
    // Each of its rows needs a key of its own.
    const key = place === 0 ? task.key : `${group}:${task.id}`;
    return [group, { ...task, key, fig: withShare(task.fig, shares.get(owner) ?? noCost()) }];
  });
}
