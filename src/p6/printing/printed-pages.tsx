/*
 * Chooses between the divided activity layout and the pages of another view, and returns a page
 * count with a function that draws the first so many.
 */
import type { Schedule } from '../../core/schedule/schedule';
import type { PageSetup } from '../../panes/printing/page-setup';
import { noteOfCut, type PagesInSteps, type PrintedPages } from '../../panes/printing/print-pages';
import { viewPages } from '../../panes/printing/printed-view';
import { layoutToPrint, type PrintedLayout } from './printed-layout';
import { PrintedSheets } from './printed-sheets';

/** What the window shows, as pages. Throws a sentence when that is nothing, or too much. */
export function printedPages(schedule: Schedule, setup: PageSetup): PagesInSteps {
  // The choice follows from what is in the document now, so the window has to be mounted when this
  // is called.
  const hasTable = document.querySelector('.p6t-pane, .p6g-pane');
  return hasTable ? layoutPages(layoutToPrint(schedule, setup)) : viewPages(schedule, setup);
}

function layoutPages(layout: PrintedLayout): PrintedPages {
  const { leftOut, plan } = layout;
  return {
    count: plan.pages.length,
    // Each step passes the same layout object, which lets the memoised sheets skip drawing again.
    draw: (count) => <PrintedSheets layout={layout} count={count} />,
    note: noteOfCut(leftOut),
  };
}
