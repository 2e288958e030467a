import { memo, type PointerEvent } from 'react';
import type { BandRow } from '../../core/layouts/activity-bands';
import { bandStyleAt } from '../../core/layouts/band-styles';
import type { Activity } from '../../core/schedule/activity';
import { dragKindOf, type StartBarDrag } from '../../panes/gantt/bar-drag';
import { stretchOf } from '../../panes/gantt/timescale';
import { p6LayoutStore } from '../../state/p6-layout-store';
import { projectStore } from '../../state/project-store';
import { classNames } from '../../ui/class-names';
import { rowElementId } from '../table/row-view';
import { showBandMenu } from '../table/table-menus';
import { ActivityBars } from './activity-bars';
import { type ChartLook, formatDates } from './chart-look';

interface RowProps {
  place: number;
  look: ChartLook;
}

/** The row of a band with its summary bar. */
export const ChartBandRow = memo(function ChartBandRow({ band, place, look }: RowProps & { band: BandRow }) {
  const { id, depth, start, finish } = band;
  const { scale, rowHeight, bandStyles, bars } = look;
  const style = bandStyles && bandStyleAt(bandStyles, depth);
  const summary = scale && bars.summaryBars && start !== null && finish !== null && stretchOf(scale, start, finish);
  return (
    <div
      className={`p6g-row band band${Math.min(depth, 5)}`}
      style={{ top: place * rowHeight, height: rowHeight, background: style?.bg, color: style?.fg }}
      aria-hidden
      onClick={summary ? () => projectStore.getState().toggleWbs(id) : undefined}
      onContextMenu={(event) => showBandMenu(event, id)}
    >
      {summary && <div className="p6g-sum" style={summary} />}
    </div>
  );
});

interface ActivityRowProps extends RowProps {
  activity: Activity;
  dim: boolean;
}

/** The row of an activity. It reads for itself whether it is selected, so that other rows stay as they are. */
export const ChartActivityRow = memo(function ChartActivityRow(
  props: ActivityRowProps & { startBarDrag: StartBarDrag },
) {
  const { activity, dim, place, look, startBarDrag } = props;
  const { id } = activity;
  const { scale, rowHeight, actions } = look;
  const isSelected = projectStore.useValue(({ selectedActivities }) => selectedActivities.has(id));
  // Beside the table, its rows are read aloud. Alone, the chart is all that there is to hear.
  const hasTable = p6LayoutStore.useValue(({ layout }) => layout.showTable);

  const onPointerDown = (event: PointerEvent) => {
    const kind = dragKindOf(event);
    if (!kind) return;
    // Shift may be meant for the link, so a press with keys selects only once it has turned out to be a click.
    if (!isSelected && !event.shiftKey && !event.ctrlKey && !event.metaKey) actions.select(event, id);
    startBarDrag(event, kind, id);
  };
  return (
    <div
      className={classNames('p6g-row', isSelected && 'selected', dim && 'dim', activity.inactive && 'inactive')}
      style={{ top: place * rowHeight, height: rowHeight }}
      data-code={activity.code}
      id={hasTable ? undefined : rowElementId(id)}
      role="img"
      aria-label={inWords(activity)}
      aria-hidden={hasTable}
      onPointerDown={onPointerDown}
      onMouseDown={(event) => !dragKindOf(event) && actions.select(event, id)}
      onClick={(event) => (event.detail === 0 || dragKindOf(event)) && actions.select(event, id)}
      onContextMenu={(event) => actions.showMenu(event, id)}
    >
      {scale && <ActivityBars activity={activity} scale={scale} look={look} />}
    </div>
  );
});

function inWords({ code, name, start, finish }: Activity): string {
  const dates = start !== null && finish !== null ? `, ${formatDates(start, finish)}` : '';
  return `${code} ${name}${dates}`;
}

/** The same row on paper. */
export function PrintedChartRow({ activity, dim, place, look }: ActivityRowProps) {
  const { scale, rowHeight } = look;
  return (
    <div
      className={classNames('p6g-row', dim && 'dim', activity.inactive && 'inactive')}
      style={{ top: place * rowHeight, height: rowHeight }}
      data-code={activity.code}
    >
      {scale && <ActivityBars activity={activity} scale={scale} look={look} isPrinted />}
    </div>
  );
}
