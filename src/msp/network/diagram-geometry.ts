import type { NetworkBox, NetworkLayout } from '../../core/layouts/network';
import type { Area, Point } from '../../panes/gantt/link-routes';
import type { ScrollWindow } from '../../ui/rows/use-scroll-window';
import type { Size } from '../../ui/use-size';

/* The lengths of the network diagram, in pixels. */

export const mspNetworkBoxWidth = 190;
export const mspNetworkBoxHeight = 84;
export const mspNetworkColumnGap = 60;
export const mspNetworkRowGap = 26;
export const columnPitch = mspNetworkBoxWidth + mspNetworkColumnGap;
export const rowPitch = mspNetworkBoxHeight + mspNetworkRowGap;
/** To the left of the first boxes and above them. */
const margin = 20;
/** To the right of the last boxes and below them. */
const spare = 40;
/** How far around what is in view boxes are drawn. */
const overdraw = 200;

/** The upper left corner of a box. */
export function cornerOf({ col, row }: Pick<NetworkBox, 'col' | 'row'>): Point {
  return { x: margin + col * columnPitch, y: margin + row * rowPitch };
}

export function drawingSize({ cols, rows }: NetworkLayout): Size {
  const { x, y } = cornerOf({ col: cols - 1, row: rows - 1 });
  return { width: Math.max(0, x) + mspNetworkBoxWidth + spare, height: Math.max(0, y) + mspNetworkBoxHeight + spare };
}

/** What is drawn of the diagram while a part of it is in view. */
export function drawnArea({ left, top, width, height }: ScrollWindow): Area {
  return { left: left - overdraw, top: top - overdraw, width: width + 2 * overdraw, height: height + 2 * overdraw };
}

/** Columns and rows; what ends them is the first one beyond. */
export interface Cells {
  firstCol: number;
  endCol: number;
  firstRow: number;
  endRow: number;
}

/** The cells whose boxes reach into an area. */
export function cellsIn({ left, top, width, height }: Area): Cells {
  const [firstCol, endCol] = placesBetween(left - margin, width, columnPitch, mspNetworkBoxWidth);
  const [firstRow, endRow] = placesBetween(top - margin, height, rowPitch, mspNetworkBoxHeight);
  return { firstCol, endCol, firstRow, endRow };
}

export function boxesIn({ columns }: NetworkLayout, { firstCol, endCol, firstRow, endRow }: Cells): NetworkBox[] {
  return columns.slice(firstCol, endCol).flatMap((column) => column.slice(firstRow, endRow));
}

/** Of things at equal distances, the first that reaches into a stretch and the one after the last. */
function placesBetween(from: number, length: number, pitch: number, size: number): [first: number, end: number] {
  return [Math.max(0, Math.floor((from - size) / pitch) + 1), Math.max(0, Math.ceil((from + length) / pitch))];
}
