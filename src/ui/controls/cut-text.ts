/** Gives a text, or a field, that has no room to end a tooltip with all of it. */
export function showCutText(box: HTMLElement, holder = box): void {
  const isCut = box.scrollWidth > box.clientWidth || box.scrollHeight > box.clientHeight;
  if (isCut) holder.title = box instanceof HTMLInputElement ? box.value : box.textContent;
  else holder.removeAttribute('title');
}
