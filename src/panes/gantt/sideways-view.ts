import { type RefObject, useEffectEvent, useLayoutEffect, useMemo, useRef, useState } from 'react';
import type { Time } from '../../basics/time';
import { offsetOf, type Stretch, type Timescale, timeAt } from './timescale';

interface RowSizes {
  rowHeight: number;
  headHeight: number;
}

/**
 * When the first of the tasks in sight begins. What sums up others may begin long before any of them that are in sight, so
 * its bar counts only where there is no task. A chart that opens there shows something, although other activities may have
 * dates years before.
 */
export function firstDateInSight<Row>(
  { scrollTop, clientHeight }: Element,
  { rowHeight, headHeight }: RowSizes,
  rows: readonly Row[],
  barOf: (row: Row) => { start: Time | null; isTask: boolean },
): Time | null {
  const end = (scrollTop + clientHeight - headHeight) / rowHeight;
  const bars = rows.slice(Math.round(scrollTop / rowHeight), Math.round(end)).map(barOf);
  const startsOf = (wanted: typeof bars) => wanted.flatMap(({ start }) => start ?? []);
  const taskStarts = startsOf(bars.filter(({ isTask }) => isTask));
  const starts = taskStarts.length > 0 ? taskStarts : startsOf(bars);
  return starts.length > 0 ? Math.min(...starts) : null;
}

/** Whether something can be seen in a pane, at a height that counts from below the pane's head. */
export function isHeightInSight({ scrollTop, clientHeight }: Element, height: number, headHeight: number): boolean {
  return height >= scrollTop && height <= scrollTop + clientHeight - headHeight;
}

/** A chart as it stood in its pane. */
interface SeenChart {
  scale: Timescale;
  paneWidth: number;
  scrollLeft: number;
}

/** How far from the left edge of the pane the first of some dates stands that is in sight; without any, the middle. */
export function steadyPoint({ scale, paneWidth, scrollLeft }: SeenChart, dates: readonly (Time | null)[]): number {
  const points = dates.map((date) => (date === null ? -1 : offsetOf(scale, date) - scrollLeft));
  return points.find((point) => point >= 0 && point <= paneWidth) ?? paneWidth / 2;
}

/** The stretch in view moves in steps of this many pixels, so most scrolling draws nothing anew. */
const step = 400;

interface SidewaysViewOptions {
  /** The date at the left edge of a chart that opens; without one, it opens at its beginning. */
  opensAt?: () => Time | null;
  /** When the selected bar starts, if its row is in sight, and the data date. */
  steadyDates: () => readonly (Time | null)[];
}

/**
 * The stretch of a chart that its pane shows, with a margin on both sides. When the scale changes, the first of the steady
 * dates that is in sight stays where it is, or else the date in the middle of the pane; when the pane is resized, the date
 * at its left edge.
 */
export function useSidewaysView(
  pane: RefObject<HTMLElement | null>,
  scale: Timescale | null,
  paneWidth: number,
  options: SidewaysViewOptions,
): Stretch {
  const [steps, setSteps] = useState(0);
  // Noted beforehand, because a browser cuts the scroll position short as soon as the chart gets narrower.
  const seen = useRef<SeenChart>(null);
  const openingDate = useEffectEvent(() => options.opensAt?.() ?? null);
  const steadyDates = useEffectEvent(() => options.steadyDates());

  useLayoutEffect(() => {
    const element = pane.current;
    if (!element || !scale) return;
    const before = seen.current;
    if (before) {
      const point = paneWidth === before.paneWidth ? steadyPoint(before, steadyDates()) : 0;
      element.scrollLeft = Math.round(offsetOf(scale, timeAt(before.scale, before.scrollLeft + point)) - point);
    } else {
      const date = openingDate();
      if (date !== null) element.scrollLeft = Math.round(offsetOf(scale, date));
    }
    const note = () => {
      seen.current = { scale, paneWidth, scrollLeft: element.scrollLeft };
      setSteps(Math.floor(element.scrollLeft / step));
    };
    note();
    element.addEventListener('scroll', note);
    return () => element.removeEventListener('scroll', note);
  }, [pane, scale, paneWidth]);

  return useMemo(() => {
    const left = Math.max(0, steps - 1) * step;
    return { left, width: (steps + 2) * step + paneWidth - left };
  }, [steps, paneWidth]);
}
