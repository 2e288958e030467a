import { clamp } from '../basics/numbers';
import type { DragHandlers, DragStep } from './drag';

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

interface ScrollingDrag {
  cursor: string;
  /** The press has become a drag. */
  onBegin?: () => void;
  /** Called for every frame, since what lies under the pointer changes as the pane scrolls. */
  onFrame: (pointer: DragStep) => void;
  /** Called however the drag ends, before `onDrop`. */
  onEnd: () => void;
  onDrop: (pointer: DragStep) => void;
}

/** Answers a drag during which a pane scrolls: with the wheel, and as `onFrame` does it. */
export function scrollingMeanwhile(pane: HTMLElement, drag: ScrollingDrag): DragHandlers {
  const { cursor, onBegin, onFrame, onEnd, onDrop } = drag;
  let pointer: DragStep;
  let frame: number | undefined;
  const onEveryFrame = () => {
    frame = requestAnimationFrame(onEveryFrame);
    onFrame(pointer);
  };
  // The sheet that gives a drag its cursor lies over the pane and takes the wheel from it.
  const onWheel = (event: WheelEvent) => {
    if (event.defaultPrevented) return;
    event.preventDefault();
    pane.scrollBy(event.deltaX, event.deltaY);
  };
  const end = () => {
    if (frame !== undefined) cancelAnimationFrame(frame);
    window.removeEventListener('wheel', onWheel);
    onEnd();
  };
  return {
    cursor,
    onMove: (step) => {
      pointer = step;
      if (frame !== undefined) return;
      frame = requestAnimationFrame(onEveryFrame);
      window.addEventListener('wheel', onWheel, { passive: false });
      onBegin?.();
    },
    onDrop: (step) => {
      end();
      onDrop(step);
    },
    onCancel: end,
  };
}
