import type { ReactNode } from 'react';
import { formatNumber } from '../../core/fields/display';
import { sheetsOf, usePrintedView } from './printed-view';
import { roomOnSheet } from './sheet';
import type { SheetRoom } from './sheet-plan';

/** Has a drawing printed for as long as it is shown. `draw` divides it among pages with so much room. */
export function usePrintedPages(draw: (room: SheetRoom) => readonly ReactNode[]): void {
  usePrintedView((schedule, setup) => {
    const drawings = draw(roomOnSheet(setup));
    if (drawings.length > mostPages) {
      const [wanted, most] = [drawings.length, mostPages].map((count) => formatNumber(count));
      throw new Error(`this would take ${wanted} pages, and no more than ${most} are printed.`);
    }
    return sheetsOf(drawings, { setup, schedule });
  });
}

const mostPages = 300;
