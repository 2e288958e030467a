/*
 * Turns the task sheet as it is set up on the screen into printed pages. The rows are cut to a
 * limit, the columns chosen and widened for their texts, and the plan then divides both into pages
 * and leaves the chart its width. The scale can be worked out only after that, as it depends on
 * this width. The parts share one look and one legend, and sheetsOf puts them on paper with a note
 * of the rows left out.
 */
import type { CSSProperties } from 'react';
import { dayMs, utcDayStart } from '../../basics/time';
import { chartRange } from '../../core/schedule/bar-dates';
import type { Schedule } from '../../core/schedule/schedule';
import type { MspColumn } from '../../core/tasks/sheet/records';
import { type Timescale, timescaleOver } from '../../panes/gantt/timescale';
import type { PageSetup } from '../../panes/printing/page-setup';
import { mostPrintedRows, noteOfCut, type PrintedPages, sheetsOf } from '../../panes/printing/printed-view';
import { PageRows, roomOnSheet } from '../../panes/printing/sheet';
import { planSheets, withRoomForTexts } from '../../panes/printing/sheet-plan';
import { mspUiStore } from '../../state/msp-ui-store';
import { sheetColumns, sheetContext, sheetRows } from '../../state/task-sheet';
import { textMeasure } from '../../ui/text-width';
import { ChartBody } from '../gantt/chart-body';
import { barColors, type ChartLook, chartLook } from '../gantt/chart-look';
import { ChartHead } from '../gantt/gantt-pane';
import { barText } from '../gantt/task-bars';
import { PrintedSheetPane } from '../sheet/printed-sheet-pane';
import { drawnColumns, sheetStore } from '../sheet/sheet-store';
import { type SheetView, sheetHeaderHeight, sheetRowHeight } from '../sheet/sheet-view';
import { wholeTextWidth } from '../sheet/text-widths';
import { Legend, legendHeight } from './legend';

/** Paper answers no mouse. */
const noActions = { press: () => {}, showMenu: () => {} };

/** The task sheet as pages of whole rows, with their bars beside them if the view has a chart. */
export function sheetPages(schedule: Schedule, setup: PageSetup): PrintedPages {
  // The stores are read once, without hooks: this is a plain function, and its pages show the
  // state at the moment of the call.
  const { view: viewId, format } = mspUiStore.getState();
  const hasChart = viewId !== 'task-sheet';
  const isTracking = viewId === 'tracking';
  const all = sheetRows();
  const rows = all.slice(0, mostPrintedRows);
  // There has to be a context to print from, so this may only be called while a project is open.
  const context = sheetContext()!;
  const { width, height } = roomOnSheet(setup);
  // The legend takes its height from each page, but stands there only beside a chart.
  const room = { width, height: hasChart ? height - legendHeight : height };
  const view: SheetView = { context, rows, count: rows.length, first: 0, end: rows.length, actions: noActions };
  const plan = planSheets(room, {
    rows,
    isHeading: ({ kind }) => kind !== 'task',
    rowHeight: sheetRowHeight,
    headHeight: sheetHeaderHeight,
    columns: withRoomForTexts(shownColumns(hasChart), wholeTextWidth(view), { room, hasChart }),
    hasChart,
  });

  const { tableWidth, chartWidth } = plan;
  // Without a chart this is false, and then both the chart and the legend are left out below.
  const look = hasChart && chartLook(view, printedScale(view, chartWidth, { context, format, isTracking }), isTracking);
  const style = {
    width: tableWidth + chartWidth,
    scale: plan.scale,
    ...(format.fontSize && { '--sheet-font-size': `${format.fontSize}px` }),
  } as CSSProperties;
  const parts = plan.pages.map(({ first, end, columns }) => {
    // The range is narrowed while the rows stay complete, since first and end are places among all
    // of them.
    const part = { ...view, first, end };
    return (
      <div key={first} className="msp-sheet sheet-panes" style={style}>
        <PrintedSheetPane view={part} columns={columns} width={tableWidth} hasOutlineNumbers={format.outlineNumber} />
        {look && <PrintedChart view={part} look={look} width={chartWidth} />}
      </div>
    );
  });
  const foot = look && <Legend rows={rows} look={look} />;
  return sheetsOf(parts, { setup, schedule, foot, note: noteOfCut(all.length - rows.length) });
}

/** Beside the chart, only the columns that the planner has left in sight. The names are always among them. */
function shownColumns(hasChart: boolean): (MspColumn & { id: string })[] {
  const { widths } = sheetStore.getState();
  const { fontSize } = mspUiStore.getState().format;
  const columns = drawnColumns(sheetColumns(), { widths, fontSize }).map((column) => ({ ...column, id: column.key }));
  if (!hasChart) return columns;
  // What counts is the width of the pane on the screen; if none is in the document, the width kept
  // in the store stands in for it.
  const room = document.querySelector('.msp-sheet-pane')?.clientWidth ?? mspUiStore.getState().sheetWidth;
  // Without a column of names this is -1, and then the width alone decides.
  const names = columns.findIndex(({ key }) => key === 'name');
  let width = 0;
  // The sum also counts columns that are left out, so none after the first that is too far right
  // comes back, save those up to the names. With widths of 40, 200 and 80, names second and room
  // for 100, the sums are 40, 240 and 320: the first fits, the second stays for its names and the
  // third goes.
  return columns.filter((column, place) => {
    width += column.width;
    return width <= room || place <= names;
  });
}

function PrintedChart({ view, look, width }: { view: SheetView; look: ChartLook; width: number }) {
  const inView = { left: 0, width };
  return (
    <div className={`msp-chart${look.isTracking ? ' tracking' : ''}`} style={{ width, ...barColors(look.format) }}>
      <ChartHead scale={look.scale} inView={inView} />
      <PageRows first={view.first} end={view.end} rowHeight={sheetRowHeight}>
        <ChartBody view={view} look={look} inView={inView} startBarDrag={null} />
      </PageRows>
    </div>
  );
}

/** The largest scale at which all bars are within a width, with what stands beside them. */
function printedScale(
  { rows, context }: SheetView,
  chartWidth: number,
  look: Pick<ChartLook, 'context' | 'format' | 'isTracking'>,
): Timescale {
  const { dataDate } = context.s;
  const bars = { activities: rows.map(({ fig }) => fig), dataDate };
  // With no dates to show, the range is a single moment, which still gives a scale that can be
  // drawn.
  const range = chartRange(bars, look.format.baseline || look.isTracking) ?? { start: 0, finish: 0 };
  const origin = utcDayStart(range.start) - dayMs;
  const width = chartWidth - roomForMilestone;
  const widthOf = textMeasure('.msp-chart');
  // With 600 pixels and a last finish 59 days after the origin, a day gets 600 / 60 = 10 pixels; a
  // short project stops at the upper limit instead of filling the width.
  let pxPerDay = Math.min(mostPxPerDay, width / ((range.finish - origin) / dayMs + 1));
  for (const { a: task } of rows) {
    // Rows without a task or a finish have no text to make room for here, and a finish beyond the
    // range does not narrow the scale.
    if (!task || task.finish === null || task.finish > range.finish) continue;
    // Text counts for at most three tenths of the width, here 180 pixels. With 150 pixels of it
    // beside a task that finishes 50 days after the origin, the next line lowers the scale from 10
    // to (600 - 150) / 50 = 9.
    const text = Math.min(widthOf(barText(task, look)) + 12, width * mostTextShare);
    pxPerDay = Math.min(pxPerDay, (width - text) / ((task.finish - origin) / dayMs));
  }
  const first = origin - Math.ceil(roomForMilestone / pxPerDay) * dayMs;
  // Days are rounded up to cover the whole chart: 608 pixels at 9 per day take 68.
  return timescaleOver(first, Math.ceil(chartWidth / pxPerDay), pxPerDay, chartWidth);
}

/** Half of one may stand before the date that a project begins with, in pixels. */
const roomForMilestone = 8;

const mostPxPerDay = 24;
/** A long list of resources must not make all bars short. */
const mostTextShare = 0.3;
