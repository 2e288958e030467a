import { type ReactNode, useLayoutEffect, useRef } from 'react';
import { useTraining } from '../../state/training-store';
import { isUppermost, useLayer } from '../../ui/layers';
import './centre-layer.css';

/** Covers the window from the click that opens the learning centre, which has yet to be loaded the first time. */
export function CentreLayer({ children }: { children: ReactNode }) {
  const layer = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => restingUnder(layer.current!.closest('.training-overlay')!), []);
  useLayer(layer);
  useLayoutEffect(() => keepKeys(layer.current!), []);
  return (
    <div ref={layer} className="learning-centre" role="dialog" aria-modal aria-label="Vantrel Learn" tabIndex={-1}>
      {children}
    </div>
  );
}

/** Keeps the focus from what lies under the lessons, until the result is called. */
function restingUnder(overlay: Element): () => void {
  const beneath = [...overlay.parentElement!.children].filter((part) => part !== overlay) as HTMLElement[];
  const setInert = (inert: boolean) => {
    for (const part of beneath) part.inert = inert;
  };
  setInert(true);
  return () => setInert(false);
}

/**
 * Has Escape close the centre, and keeps all keys from what lies under it, where they would change a project unseen. What
 * the browser itself does with them, such as typing, goes on.
 */
function keepKeys(centre: HTMLElement): () => void {
  const listening = new AbortController();
  const keep = (event: KeyboardEvent) => {
    // A question lies over the centre, and answers its keys itself.
    if (!isUppermost(centre)) return;
    event.stopPropagation();
    if (event.key === 'Escape') useTraining.getState().openCatalog(false);
  };
  window.addEventListener('keydown', keep, { capture: true, signal: listening.signal });
  return () => listening.abort();
}
