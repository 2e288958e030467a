/*
 * Lays out the resources and the blank rows after them as one scrolling sheet, but draws just the
 * rows in view and the pinned one. The scroll window gives the range, each position in it becomes
 * a place, and ResourceRow does the rest. The pane holds the focus and passes its keys to
 * handleResourceKey. Selection and active cell live in stores, which are cleared as the view comes
 * and goes.
 */
import { useCallback, useLayoutEffect, useRef } from 'react';
import { totalWidth } from '../../core/layouts/layout-columns';
import type { Schedule } from '../../core/schedule/schedule';
import { overallocatedDays } from '../../core/tasks/work/overallocations';
import { usePrintedView } from '../../panes/printing/printed-view';
import { mspUiStore } from '../../state/msp-ui-store';
import { takeFreeFocus } from '../../ui/focus';
import { drawnPlaces, rowsInView } from '../../ui/rows/row-window';
import { useScrollWindow } from '../../ui/rows/use-scroll-window';
import { showCutCell } from '../sheet/sheet-cells';
import { positionTop, sheetHeaderHeight, sheetRowHeight } from '../sheet/sheet-view';
import '../sheet/sheet.css';
import { resourcePages } from './printed-resources';
import { blankRows, forgetLostResources, resourceCellStore, resourceCursor } from './resource-cursor';
import { ResourceHead, shownResourceColumns } from './resource-head';
import { handleResourceKey } from './resource-keys';
import { ResourceRow } from './resource-row';
import './resource-sheet.css';

/** The people, machines and materials of the open project: a sheet to type into. */
export function ResourceSheetView({ schedule }: { schedule: Schedule }) {
  const { resources } = schedule;
  const columns = shownResourceColumns(schedule);
  const width = totalWidth(columns);
  const pane = useRef<HTMLDivElement>(null);
  // Kept the same between renders, as a new function would make the memoized rows render again.
  const backToSheet = useCallback(() => pane.current?.focus({ preventScroll: true }), []);
  // A selection left from before is dropped on arrival, and the active cell and its edit on
  // leaving, so neither outlives the view.
  useLayoutEffect(() => {
    mspUiStore.setState({ selRes: null });
    takeFreeFocus(pane.current);
    return () => resourceCellStore.setState(resourceCellStore.getInitialState());
  }, []);
  // biome-ignore lint/correctness/useExhaustiveDependencies: another list may lack the resource with the active cell
  useLayoutEffect(forgetLostResources, [resources]);

  usePrintedView(resourcePages);

  const count = resources.length + blankRows;
  const { top, height } = useScrollWindow(pane, {
    columnWidth: width,
    rowHeight: sheetRowHeight,
  });
  const { first, end } = rowsInView(count, sheetRowHeight, top, height);
  // The row with the active cell is drawn even when scrolled out of view: its cell must be in the
  // document to be scrolled to, and an editor in it would be lost with the row.
  const pinned = resourceCellStore.useValue(() => resourceCursor.positionOutside(first, end));
  const overallocated = overallocatedDays(schedule);
  // A function, since the pane can be measured only once it is there. Paging leaves one row of
  // overlap: room for 10.6 rows gives 10, less one is 9. The caller raises the result to at least
  // 1 for a very low pane.
  const rowsPerPage = () => Math.floor((pane.current!.clientHeight - sheetHeaderHeight) / sheetRowHeight) - 1;
  return (
    <div className="msp-sheet">
      <div
        ref={pane}
        className="msp-sheet-pane resource-sheet"
        role="treegrid"
        aria-label="Resource sheet"
        aria-rowcount={count + 1}
        tabIndex={0}
        onKeyDown={(event) => handleResourceKey(event, Math.max(1, rowsPerPage()))}
        onFocus={({ target, currentTarget }) => target === currentTarget && resourceCursor.activateFirst()}
      >
        <ResourceHead columns={columns} />
        <div
          className="msp-sheet-body"
          style={{ width, height: positionTop(count) }}
          role="none"
          onPointerOver={showCutCell}
        >
          {drawnPlaces(first, end, pinned).map((position) => {
            const resource = resources.at(position);
            // A blank row is known by its distance from the last resource: with 5 resources,
            // position 5 has place 0 and position 7 has place 2.
            const place = resource?.id ?? position - resources.length;
            // React compares keys as strings, so the type goes into the key to keep a text id "2"
            // apart from the blank row 2.
            return (
              <ResourceRow
                key={`${typeof place} ${place}`}
                resource={resource}
                place={place}
                position={position}
                schedule={schedule}
                isOverallocated={resource !== undefined && overallocated.has(resource.id)}
                backToSheet={backToSheet}
              />
            );
          })}
        </div>
      </div>
    </div>
  );
}
