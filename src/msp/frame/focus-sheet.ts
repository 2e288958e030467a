import { dialogStore } from '../../ui/dialogs/dialog';

/**
 * Gives the keys back to the task sheet, or to the view in its place that says `data-takes-keys`; a cell that is being typed
 * takes its text by that. Over the sheet, an open dialog has them. Without either they go to the page, from which a sheet
 * that appears takes them.
 */
export function focusSheet(): void {
  const focused = document.activeElement as HTMLElement;
  const dialog = dialogStore.getState().open.at(-1)?.box;
  if (dialog?.contains(focused)) return;
  const place = dialog ?? placeOfKeys();
  if (place) place.focus({ preventScroll: true });
  else focused.blur();
}

/** The part of the view that takes keys, where it has only one. */
export function placeOfKeys(): HTMLElement | null {
  return document.querySelector('.msp-sheet-pane, [data-takes-keys]');
}
