/*
 * Turns the activity table into an HTML page that follows the current layout. `write` gathers the
 * columns, rows and cell texts into a plain text table, and `writeRows` passes it to the HTML
 * writer step by step, ending with the message for the user.
 */
import { Globe } from 'lucide-react';
import type { Steps } from '../../basics/steps';
import { counted } from '../../basics/texts';
import { exportSchedule } from '../../commands/files/export-schedule';
import { cellText } from '../../core/fields/column';
import { columnContext } from '../../core/fields/column-context';
import { columnsById } from '../../core/fields/columns';
import type { TableRow } from '../../core/layouts/activity-bands';
import { shownColumns } from '../../core/layouts/layout-columns';
import type { Schedule } from '../../core/schedule/schedule';
import { type TextTable, writeLayoutHtmlInSteps } from '../../interchange/layout-html';
import { p6LayoutStore } from '../../state/p6-layout-store';
import { tableRows } from '../../state/table-rows';
import { bandCells } from '../table/band-cells';

/** Offers the rows of the activity table, as they are filtered, grouped and closed, as a web page. */
export const publishLayoutHtml = exportSchedule({
  label: 'Publish Layout as HTML',
  icon: Globe,
  ending: '.html',
  type: 'text/html',
  // This is not a generator itself, so layout, columns and rows are read at the call, before the
  // first step runs. A change of the layout between steps does not swap the columns under a page
  // that is half written.
  write(schedule, onPart) {
    const { layout } = p6LayoutStore.getState();
    const columns = shownColumns(layout.columns, columnsById(schedule));
    const context = columnContext(schedule);
    return writeRows(schedule, layout.name, onPart, {
      head: columns.map(({ title }) => title),
      rows: tableRows().rows,
      // An activity gives one cell of span 1 for each column, in the order of `head`; bands get
      // their cells from `bandCells`.
      cellsOf: (row) =>
        row.kind === 'band'
          ? bandCells(row, columns, layout.groupTotals)
          : columns.map((column) => ({ text: cellText(column, row.activity, context), span: 1 })),
      isStruck: (row) => row.kind === 'activity' && row.activity.inactive === true,
    });
  },
});

/**
 * The page leaves through `onPart`; the return value is only the closing message. Its count takes
 * in the band rows as well as the activities.
 */
function* writeRows(
  schedule: Schedule,
  layoutName: string,
  onPart: (part: string) => void,
  table: TextTable<TableRow>,
): Steps<string> {
  yield* writeLayoutHtmlInSteps(schedule, layoutName, table, onPart);
  return `Published the layout as a web page with ${counted(table.rows.length, 'row')}.`;
}
