import { sameJson } from '../../basics/unchanged';
import type { Size } from '../../ui/use-size';
import type { FreePart } from '../viewer/camera/rooms';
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
  let parts: FreePart[] | null = null;
  const update = () => {
    const before = { shape, parts };
    shape = shapeOf();
    parts = panel.offsetWidth > 0 ? freeParts(view, panel, controls) : null;
    if (sameJson(parts, before.parts)) return;
    // Who drags the edge of the view wants the model to keep up.
    viewer.setFreeParts(parts, shape === before.shape ? slideMs : 0);
  };
  const observer = new ResizeObserver(update);
  for (const element of [view, panel, controls]) if (element) observer.observe(element);
  return () => {
    observer.disconnect();
    if (parts) viewer.setFreeParts(null, slideMs);
  };
}

function freeParts(view: Element, panel: HTMLElement, controls: Element | null): FreePart[] | null {
  const area = view.getBoundingClientRect();
  const { right, bottom } = panel.getBoundingClientRect();
  // As large as it can become, here or in a film, so that the model stays in place while the days pass.
  const width = Math.max(panel.offsetWidth, (livePanelWidth * area.height) / 900);
  const height = (width * mostPanelHeight) / livePanelWidth;
  const controlled = controls?.checkVisibility() && controls.getBoundingClientRect();
  return partsBetween(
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
 * The parts of an area that are left below and beside what fills its upper left corner, in shares of it. Something else
 * covers the lower right corner of each. Null if they are too small to show anything.
 */
export function partsBetween(area: Size, upperLeft: Size, lowerRight: Size): FreePart[] | null {
  const [left, top] = [upperLeft.width / area.width, upperLeft.height / area.height];
  const covered = { width: lowerRight.width / area.width, height: lowerRight.height / area.height };
  const parts = [
    { left: 0, top, width: 1, height: 1 - top, covered },
    { left, top: 0, width: 1 - left, height: 1, covered },
  ];
  const useful = parts.filter(({ width, height }) => {
    const [above, beside] = [Math.min(width, height - covered.height), Math.min(width - covered.width, height)];
    return Math.max(above, beside) >= leastShare;
  });
  return useful.length > 0 ? useful : null;
}
