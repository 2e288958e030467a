import { type RefObject, useLayoutEffect, useState } from 'react';
import { flushSync } from 'react-dom';
import { useSize } from '../use-size';
import { rowsInView } from './row-window';

type Frame = RefObject<HTMLElement | null>;

interface RowWindow {
  first: number;
  end: number;
  /** The heights of the rows that are not drawn, in pixels. */
  above: number;
  below: number;
}

const nothing: Frame = { current: null };

/** The rows to draw of a long table in the frame that it scrolls in, all as high as the first; without a frame, all. */
export function useRowWindow(frame: Frame | null, count: number): RowWindow {
  const { height } = useSize(frame ?? nothing, { width: 0, height: 600 });
  const [rowHeight, setRowHeight] = useState(29);
  const [topRow, setTopRow] = useState(0);
  useLayoutEffect(() => {
    const row = frame?.current?.querySelector<HTMLElement>('tbody > tr:not([aria-hidden])');
    if (row) setRowHeight(row.offsetHeight);
  });
  useLayoutEffect(() => {
    const scrolled = frame?.current;
    // Rows that came a frame later than the scroll would leave a gap.
    const follow = () => flushSync(() => setTopRow(Math.floor(scrolled!.scrollTop / rowHeight)));
    scrolled?.addEventListener('scroll', follow);
    return () => scrolled?.removeEventListener('scroll', follow);
  }, [frame, rowHeight]);
  if (!frame) return { first: 0, end: count, above: 0, below: 0 };
  const { first, end } = rowsInView(count, rowHeight, topRow * rowHeight, height);
  return { first, end, above: first * rowHeight, below: (count - end) * rowHeight };
}
