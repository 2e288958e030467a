import { type RefObject, useLayoutEffect, useMemo, useRef, useState } from 'react';
import type { Time } from '../../basics/time';
import { offsetOf, type Stretch, type Timescale, timeAt } from './timescale';

/** The stretch in view moves in steps of this many pixels, so most scrolling draws nothing anew. */
const step = 400;

/**
 * The stretch of a chart that its pane shows, with a margin on both sides. When the scale changes, the date in the
 * middle of the pane stays there.
 */
export function useSidewaysView(
  pane: RefObject<HTMLElement | null>,
  scale: Timescale | null,
  paneWidth: number,
): Stretch {
  const [steps, setSteps] = useState(0);
  // Noted beforehand, because a browser cuts the scroll position short as soon as the chart gets narrower.
  const middle = useRef<Time>(null);

  useLayoutEffect(() => {
    const element = pane.current;
    if (!element || !scale) return;
    if (middle.current !== null) {
      element.scrollLeft = Math.round(offsetOf(scale, middle.current) - element.clientWidth / 2);
    }
    const note = () => {
      middle.current = timeAt(scale, element.scrollLeft + element.clientWidth / 2);
      setSteps(Math.floor(element.scrollLeft / step));
    };
    note();
    const resizing = new ResizeObserver(note);
    resizing.observe(element);
    element.addEventListener('scroll', note);
    return () => {
      resizing.disconnect();
      element.removeEventListener('scroll', note);
    };
  }, [pane, scale]);

  return useMemo(() => {
    const left = Math.max(0, steps - 1) * step;
    return { left, width: (steps + 2) * step + paneWidth - left };
  }, [steps, paneWidth]);
}
