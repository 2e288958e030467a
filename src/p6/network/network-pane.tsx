/*
 * Shows a network on a canvas and lets pointer and keys work on it. A render gathers the props,
 * the texts of the boxes and the link being drawn into one picture, which is painted in a later
 * frame. The selection lives in projectStore and the view with the caller, so an input changes the
 * picture by way of these and a new render. The selected box is laid over the canvas as an option,
 * which also gives the menu opened by key its place.
 */
import { type KeyboardEvent, type RefObject, useId, useLayoutEffect, useMemo, useRef } from 'react';
import { type NetworkBox, neighbourOf } from '../../core/layouts/network';
import { findActivity } from '../../core/schedule/lookups';
import type { Schedule } from '../../core/schedule/schedule';
import { cornerOf, type PlacedNetwork } from '../../panes/network/placed-network';
import { configStore } from '../../state/config-store';
import { prefsStore } from '../../state/prefs-store';
import { projectStore } from '../../state/project-store';
import { isMenuKey, wayOfKey } from '../../ui/keys';
import { below } from '../../ui/menus/menu-list';
import { usePixelRatio } from '../../ui/use-pixel-ratio';
import type { Size } from '../../ui/use-size';
import { showRowMenu } from '../table/table-menus';
import { boxTexts } from './box-texts';
import { networkBoxStore } from './network-box-store';
import { drawNetwork, type NetworkPicture } from './network-drawing';
import { useNetworkPointer } from './network-pointer';
import { type NetworkView, networkBoxHeight, rowPitch } from './network-view';
import { PrintedNetwork } from './printed-network';

interface NetworkPaneProps {
  pane: RefObject<HTMLDivElement | null>;
  size: Size;
  schedule: Schedule;
  network: PlacedNetwork;
  bright: ReadonlySet<string> | null;
  view: NetworkView;
  /**
   * Takes a change and not a finished view, so that a turn of the wheel zooms from the view it is
   * handed.
   */
  onView: (change: (view: NetworkView) => NetworkView) => void;
  /** It is what the window shows. */
  isPrinted: boolean;
}

/** The boxes and lines that are in view. The selected box is also an element, for the keys and for screen readers. */
export function NetworkPane({ pane, size, schedule, network, bright, view, onView, isPrinted }: NetworkPaneProps) {
  const fields = networkBoxStore.useValue((state) => state.fields);
  const selected = projectStore.useValue(({ selectedActivity }) => selectedActivity);
  const { activities } = schedule;
  const { layout } = network;
  const prefs = prefsStore.useValue((state) => state);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the texts are written as the preferences say
  const textsOf = useMemo(() => boxTexts(schedule, fields), [schedule, fields, prefs]);
  const { newLink, handlers } = useNetworkPointer(pane, { network, view, onView });
  const canvas = useDrawing({ network, activities, textsOf, selected, bright, view, size, newLink });

  // Stays undefined when the selected activity has no box in this layout. Then no option is
  // rendered, and a key that moves the selection starts at the first box.
  const box = layout.boxes.get(selected ?? '');
  const activity = box && findActivity(activities, box.id);
  const current = useRef<HTMLDivElement>(null);
  const currentId = useId();
  const onKeyDown = (event: KeyboardEvent) => {
    if (event.altKey || event.ctrlKey || event.metaKey) return;
    const first = layout.columns.at(0)?.at(0);
    // The second argument is a page in rows, one less than fit, so that a row stays in sight: 600
    // pixels at zoom 1 hold 7 rows of 76, which gives 6. It is at least 1, however far the view is
    // zoomed in. Without columns there is no first box and no key moves.
    const way = first && wayOfKey(event.key, Math.max(1, Math.floor(size.height / view.zoom / rowPitch) - 1));
    if (way) projectStore.getState().selectActivity((box ? neighbourOf(layout, box, ...way) : first).id);
    else if (isMenuKey(event) && box) showRowMenu(below(current.current!), box.id);
    else return;
    // Only keys that did something get here; others have returned and keep their usual effect.
    event.preventDefault();
    event.stopPropagation();
  };
  return (
    <div
      ref={pane}
      className="p6n-pane painted"
      role="listbox"
      aria-label="Activity network"
      aria-activedescendant={activity && currentId}
      tabIndex={0}
      onKeyDown={onKeyDown}
      {...handlers}
    >
      <canvas ref={canvas} style={size} aria-hidden />
      {isPrinted && <PrintedNetwork {...{ network, activities, textsOf, bright }} />}
      {activity && (
        <div
          ref={current}
          id={currentId}
          role="option"
          tabIndex={-1}
          aria-selected
          style={placeInPane(network, box, view)}
        >
          {activity.code} {activity.name}
        </div>
      )}
    </div>
  );
}

/**
 * Follows the same view as the canvas, so the element covers the painted box: with x 20, zoom 2
 * and a corner at 200, left is 420, and a width of 150 becomes 300.
 */
function placeInPane(network: PlacedNetwork, box: NetworkBox, { x, y, zoom }: NetworkView) {
  const corner = cornerOf(network, box);
  const size = { width: network.form.boxWidth * zoom, height: networkBoxHeight * zoom };
  return { left: x + corner.x * zoom, top: y + corner.y * zoom, ...size };
}

/** Draws a picture on a canvas whenever this is called again, but at most once for each frame of the display. */
function useDrawing(picture: NetworkPicture): RefObject<HTMLCanvasElement | null> {
  const canvas = useRef<HTMLCanvasElement>(null);
  // A canvas does not follow these by itself.
  configStore.useValue(({ config }) => config);
  // The value is not needed here, as drawNetwork reads the ratio itself; the call is there for the
  // new render.
  usePixelRatio();
  // Without a list of dependencies this runs after every render. The cleanup cancels a frame that
  // is still waiting, so of several renders before a frame only the last picture is drawn.
  useLayoutEffect(() => {
    const frame = requestAnimationFrame(() => drawNetwork(canvas.current!, picture));
    return () => cancelAnimationFrame(frame);
  });
  return canvas;
}
