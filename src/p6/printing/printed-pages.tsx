import { formatNumber } from '../../core/fields/display';
import type { Schedule } from '../../core/schedule/schedule';
import type { PageSetup } from '../../panes/printing/page-setup';
import { mostPrintedRows, noteOfCut, type PrintedPages } from '../../panes/printing/print-pages';
import { drawingPages, hasDrawingToPrint } from '../../panes/printing/printed-drawing';
import { tableRows } from '../../state/table-rows';
import { layoutToPrint, type PrintedLayout } from './printed-layout';
import { PrintedSheets } from './printed-sheets';

/** What the Activities window shows, as pages. Throws a sentence when that is nothing, or too much. */
export function printedPages(schedule: Schedule, setup: PageSetup): PrintedPages {
  if (document.querySelector('.p6t-pane, .p6g-pane')) return layoutPages(layoutToPrint(schedule, setup));
  if (!hasDrawingToPrint()) throw new Error('only the table, the Gantt chart and the logic diagram are printed.');
  if (tableRows().shown > mostPrintedRows)
    throw new Error(
      `no diagram of more than ${formatNumber(mostPrintedRows)} activities is printed. Filter them first.`,
    );
  return drawingPages(schedule, setup);
}

function layoutPages(layout: PrintedLayout): PrintedPages {
  const { leftOut, plan } = layout;
  return {
    count: plan.pages.length,
    draw: (count) => <PrintedSheets layout={layout} count={count} />,
    note: noteOfCut(leftOut),
  };
}
