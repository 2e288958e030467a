/** Gives a text that has no room to end a tooltip with all of it. */
export function showCutText(box: HTMLElement): void {
  const isCut = box.scrollWidth > box.clientWidth || box.scrollHeight > box.clientHeight;
  if (isCut) box.title = box.textContent;
  else box.removeAttribute('title');
}
