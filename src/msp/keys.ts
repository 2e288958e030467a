import { useEffect } from 'react';
import { pasteContents } from '../commands/activities/clipboard';
import { answerClipboard } from '../commands/clipboard-events';
import { type Command, isEnabled } from '../commands/command';
import { answerKey, commandOfKey, isLayoutCovered } from '../commands/keys';
import { copyingTasksThrough, cuttingTasksThrough, inSheet } from '../commands/tasks/clipboard';
import { deleteSelectedRows, insertTask } from '../commands/tasks/insert-and-delete';
import { linkSelection, unlinkSelection } from '../commands/tasks/link-tasks';
import { indentSelection, outdentSelection } from '../commands/tasks/outline';
import { answerPartKey } from '../panes/window-parts';
import { mspUiStore } from '../state/msp-ui-store';
import { showsSheet, showsTasks } from '../state/msp-views';
import { projectStore } from '../state/project-store';
import { hasOpenDialog } from '../ui/dialogs/dialog';
import { isField } from '../ui/keys';
import { openAssignResources, openTaskInformation } from './dialogs/dialog-commands';
import { focusSheet, placeOfKeys } from './frame/focus-sheet';
import { answerTimeKey } from './frame/time-keys';
import { findTask } from './frame/view-commands';
import { printCurrentView } from './printing/print-view';
import { pasteIntoSheet } from './sheet/paste-rows';

const searching: readonly Command[] = [findTask, printCurrentView];
const working: readonly Command[] = [
  insertTask,
  deleteSelectedRows,
  linkSelection,
  unlinkSelection,
  indentSelection,
  outdentSelection,
];
const opening: readonly Command[] = [openTaskInformation, openAssignResources];

export const mspKeyCommands = [...searching, ...working, ...opening];

const windowParts = {
  parts: [
    '.msp-panes > :not(.msp-timeline, .msp-form-pane)',
    '.msp-ribbon',
    '.msp-tabrow',
    '.msp-titlebar',
    '.msp-status',
    '.msp-form-pane',
    '.msp-timeline',
  ],
  bars: '.msp-ribbon, .msp-tabrow, .msp-titlebar, .msp-status',
  placeOfKeys,
  goBack: focusSheet,
};

/**
 * Gives the layout its keys and joins its sheet to the system's clipboard, for as long as it is shown. The sheet, its cell
 * editor and the dialogs hear a key first, and keep what they have answered.
 */
export function useMspKeys(): void {
  useEffect(() => {
    const listening = new AbortController();
    const { signal } = listening;
    window.addEventListener('keydown', onKeyDown, { signal });
    window.addEventListener('keydown', keepFromBrowser, { signal, capture: true });
    const paste = (activities: string, text: string) => pasteContents(activities, text, inSheet, pasteIntoSheet);
    answerClipboard(
      { isInSight: isSelectionInSight, copying: copyingTasksThrough, cutting: cuttingTasksThrough, paste },
      signal,
    );
    return () => listening.abort();
  }, []);
}

function onKeyDown(event: KeyboardEvent): void {
  if (event.defaultPrevented) return;
  if ((!isLayoutCovered() && answerPartKey(event, windowParts)) || (!isField(event.target) && answerTimeKey(event))) {
    event.preventDefault();
    return;
  }
  const commands = mspKeyCommands.filter(takesKeys);
  // Under a question or a menu the print has to wait, and the browser must not print that.
  if (!answerKey(event, commands) && commandOfKey(event, commands) === printCurrentView) event.preventDefault();
}

function takesKeys(command: Command): boolean {
  // These leave their keys to the browser while they have nothing to work on.
  if (searching.includes(command)) return isEnabled(command);
  if (command === deleteSelectedRows) return hasSelectedRows() && isSelectionInSight();
  // A dialog would take the place of the open one, and of what has been typed there.
  return !opening.includes(command) || !hasOpenDialog();
}

/** The cell editor keeps these keys to itself, but the browser must not print or search the rows in view for that. */
function keepFromBrowser(event: KeyboardEvent): void {
  const isInCell = (event.target as Element).matches('.cell-edit');
  if (isInCell && commandOfKey(event, searching)) event.preventDefault();
}

/**
 * Whether the user sees what Delete and the clipboard would take. The sheet shows all that is selected, and the other views
 * of tasks at best a single task. What is selected in a view of resources is work of somebody, and not the task.
 */
function isSelectionInSight(): boolean {
  const state = mspUiStore.getState();
  if (showsSheet(state)) return true;
  const { size } = projectStore.getState().selectedActivities;
  const isShown = size === 1 && document.querySelector('[data-takes-keys] .selected') !== null;
  return showsTasks(state) && state.selWbs.size === 0 && (size === 0 || isShown);
}

function hasSelectedRows(): boolean {
  const { selectedActivities, selectedActivity } = projectStore.getState();
  return selectedActivities.size > 0 || selectedActivity !== null || mspUiStore.getState().selWbs.size > 0;
}
