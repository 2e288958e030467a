import { activitiesFormat } from '../interchange/copied-activities';
import { putInto } from '../platform/clipboard';
import { isInCell, takesText } from '../ui/keys';
import type { WriteContents } from './activities/clipboard';
import { type Command, isEnabled, runCommand } from './command';
import { isDragging, isLayoutCovered } from './keys';

/** What a layout does when the browser asks for a copy, a cut or a paste. */
interface ClipboardUse {
  /** Whether what is selected in the layout is in sight. Absent: it always is. */
  isInSight?: () => boolean;
  /** The commands, with the given way to the system's clipboard. */
  copying: (write: WriteContents) => Command;
  cutting: (write: WriteContents) => Command;
  /** Is given the activities on the clipboard, or else the text; what there is not is empty. */
  paste: (activities: string, text: string) => void;
}

/** Joins a layout to the system's clipboard until the signal comes. Text fields and the cells of a `Grid` keep theirs. */
export function answerClipboard({ isInSight, copying, cutting, paste }: ClipboardUse, signal: AbortSignal): void {
  // It goes by the focus: the target of a clipboard event is wherever text was last marked.
  const isForLayout = () => {
    const focused = document.activeElement;
    return !isLayoutCovered() && !isDragging() && !takesText(focused) && !isInCell(focused) && (isInSight?.() ?? true);
  };
  const onCopyOrCut = (event: ClipboardEvent) => {
    const { clipboardData, type } = event;
    if (!clipboardData || !isForLayout() || isTextMarked()) return;
    const command = (type === 'cut' ? cutting : copying)((contents) => putInto(clipboardData, contents));
    if (!isEnabled(command)) return;
    event.preventDefault();
    void runCommand(command);
  };
  const onPaste = (event: ClipboardEvent) => {
    if (!isForLayout()) return;
    event.preventDefault();
    const held = (format: string) => event.clipboardData?.getData(format) ?? '';
    const activities = held(activitiesFormat);
    // Browsers take long to hand over what is long.
    paste(activities, activities ? '' : held('text/plain'));
  };
  window.addEventListener('copy', onCopyOrCut, { signal });
  window.addEventListener('cut', onCopyOrCut, { signal });
  window.addEventListener('paste', onPaste, { signal });
}

/** A click on a row leaves text marked, in the page or in the find box; with the focus gone, it is no longer meant. */
function isTextMarked(): boolean {
  const marked = getSelection();
  return marked !== null && !marked.isCollapsed && Boolean(document.activeElement?.contains(marked.anchorNode));
}
