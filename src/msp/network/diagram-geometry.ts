import type { Area } from '../../panes/gantt/link-routes';
import type { NetworkForm, PlacedNetwork } from '../../panes/network/placed-network';
import type { ScrollWindow } from '../../ui/rows/use-scroll-window';
import type { Size } from '../../ui/use-size';

/* The lengths of the network diagram, in pixels. */

export const mspNetworkBoxWidth = 190;
export const mspNetworkBoxHeight = 84;
const mspNetworkColumnGap = 60;
const mspNetworkRowGap = 26;
/** From one box to the next, where few lines run between them. */
export const columnPitch = mspNetworkBoxWidth + mspNetworkColumnGap;
export const rowPitch = mspNetworkBoxHeight + mspNetworkRowGap;
/** To the right of the last boxes and below them. */
const spare = 40;
/** How far around what is in view boxes are drawn. */
const overdraw = 200;

export const diagramForm: NetworkForm = {
  boxWidth: mspNetworkBoxWidth,
  boxHeight: mspNetworkBoxHeight,
  columnGap: mspNetworkColumnGap,
  rowGap: mspNetworkRowGap,
  margin: 20,
};

export function drawingSize({ lefts, tops }: PlacedNetwork): Size {
  return {
    width: Math.max(mspNetworkBoxWidth, lefts.at(-1)!) + spare,
    height: Math.max(mspNetworkBoxHeight, tops.at(-1)!) + spare,
  };
}

/** What is drawn of the diagram while a part of it is in view. */
export function drawnArea({ left, top, width, height }: ScrollWindow): Area {
  return { left: left - overdraw, top: top - overdraw, width: width + 2 * overdraw, height: height + 2 * overdraw };
}
