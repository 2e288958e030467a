import { entryOf, groupedBy } from '../../../basics/grouping';
import { joined } from '../../../basics/lists';
import { sum } from '../../../basics/numbers';
import { remembered, rememberedLast } from '../../../basics/remembered';
import { nameOrCode } from '../../../basics/texts';
import { subtreeIds, treeRows } from '../../../basics/tree';
import type { Activity } from '../../schedule/activity';
import { assignmentsUnder } from '../../schedule/activity-records';
import { countedSchedule } from '../../schedule/counted';
import { type Assignees, assigneeOf, wbsTree } from '../../schedule/lookups';
import { activitiesUnder } from '../../schedule/outline';
import type { Assignment, Resource } from '../../schedule/resources';
import type { Schedule } from '../../schedule/schedule';
import { partOfWork, workTerms } from '../../schedule/work-terms';
import { isWork } from '../../schedule/work-units';
import { assignmentQuantity, type DailyLoading, dailyLoadingOf, summedLoading } from '../work/daily-loading';
import { hoursOfWork, type UsageRow } from './usage-rows';

/**
 * The outline with the work of each task, and below it that of each of its assignments. A collapsed summary task keeps the
 * work of all that it hides. Materials are left out.
 */
export function taskUsageRows(schedule: Schedule, collapsed: ReadonlySet<string>): UsageRow[] {
  const totals = summaryTotals(schedule);
  const rows = [groupUnder(schedule, null).rowsAt(0)];
  for (const { node, depth } of treeRows(wbsTree(schedule.wbs), collapsed)) {
    const total = totals.get(node.id)!;
    rows.push([{ kind: 'summary', record: node, depth, label: nameOrCode(node), total, unit: hoursOfWork }]);
    if (!collapsed.has(node.id)) rows.push(groupUnder(schedule, node.id).rowsAt(depth + 1));
  }
  return joined(rows);
}

/** The work of all tasks below a summary task on each day. */
export function summaryDailyLoading(schedule: Schedule, wbsId: string): DailyLoading {
  return entryOf(summaryLoadings(schedule), wbsId, () => {
    const groups = [...subtreeIds(wbsTree(schedule.wbs), wbsId)].map((id) => groupUnder(schedule, id));
    return summedLoading(groups.map(({ loadingOn }) => loadingOn(workTerms(schedule))));
  });
}

/** Those that have been asked for, by the id of the summary task. */
const summaryLoadings = remembered((_: Schedule) => new Map<string, DailyLoading>());

function summaryTotals(schedule: Schedule): ReadonlyMap<string, number> {
  const { topDown, parentOf } = wbsTree(schedule.wbs);
  const totals = new Map(topDown.map(({ id }) => [id, groupUnder(schedule, id).total]));
  for (const { id } of topDown.toReversed()) {
    const parent = parentOf.get(id);
    if (parent) totals.set(parent.id, totals.get(parent.id)! + totals.get(id)!);
  }
  return totals;
}

/** The tasks directly under a summary task, or under the project. */
interface TaskGroup {
  total: number;
  rowsAt: (depth: number) => readonly UsageRow[];
  loadingOn: (terms: Schedule) => DailyLoading;
}

function groupUnder(project: Schedule, wbsId: string | null): TaskGroup {
  const schedule = countedSchedule(project);
  return groupOf(activitiesUnder(schedule, wbsId))(
    assignmentsUnder(schedule, wbsId),
    schedule.resources,
    schedule.roles,
  );
}

/** A group is made anew only when its own tasks or assignments change, so an edit costs little more than what it touches. */
const groupOf = remembered((tasks: readonly Activity[]) =>
  rememberedLast((assignments: readonly Assignment[], resources: Resource[], roles: Assignees['roles']): TaskGroup => {
    const work = groupedBy(
      assignments.filter((assignment) => isWork({ resources }, assignment)),
      ({ activityId }) => activityId,
    );
    const totals = tasks.map(({ id }) => sum((work.get(id) ?? []).map(assignmentQuantity)));
    return {
      total: sum(totals),
      rowsAt: rememberedLast((depth: number) =>
        tasks.flatMap((task, place): UsageRow[] => [
          { kind: 'task', record: task, depth, label: task.name, total: totals[place], unit: hoursOfWork },
          ...(work.get(task.id) ?? []).map((assignment) => assignmentRow({ resources, roles }, assignment, depth + 1)),
        ]),
      ),
      loadingOn: rememberedLast((terms: Schedule) =>
        dailyLoadingOf(partOfWork(terms, tasks, assignments), [...work.values()].flat()),
      ),
    };
  }),
);

function assignmentRow(assignees: Assignees, assignment: Assignment, depth: number): UsageRow {
  const label = nameOrCode(assigneeOf(assignees, assignment));
  const total = assignmentQuantity(assignment);
  return { kind: 'assignment', record: assignment, depth, label, total, unit: hoursOfWork };
}
