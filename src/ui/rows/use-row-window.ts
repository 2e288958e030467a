import { type RefObject, useLayoutEffect, useState } from 'react';
import { flushSync } from 'react-dom';
import { clamp } from '../../basics/numbers';
import { useSize } from '../use-size';
import { rowsInView } from './row-window';

type Frame = RefObject<HTMLElement | null>;

interface RowWindow {
  first: number;
  end: number;
  rowHeight: number;
  /** The heights of the rows that are not drawn, in pixels. */
  above: number;
  below: number;
  /** Scrolls to a row, drawn or not. */
  reveal: (place: number) => void;
}

const nothing: Frame = { current: null };

/**
 * The rows to draw of a long table or list in the frame that it scrolls in, all as high as the first; without a frame, all.
 * What stands for the rows out of view is hidden from assistive technology.
 */
export function useRowWindow(frame: Frame | null, count: number, rowSelector = 'tbody > tr'): RowWindow {
  const { height } = useSize(frame ?? nothing, { width: 0, height: 600 });
  const [rowHeight, setRowHeight] = useState(29);
  const [topRow, setTopRow] = useState(0);
  const heightOfRows = () =>
    frame?.current?.querySelector<HTMLElement>(`${rowSelector}:not([aria-hidden])`)?.offsetHeight || rowHeight;
  useLayoutEffect(() => {
    if (frame) setRowHeight(heightOfRows());
  });
  useLayoutEffect(() => {
    const scrolled = frame?.current;
    // Rows that came a frame later than the scroll would leave a gap.
    const follow = () => flushSync(() => setTopRow(Math.floor(scrolled!.scrollTop / rowHeight)));
    scrolled?.addEventListener('scroll', follow);
    return () => scrolled?.removeEventListener('scroll', follow);
  }, [frame, rowHeight]);
  const reveal = (place: number) => {
    const scrolled = frame?.current;
    if (!scrolled) return;
    const row = heightOfRows();
    const room = scrolled.clientHeight - (scrolled.querySelector('thead')?.clientHeight ?? 0);
    const top = clamp(scrolled.scrollTop, (place + 1) * row - room, place * row);
    if (top === scrolled.scrollTop) return;
    scrolled.scrollTop = top;
    setTopRow(Math.floor(top / row));
  };
  if (!frame) return { first: 0, end: count, rowHeight, above: 0, below: 0, reveal };
  const { first, end } = rowsInView(count, rowHeight, topRow * rowHeight, height);
  return { first, end, rowHeight, above: first * rowHeight, below: (count - end) * rowHeight, reveal };
}
