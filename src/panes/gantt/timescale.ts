import { dayMs, type Time } from '../../basics/time';

/** Where times stand in a chart. */
export interface Timescale {
  /** The time at the left edge. */
  origin: Time;
  days: number;
  pxPerDay: number;
  /** Of the chart, which may go on after its last day to fill its pane. */
  width: number;
}

/** A stretch across a chart, in pixels from its left edge. */
export interface Stretch {
  left: number;
  width: number;
}

/** The scale of a chart that is at least as wide as its pane, and never wider than a browser can lay out. */
export function timescaleOver(origin: Time, days: number, wantedPxPerDay: number, paneWidth: number): Timescale {
  const pxPerDay = Math.min(wantedPxPerDay, widestChart / days);
  return { origin, days, pxPerDay, width: Math.max(paneWidth, Math.ceil(days * pxPerDay)) };
}

/** Browsers end at about 33 million pixels of the screen, of which several may make one of the page. */
const widestChart = 8_000_000;

/** How far from the left edge a time stands. */
export function offsetOf({ origin, pxPerDay }: Timescale, time: Time): number {
  return ((time - origin) / dayMs) * pxPerDay;
}

/** The time that stands at some distance from the left edge. */
export function timeAt({ origin, pxPerDay }: Timescale, offset: number): Time {
  return origin + (offset / pxPerDay) * dayMs;
}

/** Where a bar lies, in whole pixels so that neighbours meet; even the shortest can be seen. */
export function stretchOf(scale: Timescale, start: Time, finish: Time, leastWidth = 2): Stretch {
  const left = Math.round(offsetOf(scale, start));
  return { left, width: Math.max(leastWidth, Math.round(offsetOf(scale, finish)) - left) };
}
