import type { ReactNode } from 'react';
import type { NetworkLayout } from '../../core/layouts/network';
import type { Size } from '../../ui/use-size';
import type { Area } from '../gantt/link-routes';
import type { SheetRoom } from './sheet-plan';

interface NetworkDrawing {
  layout: NetworkLayout;
  /** From one box to the next, in pixels as on the screen. */
  pitch: Size;
  /** Draws an area of it, at its place in the whole. */
  draw: (area: Area) => ReactNode;
}

/** In smaller print, the texts of a box could not be read. */
const smallestPrint = 0.6;
/** Below a row, for the lines that run there. */
const roomBelow = 10;

/**
 * All of a network of boxes: on one page if it can be read there, else on as many as have boxes, none of which is cut. They
 * are filled evenly, so that the print is as large as it can be.
 */
export function networkPages({ layout, pitch, draw }: NetworkDrawing, room: SheetRoom): ReactNode[] {
  const { cols, rows } = layout;
  const pagesAcross = Math.ceil(cols / Math.floor(room.width / smallestPrint / pitch.width));
  const pagesDown = Math.ceil(rows / Math.floor((room.height / smallestPrint - roomBelow) / pitch.height));
  const colsPerPage = Math.ceil(cols / pagesAcross);
  const rowsPerPage = Math.ceil(rows / pagesDown);
  const pageOf = ({ col, row }: { col: number; row: number }) =>
    Math.floor(row / rowsPerPage) * pagesAcross + Math.floor(col / colsPerPage);
  const pages = [...new Set([...layout.boxes.values()].map(pageOf))].sort((one, other) => one - other);
  const size = { width: colsPerPage * pitch.width, height: rowsPerPage * pitch.height + roomBelow };
  const print = Math.min(1, room.width / size.width, room.height / size.height);
  return pages.map((page) => {
    const left = (page % pagesAcross) * size.width;
    const top = Math.floor(page / pagesAcross) * rowsPerPage * pitch.height;
    return (
      <div key={page} style={{ ...size, position: 'relative', scale: print }}>
        <div style={{ position: 'absolute', left: -left, top: -top }}>{draw({ left, top, ...size })}</div>
      </div>
    );
  });
}
