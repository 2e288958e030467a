import {
  type MouseEvent,
  type PointerEvent,
  type RefObject,
  useCallback,
  useLayoutEffect,
  useRef,
  useState,
} from 'react';
import { type DragStep, useDrag } from '../../ui/drag';
import { edgePull, scrollingMeanwhile } from '../../ui/edge-scroll';
import './bar-handles.css';
import type { Point } from './link-routes';
import type { Stretch, Timescale } from './timescale';

export type BarDragKind = 'move' | 'resize' | 'link';

/** Where the drag of a bar stands. */
export interface BarDrag {
  kind: BarDragKind;
  activityId: string;
  /** The pointer, in the chart. */
  at: Point;
  /** How far it has come since the press, with the fraction. */
  days: number;
  /** The row under it; null above and below the rows in view. */
  row: number | null;
  shiftKey: boolean;
}

/** The chart that bars are dragged in, as it is now. */
interface DragChart {
  scale: Timescale;
  rowHeight: number;
  /** Of the head, which stays at the top of the pane. */
  headHeight: number;
  /** The press has become a drag. */
  onBegin?: (activityId: string) => void;
  onDrop: (drag: BarDrag) => void;
}

export type StartBarDrag = (press: PointerEvent, kind: BarDragKind, activityId: string) => void;

/**
 * The drag that is going on in a pane, and the function that starts one, which stays the same. Meanwhile the chart
 * may scroll, change its scale and get other rows.
 */
export function useBarDrag(
  pane: RefObject<HTMLElement | null>,
  chart: DragChart | null,
): [BarDrag | null, StartBarDrag] {
  const [drag, setDrag] = useState<BarDrag | null>(null);
  const follow = useDrag();
  const latest = useRef(chart);
  useLayoutEffect(() => {
    latest.current = chart ?? latest.current;
  });

  const startBarDrag = useCallback<StartBarDrag>(
    (press, kind, activityId) => {
      const element = pane.current;
      if (!element || !latest.current) return;
      const now = () => latest.current!;
      const measure = measuringFrom({ x: press.clientX, y: press.clientY }, element, now);
      const dragAt = (step: DragStep): BarDrag => ({ kind, activityId, shiftKey: step.shiftKey, ...measure(step) });

      const handlers = scrollingMeanwhile(element, {
        cursor: cursors[kind],
        onBegin: () => now().onBegin?.(activityId),
        onFrame: (pointer) => {
          const { x, y } = edgePull(pointer, rowsInWindow(element, now()));
          element.scrollBy(x, kind === 'link' ? y : 0);
          const next = dragAt(pointer);
          setDrag((last) => (last && isSamePlace(last, next) ? last : next));
        },
        onEnd: () => setDrag(null),
        onDrop: (step) => now().onDrop(dragAt(step)),
      });
      follow(press, handlers);
    },
    [pane, follow],
  );
  return [drag, startBarDrag];
}

/** The drag that a press starts; the parts of a bar name theirs in `data-drag`. */
export function dragKindOf({ button, target }: MouseEvent): BarDragKind | undefined {
  return button === 0 ? ((target as HTMLElement).dataset.drag as BarDragKind | undefined) : undefined;
}

/** The days that a drag comes to. */
export function wholeDays({ days }: BarDrag): number {
  // Adding zero turns a negative zero into a plain one.
  return Math.round(days) + 0;
}

/** Where a drag has brought a bar or one of its ends. */
export function draggedStretch({ left, width }: Stretch, { kind, days }: BarDrag, { pxPerDay }: Timescale): Stretch {
  const shift = days * pxPerDay;
  return kind === 'move' ? { left: left + shift, width } : { left, width: Math.max(2, width + shift) };
}

const cursors: Record<BarDragKind, string> = { move: 'grabbing', resize: 'ew-resize', link: 'crosshair' };

function isSamePlace(a: BarDrag, b: BarDrag): boolean {
  return a.at.x === b.at.x && a.at.y === b.at.y && a.days === b.days;
}

/** The part of the window in which a pane shows rows: without its head and its scroll bars. */
export function rowsInWindow(pane: HTMLElement, { headHeight }: Pick<DragChart, 'headHeight'>): DOMRect {
  const { left, top } = pane.getBoundingClientRect();
  const { clientLeft, clientTop, clientWidth, clientHeight } = pane;
  return new DOMRect(left + clientLeft, top + clientTop + headHeight, clientWidth, clientHeight - headHeight);
}

/** Gives the function that tells where a pointer has come to since a press. */
function measuringFrom(press: Point, pane: HTMLElement, now: () => DragChart) {
  const inChart = ({ x, y }: Point): Point => {
    const { left, top } = rowsInWindow(pane, now());
    return { x: x - left + pane.scrollLeft, y: y - top + pane.scrollTop };
  };
  let last = { scale: now().scale, pointer: press, days: 0 };
  let zero = inChart(press).x;
  return (pointer: Point): Pick<BarDrag, 'at' | 'days' | 'row'> => {
    const { scale, rowHeight } = now();
    // A new scale puts another date under a pointer that has not moved, which must not count as dragging.
    if (scale !== last.scale) zero = inChart(last.pointer).x - last.days * scale.pxPerDay;
    const at = inChart(pointer);
    const { top, bottom } = rowsInWindow(pane, now());
    last = { scale, pointer, days: (at.x - zero) / scale.pxPerDay };
    return { at, days: last.days, row: pointer.y >= top && pointer.y < bottom ? Math.floor(at.y / rowHeight) : null };
  };
}
