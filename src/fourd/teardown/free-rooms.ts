import { sameJson } from '../../basics/unchanged';
import type { Size } from '../../ui/use-size';
import type { Room } from '../viewer/camera/camera-rig';
import type { ModelViewer } from '../viewer/model-viewer';
import { livePanelWidth } from '../viewport/live-panel-canvas';
import { mostPanelHeight } from './live-panel-drawing';

const slideMs = 700;

/**
 * Has the viewer show the model beside the live panel and the controls of the teardown, for as long as the panel shows.
 * The result ends that.
 */
export function keepModelBeside(panel: HTMLCanvasElement, viewer: ModelViewer): () => void {
  const view = panel.parentElement!;
  const controls = view.parentElement!.querySelector('.teardown > .view-panel');
  const shapeOf = () => `${view.clientWidth} ${view.clientHeight}`;
  let shape = shapeOf();
  let rooms: Room[] | null = null;
  const update = () => {
    const before = { shape, rooms };
    shape = shapeOf();
    rooms = panel.offsetWidth > 0 ? freeRooms(view, panel, controls) : null;
    if (sameJson(rooms, before.rooms)) return;
    // Who drags the edge of the view wants the model to keep up.
    viewer.setRooms(rooms, shape === before.shape ? slideMs : 0);
  };
  const observer = new ResizeObserver(update);
  for (const element of [view, panel, controls]) if (element) observer.observe(element);
  return () => {
    observer.disconnect();
    if (rooms) viewer.setRooms(null, slideMs);
  };
}

function freeRooms(view: Element, panel: HTMLElement, controls: Element | null): Room[] | null {
  const area = view.getBoundingClientRect();
  const { right, bottom } = panel.getBoundingClientRect();
  // As large as it can become, here or in a film, so that the model stays in place while the days pass.
  const width = Math.max(panel.offsetWidth, (livePanelWidth * area.height) / 900);
  const height = (width * mostPanelHeight) / livePanelWidth;
  const controlled = controls?.checkVisibility() && controls.getBoundingClientRect();
  return roomsBetween(
    area,
    controlled
      ? { width: controlled.right - area.left, height: controlled.bottom - area.top }
      : { width: 0, height: 0 },
    { width: area.right - right + width, height: area.bottom - bottom + height },
  );
}

/** In a smaller part of the view, a model would be no more than a mark. */
const leastShare = 0.2;

/**
 * The parts of an area that are left beside what fills its upper left and its lower right corner, in shares of it. Null
 * if all of them are too small to show anything.
 */
export function roomsBetween(area: Size, upperLeft: Size, lowerRight: Size): Room[] | null {
  const { width, height } = area;
  const corners = [
    { left: 0, top: upperLeft.height },
    { left: upperLeft.width, top: 0 },
  ];
  const opposite = [
    { right: width, bottom: height - lowerRight.height },
    { right: width - lowerRight.width, bottom: height },
  ];
  const rooms = corners.flatMap(({ left, top }) =>
    opposite.map(({ right, bottom }) => ({
      left: left / width,
      top: top / height,
      width: (right - left) / width,
      height: (bottom - top) / height,
    })),
  );
  const useful = rooms.filter((room) => Math.min(room.width, room.height) >= leastShare);
  return useful.length > 0 ? useful : null;
}
