import { clamp } from '../../basics/numbers';
import type { NetworkBox, NetworkLayout } from '../../core/layouts/network';
import type { Point } from '../../panes/gantt/link-routes';
import type { Size } from '../../ui/use-size';

/* Lengths in a network are pixels at a zoom of 1, from the upper left corner of its first box. */

export const networkBoxHeight = 58;
export const networkColumnGap = 50;
const networkRowGap = 18;
export const rowPitch = networkBoxHeight + networkRowGap;
export const columnPitch = (boxWidth: number) => boxWidth + networkColumnGap;

/** Where a network lies in its pane. */
export interface NetworkView extends Point {
  zoom: number;
}

const leastZoom = 0.08;
const mostZoom = 3;
export const firstView: NetworkView = { x: 20, y: 20, zoom: 1 };

/** Makes the network larger or smaller around its corner. */
export function zoomedBy(view: NetworkView, factor: number): NetworkView {
  return { ...view, zoom: clamp(view.zoom * factor, leastZoom, mostZoom) };
}

/** The same around a point of the pane, which stays where it is. */
export function zoomedAt(view: NetworkView, factor: number, { x, y }: Point): NetworkView {
  const { zoom } = zoomedBy(view, factor);
  const growth = zoom / view.zoom;
  return { x: x - (x - view.x) * growth, y: y - (y - view.y) * growth, zoom };
}

/** Shows all columns, as far as they can be made small enough. */
export function fittingView({ cols }: NetworkLayout, boxWidth: number, { width }: Size): NetworkView {
  const room = width - firstView.x;
  return { ...firstView, zoom: clamp(room / Math.max(1, cols * columnPitch(boxWidth)), leastZoom, 1) };
}

/** Puts the middle of a box into the middle of the pane. */
export function centredOn({ zoom }: NetworkView, box: NetworkBox, boxWidth: number, pane: Size): NetworkView {
  const { x, y } = cornerOf(box, boxWidth);
  return {
    x: pane.width / 2 - (x + boxWidth / 2) * zoom,
    y: pane.height / 2 - (y + networkBoxHeight / 2) * zoom,
    zoom,
  };
}

export function cornerOf({ col, row }: NetworkBox, boxWidth: number): Point {
  return { x: col * columnPitch(boxWidth), y: row * rowPitch };
}

/** The box under a point of the pane. */
export function boxAt(
  { columns }: NetworkLayout,
  boxWidth: number,
  view: NetworkView,
  point: Point,
): NetworkBox | undefined {
  const x = (point.x - view.x) / view.zoom;
  const y = (point.y - view.y) / view.zoom;
  const box = columns[Math.floor(x / columnPitch(boxWidth))]?.[Math.floor(y / rowPitch)];
  const corner = box && cornerOf(box, boxWidth);
  return corner && x - corner.x <= boxWidth && y - corner.y <= networkBoxHeight ? box : undefined;
}

/** The first and the last column and row of which a pane can show something, with a margin of one box. */
export interface CellsInView {
  firstCol: number;
  lastCol: number;
  firstRow: number;
  lastRow: number;
}

export function cellsInView(boxWidth: number, { x, y, zoom }: NetworkView, { width, height }: Size): CellsInView {
  const column = columnPitch(boxWidth);
  return {
    firstCol: Math.max(0, Math.floor((-x / zoom - boxWidth) / column)),
    lastCol: Math.floor(((width - x) / zoom + boxWidth) / column),
    firstRow: Math.max(0, Math.floor((-y / zoom - networkBoxHeight) / rowPitch)),
    lastRow: Math.floor(((height - y) / zoom + networkBoxHeight) / rowPitch),
  };
}
