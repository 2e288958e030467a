/** Gives a text that has no room to end a tooltip with all of it. */
export function showCutText(box: HTMLElement): void {
  if (box.scrollWidth > box.clientWidth) box.title = box.textContent;
  else box.removeAttribute('title');
}
