import { type MouseEvent, type PointerEvent, type RefObject, useEffect, useEffectEvent, useState } from 'react';
import { clamp } from '../../basics/numbers';
import { addLink } from '../../commands/activities/drag-bars';
import { isDragging } from '../../commands/keys';
import type { Point } from '../../panes/gantt/link-routes';
import type { PlacedNetwork } from '../../panes/network/placed-network';
import { projectStore } from '../../state/project-store';
import { type DragStep, useDrag } from '../../ui/drag';
import { showRowMenu } from '../table/table-menus';
import { boxUnder, type NetworkView, zoomedAt } from './network-view';

type Press = Pick<globalThis.MouseEvent, 'clientX' | 'clientY'>;

interface SeenNetwork {
  network: PlacedNetwork;
  view: NetworkView;
  onView: (change: (view: NetworkView) => NetworkView) => void;
}

/**
 * What the pointer does in a network: it selects a box, links two by a drag from one to the other, pans by a drag that
 * begins beside them, and zooms by the wheel. Gives the line of a link that is being drawn.
 */
export function useNetworkPointer(pane: RefObject<HTMLElement | null>, { network, view, onView }: SeenNetwork) {
  const [newLink, setNewLink] = useState<{ from: Point; to: Point } | null>(null);
  const follow = useDrag();

  const pointOf = ({ clientX, clientY }: Press): Point => {
    const { left, top } = pane.current!.getBoundingClientRect();
    return { x: clientX - left, y: clientY - top };
  };
  const boxOf = (press: Press) => boxUnder(network, view, pointOf(press));

  const onWheel = useEffectEvent((event: WheelEvent) => {
    event.preventDefault();
    if (!isDragging()) onView((before) => zoomedAt(before, zoomStep ** -wheelSteps(event), pointOf(event)));
  });
  useEffect(() => {
    const element = pane.current!;
    // React listens to wheels in a way that cannot keep the page from scrolling too.
    element.addEventListener('wheel', onWheel, { passive: false });
    return () => element.removeEventListener('wheel', onWheel);
  }, [pane]);

  const onPointerDown = (event: PointerEvent) => {
    const start = pointOf(event);
    const from = boxOf(event);
    let hasLeft = false;
    const placeOf = ({ x, y }: DragStep) => pointOf({ clientX: x, clientY: y });
    follow(event, {
      cursor: from ? 'crosshair' : 'grabbing',
      onMove: (step) => {
        const to = placeOf(step);
        const { clientWidth, clientHeight } = pane.current!;
        hasLeft ||= to.x < 0 || to.y < 0 || to.x > clientWidth || to.y > clientHeight;
        if (from) setNewLink(hasLeft ? null : { from: start, to });
        else if (!hasLeft) onView(({ zoom }) => ({ x: view.x + step.dx, y: view.y + step.dy, zoom }));
      },
      onDrop: (step) => {
        setNewLink(null);
        const to = hasLeft ? undefined : boxUnder(network, view, placeOf(step));
        if (!from || !to) return;
        // A hand that clicks may move a little.
        if (from === to) projectStore.getState().selectActivity(to.id);
        else addLink(from.id, to.id, 'FS', 'already drives');
      },
      onCancel: () => setNewLink(null),
    });
  };
  const onClick = (event: MouseEvent) => {
    const box = boxOf(event);
    if (box) projectStore.getState().selectActivity(box.id);
  };
  const onContextMenu = (event: MouseEvent) => {
    const box = boxOf(event);
    if (box) showRowMenu({ x: event.clientX, y: event.clientY }, box.id);
  };
  return { newLink, handlers: { onPointerDown, onClick, onContextMenu } };
}

const zoomStep = 1.15;

/** A notch of a wheel is one step. Touchpads tell of much smaller ones, many times a second. */
function wheelSteps({ deltaY, deltaMode }: WheelEvent): number {
  return deltaMode === WheelEvent.DOM_DELTA_PIXEL ? clamp(deltaY / 100, -1, 1) : Math.sign(deltaY);
}
