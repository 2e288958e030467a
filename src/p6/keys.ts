import { useEffect } from 'react';
import { addNewActivity, deleteSelected } from '../commands/activities/add-and-delete';
import { fillDown } from '../commands/activities/cells';
import { copyingThrough, cuttingThrough, pasteContents } from '../commands/activities/clipboard';
import { moveBarEarlier, moveBarLater } from '../commands/activities/drag-bars';
import { linkSelected } from '../commands/activities/relationships';
import { selectAllVisible } from '../commands/activities/selection';
import { answerClipboard } from '../commands/clipboard-events';
import { type Command, isEnabled } from '../commands/command';
import { redo, undo } from '../commands/history';
import { answerKey, commandOfKey, isLayoutCovered } from '../commands/keys';
import { answerPartKey } from '../panes/window-parts';
import { openLeveling } from './dialog-commands';
import { find } from './frame/find';
import { showsActivities } from './frame/in-activities';
import { printLayout } from './printing/print-layout';

/** What the keys do in every window of the layout. */
const windowCommands: readonly Command[] = [openLeveling, find, printLayout];

/** What they do where activities are in sight. */
const editingCommands: readonly Command[] = [
  addNewActivity,
  undo,
  redo,
  selectAllVisible,
  fillDown,
  linkSelected('FS'),
  moveBarEarlier,
  moveBarLater,
  deleteSelected,
];

export const p6KeyCommands = [...windowCommands, ...editingCommands];

const windowParts = {
  parts: [
    '.p6-window > :not(.p6-tabrow, .p6-layoutbar, .p6-lower)',
    '.p6-lower',
    '.p6-rail-right',
    '.cl-menubar',
    '.cl-toolbar',
    '.p6-rail-left',
    '.p6-layoutbar',
  ],
  bars: '.cl-titlebar, .cl-menubar, .cl-toolbar, .p6-rail, .p6-tabrow, .p6-layoutbar, .p6-status',
};

/** Gives the P6 workspace its keys and joins its table to the system's clipboard, for as long as a screen is shown. */
export function useP6KeyBindings(): void {
  useEffect(() => {
    const listening = new AbortController();
    const { signal } = listening;
    // Heard first, before the table and the cell editor, which keep keys to themselves.
    window.addEventListener('keydown', onKeyDown, { signal, capture: true });
    // Heard last: Escape may have closed a menu or emptied a field.
    window.addEventListener('keydown', goToPart, { signal });
    answerClipboard({ isInSight: showsActivities, ...activityClipboard }, signal);
    return () => listening.abort();
  }, []);
}

function onKeyDown(event: KeyboardEvent): void {
  const commands = [...windowCommands.filter(takesKeys), ...(showsActivities() ? activityCommands() : [])];
  if (answerKey(event, commands)) event.stopPropagation();
  // Under a dialog it has to wait, and the browser must not print that.
  else if (commandOfKey(event, commands) === printLayout) event.preventDefault();
}

/** Some leave their keys to the browser while they have nothing to work on. */
function takesKeys(command: Command): boolean {
  return ![find, printLayout, deleteSelected].includes(command) || isEnabled(command);
}

function goToPart(event: KeyboardEvent): void {
  if (event.defaultPrevented || isLayoutCovered()) return;
  if (answerPartKey(event, windowParts)) event.preventDefault();
}

/** What the system's clipboard does where activities are in sight. */
export const activityClipboard = { copying: copyingThrough, cutting: cuttingThrough, paste: pasteContents };

/** What the keys do there. */
export function activityCommands(): Command[] {
  return editingCommands.filter(takesKeys);
}
