/*
 * Puts the chart pane together: it derives a timescale from the project's dates, the zoom and the
 * pane width, and passes that one scale to the sideways scrolling, the bar drag, the commands, the
 * head and the body. The pane element comes from the caller and is shared through its ref, as is
 * the scroll handler. A finished drag goes to finishBarDrag, which edits the task.
 */
import { memo, type RefObject, type UIEvent, useMemo } from 'react';
import { dayMs, type Time } from '../../basics/time';
import { statusDateOf } from '../../core/schedule/own-project';
import type { Schedule } from '../../core/schedule/schedule';
import { useBarDrag } from '../../panes/gantt/bar-drag';
import { firstDateInSight, useSidewaysView } from '../../panes/gantt/sideways-view';
import { TierRows } from '../../panes/gantt/tier-rows';
import { type Stretch, type Timescale, timescaleOver } from '../../panes/gantt/timescale';
import { mspUiStore } from '../../state/msp-ui-store';
import { useSize } from '../../ui/use-size';
import { type SheetView, sheetHeaderHeight, sheetRowHeight } from '../sheet/sheet-view';
import { finishBarDrag } from './bar-drop';
import { ChartBody } from './chart-body';
import { barColors, useChartLook } from './chart-look';
import { selectedStartInSight, useGanttCommands } from './gantt-commands';
import { keptDate, useKeptDate } from './kept-date';
import { ganttRange, timescaleTiers, weekBefore } from './msp-timescale';
import './gantt.css';

interface GanttPaneProps {
  view: SheetView;
  pane: RefObject<HTMLDivElement | null>;
  onScroll: (event: UIEvent<HTMLElement>) => void;
  tracking: boolean;
}

/** The chart beside the task sheet: the timescale, and the bars of the rows that the sheet draws. */
export function GanttPane({ view, pane, onScroll, tracking }: GanttPaneProps) {
  const paneWidth = useSize(pane, { width: 600, height: 400 }).width;
  const scale = useGanttScale(view.context.s, paneWidth, tracking);
  const inView = useSidewaysView(pane, scale, paneWidth, {
    // The date noted by the previous chart of this project wins; only without one is a place
    // worked out from the rows. Both callbacks read pane.current without a check, so they rely on
    // running after the element is mounted.
    opensAt: () => keptDate() ?? opensAt(pane.current!, view),
    steadyDates: () => [selectedStartInSight(pane.current!, view), statusDateOf(view.context.s)],
  });
  useKeptDate(pane, scale);
  const look = useChartLook(view, scale, tracking);
  const isSplitting = mspUiStore.useValue(({ splitMode }) => splitMode);
  const [drag, startBarDrag] = useBarDrag(pane, {
    scale,
    rowHeight: sheetRowHeight,
    headHeight: sheetHeaderHeight,
    onDrop: finishBarDrag,
  });
  useGanttCommands(pane, view, scale);
  return (
    <section
      ref={pane}
      className={`msp-chart painted${tracking ? ' tracking' : ''}${isSplitting ? ' splitting' : ''}`}
      style={barColors(look.format)}
      aria-label="Chart"
      // biome-ignore lint/a11y/noNoninteractiveTabindex: the arrow keys scroll it
      tabIndex={0}
      onScroll={onScroll}
    >
      <ChartHead scale={scale} inView={inView} pane={pane} />
      <ChartBody view={view} look={look} inView={inView} startBarDrag={startBarDrag} drag={drag} />
    </section>
  );
}

const rowSizes = { rowHeight: sheetRowHeight, headHeight: sheetHeaderHeight };

/**
 * Takes the first date found among the rows in sight, else the project's data date, and goes a
 * week back from it so that the bar does not start right at the edge. With neither date it gives
 * null.
 */
function opensAt(pane: HTMLElement, { context, rows }: SheetView): Time | null {
  const first = firstDateInSight(pane, rowSizes, rows, ({ kind, fig }) => ({
    start: fig.start,
    isTask: kind === 'task',
  }));
  const date = first ?? context.s.dataDate;
  return date === null ? null : weekBefore(date);
}

interface ChartHeadProps {
  scale: Timescale;
  inView: Stretch;
  /** None on paper. */
  pane?: RefObject<HTMLElement | null>;
}

/** The two rows of dates above the bars. */
export const ChartHead = memo(function ChartHead(place: ChartHeadProps) {
  const { scale } = place;
  return (
    <div className="msp-chart-head" style={{ width: scale.width }}>
      <TierRows tiers={timescaleTiers(scale.pxPerDay)} {...place} />
    </div>
  );
});

/** The very same scale for as long as edits leave the range of dates alone. */
function useGanttScale(schedule: Schedule, paneWidth: number, isTracking: boolean): Timescale {
  const pxPerDay = mspUiStore.useValue((state) => state.pxPerDay);
  // The store is read before the "or", since a hook must run on every drawing; the other way
  // round, tracking would skip it. The result tells ganttRange whether baselines are drawn.
  const isBaselineDrawn = mspUiStore.useValue((state) => state.format.baseline) || isTracking;
  const { origin, end } = ganttRange(schedule, isBaselineDrawn);
  // Depends on the two ends of the range rather than on the schedule, which edits replace. A new
  // scale object would rebuild the chart look and with it defeat the memo of every row.
  return useMemo(
    () => timescaleOver(origin, (end - origin) / dayMs, pxPerDay, paneWidth),
    [origin, end, pxPerDay, paneWidth],
  );
}
