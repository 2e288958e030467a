import { type PointerEvent, type RefObject, useCallback, useState } from 'react';
import { clamp } from '../../basics/numbers';
import { withWidgetAt } from '../../core/reports/dashboard/arrangement';
import { type DragStep, useDrag } from '../../ui/drag';
import { edgePull, scrollingMeanwhile } from '../../ui/edge-scroll';
import { changeDashboard } from '../state/edit-dashboard';

/** A card under way to the place of another. */
interface CardMove {
  id: string;
  targetId: string | null;
}

/**
 * The move of a card that is going on, and the function that starts one, which stays the same. Near the upper and the
 * lower edge, the canvas scrolls meanwhile.
 */
export function useCardMove(canvas: RefObject<HTMLElement | null>) {
  const [move, setMove] = useState<CardMove | null>(null);
  const follow = useDrag();
  const startMove = useCallback(
    (press: PointerEvent, id: string) => {
      const element = canvas.current;
      if (!element) return;
      const handlers = scrollingMeanwhile(element, {
        cursor: 'grabbing',
        onBegin: () => setMove({ id, targetId: null }),
        onFrame: (pointer) => {
          element.scrollBy(0, edgePull(pointer, innerBox(element)).y);
          const targetId = cardUnder(element, pointer, id);
          setMove((last) => (last?.targetId === targetId ? last : { id, targetId }));
        },
        onEnd: () => setMove(null),
        onDrop: (step) => {
          const targetId = cardUnder(element, step, id);
          if (targetId) changeDashboard((shown) => withWidgetAt(shown, id, targetId));
        },
      });
      follow(press, handlers);
    },
    [canvas, follow],
  );
  return [move, startMove] as const;
}

/**
 * The card under the pointer, unless it is the one that is moved. Where the canvas scrolls, it is the one next to the edge,
 * so that a card can be dropped at either end.
 */
function cardUnder(canvas: HTMLElement, { x, y }: DragStep, movedId: string): string | null {
  const { top, bottom } = innerBox(canvas);
  // The sheet that gives a drag its cursor lies over all.
  const under = document.elementsFromPoint(x, clamp(y, top, bottom));
  const card = under.find((element) => element.matches('.dash-grid > .widget'));
  const id = (card as HTMLElement | undefined)?.dataset.widget ?? null;
  return id === movedId ? null : id;
}

/** The part of the canvas in which a pointer scrolls nothing. */
function innerBox(canvas: HTMLElement): DOMRect {
  const { left, top, width, height } = canvas.getBoundingClientRect();
  const rim = 24;
  return new DOMRect(left, top + rim, width, height - 2 * rim);
}
