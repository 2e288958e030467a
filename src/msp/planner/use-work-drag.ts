import { type PointerEvent, type RefObject, useCallback, useLayoutEffect, useRef, useState } from 'react';
import type { TeamBar } from '../../core/tasks/work/team-plan';
import { rowsInWindow } from '../../panes/gantt/bar-drag';
import { type DragStep, useDrag } from '../../ui/drag';
import { edgePull, scrollingMeanwhile } from '../../ui/edge-scroll';
import { headHeight } from './planner-layout';

/** A bar on its way to another row, with the pointer in the window. */
export interface WorkDrag {
  bar: TeamBar;
  x: number;
  y: number;
  /** The resource in whose row the pointer is. */
  resourceId: string | undefined;
}

interface Planner {
  /** The resource that has the row at a height. */
  resourceAt: (height: number) => string | undefined;
  onDrop: (bar: TeamBar, resourceId: string) => void;
}

/**
 * The drag that is going on in the planner, and the function that starts one, which stays the same. The pane scrolls to
 * rows beyond its edges.
 */
export function useWorkDrag(
  pane: RefObject<HTMLElement | null>,
  planner: Planner,
): [WorkDrag | null, (press: PointerEvent, bar: TeamBar) => void] {
  const [drag, setDrag] = useState<WorkDrag | null>(null);
  const follow = useDrag();
  const latest = useRef(planner);
  useLayoutEffect(() => {
    latest.current = planner;
  });

  const startDrag = useCallback(
    (press: PointerEvent, bar: TeamBar) => {
      const element = pane.current!;
      const dragAt = ({ x, y }: DragStep): WorkDrag => {
        const { left, right, top, bottom } = rowsInWindow(element, { headHeight });
        const isOverRows = x >= left && x < right && y >= top && y < bottom;
        return {
          bar,
          x,
          y,
          resourceId: isOverRows ? latest.current.resourceAt(y - top + element.scrollTop) : undefined,
        };
      };
      const handlers = scrollingMeanwhile(element, {
        cursor: 'grabbing',
        onFrame: (pointer) => {
          element.scrollBy(0, edgePull(pointer, rowsInWindow(element, { headHeight })).y);
          const next = dragAt(pointer);
          setDrag((last) =>
            last?.x === next.x && last.y === next.y && last.resourceId === next.resourceId ? last : next,
          );
        },
        onEnd: () => setDrag(null),
        onDrop: (step) => {
          const { resourceId } = dragAt(step);
          if (resourceId !== undefined) latest.current.onDrop(bar, resourceId);
        },
      });
      follow(press, handlers);
    },
    [pane, follow],
  );
  return [drag, startDrag];
}
