/*
 * Builds the pages of the activity table and its chart as elements, all in one call. layoutPages
 * reads the stores, sets aside the legend's height, lets planSheets divide rows and columns, and
 * then makes a table part and a chart part for each page. The pages share one row view and differ
 * in `first`, `end` and their columns. They also share one chart look, made from the dates of all
 * printed rows, so a day is equally wide on each page. The finished parts go to sheetsOf with the
 * legend as foot and a note about rows that were cut.
 */
import type { CSSProperties } from 'react';
import type { DateSpan } from '../../basics/date-span';
import { columnContext } from '../../core/fields/column-context';
import { columnsById } from '../../core/fields/columns';
import type { TimescaleSetting } from '../../core/layouts/layout';
import { type ShownColumn, totalWidth } from '../../core/layouts/layout-columns';
import { baselineWord } from '../../core/schedule/assigned-baseline';
import { chartRange } from '../../core/schedule/bar-dates';
import type { Schedule } from '../../core/schedule/schedule';
import type { Timescale } from '../../panes/gantt/timescale';
import type { PageSetup } from '../../panes/printing/page-setup';
import { mostPrintedRows, noteOfCut, type PrintedPages, sheetsOf } from '../../panes/printing/printed-view';
import { PageRows, roomOnSheet } from '../../panes/printing/sheet';
import { planSheets, withRoomForTexts } from '../../panes/printing/sheet-plan';
import { configStore } from '../../state/config-store';
import { p6LayoutStore } from '../../state/p6-layout-store';
import { prefsStore } from '../../state/prefs-store';
import { projectStore } from '../../state/project-store';
import { tableRows } from '../../state/table-rows';
import { ChartBody } from '../gantt/chart-body';
import { HeadCells } from '../gantt/chart-head';
import { type ChartLook, chartLook, drawnBars, hasBaseline } from '../gantt/chart-look';
import { Legend, legendEntries } from '../gantt/chart-marks';
import { chartSizes } from '../gantt/gantt-pane';
import { chartScale, roomyTimescale } from '../gantt/p6-timescale';
import { PrintedActivityRow } from '../table/activity-row';
import { BandRow } from '../table/band-row';
import { neededWidths } from '../table/needed-widths';
import { activityTableHeaderHeight as headHeight, type RowLook, type RowView } from '../table/row-view';
import { TableHead } from '../table/table-head';
import { drawnBandStyles, drawnColumns, tableScale } from '../table/table-look';
import './printed-layout.css';

/** Paper answers no mouse. */
const noActions = { select: () => {}, showMenu: () => {} };

/** The activity table and its chart as pages of whole rows, arranged as the layout says. */
export function layoutPages(schedule: Schedule, setup: PageSetup): PrintedPages {
  const { layout } = p6LayoutStore.getState();
  const { showTable, showGantt: hasChart, rowHeight, groupBy, timescale } = layout;
  // With neither table nor chart there is nothing to divide, so sheetsOf gets an empty list and
  // the measuring below is skipped.
  if (!showTable && !hasChart) return sheetsOf([], { setup, schedule });
  const table = tableRows();
  const rows = table.rows.slice(0, mostPrintedRows);
  const bandStyles = drawnBandStyles(layout, prefsStore.getState().p6Look);
  // The spread brings in the uncut rows of the table, not the shortened `rows`. The cut is kept by
  // `end` alone, so code that goes through view.rows has to stop there.
  const view: RowView = { ...table, schedule, rowHeight, first: 0, end: rows.length, bandStyles, actions: noActions };

  const { width, height } = roomOnSheet(setup);
  const bars = drawnBars(layout.bars, projectStore.getState().ganttTracking);
  const legendLook = { ...bars, plan: baselineWord(schedule) };
  // The names are measured from the same look that the Legend is drawn with below; a different
  // look could need more lines than were reserved.
  const legend = planLegend(
    hasChart && setup.showLegend ? legendEntries(legendLook).map(([, name]) => name) : [],
    width,
  );
  // The legend's height has to come off before planSheets runs, or the pages would be filled with
  // rows where the foot belongs.
  const room = { width, height: height - legend.height };
  const neededWidth = neededWidths(schedule);
  // The columns start with a room of 0 here; withRoomForTexts hands out the width of the page
  // afterwards, when it is known whether a chart stands beside them.
  const columnLook = { scale: tableScale(configStore.getState().config), neededWidth, room: 0 };
  const shown = showTable ? drawnColumns(layout.columns, columnsById(schedule), columnLook) : [];
  const plan = planSheets(room, {
    rows,
    isHeading: ({ kind }) => kind === 'band',
    rowHeight,
    headHeight,
    // Names and lists take what the page leaves them.
    columns: withRoomForTexts(shown, neededWidth, { room, hasChart }),
    hasChart,
  });

  const { tableWidth, chartWidth } = plan;
  // Taken from the whole view and not from a page's part, which gives the pages a common time
  // axis.
  const range = printedRange(view, hasBaseline(bars));
  // Without a range the scale is null too; the chart then has no head cells and keeps the
  // timescale setting as it is.
  const look = chartLook(view, range && printedScale(range, chartWidth, layout.bars.rightLabel !== ''));
  // Only the bounds change from page to page. The row list stays whole, so a row keeps its place
  // in the table: on a page that starts at 40, the first row has place 40, not 0.
  const parts = plan.pages.map(({ first, end, columns }) => {
    const part = { ...view, first, end };
    return (
      <div key={first} className="p6t sheet-panes" style={{ width: tableWidth + chartWidth, scale: plan.scale }}>
        {showTable && <PrintedTable view={part} columns={columns} width={tableWidth} isGrouped={groupBy !== 'none'} />}
        {hasChart && <PrintedChart view={part} look={look} width={chartWidth} setting={timescale} />}
      </div>
    );
  });
  // A height of 0 makes this false, which React renders as nothing. The entry width is written
  // with its unit because React adds no px to custom properties, and the cast is there because
  // CSSProperties does not know them.
  const foot = legend.height > 0 && (
    <div style={{ height: legend.height, '--entry-width': `${legend.entryWidth}px` } as CSSProperties}>
      <Legend look={legendLook} />
    </div>
  );
  // The number of rows beyond the limit, which is 0 when the table was printed whole.
  return sheetsOf(parts, { setup, schedule, foot, note: noteOfCut(table.rows.length - rows.length) });
}

/** Entries of one width, in as many lines as they need. The height is 0 without a legend. */
function planLegend(names: readonly string[], width: number): { entryWidth: number; height: number } {
  const longest = names.reduce((length, name) => Math.max(length, name.length), 0);
  // The cap holds back very long names: 50 characters would ask for 330 and get 300, so a width of
  // 1000 still takes 3 entries in a line.
  const entryWidth = Math.min(300, 30 + 6 * longest);
  const lines = Math.ceil(names.length / Math.floor(width / entryWidth));
  return { entryWidth, height: lines && 8 + 16 * lines };
}

interface PrintedTableProps {
  view: RowView;
  columns: readonly ShownColumn[];
  width: number;
  isGrouped: boolean;
}

function PrintedTable({ view, columns, width, isGrouped }: PrintedTableProps) {
  const { schedule, rows, rowHeight, first, end, bandStyles, actions } = view;
  const context = columnContext(schedule);
  // The row components expect the same look as on screen, so the callback for going back to the
  // table is present but does nothing.
  const look: RowLook = { columns, context, rowHeight, bandStyles, actions, backToTable: () => {} };
  // The body is as high as all rows together, though only those of this page are in it: 100 rows
  // of 20 make 2000. The `band` prefix in the keys keeps a band apart from an activity with the
  // same id.
  return (
    <div className="p6t-pane" style={{ width }}>
      <TableHead columns={columns} />
      <PageRows {...view}>
        <div className="p6t-body" style={{ width: totalWidth(columns), height: rows.length * rowHeight }}>
          {rows
            .slice(first, end)
            .map((row, index) =>
              row.kind === 'band' ? (
                <BandRow key={`band ${row.id}`} band={row} place={first + index} look={look} />
              ) : (
                <PrintedActivityRow key={row.id} row={row} place={first + index} look={look} isIndented={isGrouped} />
              ),
            )}
        </div>
      </PageRows>
    </div>
  );
}

interface PrintedChartProps {
  view: RowView;
  look: ChartLook;
  width: number;
  setting: TimescaleSetting;
}

function PrintedChart({ view, look, width, setting }: PrintedChartProps) {
  const { scale } = look;
  // The setting is adapted to the width a day has after fitting. Head and body must get the same
  // result, or their divisions would not line up.
  const printedSetting = scale ? roomyTimescale(setting, scale.pxPerDay) : setting;
  // The chart is fitted to the page, so the part in view begins at 0 and is as wide as the page's
  // chart.
  const inView = { left: 0, width };
  return (
    <div className="p6g-pane" style={{ width, ...chartSizes(view.rowHeight) }}>
      <div className="p6g-head">{scale && <HeadCells scale={scale} setting={printedSetting} inView={inView} />}</div>
      <PageRows {...view}>
        <ChartBody view={view} look={look} setting={printedSetting} inView={inView} startBarDrag={null} />
      </PageRows>
    </div>
  );
}

/** The dates of the printed rows; null without any. */
function printedRange({ rows, end, schedule }: RowView, isBaselineDrawn: boolean): DateSpan | null {
  // Rows past `end` are left out so that their dates do not stretch the axis. A band is passed as
  // it is, while an activity row is unwrapped first.
  const activities = rows.slice(0, end).map((row) => (row.kind === 'band' ? row : row.activity));
  return chartRange({ activities, dataDate: schedule.dataDate }, isBaselineDrawn);
}

/** Fits some dates into the chart. */
function printedScale(range: DateSpan, width: number, hasLabels: boolean): Timescale {
  // The first try shows how wide the dates come out at zoom 1. If that is 800 where 600 are
  // available, the second try uses 600 / 800 = 0.75.
  const scale = chartScale(range, 'auto', 1, width, hasLabels);
  // Paper cannot be scrolled.
  return scale.width > width ? chartScale(range, 'auto', width / scale.width, width, hasLabels) : scale;
}
