import { entryOf } from '../../../basics/grouping';
import { joined } from '../../../basics/lists';
import { compareNatural, nameOrCode } from '../../../basics/texts';
import { treeRows } from '../../../basics/tree';
import { isActiveTask } from '../../schedule/activity';
import { findActivity, projectCalendar, wbsTree } from '../../schedule/lookups';
import { outlineParts } from '../../schedule/outline';
import { firstMember, ownDataDate } from '../../schedule/own-project';
import type { WbsNode } from '../../schedule/schedule';
import { matchesCustomFilter } from './custom-filter';
import { rollUpFigures } from './figures';
import { matchesMspFilter } from './filters';
import { groupedRowsOf, groupName } from './groups';
import type { MspRowOptions, MspSheetContext, MspSheetRow } from './records';
import { isInOrder, sortTasks } from './sorting';
import { summaryFigures, type TaskRow, taskRowsUnder } from './task-rows';

/** The rows of the task sheet, before anything is searched for. */
export function buildSheetRows(context: MspSheetContext, options: MspRowOptions): readonly MspSheetRow[] {
  const rows = rowsOfMode(options)(context, options);
  return options.projectSummary ? [projectRow(context), ...rows] : rows;
}

/** The row of the whole project. */
export function projectRow({ s }: MspSheetContext): MspSheetRow {
  return { kind: 'project', key: 'project', depth: 0, id: null, fig: summaryFigures(s).project, name: s.projectName };
}

/** Whether the rows stand in the order of the outline, with summary tasks, so that one can be put between others. */
export function hasOutlineOrder(options: MspRowOptions): boolean {
  return rowsOfMode(options) === outlineRows && isInOrder(options.sort);
}

type RowsOf = (context: MspSheetContext, options: MspRowOptions) => readonly MspSheetRow[];

function rowsOfMode({ filter, group, summaryTasks }: MspRowOptions): RowsOf {
  if (filter === 'summary') return summaryRows;
  if (group !== 'none') return groupedRows;
  return summaryTasks ? outlineRows : flatRows;
}

/** How far the rows at the top stand in: under that of the project, if it is shown. */
function topDepth({ projectSummary }: MspRowOptions): number {
  return projectSummary ? 1 : 0;
}

/** Every summary task and no task. */
const summaryRows: RowsOf = (context, options) =>
  summaryPlaces(context, options).map(({ node, depth }) => summaryRow(context, node, depth, false));

const flatRows: RowsOf = (context, options) =>
  sortTasks(context.s, shownTasks(context, options, topDepth(options)), options.sort);

const groupedRows: RowsOf = (context, options) => {
  const groups = new Map<string, TaskRow[]>();
  const depth = topDepth(options);
  const rowsOfTask = groupedRowsOf(context, options.group);
  for (const task of shownTasks(context, options, depth + 1)) {
    for (const [group, row] of rowsOfTask(task)) entryOf(groups, group, () => []).push(row);
  }
  const sorted = [...groups].sort(([a], [b]) => compareNatural(a, b));
  return joined(
    sorted.flatMap(([group, tasks]) => [
      [groupRow(context, group, tasks, depth)],
      sortTasks(context.s, tasks, options.sort),
    ]),
  );
};

function groupRow({ s }: MspSheetContext, group: string, tasks: readonly TaskRow[], depth: number): MspSheetRow {
  const figures = tasks.filter(({ a }) => isActiveTask(a)).map(({ fig }) => fig);
  const projectId = firstMember(
    s,
    tasks.map(({ a }) => a),
  );
  return {
    kind: 'group',
    key: `g:${group}`,
    depth,
    id: null,
    fig: rollUpFigures(figures, projectCalendar(s, { projectId })),
    name: groupName(group),
    projectId,
  };
}

/** The tasks among their summary tasks. Sorting moves only those that stand directly under the same one. */
const outlineRows: RowsOf = (context, options) => {
  const { s } = context;
  const passes = taskTest(context, options);
  const withTasks = passes && summariesWith(passes, context, options);
  const top = topDepth(options);
  const { collapsed, sort } = options;
  const parts = outlineParts(s, { collapsed, activitiesFirst: !isInOrder(sort) });
  const rows = parts.map((part): readonly MspSheetRow[] => {
    const depth = part.depth + top;
    if ('wbsId' in part) {
      const tasks = taskRowsUnder(s, part.wbsId, depth).slice(part.from, part.end);
      return sortTasks(s, passes ? tasks.filter(passes) : tasks, sort);
    }
    const { node } = part;
    if (withTasks && !withTasks.has(node.id)) return [];
    return [summaryRow(context, node, depth, collapsed.has(node.id))];
  });
  return joined(rows);
};

/** The summary tasks in the order of the outline, and how far they stand in. */
function summaryPlaces({ s }: MspSheetContext, options: MspRowOptions) {
  return treeRows(wbsTree(s.wbs)).map(({ node, depth }) => ({ node, depth: depth + topDepth(options) }));
}

type TaskTest = (task: TaskRow) => boolean;

/** What decides which tasks are shown; null while all are. */
function taskTest(context: MspSheetContext, options: MspRowOptions): TaskTest | null {
  const { filter, custom, dateRange, keptTask } = options;
  if (!custom && filter === 'all') return null;
  const passes: TaskTest = custom
    ? matchesCustomFilter(custom, context)
    : ({ a }) => matchesMspFilter(a, filter, ownDataDate(context.s, a), dateRange);
  return (task) => task.id === keptTask || passes(task);
}

/** The ids of the summary tasks under which a task passes, however far down. */
function summariesWith(passes: TaskTest, context: MspSheetContext, options: MspRowOptions): ReadonlySet<string> {
  const { parentOf } = wbsTree(context.s.wbs);
  const found = new Set<string | undefined>();
  // From the bottom up.
  for (const { node, depth } of summaryPlaces(context, options).reverse()) {
    if (!found.has(node.id) && !taskRowsUnder(context.s, node.id, depth + 1).some(passes)) continue;
    found.add(node.id).add(parentOf.get(node.id)?.id);
  }
  return found as ReadonlySet<string>;
}

/** The tasks that are shown, in the order of their task IDs, all at one depth. */
function shownTasks(context: MspSheetContext, options: MspRowOptions, depth: number): readonly TaskRow[] {
  const runs = outlineParts(context.s).filter((part) => 'wbsId' in part);
  const tasks = joined(runs.map(({ wbsId, from, end }) => taskRowsUnder(context.s, wbsId, depth).slice(from, end)));
  const passes = taskTest(context, options);
  return passes ? tasks.filter(passes) : tasks;
}

function summaryRow({ s }: MspSheetContext, node: WbsNode, depth: number, collapsed: boolean): MspSheetRow {
  const { id } = node;
  const fig = summaryFigures(s).summaries.get(id)!;
  // Files give tasks and summary tasks their ids apart, so two may share one.
  const key = findActivity(s.activities, id) ? `wbs:${id}` : id;
  return { kind: 'wbs', key, depth, id, fig, name: nameOrCode(node), collapsed };
}
