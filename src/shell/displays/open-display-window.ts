import { displayAddress, newDisplayId } from '../../platform/address';
import { type DisplayPlacement, type DisplaySetup, displaysStore } from '../../state/displays-store';
import { keepDisplayLayout } from '../../state/p6-layout-store';

/** Opens a view in a window of its own, and tells whether the browser let it. */
export function openDisplayWindow({ view, choices, layout, x, y, w, h }: DisplayPlacement): boolean {
  const id = newDisplayId();
  const features = ['popup=yes', `width=${Math.round(w)}`, `height=${Math.round(h)}`];
  if (x !== null && y !== null) features.push(`left=${Math.round(x)}`, `top=${Math.round(y)}`);
  const opened = window.open(displayAddress({ view, id, choices }), `vantrel-display-${id}`, features.join(','));
  // In time: its page is not loaded before this one is done here.
  if (opened && layout) keepDisplayLayout(id, layout);
  // What it was asked for is the size of the page, without the frame around it.
  opened?.resizeTo(w, h);
  return opened !== null;
}

/** Opens the windows of a setup. Most browsers let one open at each click; the others wait in the store. */
export function openDisplaySetup({ windows }: DisplaySetup): void {
  displaysStore.getState().setQueue(windows.filter((placement) => !openDisplayWindow(placement)));
}
