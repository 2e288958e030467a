import { type RefObject, useLayoutEffect } from 'react';

/**
 * Marks the cards that are longer than a sheet while the canvas is laid out for paper. The grid has room for a card that
 * goes on over several sheets only where nothing stands beside it.
 */
export function useLongCards(canvas: RefObject<HTMLElement | null>, isOnPaper: boolean): void {
  useLayoutEffect(() => {
    const grid = canvas.current?.querySelector<HTMLElement>('.dash-grid');
    if (!grid || !isOnPaper) return;
    const isPortrait = canvas.current!.matches('.orient-portrait');
    const sheet = grid.offsetWidth * (isPortrait ? longSide / shortSide : shortSide / longSide);
    // Each is then as high as its own content, not as its neighbours.
    grid.style.alignItems = 'start';
    const long = [...grid.querySelectorAll<HTMLElement>(':scope > .widget')].filter(
      (card) => card.offsetHeight > sheet,
    );
    grid.style.alignItems = '';
    for (const card of long) card.dataset.long = '';
    // With the whole width, some are no longer too long.
    for (const card of long) if (card.offsetHeight <= sheet) card.dataset.long = 'fits';
    return () => {
      for (const card of long) delete card.dataset.long;
    };
  }, [canvas, isOnPaper]);
}

/** Of the paper within its margins, as in the style sheet, in millimetres. */
const longSide = 277;
const shortSide = 190;
