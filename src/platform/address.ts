/** The view and the id of a display window, which stand in the fragment of its address; null in the main window. */
export function displayRouteFromHash(): { view: string; id: string } | null {
  const match = /[#&]display=([^&]*)&id=([^&]*)/.exec(globalThis.location?.hash ?? '');
  return match && { view: new URLSearchParams(`view=${match[1]}`).get('view')!, id: match[2] };
}

/** Opens a page of the web beside this one. It gets no hold on this one and does not learn where it was called from. */
export function openWebPage(page: URL): void {
  window.open(page.href, '_blank', 'noopener,noreferrer');
}
