import type { RowRef } from '../core/edits/row-places';
import { currentOutlineRows, rowNumberMaps } from '../core/tasks/outline/outline-rows';
import { mspUiStore } from './msp-ui-store';
import { projectStore } from './project-store';

/** The ids of the selected tasks, in the order of the outline. */
export function selectedTasksInRowOrder(): string[] {
  const { schedule, selectedActivities, selectedActivity } = projectStore.getState();
  if (!schedule) return [];
  if (selectedActivities.size === 0) return selectedActivity === null ? [] : [selectedActivity];
  const { activity } = rowNumberMaps(currentOutlineRows(schedule));
  return inOrder([...selectedActivities], (id) => activity.get(id));
}

/** The selected tasks and summary tasks together, in the order of the outline. */
export function selectedRowsInRowOrder(): RowRef[] {
  const { schedule } = projectStore.getState();
  if (!schedule) return [];
  const numbers = rowNumberMaps(currentOutlineRows(schedule));
  const tasks = selectedTasksInRowOrder().map((id): RowRef => ({ kind: 'activity', id }));
  const summaries = [...mspUiStore.getState().selWbs].map((id): RowRef => ({ kind: 'wbs', id }));
  // A summary task may have gone with an undo.
  const present = summaries.filter(({ id }) => numbers.wbs.has(id));
  return inOrder([...tasks, ...present], ({ kind, id }) => numbers[kind].get(id));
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
