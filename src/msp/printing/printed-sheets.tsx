/*
 * Draws the pages of a view from a plan made beforehand, each with its part of the sheet and, if
 * the plan leaves width for one, the chart and its legend. One scale and one look are worked out
 * from the rows of the whole view and shared by the pages, so that a date stands at the same place
 * on each. As the count grows, pages are added while the memoized earlier ones keep their props.
 */
import { type CSSProperties, memo, useMemo } from 'react';
import { dayMs, utcDayStart } from '../../basics/time';
import { chartRange } from '../../core/schedule/bar-dates';
import { type Timescale, timescaleOver } from '../../panes/gantt/timescale';
import { PageRows, Sheet } from '../../panes/printing/sheet';
import { mspUiStore } from '../../state/msp-ui-store';
import { textMeasure } from '../../ui/text-width';
import { ChartBody } from '../gantt/chart-body';
import { barColors, type ChartLook, useChartLook } from '../gantt/chart-look';
import { ChartHead } from '../gantt/gantt-pane';
import { barText } from '../gantt/task-bars';
import { PrintedSheetPane } from '../sheet/printed-sheet-pane';
import { type SheetView, sheetRowHeight } from '../sheet/sheet-view';
import { Legend } from './legend';
import type { PrintedView } from './printed-view';
import './printed-sheets.css';

/** The first pages of a view, up to some count. Those that are drawn already stay as they are. */
export function PrintedSheets({ printed, count }: { printed: PrintedView; count: number }) {
  const { view, plan, isTracking } = printed;
  const format = mspUiStore.useValue((state) => state.format);
  // The view and the plan are compared by identity, so the caller has to pass the same printed
  // object again while more pages are added; otherwise the texts are measured anew and the pages
  // drawn again.
  const scale = useMemo(
    () => printedScale(view, plan.chartWidth, { context: view.context, format, isTracking }),
    [view, plan, format, isTracking],
  );
  const look = useChartLook(view, scale, isTracking);
  return plan.pages
    .slice(0, count)
    .map((part, place) => (
      <ViewSheet
        key={`${part.first} ${part.columns.map(({ key }) => key)}`}
        printed={printed}
        place={place}
        look={look}
      />
    ));
}

interface ViewSheetProps {
  printed: PrintedView;
  /** Among the pages. */
  place: number;
  look: ChartLook;
}

/** A page with whole rows under the heads of sheet and chart. */
const ViewSheet = memo(function ViewSheet({ printed, place, look }: ViewSheetProps) {
  const { setup, plan, isTracking } = printed;
  const { first, end, columns } = plan.pages[place];
  // The rows stay complete and just the range is narrowed, as first and end are places among all
  // rows. The legend therefore tells of the whole view, not of this page.
  const view = { ...printed.view, first, end };
  const { fontSize, outlineNumber } = look.format;
  // The widths are those before the page is scaled down. Without a font size of its own, the
  // format leaves the one of the style sheet in force.
  const style = {
    width: plan.tableWidth + plan.chartWidth,
    scale: plan.scale,
    ...(fontSize && { '--sheet-font-size': `${fontSize}px` }),
  } as CSSProperties;
  return (
    <Sheet
      setup={setup}
      schedule={view.context.s}
      page={place + 1}
      foot={plan.chartWidth > 0 && <Legend rows={view.rows} look={look} />}
    >
      <div className="msp-sheet sheet-panes" style={style}>
        <PrintedSheetPane view={view} columns={columns} width={plan.tableWidth} hasOutlineNumbers={outlineNumber} />
        {plan.chartWidth > 0 && (
          <div
            className={`msp-chart${isTracking ? ' tracking' : ''}`}
            style={{ width: plan.chartWidth, ...barColors(look.format) }}
          >
            <ChartHead scale={look.scale} inView={{ left: 0, width: plan.chartWidth }} />
            <PageRows first={first} end={end} rowHeight={sheetRowHeight}>
              <ChartBody view={view} look={look} inView={{ left: 0, width: plan.chartWidth }} startBarDrag={null} />
            </PageRows>
          </div>
        )}
      </div>
    </Sheet>
  );
});

/** The largest scale at which all bars are within a width, with what stands beside them. */
function printedScale(
  { rows, context }: SheetView,
  chartWidth: number,
  look: Pick<ChartLook, 'context' | 'format' | 'isTracking'>,
): Timescale {
  const { dataDate } = context.s;
  const bars = { activities: rows.map(({ fig }) => fig), dataDate };
  const range = chartRange(bars, look.format.baseline || look.isTracking) ?? { start: 0, finish: 0 };
  // Beginning a day early keeps a milestone at the very start of the range a whole day or more
  // from the origin, so the division by its distance below is never by zero.
  const origin = utcDayStart(range.start) - dayMs;
  const width = chartWidth - roomForMilestone;
  const widthOf = textMeasure('.msp-chart');
  // One day is added after the last finish. With 800 pixels and a finish 99 days after the origin,
  // a day gets 800 / 100 = 8 pixels.
  let pxPerDay = Math.min(mostPxPerDay, width / ((range.finish - origin) / dayMs + 1));
  // Text beside a bar can need more room than the bars themselves. A task that finishes 90 days
  // after the origin with 160 pixels of text allows (800 - 160) / 90, about 7.1 pixels per day, so
  // the 8 from before give way.
  for (const { a: task } of rows) {
    if (!task || task.finish === null || task.finish > range.finish) continue;
    const text = Math.min(widthOf(barText(task, look)) + 12, width * mostTextShare);
    pxPerDay = Math.min(pxPerDay, (width - text) / ((task.finish - origin) / dayMs));
  }
  // Moved by whole days, so that the scale still begins at the start of a day: at 7.1 pixels per
  // day, 8 pixels take two days.
  const first = origin - Math.ceil(roomForMilestone / pxPerDay) * dayMs;
  return timescaleOver(first, Math.ceil(chartWidth / pxPerDay), pxPerDay, chartWidth);
}

/** Half of one may stand before the date that a project begins with, in pixels. */
const roomForMilestone = 8;

const mostPxPerDay = 24;
/** A long list of resources must not make all bars short. */
const mostTextShare = 0.3;
