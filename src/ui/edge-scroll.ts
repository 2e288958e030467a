import { clamp } from '../basics/numbers';

interface Point {
  x: number;
  y: number;
}

/** How far a pane scrolls in one frame: the further the pointer is over an edge, the faster. */
export function edgePull({ x, y }: Point, { left, right, top, bottom }: DOMRect): Point {
  const rim = 6;
  const fastest = 40;
  const pull = (value: number, from: number, to: number) =>
    clamp(Math.round((value - clamp(value, from + rim, to - rim)) / 2), -fastest, fastest);
  return { x: pull(x, left, right), y: pull(y, top, bottom) };
}

/** Calls back for every frame and lets the wheel scroll a pane, until the result is called. */
export function scrollMeanwhile(pane: HTMLElement, onFrame: () => void): () => void {
  let frame = requestAnimationFrame(function again() {
    frame = requestAnimationFrame(again);
    onFrame();
  });
  // The sheet that gives a drag its cursor lies over the pane and takes the wheel from it.
  const onWheel = (event: WheelEvent) => {
    if (event.defaultPrevented) return;
    event.preventDefault();
    pane.scrollBy(event.deltaX, event.deltaY);
  };
  window.addEventListener('wheel', onWheel, { passive: false });
  return () => {
    cancelAnimationFrame(frame);
    window.removeEventListener('wheel', onWheel);
  };
}
