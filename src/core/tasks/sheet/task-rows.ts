import { remembered, rememberedLast } from '../../../basics/remembered';
import type { Time } from '../../../basics/time';
import { costsOf } from '../../cost/activity-costs';
import { earnedShare, earningNode, plannedBy } from '../../cost/earned-value';
import { type Activity, isActiveTask } from '../../schedule/activity';
import { assignmentsUnder, expensesUnder } from '../../schedule/activity-records';
import { hasBaseline } from '../../schedule/assigned-baseline';
import { defaultCalendar, projectCalendar, wbsTree } from '../../schedule/lookups';
import { activitiesUnder } from '../../schedule/outline';
import { ownDataDate, wbsMember } from '../../schedule/own-project';
import type { Assignment, Resource } from '../../schedule/resources';
import type { RegisterRow, Schedule, WbsNode } from '../../schedule/schedule';
import { partOfWork, workTerms } from '../../schedule/work-terms';
import { addSum, emptySum, type FigureSum, figuresOfSum, sumOfFigures, taskFigures } from './figures';
import type { MspFigures, MspSheetRow } from './records';

/** The row of a task. */
export type TaskRow = MspSheetRow & { kind: 'task'; id: string; a: Activity };

/** The rows of the tasks directly under a summary task, or under the project, in the order of their task IDs. */
export function taskRowsUnder(schedule: Schedule, wbsId: string | null, depth: number): readonly TaskRow[] {
  return groupUnder(schedule, wbsId).rowsAt(depth);
}

/** The figures of each summary task, by its id, and of the project: those of all tasks below, shown or not. */
export const summaryFigures = remembered((schedule: Schedule) => {
  const { topDown, parentOf } = wbsTree(schedule.wbs);
  const sums = new Map<string, FigureSum>(topDown.map(({ id }) => [id, emptySum()]));
  const project = emptySum();
  addSum(project, groupUnder(schedule, null).sum);
  for (let i = topDown.length - 1; i >= 0; i--) {
    const { id } = topDown[i];
    const sum = sums.get(id)!;
    const parent = parentOf.get(id);
    addSum(sum, groupUnder(schedule, id).sum);
    addSum(parent ? sums.get(parent.id)! : project, sum);
  }
  const summaries = new Map<string, MspFigures>();
  for (const [id, sum] of sums) summaries.set(id, figuresOfSum(sum, projectCalendar(schedule, { wbsId: id })));
  return {
    summaries: summaries as ReadonlyMap<string, MspFigures>,
    project: figuresOfSum(project, defaultCalendar(schedule)),
  };
});

/** The tasks directly under a summary task. */
interface TaskGroup {
  rowsAt: (depth: number) => readonly TaskRow[];
  sum: FigureSum;
}

function groupUnder(schedule: Schedule, wbsId: string | null): TaskGroup {
  const { resources, wbs } = schedule;
  return groupOf(activitiesUnder(schedule, wbsId))(
    assignmentsUnder(schedule, wbsId),
    expensesUnder(schedule, wbsId),
    resources,
    workTerms(schedule),
    earningNode(wbs, wbsId),
    hasBaseline(schedule, wbsMember(schedule, wbsId)),
    ownDataDate(schedule, { wbsId }),
  );
}

/** A group is made anew only when its own tasks, assignments or expenses change, so an edit costs little more than what it touches. */
const groupOf = remembered((tasks: readonly Activity[]) =>
  rememberedLast(
    (
      assignments: readonly Assignment[],
      expenses: readonly RegisterRow[],
      resources: readonly Resource[],
      terms: Schedule,
      earning: WbsNode | undefined,
      hasBaseline: boolean,
      dataDate: Time | null,
    ): TaskGroup => {
      const costs = costsOf(assignments, resources, expenses);
      const project = partOfWork(terms, tasks, assignments);
      const figures = tasks.map((task) => {
        const planned = dataDate === null ? 0 : plannedBy(project, task, 1, dataDate);
        return taskFigures(task, costs.get(task.id), { hasBaseline, planned, earned: earnedShare(task, earning) });
      });
      const rowsAt = rememberedLast((depth: number) =>
        tasks.map((a, place): TaskRow => ({ kind: 'task', key: a.id, depth, id: a.id, fig: figures[place], a })),
      );
      return { rowsAt, sum: sumOfFigures(figures.filter((_, place) => isActiveTask(tasks[place]))) };
    },
  ),
);
