import { toTabText } from '../../core/fields/tab-text';
import { moveRowsBetween } from '../../core/tasks/outline/move-rows';
import { writeClipboardText } from '../../platform/clipboard';
import { mspUiStore } from '../../state/msp-ui-store';
import { showsTasks } from '../../state/msp-views';
import { type ProjectStoreState, projectStore } from '../../state/project-store';
import { rowAbove, selectedRowsInRowOrder, selectedTasksInRowOrder } from '../../state/task-selection';
import { sheetColumns, sheetContext, sheetRows } from '../../state/task-sheet';
import { copyingThrough, cuttingThrough, pastingThrough } from '../activities/clipboard';
import { hasSelection } from '../activities/selection';
import { type Command, runCommand } from '../command';

/* The clipboard in the task sheet. The same tasks are copied in every layout; spreadsheets get what this one shows. */

type WriteText = Parameters<typeof copyingThrough>[0];

const shownInSheet = {
  noun: 'task',
  way: 'Ctrl+V pastes them above the selected row.',
  ids: selectedTasksInRowOrder,
  text: selectedRowsAsText,
};

export const copyingTasksThrough = (write: WriteText): Command => copyingThrough(write, shownInSheet);
export const cuttingTasksThrough = (write: WriteText): Command => cuttingThrough(write, shownInSheet);

export const copyTasks: Command = { ...copyingTasksThrough(writeClipboardText), enabled: hasSelectedTasks };
export const cutTasks: Command = { ...cuttingTasksThrough(writeClipboardText), enabled: hasSelectedTasks };

/** Pasted tasks stand side by side above the first selected row, or else below all others. */
const pasteAboveSelection = pastingThrough('task', '.', (pasted, ids) => {
  const [below = null] = selectedRowsInRowOrder();
  const rows = ids.map((id) => ({ kind: 'activity' as const, id }));
  return moveRowsBetween(pasted, rows, rowAbove(below), below);
});

/** Where there is nothing to paste yet, it says so. */
export const pasteTasks: Command = {
  ...pasteAboveSelection,
  enabled: canUseClipboard,
  run: () => runCommand(pasteAboveSelection),
};

function hasSelectedTasks(project: ProjectStoreState): boolean {
  return canUseClipboard(project) && hasSelection(project);
}

/** What is selected in a view of resources is work of somebody, and not the task. */
function canUseClipboard({ schedule }: ProjectStoreState): boolean {
  return schedule !== null && showsTasks(mspUiStore.getState());
}

/** The selected tasks as the sheet shows them, under the titles of its columns. */
function selectedRowsAsText(): string {
  const context = sheetContext();
  if (!context) return '';
  const { selectedActivities } = projectStore.getState();
  const columns = sheetColumns();
  const rows = sheetRows().filter(({ a }) => a && selectedActivities.has(a.id));
  return toTabText([
    columns.map(({ label }) => label),
    ...rows.map((row) => columns.map(({ text }) => text(row, context))),
  ]);
}
