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
 * The ids of the selected tasks, in the order of the outline. One that was selected in another layout may have no row in the
 * sheet, and is then not among them: no command may change what nobody sees.
 */
export function selectedTasksInRowOrder(): string[] {
  const { schedule, selectedActivities, selectedActivity } = projectStore.getState();
  if (!schedule) return [];
  const selected = selectedActivities.size === 0 && selectedActivity !== null ? [selectedActivity] : selectedActivities;
  const { activity } = rowNumberMaps(currentOutlineRows(schedule));
  return inOrder([...selected].filter(isShown('task')), (id) => activity.get(id));
}

/** Tells of tasks or summary tasks whether the view shows them. Only the sheet has filters and closed rows. */
function isShown(kind: 'task' | 'wbs'): (id: string) => boolean {
  if (!showsSheet(mspUiStore.getState())) return () => true;
  const ids = new Set(sheetRows().map((row) => (row.kind === kind ? row.id : null)));
  return (id) => ids.has(id);
}

/** The selected tasks and summary tasks together, in the order of the outline. */
export function selectedRowsInRowOrder(): RowRef[] {
  const { schedule } = projectStore.getState();
  if (!schedule) return [];
  const numbers = rowNumberMaps(currentOutlineRows(schedule));
  const tasks = selectedTasksInRowOrder().map((id): RowRef => ({ kind: 'activity', id }));
  const summaries = [...mspUiStore.getState().selWbs].map((id): RowRef => ({ kind: 'wbs', id }));
  // A summary task may have gone with an undo.
  const isSeen = isShown('wbs');
  const present = summaries.filter(({ id }) => numbers.wbs.has(id) && isSeen(id));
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
