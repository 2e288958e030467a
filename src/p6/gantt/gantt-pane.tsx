import { type CSSProperties, useMemo } from 'react';
import type { TimescaleSetting } from '../../core/layouts/layout';
import { chartRange } from '../../core/schedule/bar-dates';
import type { Schedule } from '../../core/schedule/schedule';
import { useBarDrag } from '../../panes/gantt/bar-drag';
import { useSidewaysView } from '../../panes/gantt/sideways-view';
import type { Timescale } from '../../panes/gantt/timescale';
import { p6LayoutStore } from '../../state/p6-layout-store';
import { useSize } from '../../ui/use-size';
import { activityTableHeaderHeight as headHeight, type PaneProps } from '../table/row-view';
import { DragGhost, finishBarDrag, selectDragged } from './chart-drag';
import { GridLines, HeadCells } from './chart-head';
import { ProgressLine, RelationshipLines } from './chart-lines';
import { useChartLook } from './chart-look';
import { Curtains, DataDateLine, Legend, Notes, Spotlight } from './chart-marks';
import { ChartActivityRow, ChartBandRow } from './chart-rows';
import { useScrollToSelected } from './gantt-commands';
import { chartScale } from './p6-timescale';
import './gantt.css';

/** The rows of the activity table as bars under a timescale. */
export function GanttPane({ view, pane, onScroll }: PaneProps) {
  const { schedule, rows, rowHeight, first, end } = view;
  const setting = p6LayoutStore.useValue(({ layout }) => layout.timescale);
  const paneWidth = useSize(pane, { width: 600, height: 400 }).width;
  const scale = useChartScale(schedule, setting, paneWidth);
  const inView = useSidewaysView(pane, scale, paneWidth);
  const look = useChartLook(view, scale);
  const { bars, dataDate } = look;
  const [drag, startBarDrag] = useBarDrag(
    pane,
    scale && { scale, rowHeight, headHeight, onBegin: selectDragged, onDrop: finishBarDrag },
  );
  useScrollToSelected(pane, view, scale);

  return (
    <section
      ref={pane}
      className="p6g-pane gantt-body"
      style={sizesFor(rowHeight)}
      aria-label="Gantt chart"
      // biome-ignore lint/a11y/noNoninteractiveTabindex: the arrow keys scroll it
      tabIndex={0}
      onScroll={onScroll}
    >
      <div className="p6g-head" style={{ width: scale?.width }}>
        {scale && <HeadCells scale={scale} setting={setting} inView={inView} />}
      </div>
      <div className="p6g-body" style={{ width: scale?.width, height: rows.length * rowHeight }}>
        {scale && <GridLines scale={scale} setting={setting} inView={inView} />}
        {scale && dataDate !== null && <Spotlight scale={scale} dataDate={dataDate} />}
        {rows
          .slice(first, end)
          .map((row, index) =>
            row.kind === 'band' ? (
              <ChartBandRow key={`band ${row.id}`} band={row} place={first + index} look={look} />
            ) : (
              <ChartActivityRow
                key={row.id}
                activity={row.activity}
                dim={row.dim}
                place={first + index}
                look={look}
                startBarDrag={startBarDrag}
              />
            ),
          )}
        {scale && (
          <>
            {bars.relationships && <RelationshipLines view={view} scale={scale} inView={inView} />}
            {bars.progressLine && dataDate !== null && (
              <ProgressLine view={view} scale={scale} inView={inView} dataDate={dataDate} />
            )}
            {bars.curtains && <Curtains scale={scale} curtains={bars.curtains} />}
            {bars.texts && <Notes view={view} scale={scale} notes={bars.texts} />}
            {drag && <DragGhost drag={drag} view={view} scale={scale} inView={inView} />}
            {bars.dataDateLine && dataDate !== null && <DataDateLine scale={scale} dataDate={dataDate} />}
          </>
        )}
      </div>
      {bars.legend && (
        <div className="p6g-corner">
          <Legend look={look} />
        </div>
      )}
    </section>
  );
}

/** The very same scale for as long as edits leave the range of dates alone; null for a project without dates. */
function useChartScale(schedule: Schedule, setting: TimescaleSetting, paneWidth: number): Timescale | null {
  const zoom = p6LayoutStore.useValue(({ layout }) => layout.zoom);
  const { start, finish } = chartRange(schedule) ?? {};
  return useMemo(
    () =>
      start === undefined || finish === undefined ? null : chartScale({ start, finish }, setting, zoom, paneWidth),
    [start, finish, setting, zoom, paneWidth],
  );
}

function sizesFor(rowHeight: number): CSSProperties {
  // Without its bottom line a row is an odd number of pixels high. So is a bar, to lie exactly in its middle.
  const barHeight = 2 * Math.floor(rowHeight / 4) + 1;
  return { '--head-height': `${headHeight}px`, '--bar-height': `${barHeight}px` } as CSSProperties;
}
