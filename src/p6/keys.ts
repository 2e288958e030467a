import { useEffect, useEffectEvent } from 'react';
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
import { showsActivities } from './frame/in-activities';
import { printLayout } from './printing/print-layout';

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
export function useP6KeyBindings(find: Command): void {
  const onKeyDown = useEffectEvent((event: KeyboardEvent) => {
    // These leave their keys to the browser while they have nothing to work on.
    const finding = [find, printLayout].filter(isEnabled);
    const editing = showsActivities() ? activityCommands() : [];
    if (answerKey(event, [openLeveling, ...finding, ...editing])) event.stopPropagation();
    // Under a dialog it has to wait, and the browser must not print that.
    else if (commandOfKey(event, finding) === printLayout) event.preventDefault();
  });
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

function goToPart(event: KeyboardEvent): void {
  if (event.defaultPrevented || isLayoutCovered()) return;
  if (answerPartKey(event, windowParts)) event.preventDefault();
}

/** What the system's clipboard does where activities are in sight. */
export const activityClipboard = { copying: copyingThrough, cutting: cuttingThrough, paste: pasteContents };

/** What the keys do there. */
export function activityCommands(): Command[] {
  // Without a selection, the key is left to the browser.
  return [...editingCommands, ...[deleteSelected].filter(isEnabled)];
}

const editingCommands = [
  addNewActivity,
  undo,
  redo,
  selectAllVisible,
  fillDown,
  linkSelected('FS'),
  moveBarEarlier,
  moveBarLater,
];
