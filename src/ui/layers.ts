import { type RefObject, useLayoutEffect } from 'react';
import { controlsIn } from './focus';

/** What lies over the workspace now, the uppermost last, each with what had the focus before it. */
const layers: { layer: HTMLElement; opener: HTMLElement | null }[] = [];

/**
 * Whether a dialog, a menu or another screen lies over the workspace, whose keys and clipboard must then rest. A layer
 * that is marked `data-shares-keys` lets them go on.
 */
export function isCovered(): boolean {
  return layers.some(({ layer }) => layer.dataset.sharesKeys === undefined);
}

export function isUppermost(layer: HTMLElement | null): boolean {
  return layers.at(-1)?.layer === layer;
}

/**
 * Makes an element a layer for as long as it is shown: it covers the workspace, takes the focus, and in the end gives
 * the focus back to where it was. `firstFocus` must be the same function at every drawing.
 */
export function useLayer(
  element: RefObject<HTMLElement | null>,
  firstFocus?: (layer: HTMLElement) => HTMLElement | null | undefined,
): void {
  useLayoutEffect(() => {
    const layer = element.current;
    if (!layer) return;
    const entry = { layer, opener: document.activeElement as HTMLElement | null };
    const table = entry.opener?.closest('table');
    layers.push(entry);
    (firstFocus?.(layer) ?? layer).focus({ preventScroll: true });
    return () => {
      layers.splice(layers.indexOf(entry), 1);
      // What was opened from here, such as a sub-menu, can no longer give the focus back to here.
      for (const above of layers) if (layer.contains(above.opener)) above.opener = entry.opener;
      const focused = document.activeElement;
      if (focused !== document.body && !layer.contains(focused)) return;
      // The row from which it was opened may have gone.
      const opener = table && !entry.opener?.isConnected ? controlsIn(table)[0] : entry.opener;
      opener?.focus({ preventScroll: true });
    };
  }, [element, firstFocus]);
}
