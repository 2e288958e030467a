/*
 * Draws the activity table as a scrolling tree grid in which only some of the rows exist as
 * elements. The view supplies the rows and the range in sight, drawnPlaces turns that range into
 * places, and each place becomes a band row or an activity row. What the rows have in common
 * travels in a single look object.
 */
import { useMemo } from 'react';
import { columnContext } from '../../core/fields/column-context';
import { type ShownColumn, totalWidth } from '../../core/layouts/layout-columns';
import { p6LayoutStore } from '../../state/p6-layout-store';
import { p6UiStore } from '../../state/p6-ui-store';
import { classNames } from '../../ui/class-names';
import { drawnPlaces } from '../../ui/rows/row-window';
import { ActivityRow } from './activity-row';
import { BandRow } from './band-row';
import type { PaneProps, RowLook } from './row-view';
import { TableHead } from './table-head';

interface TablePaneProps extends PaneProps {
  columns: readonly ShownColumn[];
  /** Beside the chart; none when the table stands alone. */
  width: number | undefined;
  backToTable: RowLook['backToTable'];
}

/** The columns of the rows in view, under their header. */
export function TablePane({ view, pane, onScroll, columns, width, backToTable }: TablePaneProps) {
  const { rows, rowOf, schedule, rowHeight, first, end, bandStyles, actions } = view;
  const context = columnContext(schedule);
  // Stays the same object until one of its parts changes, so scrolling alone does not give the
  // rows a new look.
  const look = useMemo(
    (): RowLook => ({ columns, context, rowHeight, bandStyles, actions, backToTable }),
    [columns, context, rowHeight, bandStyles, actions, backToTable],
  );
  const editedId = p6UiStore.useValue(({ editing }) => editing?.id);
  const isGrouped = p6LayoutStore.useValue(({ layout }) => layout.groupBy !== 'none');
  // The edited row may lie outside the range in sight, so its place is handed over too; a row no
  // longer drawn would take its open editor with it.
  const places = drawnPlaces(first, end, editedId === undefined ? undefined : rowOf(editedId));
  // The body is as tall as all rows together, drawn or not: 2000 rows of 20 pixels make 40000,
  // which gives the scrollbar its true length.
  const columnsWidth = totalWidth(columns);
  return (
    <div
      ref={pane}
      className={classNames('p6t-pane', width !== undefined && 'with-gantt')}
      style={{ width }}
      role="treegrid"
      aria-label="Activities"
      aria-multiselectable
      aria-rowcount={rows.length + 1}
      tabIndex={-1}
      onScroll={onScroll}
      // A press lands here, but the keys belong to table and chart together.
      onFocus={({ target, currentTarget }) =>
        target === currentTarget && target.closest<HTMLElement>('.p6t')?.focus({ preventScroll: true })
      }
    >
      <TableHead columns={columns} />
      <div className="p6t-body" style={{ width: columnsWidth, height: rows.length * rowHeight }}>
        {places.map((place) => {
          // The prefix in a band's key keeps it apart from an activity with the same id.
          const row = rows[place];
          return row.kind === 'band' ? (
            <BandRow key={`band ${row.id}`} band={row} place={place} look={look} />
          ) : (
            <ActivityRow key={row.id} row={row} place={place} look={look} isIndented={isGrouped} />
          );
        })}
      </div>
    </div>
  );
}
