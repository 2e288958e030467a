import { type ReactNode, useEffect, useEffectEvent } from 'react';
import { formatNumber } from '../../core/fields/display';
import type { Schedule } from '../../core/schedule/schedule';
import type { PageSetup } from './page-setup';
import type { PrintedPages } from './print-pages';
import { roomOnSheet, Sheet } from './sheet';
import type { SheetRoom } from './sheet-plan';

/** Divides a drawing among pages with so much room. */
type DrawPages = (room: SheetRoom) => readonly ReactNode[];

/** For a view that is no table of the layout: this is printed in its place for as long as it is shown. */
export function usePrintedPages(draw: DrawPages): void {
  const latest = useEffectEvent(draw);
  useEffect(() => {
    drawPages = (room) => latest(room);
    return () => {
      drawPages = null;
    };
  }, []);
}

let drawPages: DrawPages | null = null;

export function hasDrawingToPrint(): boolean {
  return drawPages !== null;
}

/** The drawing that is shown as pages. Throws a sentence when that is nothing, or too much. */
export function drawingPages(schedule: Schedule, setup: PageSetup): PrintedPages {
  const drawings = drawPages?.(roomOnSheet(setup)) ?? [];
  if (drawings.length === 0) throw new Error('the window shows nothing that could be printed.');
  if (drawings.length > mostPages) {
    const [wanted, most] = [drawings.length, mostPages].map((count) => formatNumber(count));
    throw new Error(`this would take ${wanted} pages, and no more than ${most} are printed.`);
  }
  const sheets = drawings.map((drawing, place) => {
    const page = place + 1;
    return (
      <Sheet key={page} setup={setup} schedule={schedule} page={page}>
        <div className="sheet-drawing">{drawing}</div>
      </Sheet>
    );
  });
  return { count: sheets.length, draw: (count) => sheets.slice(0, count), note: '' };
}

const mostPages = 300;
