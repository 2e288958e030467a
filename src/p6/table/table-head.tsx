/*
 * Draws the header row and turns what is done to it into changes of the layout in the store, from
 * which the sort marks are read again. A press on a title starts a move and a press on its grip a
 * resize, while a plain click sorts. A move is only shown until it is dropped, but a resize is
 * stored with each step. Widths are drawn in scaled pixels and stored unscaled, so whatever writes
 * a width divides it by the table's scale.
 */
import { type KeyboardEvent, memo, type PointerEvent, useLayoutEffect, useRef, useState } from 'react';
import { clamp } from '../../basics/numbers';
import { hasId } from '../../core/fields/column';
import type { SortKey } from '../../core/layouts/activity-order';
import {
  alsoSortedBy,
  type ShownColumn,
  sortedBy,
  totalWidth,
  withColumnMoved,
  withColumnWidth,
} from '../../core/layouts/layout-columns';
import { configStore } from '../../state/config-store';
import { p6LayoutStore } from '../../state/p6-layout-store';
import { projectStore } from '../../state/project-store';
import { classNames } from '../../ui/class-names';
import { type DragHandlers, type DragStep, useDrag } from '../../ui/drag';
import { isMenuKey } from '../../ui/keys';
import { below } from '../../ui/menus/menu-list';
import { textMeasure, widthForTexts } from '../../ui/text-width';
import { neededWidths } from './needed-widths';
import { activityTableHeaderHeight } from './row-view';
import { tableScale } from './table-look';
import { showHeaderMenu } from './table-menus';

const hint = 'Click to sort, Shift+click to add a sort level, drag to move, right-click for options';

/** The titles of the columns, by which the table is sorted and its columns are moved and sized. */
export const TableHead = memo(function TableHead({ columns }: { columns: readonly ShownColumn[] }) {
  const head = useRef<HTMLDivElement>(null);
  const sort = p6LayoutStore.useValue(({ layout }) => layout.sort);
  const startDrag = useDrag();
  // Null while no column is dragged. The gap runs from 0 to the number of columns, where the
  // highest means after the last one, and is null while a drop would change nothing.
  const [move, setMove] = useState<{ id: string; gap: number | null } | null>(null);

  const startMove = (event: PointerEvent, id: string) =>
    startDrag(event, {
      cursor: 'grabbing',
      onMove: (step) => setMove({ id, gap: gapAt(head.current!, step) }),
      onDrop: (step) => {
        // Taken from the drop itself, so that the result does not depend on the last move having
        // been drawn.
        const gap = gapAt(head.current!, step);
        const { layout, set } = p6LayoutStore.getState();
        // Behind the last column there is none to land before, so null is passed on for the end.
        if (gap !== null) set({ columns: withColumnMoved(layout.columns, id, columns[gap]?.id ?? null) });
        setMove(null);
      },
      onCancel: () => setMove(null),
    });
  const startColumnResize = (event: PointerEvent, column: ShownColumn) => {
    // Without this the press would also reach the title around the grip and start to move the
    // column.
    event.stopPropagation();
    startDrag(event, resizing(column));
  };

  return (
    <div
      ref={head}
      className="p6t-head"
      style={{ width: totalWidth(columns), height: activityTableHeaderHeight }}
      role="row"
      aria-rowindex={1}
      // The focus stays with the rows.
      onMouseDown={(event) => event.preventDefault()}
    >
      {columns.map((column, place) => (
        <div
          key={column.id}
          className={classNames(
            'p6t-th',
            column.align,
            move?.id === column.id && 'moved',
            move?.gap === place && 'drop-before',
            move?.gap === columns.length && place === columns.length - 1 && 'drop-after',
          )}
          style={{ width: column.width }}
          title={`${column.label}\n${hint}`}
          role="columnheader"
          aria-sort={!sort[0] || !hasId(column, sort[0].field) ? undefined : sort[0].desc ? 'descending' : 'ascending'}
          tabIndex={place === 0 ? 0 : -1}
          onClick={({ shiftKey }) => sortBy(column, shiftKey)}
          onKeyDown={(event) => onHeaderKey(event, column)}
          onPointerDown={(event) => startMove(event, column.id)}
          onContextMenu={(event) => {
            event.preventDefault();
            showHeaderMenu({ x: event.clientX, y: event.clientY }, column);
          }}
        >
          <Title text={column.title} width={column.width} />
          <SortMark sort={sort} column={column} />
          <span
            className="p6t-grip"
            aria-hidden
            title="Drag to resize, double-click to fit the texts"
            onPointerDown={(event) => startColumnResize(event, column)}
            onClick={(event) => event.stopPropagation()}
            onDoubleClick={() => fitTexts(column, place)}
          />
        </div>
      ))}
    </div>
  );
});

function Title({ text, width }: { text: string; width: number }) {
  const title = useRef<HTMLSpanElement>(null);
  // The ellipsis of a title that needs more than two lines is only seen when they begin at the left.
  // biome-ignore lint/correctness/useExhaustiveDependencies: these decide how it wraps
  useLayoutEffect(() => {
    // The quarter leaves room for letters that stand out a little. With 30 pixels to show, 36 are
    // not cut, but a third line that makes it 45 is.
    const { classList, scrollHeight, clientHeight } = title.current!;
    classList.toggle('cut', scrollHeight > clientHeight * 1.25);
  }, [text, width]);
  return (
    <span ref={title} className="p6t-title">
      {text}
    </span>
  );
}

function SortMark({ sort, column }: { sort: readonly SortKey[]; column: ShownColumn }) {
  // The level counts from 0 and is shown from 1, and only when there are several: the second of
  // two keys gets a 2.
  const level = sort.findIndex(({ field }) => hasId(column, field));
  if (level < 0) return null;
  return (
    <span className="p6t-sort">
      {sort[level].desc ? '▼' : '▲'}
      {sort.length > 1 && level + 1}
    </span>
  );
}

function sortBy(column: ShownColumn, isFurtherKey: boolean): void {
  const { layout, set } = p6LayoutStore.getState();
  set({ sort: (isFurtherKey ? alsoSortedBy : sortedBy)(layout.sort, column) });
}

/**
 * Only the first title can be reached with Tab, so the arrows lead to the others and stop at
 * either end. Keys that are not used here return early and go on to the listeners outside.
 */
function onHeaderKey(event: KeyboardEvent<HTMLElement>, column: ShownColumn): void {
  const { key, currentTarget: header } = event;
  if (key === 'Enter' || key === ' ') sortBy(column, event.shiftKey);
  else if (key === 'ArrowLeft') (header.previousElementSibling as HTMLElement | null)?.focus();
  else if (key === 'ArrowRight') (header.nextElementSibling as HTMLElement | null)?.focus();
  else if (isMenuKey(event)) showHeaderMenu(below(header), column);
  else return;
  event.preventDefault();
  event.stopPropagation();
}

/** The place of the column before which a dragged one would land; none while the pointer is off the header. */
function gapAt(head: HTMLElement, { x, y }: DragStep): number | null {
  const { top, bottom, height } = head.getBoundingClientRect();
  // The pointer may stray by one header height: with a header from 100 to 136, drops count from 64
  // to 172.
  if (y < top - height || y > bottom + height) return null;
  // The first title whose right edge lies beyond the pointer is the one to land before. With edges
  // at 96, 326 and 390, an x of 200 gives 1, and 400 gives 3, the end.
  const place = [...head.children].findIndex((header) => x < header.getBoundingClientRect().right);
  return place < 0 ? head.children.length : place;
}

/** Gives a column the width that its texts and the longest word of its title need. */
function fitTexts(column: ShownColumn, place: number): void {
  const { schedule } = projectStore.getState();
  const { layout, set } = p6LayoutStore.getState();
  const { config } = configStore.getState();
  // A title can wrap between its words, so its widest word sets the least width, not the whole
  // title.
  const title = widthForTexts(column.title.split(' '), textMeasure('.p6t-title')) + titlePadding;
  const width = clamp(neededWidths(schedule!)(column, place), title, mostFittedWidth);
  // Rounded up so that the scale takes nothing from the texts: 101 pixels at a scale of 1.25 are
  // stored as 81, which is drawn as 101 again.
  set({ columns: withColumnWidth(layout.columns, column.id, Math.ceil(width / tableScale(config))) });
}

/** In pixels. */
const titlePadding = 6;
/**
 * One very long text cannot make a column wider than this by a double-click.
 */
const mostFittedWidth = 600;

function resizing({ id, width }: ShownColumn): DragHandlers {
  // The layout and width from the start of the drag serve for all its steps. Each step adds the
  // whole distance to that width, so nothing adds up twice, and cancelling puts the first columns
  // back.
  const { layout, set } = p6LayoutStore.getState();
  const scale = tableScale(configStore.getState().config);
  return {
    cursor: 'col-resize',
    onMove: ({ dx }) => set({ columns: withColumnWidth(layout.columns, id, (width + dx) / scale) }),
    onCancel: () => set({ columns: layout.columns }),
  };
}
