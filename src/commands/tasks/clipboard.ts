import { toTabText } from '../../core/fields/tab-text';
import { writeClipboardText } from '../../platform/clipboard';
import { projectStore } from '../../state/project-store';
import { sheetColumns, sheetContext, sheetRows } from '../../state/task-sheet';
import { copyingThrough, cuttingThrough } from '../activities/clipboard';
import type { Command } from '../command';

/* Copy and cut in the task sheet. The same tasks are copied in every layout; spreadsheets get what this one shows. */

type WriteText = Parameters<typeof copyingThrough>[0];

export const copyingTasksThrough = (write: WriteText): Command => copyingThrough(write, selectedRowsAsText);
export const cuttingTasksThrough = (write: WriteText): Command => cuttingThrough(write, selectedRowsAsText);

export const copyTasks = copyingTasksThrough(writeClipboardText);
export const cutTasks = cuttingTasksThrough(writeClipboardText);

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
