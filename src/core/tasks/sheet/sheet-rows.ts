import { entryOf } from '../../../basics/grouping';
import { compareNatural } from '../../../basics/texts';
import type { Activity } from '../../schedule/activity';
import { byId, wbsTree } from '../../schedule/lookups';
import type { OutlineRow } from '../../schedule/outline';
import type { Schedule, WbsNode } from '../../schedule/schedule';
import { matchesCustomFilter } from './custom-filter';
import { rollUpFigures, type SheetFigures, sheetFigures } from './figures';
import { matchesMspFilter } from './filters';
import { groupKeysOf, groupName } from './groups';
import type { MspRowOptions, MspSheetContext, MspSheetRow } from './records';
import { sortTasks } from './sorting';

/** The rows of the task sheet, before anything is searched for. */
export function buildSheetRows(
  schedule: Schedule,
  outline: readonly OutlineRow[],
  context: MspSheetContext,
  options: MspRowOptions,
): MspSheetRow[] {
  const { filter, group, projectSummary, summaryTasks } = options;
  const listing: Listing = {
    outline,
    context,
    options,
    figures: sheetFigures(schedule, outline),
    indent: projectSummary ? 1 : 0,
  };
  const listed =
    filter === 'summary' ? summaryRows : group !== 'none' ? groupedRows : summaryTasks ? outlineRows : flatRows;
  const rows = listed(listing);
  if (!projectSummary) return rows;
  const fig = listing.figures.project();
  return [{ kind: 'project', key: 'project', depth: 0, id: null, fig, name: schedule.projectName }, ...rows];
}

/** What the rows are made from. */
interface Listing {
  outline: readonly OutlineRow[];
  context: MspSheetContext;
  options: MspRowOptions;
  figures: SheetFigures;
  /** How far all rows stand in, because of the row of the project above them. */
  indent: number;
}

/** Every summary task and no task. */
function summaryRows(listing: Listing): MspSheetRow[] {
  return listing.outline.flatMap((row) => (row.kind === 'wbs' ? summaryRow(listing, row.id, row.depth, false) : []));
}

function flatRows(listing: Listing): MspSheetRow[] {
  return sortedTasks(listing).map((task) => taskRow(listing, task, 0));
}

function groupedRows(listing: Listing): MspSheetRow[] {
  const { context, options, figures, indent } = listing;
  const groups = new Map<string, Activity[]>();
  for (const task of sortedTasks(listing)) {
    for (const key of groupKeysOf(task, options.group, context)) entryOf(groups, key, () => []).push(task);
  }
  const sorted = [...groups].sort(([a], [b]) => compareNatural(a, b));
  return sorted.flatMap(([key, tasks]): MspSheetRow[] => {
    const fig = rollUpFigures(tasks.map(figures.task), context.hpd);
    const heading: MspSheetRow = { kind: 'group', key: `g:${key}`, depth: indent, id: null, fig, name: groupName(key) };
    return [heading, ...tasks.map((task) => taskRow(listing, task, 1, `${key}:${task.id}`))];
  });
}

/** The tasks under their summary tasks. Sorting moves only those that stand directly under the same one. */
function outlineRows(listing: Listing): MspSheetRow[] {
  const { outline, context, options, figures } = listing;
  const passing = isFiltered(options) ? new Set(passingTasks(listing)) : null;
  const summaries = passing && summariesOf(passing, context.s.wbs);
  const rows: MspSheetRow[] = [];
  let tasks: Activity[] = [];
  let depthOfTasks = 0;
  const addTasks = () => {
    for (const task of sortTasks(tasks, options.sort, figures.task)) rows.push(taskRow(listing, task, depthOfTasks));
    tasks = [];
  };
  let hiddenBelow = Number.POSITIVE_INFINITY;
  for (const row of outline) {
    if (row.depth > hiddenBelow) continue;
    hiddenBelow = Number.POSITIVE_INFINITY;
    if (row.kind === 'activity') {
      depthOfTasks = row.depth;
      if (!passing || passing.has(row.activity)) tasks.push(row.activity);
      continue;
    }
    addTasks();
    const isShown = !summaries || summaries.has(row.id);
    const collapsed = options.collapsed.has(row.id);
    if (isShown) rows.push(summaryRow(listing, row.id, row.depth, collapsed));
    if (!isShown || collapsed) hiddenBelow = row.depth;
  }
  addTasks();
  return rows;
}

function isFiltered({ filter, custom }: MspRowOptions): boolean {
  return filter !== 'all' || custom !== null;
}

/** The tasks that the filter lets pass, in the order of their task IDs. */
function passingTasks(listing: Listing): Activity[] {
  const { outline, context, options } = listing;
  const tasks = outline.flatMap((row) => (row.kind === 'activity' ? row.activity : []));
  if (options.custom) {
    const matches = matchesCustomFilter(options.custom, context);
    return tasks.filter((task) => matches(taskRow(listing, task, 0)));
  }
  return tasks.filter((task) => matchesMspFilter(task, options.filter, context.s.dataDate, options.dateRange));
}

function sortedTasks(listing: Listing): Activity[] {
  return sortTasks(passingTasks(listing), listing.options.sort, listing.figures.task);
}

/** The ids of the summary tasks that some tasks lie under. */
function summariesOf(tasks: Iterable<Activity>, wbs: readonly WbsNode[]): ReadonlySet<string> {
  const { parentOf } = wbsTree(wbs);
  const found = new Set<string>();
  for (const { wbsId } of tasks) {
    for (let id = wbsId; id !== null && !found.has(id); id = parentOf.get(id)?.id ?? null) found.add(id);
  }
  return found;
}

function taskRow({ figures, indent }: Listing, task: Activity, depth: number, key = task.id): MspSheetRow {
  return { kind: 'task', key, depth: depth + indent, id: task.id, fig: figures.task(task), a: task };
}

function summaryRow({ context, figures, indent }: Listing, id: string, depth: number, collapsed: boolean): MspSheetRow {
  const { name, code } = byId(context.s.wbs).get(id)!;
  // Files give tasks and summary tasks their ids apart, so a task may have the same one.
  const key = context.rowNo({ kind: 'activity', id }) === undefined ? id : `wbs:${id}`;
  return { kind: 'wbs', key, depth: depth + indent, id, fig: figures.summary(id), name: name || code, collapsed };
}
