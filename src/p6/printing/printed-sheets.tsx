/*
 * Draws a planned layout as sheets, in steps if the caller raises the count. PrintedSheets makes
 * one time scale and one chart look for all pages and hands them to the sheets, each of which cuts
 * its own rows and columns out of the plan. Rows, columns and legend sizes come from the layout
 * that was passed in, while labels, grouping and timescale are read from the layout store during
 * drawing. The sheets are memoised, so the props shared among them must keep their identity when
 * only the count grows.
 */
import { type CSSProperties, memo, useMemo } from 'react';
import type { DateSpan } from '../../basics/date-span';
import { columnContext } from '../../core/fields/column-context';
import { type ShownColumn, totalWidth } from '../../core/layouts/layout-columns';
import { chartRange } from '../../core/schedule/bar-dates';
import type { Timescale } from '../../panes/gantt/timescale';
import { PageRows, Sheet } from '../../panes/printing/sheet';
import type { SheetPart } from '../../panes/printing/sheet-plan';
import { p6LayoutStore } from '../../state/p6-layout-store';
import { ChartBody } from '../gantt/chart-body';
import { HeadCells } from '../gantt/chart-head';
import { type ChartLook, useBaselineDrawn, useChartLook } from '../gantt/chart-look';
import { Legend } from '../gantt/chart-marks';
import { chartSizes } from '../gantt/gantt-pane';
import { chartScale, roomyTimescale } from '../gantt/p6-timescale';
import { PrintedActivityRow } from '../table/activity-row';
import { BandRow } from '../table/band-row';
import type { RowLook, RowView } from '../table/row-view';
import { TableHead } from '../table/table-head';
import type { PrintedLayout } from './printed-layout';
import './printed-layout.css';

/** The first pages of a layout, up to some count. Those that are drawn already stay as they are. */
export function PrintedSheets({ layout, count }: { layout: PrintedLayout; count: number }) {
  const { view, plan } = layout;
  const hasLabels = p6LayoutStore.useValue(({ layout }) => layout.bars.rightLabel !== '');
  const isBaselineDrawn = useBaselineDrawn();
  // Kept while its inputs stay the same, so a higher count alone gives useChartLook no new scale.
  // The dates come from the whole view, which makes the axis equal on all pages, including those
  // not drawn yet.
  const scale = useMemo(() => {
    const range = printedRange(view, isBaselineDrawn);
    return range && printedScale(range, plan.chartWidth, hasLabels);
  }, [view, plan, hasLabels, isBaselineDrawn]);
  const look = useChartLook(view, scale);
  return plan.pages
    .slice(0, count)
    .map((part, place) => <LayoutSheet key={keyOf(part)} layout={layout} place={place} look={look} />);
}

function keyOf({ first, columns }: SheetPart<ShownColumn>): string {
  // A row number alone would not tell apart two pages that print the same rows with different
  // columns. Starting at row 40 with columns `a` and `b`, the key is `40 a,b`.
  return `${first} ${columns.map(({ id }) => id)}`;
}

interface LayoutSheetProps {
  layout: PrintedLayout;
  /** Among the pages. */
  place: number;
  /**
   * Shared by all sheets; a new object here makes each of them draw again.
   */
  look: ChartLook;
}

/** A page with whole rows under the heads of table and chart. */
const LayoutSheet = memo(function LayoutSheet({ layout, place, look }: LayoutSheetProps) {
  const { setup, plan, legend } = layout;
  const { first, end, columns } = plan.pages[place];
  // Made inside the sheet on purpose of the memo: passed as a prop, this new object would differ
  // at each render and the sheet would never be skipped.
  const view = { ...layout.view, first, end };
  // The legend fills exactly the height that was taken off the room before the rows were divided.
  // Without a legend this is false and nothing is rendered.
  const foot = legend.height > 0 && (
    <div style={{ height: legend.height, '--entry-width': `${legend.entryWidth}px` } as CSSProperties}>
      <Legend look={look} />
    </div>
  );
  // Places count from 0 and page numbers from 1. Whether table and chart appear depends on the
  // widths in the plan, so a part that was given no width is left out altogether.
  return (
    <Sheet setup={setup} schedule={view.schedule} page={place + 1} foot={foot}>
      <div className="p6t sheet-panes" style={{ width: plan.tableWidth + plan.chartWidth, scale: plan.scale }}>
        {plan.tableWidth > 0 && <PrintedTable view={view} columns={columns} width={plan.tableWidth} />}
        {plan.chartWidth > 0 && <PrintedChart view={view} look={look} width={plan.chartWidth} />}
      </div>
    </Sheet>
  );
});

function PrintedTable({ view, columns, width }: { view: RowView; columns: readonly ShownColumn[]; width: number }) {
  const { schedule, rows, rowHeight, first, end, bandStyles, actions } = view;
  const isGrouped = p6LayoutStore.useValue(({ layout }) => layout.groupBy !== 'none');
  const context = columnContext(schedule);
  // `columns` are those of this page, which can be fewer than the layout shows. The callback does
  // nothing, as there is no table to return to on paper.
  const look: RowLook = { columns, context, rowHeight, bandStyles, actions, backToTable: () => {} };
  // Rows are cut out by `first` and `end`, but their place is counted in the whole table: the
  // third row of a page that starts at 40 has place 42. The body likewise keeps the height of the
  // full list.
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

function PrintedChart({ view, look, width }: { view: RowView; look: ChartLook; width: number }) {
  const setting = p6LayoutStore.useValue(({ layout }) => layout.timescale);
  const { scale } = look;
  // Without a scale there is no day width to adapt to, so the setting is used unchanged and the
  // head stays empty.
  const printedSetting = scale ? roomyTimescale(setting, scale.pxPerDay) : setting;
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
  // The view given here must be the one for the whole layout. With a single page's `end`, the
  // range would cover only the rows up to that page.
  const activities = rows.slice(0, end).map((row) => (row.kind === 'band' ? row : row.activity));
  return chartRange({ activities, dataDate: schedule.dataDate }, isBaselineDrawn);
}

/** Fits some dates into the chart, with room for a label behind the last bar. */
function printedScale(range: DateSpan, width: number, hasLabels: boolean): Timescale {
  // A quarter of the width at most, and never more than 200: a chart of 1000 keeps 200 free and
  // gets zoom 0.8, one of 600 keeps 150 free and gets 0.75.
  const labelRoom = hasLabels ? Math.min(200, width / 4) : 0;
  const zoom = 1 - labelRoom / width;
  // If the dates are still too wide, the zoom shrinks by the same ratio. With a width of 1000,
  // zoom 0.8 and a result of 1250, the second try uses 0.8 * 1000 / 1250 = 0.64.
  const scale = chartScale(range, 'auto', zoom, width);
  // Paper cannot be scrolled.
  return scale.width > width ? chartScale(range, 'auto', (zoom * width) / scale.width, width) : scale;
}
