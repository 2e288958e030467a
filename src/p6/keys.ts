import { useEffect, useEffectEvent } from 'react';
import { addNewActivity, deleteSelected } from '../commands/activities/add-and-delete';
import { fillDown } from '../commands/activities/cells';
import { copyingThrough, cuttingThrough, pasteText } from '../commands/activities/clipboard';
import { moveBarEarlier, moveBarLater } from '../commands/activities/drag-bars';
import { linkSelected } from '../commands/activities/links';
import { selectAllVisible } from '../commands/activities/selection';
import { type Command, isEnabled, runCommand } from '../commands/command';
import { redo, undo } from '../commands/history';
import { answerKey, commandOfKey, isDragging } from '../commands/keys';
import { takesText } from '../ui/keys';
import { isCovered } from '../ui/layers';
import { openLeveling } from './dialog-commands';
import { showsActivities } from './frame/in-activities';
import { printLayout } from './printing/print-layout';

/** Gives the P6 workspace its keys and joins its table to the system's clipboard, for as long as a screen is shown. */
export function useP6KeyBindings(find: Command): void {
  const onKeyDown = useEffectEvent((event: KeyboardEvent) => {
    // These leave their keys to the browser while they have nothing to work on.
    const finding = [find, printLayout].filter(isEnabled);
    const editing = showsActivities() ? [...activityCommands, ...[deleteSelected].filter(isEnabled)] : [];
    if (answerKey(event, [openLeveling, ...finding, ...editing])) event.stopPropagation();
    // Under a dialog it has to wait, and the browser must not print that.
    else if (commandOfKey(event, finding) === printLayout) event.preventDefault();
  });
  useEffect(() => {
    const listening = new AbortController();
    const { signal } = listening;
    // Heard first, before the table and the cell editor, which keep keys to themselves.
    window.addEventListener('keydown', onKeyDown, { signal, capture: true });
    window.addEventListener('copy', onCopyOrCut, { signal });
    window.addEventListener('cut', onCopyOrCut, { signal });
    window.addEventListener('paste', onPaste, { signal });
    return () => listening.abort();
  }, []);
}

const activityCommands = [
  addNewActivity,
  undo,
  redo,
  selectAllVisible,
  fillDown,
  linkSelected('FS'),
  moveBarEarlier,
  moveBarLater,
];

function onCopyOrCut(event: ClipboardEvent): void {
  const { clipboardData, type } = event;
  if (!clipboardData || !isForTable() || isTextMarked()) return;
  const command = (type === 'cut' ? cuttingThrough : copyingThrough)((text) => {
    clipboardData.setData('text/plain', text);
    return true;
  });
  if (!isEnabled(command)) return;
  event.preventDefault();
  void runCommand(command);
}

function onPaste(event: ClipboardEvent): void {
  if (!isForTable()) return;
  event.preventDefault();
  pasteText(event.clipboardData?.getData('text/plain') ?? '');
}

/** It goes by the focus: the target of a clipboard event is wherever text was last marked. */
function isForTable(): boolean {
  return showsActivities() && !isCovered() && !isDragging() && !takesText(document.activeElement);
}

/** A click on a row leaves text marked, in the page or in the find box; with the focus gone, it is no longer meant. */
function isTextMarked(): boolean {
  const marked = getSelection();
  return marked !== null && !marked.isCollapsed && Boolean(document.activeElement?.contains(marked.anchorNode));
}
