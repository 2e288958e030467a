import { type RefObject, useLayoutEffect, useState } from 'react';
import { flushSync } from 'react-dom';
import { useSize } from '../use-size';

/** A part of a drawing, in its pixels. */
export interface ScrollWindow {
  left: number;
  top: number;
  width: number;
  height: number;
}

/**
 * What a pane shows of a drawing larger than itself, in both directions. It moves by whole columns and rows of the sizes
 * given, so that a smaller scroll draws nothing anew.
 */
export function useScrollWindow(
  pane: RefObject<HTMLElement | null>,
  { columnWidth, rowHeight }: { columnWidth: number; rowHeight: number },
): ScrollWindow {
  const { width, height } = useSize(pane, { width: 1200, height: 600 });
  const [{ column, row }, setCorner] = useState({ column: 0, row: 0 });
  useLayoutEffect(() => {
    const scrolled = pane.current;
    if (!scrolled) return;
    const follow = () => {
      const column = Math.floor(scrolled.scrollLeft / columnWidth);
      const row = Math.floor(scrolled.scrollTop / rowHeight);
      setCorner((last) => (last.column === column && last.row === row ? last : { column, row }));
    };
    follow();
    // What came a frame later than the scroll would leave a gap.
    const followAtOnce = () => flushSync(follow);
    scrolled.addEventListener('scroll', followAtOnce);
    return () => scrolled.removeEventListener('scroll', followAtOnce);
  }, [pane, columnWidth, rowHeight]);
  return {
    left: column * columnWidth,
    top: row * rowHeight,
    width: width + columnWidth,
    height: height + rowHeight,
  };
}
