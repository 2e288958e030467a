import { pathTo } from '../basics/tree';
import type { RowRef } from '../core/edits/row-places';
import { wbsTree } from '../core/schedule/lookups';
import { summaryAbove } from '../core/tasks/outline/new-task';
import { currentOutlineRows, rowNumberMaps } from '../core/tasks/outline/outline-rows';
import { mspUiStore } from './msp-ui-store';
import { showsSheet } from './msp-views';
import { projectStore } from './project-store';
import { sheetRows } from './task-sheet';

/**
 * The ids of the selected tasks, in the order of the sheet; in a view without one, in that of the outline. One that was
 * selected in another layout may have no row in the sheet, and is then not among them: no command may change what nobody sees.
 */
export function selectedTasksInRowOrder(): string[] {
  const { schedule, selectedActivities, selectedActivity } = projectStore.getState();
  if (!schedule) return [];
  const selected =
    selectedActivities.size === 0 && selectedActivity !== null ? new Set([selectedActivity]) : selectedActivities;
  const shown = shownInSheet('task');
  if (shown) return [...shown].filter((id) => selected.has(id));
  const { activity } = rowNumberMaps(currentOutlineRows(schedule));
  return inOrder([...selected], (id) => activity.get(id));
}

/**
 * The ids of the tasks or of the summary tasks that the sheet shows, in its order and each once, though a task may have a row
 * for each of its resources. Null in a view without the sheet, which has no filters and no closed rows.
 */
export function shownInSheet(kind: 'task' | 'wbs'): ReadonlySet<string> | null {
  if (!showsSheet(mspUiStore.getState())) return null;
  return new Set(sheetRows().flatMap((row) => (row.kind === kind ? row.id! : [])));
}

/** The selected tasks and summary tasks together, in the order of the outline. */
export function selectedRowsInRowOrder(): RowRef[] {
  const { schedule } = projectStore.getState();
  if (!schedule) return [];
  const numbers = rowNumberMaps(currentOutlineRows(schedule));
  const tasks = selectedTasksInRowOrder().map((id): RowRef => ({ kind: 'activity', id }));
  const summaries = [...mspUiStore.getState().selWbs].map((id): RowRef => ({ kind: 'wbs', id }));
  // A summary task may have gone with an undo.
  const shown = shownInSheet('wbs');
  const present = summaries.filter(({ id }) => numbers.wbs.has(id) && (shown?.has(id) ?? true));
  return inOrder([...tasks, ...present], ({ kind, id }) => numbers[kind].get(id));
}

/**
 * The row above another one in the outline, or with null the last of all. What lies under a closed summary task does not
 * count: there it is that task.
 */
export function rowAbove(below: RowRef | null): RowRef | null {
  const { schedule, collapsedWbs } = projectStore.getState();
  if (!schedule) return null;
  const outline = currentOutlineRows(schedule);
  const place = below ? rowNumberMaps(outline)[below.kind].get(below.id)! - 1 : outline.length;
  const above = outline[place - 1];
  if (!above) return null;
  const closed = pathTo(wbsTree(schedule.wbs), summaryAbove(schedule, above)).find(({ id }) => collapsedWbs.has(id));
  return closed ? { kind: 'wbs', id: closed.id } : above;
}

/** Makes some tasks and summary tasks all that is selected; the focus is a task. */
export function selectTaskRows(taskIds: ReadonlySet<string>, summaryIds: ReadonlySet<string>, focus?: string): void {
  // In this order: selecting tasks empties the selection of summary tasks.
  projectStore.getState().setActivitySelection(taskIds, focus);
  mspUiStore.setState({ selWbs: summaryIds });
}

function inOrder<Item>(items: Item[], numberOf: (item: Item) => number | undefined): Item[] {
  if (items.length < 2) return items;
  return items
    .map((item) => ({ item, number: numberOf(item) ?? 0 }))
    .sort((a, b) => a.number - b.number)
    .map(({ item }) => item);
}
