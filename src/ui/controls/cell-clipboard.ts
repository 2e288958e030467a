import { type RefObject, useEffect, useEffectEvent } from 'react';
import { parseTabText } from '../../basics/tab-text';
import { sayRefusal } from '../dialogs/refusals';
import { takesText } from '../keys';

type Field = HTMLInputElement | HTMLTextAreaElement | HTMLSelectElement;

/** Has the cell with the focus copied, cut and pasted into as a whole. `back` gives it the focus again. */
export function useCellClipboard(table: RefObject<HTMLTableElement | null>, back: () => void): void {
  const onClipboard = useEffectEvent((event: ClipboardEvent) => {
    const focused = document.activeElement;
    const cell = focused?.closest('td');
    const { clipboardData, type } = event;
    if (!cell || !clipboardData || !table.current!.contains(cell)) return;
    if (takesText(focused)) {
      // The browser answers there, but would run the cells of a block together.
      if (type === 'paste' && isRefusedBlock(clipboardData.getData('text/plain'))) event.preventDefault();
      return;
    }
    const marked = getSelection();
    if (type === 'copy' && marked && !marked.isCollapsed && cell.contains(marked.anchorNode)) return;
    if (type !== 'paste') {
      const text = textOfCell(cell);
      if (!text) return;
      clipboardData.setData('text/plain', text);
    }
    if (type !== 'copy' && retypeCell(cell, type === 'paste' ? clipboardData.getData('text/plain') : '')) back();
    event.preventDefault();
    event.stopPropagation();
  });
  useEffect(() => {
    const listening = new AbortController();
    // Heard before the layout, which would take it for the selected activities.
    const options = { signal: listening.signal, capture: true };
    for (const name of ['copy', 'cut', 'paste'] as const) window.addEventListener(name, onClipboard, options);
    return () => listening.abort();
  }, []);
}

/**
 * Puts a text in the place of what the field of a cell holds, as if it had been typed. False when the cell stays as it is,
 * having no field, or room for only one of several cells.
 */
export function retypeCell(cell: Element, text: string): boolean {
  const field = cell.querySelector<Field>('input, textarea');
  if (!takesText(field) || field!.matches(':disabled, [type="color"]')) return false;
  if (isRefusedBlock(text)) return false;
  field!.focus();
  (field as HTMLInputElement).select();
  document.execCommand(text ? 'insertText' : 'delete', false, text);
  return true;
}

/** Whether a text is that of several cells, for which a single one has no room: the planner is told. */
export function isRefusedBlock(text: string): boolean {
  const isBlock = parseTabText(text).flat().length > 1;
  if (isBlock) sayRefusal('Nothing was pasted: the clipboard holds several cells, and this is a single one.');
  return isBlock;
}

function textOfCell(cell: HTMLElement): string {
  const field = cell.querySelector<Field>('input, textarea, select');
  return field instanceof HTMLSelectElement
    ? (field.selectedOptions[0]?.text ?? '')
    : (field?.value ?? cell.textContent);
}
