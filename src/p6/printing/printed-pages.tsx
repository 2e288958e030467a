import type { ReactNode } from 'react';
import { formatNumber } from '../../core/fields/display';
import type { Schedule } from '../../core/schedule/schedule';
import { tableRows } from '../../state/table-rows';
import type { PageSetup } from './page-setup';
import { hasDiagramToPrint, pagesOfDiagram } from './printed-drawing';
import { layoutToPrint, mostPrintedRows, type PrintedLayout } from './printed-layout';
import { PrintedSheets } from './printed-sheets';
import { roomOnSheet, Sheet } from './sheet';

export interface PrintedPages {
  count: number;
  /** Draws the first pages. */
  draw: (count: number) => ReactNode;
  /** What the planner must know about them. */
  note: string;
}

/** What the Activities window shows, as pages. Throws a sentence when that is nothing, or too much. */
export function printedPages(schedule: Schedule, setup: PageSetup): PrintedPages {
  if (document.querySelector('.p6t-pane, .p6g-pane')) return layoutPages(layoutToPrint(schedule, setup));
  if (!hasDiagramToPrint()) throw new Error('only the table, the Gantt chart and the logic diagram are printed.');
  if (tableRows().shown > mostPrintedRows)
    throw new Error(
      `no diagram of more than ${formatNumber(mostPrintedRows)} activities is printed. Filter them first.`,
    );
  const sheets = pagesOfDiagram(roomOnSheet(setup)).map((drawing, place) => {
    const page = place + 1;
    return (
      <Sheet key={page} setup={setup} schedule={schedule} page={page}>
        <div className="p6-sheet-drawing">{drawing}</div>
      </Sheet>
    );
  });
  if (sheets.length === 0) throw new Error('the window shows nothing that could be printed.');
  return { count: sheets.length, draw: (count) => sheets.slice(0, count), note: '' };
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
