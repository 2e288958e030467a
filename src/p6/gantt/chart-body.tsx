/*
 * Lays out the chart area for a range of rows and stacks the layers over it: grid and spotlight
 * first, then rows, then lines, curtains, notes and the caller's children, with the data date line
 * last. The view says which rows to draw, and look says which layers are on. Without a scale only
 * the rows are rendered.
 */
import type { ReactNode } from 'react';
import type { TimescaleSetting } from '../../core/layouts/layout';
import type { StartBarDrag } from '../../panes/gantt/bar-drag';
import type { Stretch } from '../../panes/gantt/timescale';
import type { RowView } from '../table/row-view';
import { GridLines } from './chart-head';
import { ProgressLine, RelationshipLines } from './chart-lines';
import type { ChartLook } from './chart-look';
import { Curtains, DataDateLine, Notes, Spotlight } from './chart-marks';
import { ChartActivityRow, ChartBandRow, PrintedChartRow } from './chart-rows';

interface ChartBodyProps {
  view: RowView;
  look: ChartLook;
  setting: TimescaleSetting;
  inView: Stretch;
  /** Null on paper, where nothing is selected or moved. */
  startBarDrag: StartBarDrag | null;
  children?: ReactNode;
}

/** The drawn rows with their bars, and all that runs through them or lies over them. */
export function ChartBody({ view, look, setting, inView, startBarDrag, children }: ChartBodyProps) {
  const { rows, rowHeight, first, end } = view;
  const { scale, bars, dataDate } = look;
  // The height counts the rows outside the drawn range too: 5000 rows of 20 pixels make 100000,
  // however few are rendered.
  return (
    <div className="p6g-body" style={{ width: scale?.width, height: rows.length * rowHeight }}>
      {scale && <GridLines scale={scale} setting={setting} inView={inView} />}
      {scale && dataDate !== null && <Spotlight scale={scale} dataDate={dataDate} />}
      {rows.slice(first, end).map((row, index) => {
        // The index counts from the start of the slice, while a row needs its place in the whole
        // list: with first at 40, index 2 is place 42.
        const place = first + index;
        // The prefix keeps a band's key apart from an activity with the same id.
        if (row.kind === 'band') return <ChartBandRow key={`band ${row.id}`} band={row} place={place} look={look} />;
        const bar = { activity: row.activity, dim: row.dim, place, look };
        return startBarDrag ? (
          <ChartActivityRow key={row.id} {...bar} startBarDrag={startBarDrag} />
        ) : (
          <PrintedChartRow key={row.id} {...bar} />
        );
      })}
      {scale && (
        <>
          {bars.relationships && <RelationshipLines view={view} scale={scale} inView={inView} />}
          {bars.progressLine && dataDate !== null && (
            <ProgressLine view={view} scale={scale} inView={inView} dataDate={dataDate} />
          )}
          {bars.curtains && <Curtains scale={scale} curtains={bars.curtains} />}
          {bars.texts && <Notes view={view} scale={scale} notes={bars.texts} />}
          {children}
          {bars.dataDateLine && dataDate !== null && <DataDateLine scale={scale} dataDate={dataDate} />}
        </>
      )}
    </div>
  );
}
