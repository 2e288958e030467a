/** The view and the id of a display window, which stand in the fragment of its address; null in the main window. */
export function displayRouteFromHash(): { view: string; id: string } | null {
  const match = /[#&]display=([^&]*)&id=([^&]*)/.exec(globalThis.location?.hash ?? '');
  return match && { view: new URLSearchParams(`view=${match[1]}`).get('view')!, id: match[2] };
}

/** Whether this window shows one view of another window's project. */
export function isDisplayWindow(): boolean {
  return displayRouteFromHash() !== null;
}

/** The address of a display window. */
export function displayAddress(view: string, id: string): string {
  return `${location.href.split('#')[0]}#display=${encodeURIComponent(view)}&id=${id}`;
}

let displayWindowCounter = 0;

/** An id that no other display window has had. It begins with the time. */
export function newDisplayId(): string {
  return Date.now().toString(36) + (displayWindowCounter++).toString(36);
}

/** When the display window with an id was opened; null for an id of another kind. */
export function displayOpenedAt(id: string): number | null {
  return /^[0-9a-z]{9,}$/.test(id) ? Number.parseInt(id.slice(0, 8), 36) : null;
}

/** Opens a page of the web beside this one. It gets no hold on this one and does not learn where it was called from. */
export function openWebPage(page: URL): void {
  window.open(page.href, '_blank', 'noopener,noreferrer');
}
