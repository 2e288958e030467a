/** Gives the keys back to the task sheet, if it is shown; a cell that is being typed takes its text by that. */
export function focusSheet(): void {
  document.querySelector<HTMLElement>('.msp-sheet-pane')?.focus({ preventScroll: true });
}
