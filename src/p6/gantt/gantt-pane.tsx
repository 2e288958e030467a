/*
 * Puts the head with its timescale and the body with its rows into one scrolling section. The
 * range of dates, the layout and the width of the pane make a scale, and the scale then feeds the
 * look of the rows, the sideways view, dragging and scrolling to the selected activity. Without
 * dates the scale is null: the section still stands, but has no head cells and no drag ghost.
 */
import { type CSSProperties, useMemo } from 'react';
import type { Time } from '../../basics/time';
import type { TimescaleSetting } from '../../core/layouts/layout';
import { chartRange } from '../../core/schedule/bar-dates';
import type { Schedule } from '../../core/schedule/schedule';
import { useBarDrag } from '../../panes/gantt/bar-drag';
import { firstDateInSight, useSidewaysView } from '../../panes/gantt/sideways-view';
import type { Timescale } from '../../panes/gantt/timescale';
import { p6LayoutStore } from '../../state/p6-layout-store';
import { useSize } from '../../ui/use-size';
import { activityTableHeaderHeight as headHeight, type PaneProps, type RowView } from '../table/row-view';
import { ChartBody } from './chart-body';
import { DragGhost, finishBarDrag, selectDragged } from './chart-drag';
import { HeadCells } from './chart-head';
import { useBaselineDrawn, useChartLook } from './chart-look';
import { selectedStartInSight, useScrollToSelected } from './gantt-commands';
import { beginningFor, chartScale } from './p6-timescale';
import './gantt.css';

/** The rows of the activity table as bars under a timescale. */
export function GanttPane({ view, pane, onScroll }: PaneProps) {
  const { schedule, rowHeight } = view;
  const setting = p6LayoutStore.useValue(({ layout }) => layout.timescale);
  const paneWidth = useSize(pane, { width: 600, height: 400 }).width;
  const scale = useChartScale(schedule, setting, paneWidth);
  // Both answers are functions, since the pane's element does not exist yet during the first
  // render. They may run only once it is mounted, which the assertions on pane.current rely on.
  const inView = useSidewaysView(pane, scale, paneWidth, {
    opensAt: () => opensAt(pane.current!, view),
    // The selected bar comes before the data date, and either may be null.
    steadyDates: () => [selectedStartInSight(pane.current!, view), schedule.dataDate],
  });
  const look = useChartLook(view, scale);
  // Without a scale no drag is set up, as pixels could not be turned into dates.
  const [drag, startBarDrag] = useBarDrag(
    pane,
    scale && { scale, rowHeight, headHeight, onBegin: selectDragged, onDrop: finishBarDrag },
  );
  useScrollToSelected(pane, view, scale);

  return (
    <section
      ref={pane}
      className="p6g-pane gantt-body painted"
      style={chartSizes(rowHeight)}
      aria-label="Gantt chart"
      // biome-ignore lint/a11y/noNoninteractiveTabindex: the arrow keys scroll it
      tabIndex={0}
      onScroll={onScroll}
    >
      <div className="p6g-head" style={{ width: scale?.width }}>
        {scale && <HeadCells scale={scale} setting={setting} inView={inView} pane={pane} />}
      </div>
      <ChartBody view={view} look={look} setting={setting} inView={inView} startBarDrag={startBarDrag}>
        {scale && drag && <DragGhost drag={drag} view={view} scale={scale} inView={inView} />}
      </ChartBody>
    </section>
  );
}

/**
 * The date at the left edge when the chart opens: the first that the rows in sight offer, or else
 * the data date. It is moved back by the same rule as the origin of the scale, so 5 March leads to
 * 1 February.
 */
function opensAt(pane: HTMLElement, { schedule, rows, rowHeight }: RowView): Time | null {
  const first = firstDateInSight(pane, { rowHeight, headHeight }, rows, (row) =>
    row.kind === 'band' ? { start: row.start, isTask: false } : { start: row.activity.start, isTask: true },
  );
  const date = first ?? schedule.dataDate;
  return date === null ? null : beginningFor(date);
}

/** The very same scale for as long as edits leave the range of dates alone; null for a project without dates. */
function useChartScale(schedule: Schedule, setting: TimescaleSetting, paneWidth: number): Timescale | null {
  const zoom = p6LayoutStore.useValue(({ layout }) => layout.zoom);
  const hasLabels = p6LayoutStore.useValue(({ layout }) => layout.bars.rightLabel !== '');
  // Taken apart into two plain values because the memo below compares its dependencies by
  // identity. A range object made anew by an edit would give a new scale each time, and with it a
  // new look for all rows. No range leaves both undefined, which becomes null.
  const { start, finish } = chartRange(schedule, useBaselineDrawn()) ?? {};
  return useMemo(
    () =>
      start === undefined || finish === undefined
        ? null
        : chartScale({ start, finish }, setting, zoom, paneWidth, hasLabels),
    [start, finish, setting, zoom, paneWidth, hasLabels],
  );
}

/** What the style sheet of the chart has to know. */
export function chartSizes(rowHeight: number): CSSProperties {
  // Without its bottom line a row is an odd number of pixels high. So is a bar, to lie exactly in its middle.
  const barHeight = 2 * Math.floor(rowHeight / 4) + 1;
  // A row of 24 pixels gets a bar of 13: of the 23 above its line, 5 stay free on either side.
  return { '--head-height': `${headHeight}px`, '--bar-height': `${barHeight}px` } as CSSProperties;
}
