import { toTabText } from '../../basics/tab-text';
import type { Schedule } from '../../core/schedule/schedule';
import { copyRows, pasteRows } from '../../core/tasks/outline/copied-rows';
import { deleteRows } from '../../core/tasks/outline/delete-rows';
import { type MeantRows, meantRows } from '../../core/tasks/outline/meant-rows';
import { idsOfKind } from '../../core/tasks/outline/outline-rows';
import { recordOfRow } from '../../core/tasks/sheet/columns';
import { sheetLines } from '../../core/tasks/sheet/copied-lines';
import { writeThroughCopyEvent } from '../../platform/clipboard';
import { mspUiStore } from '../../state/msp-ui-store';
import { showsTasks } from '../../state/msp-views';
import { type ProjectStoreState, projectStore } from '../../state/project-store';
import { rowAbove, selectedRowsInRowOrder } from '../../state/task-selection';
import { passingTasks, sheetColumns, sheetContext, sheetRows } from '../../state/task-sheet';
import {
  type ClipboardManner,
  copyingThrough,
  cuttingThrough,
  pasting,
  type WriteContents,
} from '../activities/clipboard';
import { hasSelection } from '../activities/selection';
import { type Command, runCommand } from '../command';
import { keepCopy } from './copied-sheets';

/* The clipboard in the task sheet. The same tasks are copied in every layout; spreadsheets get what this one shows. */

export const inSheet: ClipboardManner = {
  noun: 'task',
  way: 'Ctrl+V pastes above the selected row.',
  copied: (schedule) => copyRows(schedule, meantBySelection(schedule)),
  left: (schedule) => deleteRows(schedule, meantBySelection(schedule)),
  text: selectedRowsAsText,
  // They stand side by side above the first selected row, or else below all others.
  pasted: (schedule, copied) => {
    const [below = null] = selectedRowsInRowOrder();
    const { schedule: edited, rows } = pasteRows(schedule, copied, rowAbove(below), below);
    return { schedule: edited, ids: [...idsOfKind(rows, 'activity')], wbsIds: [...idsOfKind(rows, 'wbs')] };
  },
  remark: () => '.',
};

export const copyingTasksThrough = (write: WriteContents): Command => ({
  ...copyingThrough(write, inSheet),
  enabled: hasSelectedRows,
});
export const cuttingTasksThrough = (write: WriteContents): Command => ({
  ...cuttingThrough(write, inSheet),
  enabled: hasSelectedRows,
});

export const copyTasks = copyingTasksThrough(writeThroughCopyEvent);
export const cutTasks = cuttingTasksThrough(writeThroughCopyEvent);

const pasteAboveSelection = pasting(inSheet);

/** Where there is nothing to paste yet, it says so. */
export const pasteTasks: Command = {
  ...pasteAboveSelection,
  enabled: canUseClipboard,
  run: () => runCommand(pasteAboveSelection),
};

function hasSelectedRows(project: ProjectStoreState): boolean {
  return canUseClipboard(project) && (hasSelection(project) || mspUiStore.getState().selWbs.size > 0);
}

/** What is selected in a view of resources is work of somebody, and not the task. */
function canUseClipboard({ schedule }: ProjectStoreState): boolean {
  return schedule !== null && showsTasks(mspUiStore.getState());
}

function meantBySelection(schedule: Schedule): MeantRows {
  return meantRows(schedule, selectedRowsInRowOrder(), passingTasks());
}

/** The selected rows as the sheet shows them, under the titles of its columns. */
function selectedRowsAsText(): string {
  const context = sheetContext();
  if (!context) return '';
  const { selectedActivities } = projectStore.getState();
  const columns = sheetColumns();
  const { selWbs } = mspUiStore.getState();
  const rows = sheetRows().filter(({ kind, id }) =>
    kind === 'wbs' ? selWbs.has(id!) : kind === 'task' && selectedActivities.has(id!),
  );
  const titles = columns.map(({ label }) => label);
  const texts = rows.map((row) => columns.map(({ text }) => text(row, context)));
  const lines = sheetLines(titles, columns, texts);
  keepCopy({ lines: lines.map((line, place) => ({ ...line, row: recordOfRow(rows[place]) })) });
  return toTabText([titles, ...texts]);
}
