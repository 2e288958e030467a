import type { ReactNode } from 'react';
import { formatNumber } from '../../core/fields/display';
import type { Schedule } from '../../core/schedule/schedule';
import { tableRows } from '../../state/table-rows';
import type { PageSetup } from './page-setup';
import { DrawingFrame } from './printed-drawing';
import { layoutToPrint, mostPrintedRows, type PrintedLayout } from './printed-layout';
import { PrintedSheets } from './printed-sheets';
import { Sheet } from './sheet';

export interface PrintedPages {
  count: number;
  /** Draws the first pages. */
  draw: (count: number) => ReactNode;
  /** What the planner must know about them. */
  note: string;
}

/** What the Activities window shows, as pages. Throws a sentence when that is nothing, or too much for a page. */
export function printedPages(schedule: Schedule, setup: PageSetup): PrintedPages {
  if (document.querySelector('.p6t-pane, .p6g-pane')) return layoutPages(layoutToPrint(schedule, setup));
  if (tableRows().shown > mostPrintedRows)
    throw new Error('a page has no room for so many activities. Filter them first.');
  const page = (
    <Sheet setup={setup} schedule={schedule} page={1}>
      <DrawingFrame />
    </Sheet>
  );
  return { count: 1, draw: () => page, note: '' };
}

function layoutPages(layout: PrintedLayout): PrintedPages {
  const { leftOut, plan } = layout;
  return {
    count: plan.pages.length,
    draw: (count) => <PrintedSheets layout={layout} count={count} />,
    note:
      leftOut > 0
        ? `The last ${formatNumber(leftOut)} rows are left out: no more than ${formatNumber(mostPrintedRows)} are printed.`
        : '',
  };
}
