import { type RefObject, useEffectEvent, useLayoutEffect, useMemo, useRef, useState } from 'react';
import type { Time } from '../../basics/time';
import { offsetOf, type Stretch, type Timescale, timeAt } from './timescale';

/**
 * When the first of the bars in view begins; without any, the data date. A chart that opens there shows something, although
 * other activities may have dates years before.
 */
export function firstDateInView(bars: readonly { start: Time | null }[], dataDate: Time | null): Time | null {
  const starts = bars.flatMap(({ start }) => start ?? []);
  return starts.length > 0 ? Math.min(...starts) : dataDate;
}

/** The stretch in view moves in steps of this many pixels, so most scrolling draws nothing anew. */
const step = 400;

/**
 * The stretch of a chart that its pane shows, with a margin on both sides. When the scale changes, the date in the
 * middle of the pane stays there; when the pane is resized, the date at its left edge. A chart opens at its beginning,
 * unless it is given another date for its left edge.
 */
export function useSidewaysView(
  pane: RefObject<HTMLElement | null>,
  scale: Timescale | null,
  paneWidth: number,
  opensAt?: () => Time | null,
): Stretch {
  const [steps, setSteps] = useState(0);
  // Noted beforehand, because a browser cuts the scroll position short as soon as the chart gets narrower.
  const seen = useRef<{ scale: Timescale; paneWidth: number; scrollLeft: number }>(null);
  const openingDate = useEffectEvent(() => opensAt?.() ?? null);

  useLayoutEffect(() => {
    const element = pane.current;
    if (!element || !scale) return;
    const before = seen.current;
    if (before) {
      const pivot = paneWidth === before.paneWidth ? paneWidth / 2 : 0;
      element.scrollLeft = Math.round(offsetOf(scale, timeAt(before.scale, before.scrollLeft + pivot)) - pivot);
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
