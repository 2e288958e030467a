/*
 * Joins the column table and the Gantt chart into one view over the same rows, with one element
 * taking the keys for both. ProjectTable works out the columns, the window of rows to draw and the
 * pane widths, and packs what both panes need into one RowView. The panes share their scrolling
 * through useSyncedPanes. The table's width goes in a circle: read from the layout, scaled for
 * drawing, and scaled back when the splitter is dragged.
 */
import { useMemo, useRef, useState } from 'react';
import { clamp, sum } from '../../basics/numbers';
import { keptWhile } from '../../basics/remembered';
import { counted } from '../../basics/texts';
import { sameContent } from '../../basics/unchanged';
import { columnsById } from '../../core/fields/columns';
import { formatNumber } from '../../core/fields/display';
import type { P6Layout } from '../../core/layouts/layout';
import { type ShownColumn, totalWidth } from '../../core/layouts/layout-columns';
import { countedActivities } from '../../core/schedule/counted';
import type { Schedule } from '../../core/schedule/schedule';
import { usePrintedView } from '../../panes/printing/printed-view';
import { configStore } from '../../state/config-store';
import { p6LayoutStore } from '../../state/p6-layout-store';
import { prefsStore } from '../../state/prefs-store';
import { projectStore } from '../../state/project-store';
import { type TableRows, useTableRows } from '../../state/table-rows';
import { useWindowEvent } from '../../state/window-events';
import { Splitter } from '../../ui/controls/splitter';
import { rowsInView } from '../../ui/rows/row-window';
import { useSyncedPanes } from '../../ui/rows/synced-panes';
import { useSize } from '../../ui/use-size';
import { ChartLegend } from '../gantt/chart-marks';
import { answerZoomCommand } from '../gantt/gantt-commands';
import { GanttPane } from '../gantt/gantt-pane';
import { layoutPages } from '../printing/printed-layout';
import { useEditingOnlyOf } from './cell-editing';
import { noActivities, noMatch } from './empty-notes';
import { useNeededWidths } from './needed-widths';
import type { RowView } from './row-view';
import { FocusRowFollower, useTableControls } from './table-controls';
import { drawnBandStyles, drawnColumns, tableScale } from './table-look';
import { TablePane } from './table-pane';
import './table.css';

/** The activities of the open project in bands: their columns on the left, their bars on the right. */
export function ActivityTable() {
  const schedule = projectStore.useValue((state) => state.schedule);
  // This is the key of ProjectTable, so a new value mounts it afresh with new refs and state,
  // while an edit that merely replaces the schedule keeps them.
  const opened = projectStore.useValue((state) => state.opened);
  return schedule ? <ProjectTable key={opened} schedule={schedule} /> : <p className="empty">No schedule loaded.</p>;
}

/** What the table pane leaves to the chart, and what it takes at least while its columns decide, in pixels. */
const paneRoom = 240;
const splitterRoom = 5;
const scrollBarRoom = 16;
/** By how much the pane is wider than its layout says, at most, where long texts make columns grow. */
const mostRoomForTexts = 120;

function ProjectTable({ schedule }: { schedule: Schedule }) {
  const layout = p6LayoutStore.useValue((state) => state.layout);
  const { rowHeight, showTable, showGantt, tableWidth } = layout;
  const look = prefsStore.useValue(({ p6Look }) => p6Look);
  const bandStyles = drawnBandStyles(layout, look);
  const known = columnsById(schedule);
  const scale = configStore.useValue(({ config }) => tableScale(config));
  const table = useTableRows();

  const root = useRef<HTMLDivElement>(null);
  const frame = useRef<HTMLDivElement>(null);
  const { width, height } = useSize(frame, { width: 1400, height: 400 });
  const neededWidth = useNeededWidths(schedule);
  // Columns are offered spare room when the table stands alone; beside the chart the room is 0.
  const room = showGantt ? 0 : width - scrollBarRoom;
  // Held in state so that one instance lasts as long as the component; one made at each render
  // would have nothing to remember.
  const [kept] = useState(() => keptWhile<readonly ShownColumn[]>(sameContent));
  const columns = kept(drawnColumns(layout.columns, known, { scale, neededWidth, room }));
  const [scrollTop, panes] = useSyncedPanes(frame);
  useWindowEvent('vantrel:gantt', answerZoomCommand);
  const count = table.rows.length;
  // When rows vanish, through a filter for instance, scrollTop may still point past the new end.
  // With 100 rows of 20 pixels and a height of 400, it is capped at 1800, which leaves the last
  // ten rows in the window.
  const furthest = Math.max(0, count * rowHeight - height / 2);
  const { first, end } = rowsInView(count, rowHeight, Math.min(scrollTop, furthest), height);

  const { actions, viewport, onKeyDown, backToTable } = useTableControls(root, panes);
  // A hidden table passes no columns, since none of its cells is drawn to be edited.
  useEditingOnlyOf(table.rowOf, showTable ? columns : [], root);
  usePrintedView(layoutPages);
  // Memoized so that the panes get the same object until one of the listed parts changes. A field
  // added to the view must be added to the list too, or the panes would keep an old value.
  const view = useMemo(
    (): RowView => ({ ...table, schedule, rowHeight, first, end, bandStyles, actions }),
    [table, schedule, rowHeight, first, end, bandStyles, actions],
  );

  // The width at which all columns fit beside the scroll bar, but at least paneRoom; the pane gets
  // no wider than this.
  const filledWidth = Math.max(paneRoom, totalWidth(columns) + scrollBarRoom);
  // On a phone the table takes the greater part.
  const chartRoom = Math.min(paneRoom, Math.round(width * 0.4));
  // Counts how far columns without an ownWidth are drawn beyond their scaled standard width: 150
  // drawn for a standard 100 at scale 1 adds 50. The lookup relies on known holding every drawn
  // column.
  const growth = sum(columns.map(({ id, ownWidth, width }) => (ownWidth ? 0 : width - known.get(id)!.width * scale)));
  // Narrower columns do not shrink the pane, and a growth of 200 counts as 120.
  const roomForTexts = clamp(growth, 0, mostRoomForTexts);
  const ownWidth = Math.round(tableWidth * scale + roomForTexts);
  // The smallest limit wins. At a width of 1400 the chart keeps 240 and the pane gets at most
  // 1155; at 400 the chart keeps 160 and the pane at most 235. The splitter's onChange undoes the
  // sum above, so a size of 520 with 120 for texts is stored as 400 at scale 1. Without that
  // subtraction, each drag would add the room for texts again.
  const paneWidth = Math.min(ownWidth, filledWidth, width - chartRoom - splitterRoom);
  return (
    // biome-ignore lint/a11y/useSemanticElements: it is no group of form fields
    <div
      ref={root}
      className="p6t"
      role="group"
      aria-label="Activity table"
      // biome-ignore lint/a11y/noNoninteractiveTabindex: it takes the keys for the rows of both panes
      tabIndex={0}
      onKeyDown={onKeyDown}
    >
      <div ref={frame} className="p6t-panes">
        {showTable && (
          <TablePane
            view={view}
            pane={panes.left}
            onScroll={panes.onScroll}
            columns={columns}
            backToTable={backToTable}
            width={showGantt ? paneWidth : undefined}
          />
        )}
        {showTable && showGantt && (
          <Splitter
            className="p6t-split"
            label="Width of the table"
            pane="left"
            size={paneWidth}
            least={160}
            spare={chartRoom}
            onChange={(size) => p6LayoutStore.getState().set({ tableWidth: Math.round((size - roomForTexts) / scale) })}
          />
        )}
        {showGantt && <GanttPane view={view} pane={panes.right} onScroll={panes.onScroll} />}
        <EmptyNote layout={layout} table={table} total={schedule.activities.length} />
      </div>
      <FocusRowFollower root={root} viewport={viewport} />
      <div className="p6t-foot">
        <RowCount table={table} total={countedActivities(schedule.activities).length} />
        {showGantt && <ChartLegend schedule={schedule} />}
      </div>
    </div>
  );
}

/** Says why there is nothing to see, and what to do about it. */
function EmptyNote({ layout, table, total }: { layout: P6Layout; table: TableRows; total: number }) {
  // The order of the tests matters: hidden panes are reported even if there are rows, and an empty
  // project comes before a filter without matches. The last note is left for activities that are
  // shown but yield no rows.
  const say = (text: string) => <p className="p6t-note">{text}</p>;
  if (!layout.showTable && !layout.showGantt) {
    return say('The table and the Gantt chart are both hidden. View › Show on Top brings them back.');
  }
  if (table.rows.length > 0) return null;
  if (total === 0) return say(noActivities);
  if (table.shown === 0) return say(noMatch);
  return say('Only summaries are shown, but nothing is grouped. Change that in Group and Sort.');
}

function RowCount({ table: { shown, rowOf }, total }: { table: TableRows; total: number }) {
  const selected = projectStore.useValue((state) => state.selectedActivities);
  // A selected activity counts as hidden when rowOf finds no row for it.
  const hidden = useMemo(() => [...selected].filter((id) => rowOf(id) === undefined).length, [selected, rowOf]);
  // A single selected activity is not mentioned while its row is in the table, but if it is hidden
  // the text reads 1 selected (1 hidden).
  return (
    <div className="p6t-count" aria-live="polite">
      {formatNumber(shown)} of {counted(formatNumber(total), 'activity')}
      {selected.size > (hidden > 0 ? 0 : 1) && ` · ${formatNumber(selected.size)} selected`}
      {hidden > 0 && ` (${formatNumber(hidden)} hidden)`}
    </div>
  );
}
