/**
 * Gives the keys back to the task sheet; a cell that is being typed takes its text by that. While no sheet is shown they
 * go to the page, from which one that appears takes them.
 */
export function focusSheet(): void {
  const sheet = document.querySelector<HTMLElement>('.msp-sheet-pane');
  if (sheet) sheet.focus({ preventScroll: true });
  else (document.activeElement as HTMLElement).blur();
}
