import { clamp } from '../../basics/numbers';
import type { NetworkBox } from '../../core/layouts/network';
import type { Area, Point } from '../../panes/gantt/link-routes';
import { boxAt, cornerOf, type NetworkForm, type PlacedNetwork } from '../../panes/network/placed-network';
import type { Size } from '../../ui/use-size';

/* Lengths in a network are pixels at a zoom of 1, from the upper left corner of its first box. */

export const networkBoxHeight = 58;
const networkColumnGap = 50;
const networkRowGap = 18;
/** From one row to the next, where few lines run between them. */
export const rowPitch = networkBoxHeight + networkRowGap;

/** The lengths of a network whose boxes have a width. */
export const networkForm = (boxWidth: number): NetworkForm => ({
  boxWidth,
  boxHeight: networkBoxHeight,
  columnGap: networkColumnGap,
  rowGap: networkRowGap,
  margin: 0,
});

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
export function fittingView({ lefts }: PlacedNetwork, { width }: Size): NetworkView {
  const room = width - 2 * firstView.x;
  return { ...firstView, zoom: clamp(room / Math.max(1, lefts.at(-1)!), leastZoom, 1) };
}

/** Puts the middle of a box into the middle of the pane. */
export function centredOn({ zoom }: NetworkView, network: PlacedNetwork, box: NetworkBox, pane: Size): NetworkView {
  const { x, y } = cornerOf(network, box);
  return {
    x: pane.width / 2 - (x + network.form.boxWidth / 2) * zoom,
    y: pane.height / 2 - (y + networkBoxHeight / 2) * zoom,
    zoom,
  };
}

/** The box under a point of the pane. */
export function boxUnder(network: PlacedNetwork, { x, y, zoom }: NetworkView, point: Point): NetworkBox | undefined {
  return boxAt(network, { x: (point.x - x) / zoom, y: (point.y - y) / zoom });
}

/** What a pane shows of a network. */
export function areaInView({ x, y, zoom }: NetworkView, { width, height }: Size): Area {
  return { left: -x / zoom, top: -y / zoom, width: width / zoom, height: height / zoom };
}
