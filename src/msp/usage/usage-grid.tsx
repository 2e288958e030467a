/*
 * Draws a usage view as a scrolling grid in which tasks are selected by mouse or keys. The span
 * and the zoom give the columns, the scroll position gives the part of rows and columns to draw,
 * and the store holds the selected task, whose row is looked up at each drawing. The effects that
 * scroll to the selection must run before the window is read. Printing uses the same rows and
 * columns but not the window.
 */
import { type KeyboardEvent, type MouseEvent, type PointerEvent, useId, useLayoutEffect, useRef } from 'react';
import { clamp } from '../../basics/numbers';
import type { Schedule } from '../../core/schedule/schedule';
import { type UsageSpan, usageLoading } from '../../core/tasks/usage/usage-loading';
import type { UsageRow } from '../../core/tasks/usage/usage-rows';
import { usePrintedPages } from '../../panes/printing/printed-drawing';
import { projectStore } from '../../state/project-store';
import { useWindowEvent } from '../../state/window-events';
import { showCutText } from '../../ui/controls/cut-text';
import { EmptyList } from '../../ui/controls/empty-list';
import { takeFreeFocus } from '../../ui/focus';
import { wayOfKey } from '../../ui/keys';
import { RoomOfRows } from '../../ui/rows/room-of-rows';
import { usagePages } from './printed-usage';
import { type SelectableKind, useSelectedRow } from './selected-row';
import './usage.css';
import { useUsageColumns, zoomToWhole } from './usage-columns';
import { UsageHead } from './usage-head';
import { UsageLine } from './usage-line';
import { leftWidth, revealRow, scrollToColumn, useLastingDate, useUsageWindow } from './usage-window';

interface UsageGridProps {
  schedule: Schedule;
  rows: readonly UsageRow[];
  /** The days with any work. */
  span: UsageSpan | null;
  /** Stands over the names. */
  title: string;
  selectable: SelectableKind;
}

/** The rows with their work in each day, week or month. Only what is in view is added up and drawn. */
export function UsageGrid({ schedule, rows, span, title, selectable }: UsageGridProps) {
  const pane = useRef<HTMLDivElement>(null);
  const table = useRef<HTMLTableElement>(null);
  const columns = useUsageColumns(span, schedule);
  const selected = useSelectedRow(rows, selectable);
  // useSelectedRow reads the store without listening to it. This value is what draws the grid
  // again after another selection, and what sets off the effect that reveals the row.
  const selectedTask = projectStore.useValue(({ selectedActivity }) => selectedActivity);
  const place = selected.place();

  const showWork = () => {
    // Without a selected row, or for a row without work, there is no day and the pane stays where
    // it is. Otherwise it goes to one column before that of the first day, so a first day in
    // column 9 asks for column 8.
    const [day] = place === undefined ? [] : usageLoading(schedule, rows[place]).days;
    if (day !== undefined) scrollToColumn(pane.current!, columns, columns.placeOf(day) - 1);
  };

  // All before the window is read, so that the first drawing shows the selected task and its work.
  // biome-ignore lint/correctness/useExhaustiveDependencies: only another selection moves the view
  useLayoutEffect(() => {
    // A row that is being pressed stays under the pointer.
    if (place !== undefined && !pane.current!.matches(':active')) revealRow(pane.current!, place);
  }, [selectedTask]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: only when the view opens
  useLayoutEffect(() => showWork(), []);
  const onScroll = useLastingDate(pane, columns);
  const view = useUsageWindow(pane, rows.length, columns);

  useWindowEvent('vantrel:gantt', (command) => {
    // The names and other fixed columns take their part of the pane, and the periods have to fit
    // into the rest. If 1000 pixels are left, they hold 21 days of 46 pixels or 14 weeks of 70; a
    // longer span is shown in months.
    if (command === 'fit' && span) zoomToWhole(span, pane.current!.clientWidth - leftWidth);
    if (command !== 'scroll-to-selected' || place === undefined) return;
    revealRow(pane.current!, place);
    showWork();
  });
  // Keys reach the handler below only while the focus is in the table, so the table asks for it
  // when the view opens.
  useLayoutEffect(() => takeFreeFocus(table.current), []);

  const onKeyDown = (event: KeyboardEvent) => {
    const { key, altKey, ctrlKey, metaKey } = event;
    const way = wayOfKey(key, view.rowsPerPage);
    // Keys that do not move, and those with Alt, Ctrl or Meta, pass on to other handlers. A key
    // handled here is stopped, so that nothing further out moves as well.
    if (!way || altKey || ctrlKey || metaKey) return;
    event.preventDefault();
    event.stopPropagation();
    const [right, down] = way;
    const { scrollLeft, scrollWidth } = pane.current!;
    // One step sideways is one column. From 30 pixels, a step to the left over 46 would give -16
    // and ends at 0.
    if (right !== 0) pane.current!.scrollLeft = clamp(scrollLeft + right * columns.width, 0, scrollWidth);
    // Without a selected row the way begins just above the first drawn row. If that row is 20, the
    // start is 19, so that a step down can reach row 20 itself.
    const next = down === 0 ? undefined : selected.move(down, view.first - 1);
    if (next !== undefined) revealRow(pane.current!, next);
  };
  const onMouseDown = ({ target }: MouseEvent) => {
    // UsageLine writes its place into the row. The head has none, so pressing it selects nothing.
    const pressed = (target as Element).closest<HTMLElement>('[data-place]')?.dataset.place;
    if (pressed !== undefined) selected.press(Number(pressed));
  };
  usePrintedPages((room) => usagePages({ schedule, rows, columns, title }, room));
  // The ids of rows are this prefix and their place, by which the table names its active row while
  // the focus stays on the table itself.
  const ids = useId();
  // The inner box is as wide as all columns together, and empty rows stand for those above and
  // below, so the scroll bars cover the whole view although only a part is drawn. The counts for
  // screen readers are also those of the whole: one more row for the head, three more columns for
  // name, work and details.
  return (
    <div ref={pane} className={`msp-usage by-${columns.unit}`} onScroll={onScroll}>
      <div style={{ width: leftWidth + columns.count * columns.width + spareWidth }}>
        <table
          ref={table}
          // biome-ignore lint/a11y/noNoninteractiveElementToInteractiveRole: a table in which rows are selected is a grid
          role="grid"
          aria-label={title}
          aria-rowcount={rows.length + 1}
          aria-colcount={columns.count + 3}
          aria-activedescendant={place === undefined ? undefined : ids + place}
          tabIndex={0}
          data-takes-keys
          onKeyDown={onKeyDown}
          onMouseDown={onMouseDown}
          onPointerOver={showFigure}
        >
          <UsageHead title={title} columns={columns} {...view} />
          <tbody>
            {view.above > 0 && <RoomOfRows height={view.above} />}
            {rows.slice(view.first, view.end).map((row, index) => (
              <UsageLine
                key={`${row.kind} ${row.record.id}`}
                id={ids + (view.first + index)}
                schedule={schedule}
                row={row}
                place={view.first + index}
                buckets={view.buckets}
                firstColumn={view.firstColumn}
                isSelectable={row.kind === selectable}
              />
            ))}
            {view.below > 0 && <RoomOfRows height={view.below} />}
          </tbody>
        </table>
      </div>
      {rows.length === 0 && (
        <EmptyList of="tasks" className="msp-usage-none">
          Add one with the Insert key.
        </EmptyList>
      )}
    </div>
  );
}

/** After the last column, in pixels. */
const spareWidth = 80;

/** The names have tooltips of their own. */
function showFigure({ target }: PointerEvent): void {
  // Names and heads are th cells, so only work, details and figures are found here.
  const cell = (target as Element).closest<HTMLElement>('td');
  if (cell) showCutText(cell);
}
