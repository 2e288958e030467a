/** What a display window shows. It stands in the fragment of its address, and so is the same when it is loaded again. */
export interface DisplayRoute {
  view: string;
  id: string;
  /** What has been chosen within its views, by name, such as the dashboard. */
  choices?: Readonly<Record<string, string>> | undefined;
}

/** Null in the main window. */
export function displayRouteFromHash(): DisplayRoute | null {
  const fragment = new URLSearchParams(globalThis.location?.hash.slice(1));
  const { display: view, id, ...choices } = Object.fromEntries(fragment);
  return view === undefined || id === undefined ? null : { view, id, choices };
}

/** Whether this window shows one view of another window's project. */
export function isDisplayWindow(): boolean {
  return displayRouteFromHash() !== null;
}

/** The address of a display window. */
export function displayAddress({ view, id, choices }: DisplayRoute): string {
  return `${location.href.split('#')[0]}#${new URLSearchParams({ display: view, id, ...choices })}`;
}

/** Has a display window show something else from now on, and when it is loaded again. The main window has no such address. */
export function changeDisplayRoute(change: Partial<DisplayRoute>): void {
  const route = displayRouteFromHash();
  if (route) history.replaceState(history.state, '', displayAddress({ ...route, ...change }));
}

/** What has been chosen under a name in this display window; nothing in the main window. */
export function displayChoice(name: string): string | undefined {
  return displayRouteFromHash()?.choices?.[name];
}

export function keepDisplayChoice(name: string, value: string): void {
  changeDisplayRoute({ choices: { ...displayRouteFromHash()?.choices, [name]: value } });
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
