import { type RefObject, useCallback, useEffectEvent, useLayoutEffect, useRef } from 'react';
import type { NetworkBox } from '../../core/layouts/network';
import type { Point } from '../../panes/gantt/link-routes';
import { cornerOf, type PlacedNetwork } from '../../panes/network/placed-network';
import { projectStore } from '../../state/project-store';
import { useWindowEvent } from '../../state/window-events';
import { mspNetworkBoxHeight, mspNetworkBoxWidth } from './diagram-geometry';

/** What is left of a box and above it when it has been scrolled into view. */
const roomBefore = 80;
/** By then, no second click of a double click comes any more. */
const restMs = 600;

/**
 * Scrolls the selected box into view whenever it is another one or stands elsewhere. Gives what a press on a box does: it
 * selects the task, whose box stays under the pointer for as long as a second click may follow.
 */
export function useBoxInSight(
  pane: RefObject<HTMLElement | null>,
  network: PlacedNetwork,
  box: NetworkBox | undefined,
): (taskId: string) => void {
  const pressed = useRef('');
  const show = (behavior: ScrollBehavior = 'auto') => {
    if (!box) return;
    const { x, y } = cornerOf(network, box);
    pane.current!.scrollTo({ left: x - roomBefore, top: y - roomBefore, behavior });
  };
  const follow = useEffectEvent((behavior: ScrollBehavior = 'auto') => {
    if (box && !isInSight(pane.current!, cornerOf(network, box))) show(behavior);
  });
  useLayoutEffect(() => {
    const isPressed = box?.id === pressed.current;
    pressed.current = '';
    if (!isPressed) return follow();
    const timer = setTimeout(() => follow('smooth'), restMs);
    const stay = () => clearTimeout(timer);
    // Whoever scrolls on meanwhile is not taken back.
    const scrolled = pane.current!;
    scrolled.addEventListener('scroll', stay);
    return () => {
      stay();
      scrolled.removeEventListener('scroll', stay);
    };
  }, [pane, box]);
  useWindowEvent('vantrel:gantt', (command) => {
    if (command === 'scroll-to-selected') show();
  });
  return useCallback((taskId) => {
    pressed.current = taskId;
    projectStore.getState().selectActivity(taskId);
  }, []);
}

function isInSight({ scrollLeft, scrollTop, clientWidth, clientHeight }: HTMLElement, { x, y }: Point): boolean {
  return (
    x >= scrollLeft &&
    y >= scrollTop &&
    x + mspNetworkBoxWidth <= scrollLeft + clientWidth &&
    y + mspNetworkBoxHeight <= scrollTop + clientHeight
  );
}
