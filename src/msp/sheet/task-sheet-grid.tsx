/*
 * Draws the sheet pane and, unless the chart is turned off, a splitter and the Gantt pane beside
 * it. Both panes get one SheetView, so they agree on rows, blank positions and the stretch to
 * draw, which follows from the scroll offset and the measured height. The active cell, the number
 * of blank rows and the dragged widths are kept in sheetStore, outside React, where the cursor and
 * the key handling can reach them between renders.
 */
import { type CSSProperties, type RefObject, useLayoutEffect, useMemo, useRef, useState } from 'react';
import { keptWhile } from '../../basics/remembered';
import { sameContent } from '../../basics/unchanged';
import { currentOutlineRows } from '../../core/tasks/outline/outline-rows';
import type { MspColumn, MspSheetContext } from '../../core/tasks/sheet/records';
import { projectRow } from '../../core/tasks/sheet/sheet-rows';
import { usePrintedView } from '../../panes/printing/printed-view';
import { mspUiStore } from '../../state/msp-ui-store';
import { projectStore } from '../../state/project-store';
import { useSheetColumns, useSheetContext, useSheetRows } from '../../state/task-sheet';
import { useWindowEvent } from '../../state/window-events';
import { Splitter } from '../../ui/controls/splitter';
import { takeFreeFocus } from '../../ui/focus';
import { rowsInView } from '../../ui/rows/row-window';
import { useSyncedPanes } from '../../ui/rows/synced-panes';
import { useSize } from '../../ui/use-size';
import { GanttPane } from '../gantt/gantt-pane';
import { sheetPages } from '../printing/printed-task-sheet';
import { ActiveCellFollower } from './active-cell-follower';
import './sheet.css';
import { sheetActions } from './sheet-actions';
import { handleSheetKey } from './sheet-keys';
import { SheetPane } from './sheet-pane';
import { drawnColumns, sheetStore } from './sheet-store';
import { blankRowsAfterLast, positionTop, type SheetView, sheetHeaderHeight, sheetRowHeight } from './sheet-view';
import { type SheetViewport, sheetViewport } from './sheet-viewport';
import { taskCursor } from './task-cursor';

interface TaskSheetGridProps {
  /** Draws the Gantt chart beside the sheet. */
  chart?: boolean;
  /** Draws the bars against their baseline. */
  tracking?: boolean;
}

/** The tasks of the open project: a sheet to type into, and their bars. */
export function TaskSheetGrid(props: TaskSheetGridProps) {
  const context = useSheetContext();
  const opened = projectStore.useValue((state) => state.opened);
  // Another value of opened mounts a new ProjectSheet. The old one resets sheetStore as it goes,
  // so that no active cell or dragged width carries over to the next project.
  return context && <ProjectSheet key={opened} {...props} context={context} />;
}

/** What the sheet leaves to the chart, in pixels. */
const chartRoom = 120;
const leastSheetWidth = 160;

function ProjectSheet({ chart = true, tracking = false, context }: TaskSheetGridProps & { context: MspSheetContext }) {
  const rows = useSheetRows();
  const fontSize = mspUiStore.useValue(({ format }) => format.fontSize);
  const columns = useDrawnColumns(context, fontSize);
  const sheetWidth = mspUiStore.useValue((state) => state.sheetWidth);

  const root = useRef<HTMLDivElement>(null);
  const { width, height } = useSize(root, { width: 1400, height: 600 });
  const [scrollTop, panes] = useSyncedPanes(root);
  // Made once for the panes and not on each scroll: the memoised rows get these through their
  // look, and new ones would redraw them all.
  const { viewport, actions, backToSheet } = useMemo(() => {
    const backToSheet = () => panes.left.current?.focus({ preventScroll: true });
    return { viewport: sheetViewport(panes), actions: sheetActions(backToSheet), backToSheet };
  }, [panes]);
  useActiveRowAboveFoot(viewport, height);
  const count = rows.length + useBlankRows(panes.left, rows.length);
  const { first, end } = rowsInView(count, sheetRowHeight, scrollTop, height);
  const view = useMemo(
    (): SheetView => ({ context, rows, count, first, end, actions }),
    [context, rows, count, first, end, actions],
  );

  useLayoutEffect(() => {
    takeFreeFocus(panes.left.current);
    // The store outlives the component, so its first state is put back on leaving.
    return () => sheetStore.setState(sheetStore.getInitialState());
  }, [panes]);
  usePrintedView(sheetPages);
  useWindowEvent('vantrel:gantt', (command) => {
    const position = taskCursor.selectedPosition();
    if (command === 'scroll-to-selected' && position !== undefined) {
      // Row 10 begins at 210 pixels, so the pane scrolls to 150; for rows 0 to 2 it stays at 0.
      viewport.scrollTo(Math.max(0, positionTop(position) - roomAbove));
    }
  });

  // The least width wins over the room for the chart: 1400 pixels allow a sheet of up to 1280, but
  // 250 would leave 130, and it still gets 160. The stored width is not changed by this, so it
  // counts again once the window is wider.
  const paneWidth = Math.max(leastSheetWidth, Math.min(sheetWidth, width - chartRoom));
  return (
    <div
      ref={root}
      className="msp-sheet"
      style={fontSize === undefined ? undefined : ({ '--sheet-font-size': `${fontSize}px` } as CSSProperties)}
    >
      <SheetPane
        view={view}
        columns={columns}
        pane={panes.left}
        width={chart ? paneWidth : undefined}
        onScroll={panes.onScroll}
        onKeyDown={(event) => handleSheetKey(event, viewport)}
        backToSheet={backToSheet}
      />
      {chart && (
        <>
          <Splitter
            className="msp-split"
            label="Width of the task sheet"
            pane="left"
            size={paneWidth}
            least={leastSheetWidth}
            spare={chartRoom}
            onChange={(size) => mspUiStore.setState({ sheetWidth: size })}
          />
          <GanttPane view={view} pane={panes.right} onScroll={panes.onScroll} tracking={tracking} />
        </>
      )}
      <ActiveCellFollower root={root} sheet={panes.left} viewport={viewport} rows={rows} columns={columns} />
    </div>
  );
}

/** What opens around the sheet, as the form of the selected task does, takes its room from the rows at the foot. */
function useActiveRowAboveFoot(viewport: SheetViewport, height: number): void {
  const before = useRef(height);
  useLayoutEffect(() => {
    // A height that falls from 600 to 450 is a rise of 150. A row covered by more than that was
    // already below the foot and is left there; the first run passes 0 and scrolls nothing.
    viewport.keepAboveFoot(before.current - height);
    before.current = height;
  }, [viewport, height]);
}

/** A short plan has blank rows down to the foot of the window. */
function useBlankRows(pane: RefObject<HTMLElement | null>, rowCount: number): number {
  const { height } = useSize(pane, { width: 600, height: 0 });
  const rowsInPane = Math.floor((height - sheetHeaderHeight) / sheetRowHeight);
  // At a height of 600, 26 rows fit under the header: 5 tasks get 21 blank rows, 20 tasks the
  // usual 12. Before the pane is measured its height counts as 0, which also gives 12.
  const blankRows = Math.max(blankRowsAfterLast, rowsInPane - rowCount);
  // placeAt and the cursor read this number from the store to know the last position, so it must
  // follow the count that is drawn.
  useLayoutEffect(() => sheetStore.setState({ blankRows }), [blankRows]);
  return blankRows;
}

/** What stays in view above a task that is scrolled to, in pixels. */
const roomAbove = 60;

function useDrawnColumns(context: MspSheetContext, fontSize: number | undefined) {
  const columns = useSheetColumns();
  const widths = sheetStore.useValue((state) => state.widths);
  // Held in state so that one keeper serves the sheet for as long as it is mounted; one made in
  // each render would have no earlier columns to compare with.
  const [kept] = useState(() => keptWhile<readonly MspColumn[]>(sameContent));
  return useMemo(
    () => kept(drawnColumns(columns, { widths, fontSize, numberWidth: numberWidthIn(context) })),
    [kept, columns, widths, fontSize, context],
  );
}

/** No task ID is longer than the last, and hardly an amount longer than that of the whole project. */
function numberWidthIn(context: MspSheetContext): (column: MspColumn) => number {
  const whole = projectRow(context);
  const digits = String(currentOutlineRows(context.s).length).length;
  return (column) => {
    if (column.key === 'id') return 10 + 9 * digits;
    // An amount of 7 characters asks for 66 pixels, and 250 outline rows make an ID column of 37.
    // With 0 the column's own width stands, as drawnColumns takes the larger of the two.
    return column.align === 'right' ? 10 + 8 * column.text(whole, context).length : 0;
  };
}
