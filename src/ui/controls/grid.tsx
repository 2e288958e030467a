import {
  type CSSProperties,
  type PointerEvent,
  type ReactNode,
  useEffect,
  useEffectEvent,
  useLayoutEffect,
  useRef,
} from 'react';
import { sum } from '../../basics/numbers';
import { classNames } from '../class-names';
import { takeFreeFocus } from '../focus';
import { DrawnRows } from '../rows/room-of-rows';
import { drawnPlaces } from '../rows/row-window';
import { useRowWindow } from '../rows/use-row-window';
import { grownWithText } from '../text-size';
import { showCutText } from './cut-text';
import './grid.css';
import { controls, useGridKeys } from './grid-keys';
import { RemovalButton } from './removal-button';
import { useWholeColumns } from './use-whole-columns';

export interface GridColumn<Row> {
  head: string;
  /** Is shown in place of that text, such as the scale of a chart. */
  scale?: ReactNode;
  /** Tells it from another column with the same head, where one is named by the user. */
  id?: string;
  /** The tooltip of the head. */
  title?: string;
  /** In pixels at the standard text size; columns without one share the rest. */
  width?: number | undefined;
  align?: 'right' | 'center' | undefined;
  cell: (row: Row, place: number) => ReactNode;
}

export interface GridProps<Row> {
  /** Names it for assistive technology. */
  label: string;
  columns: readonly GridColumn<Row>[];
  rows: readonly Row[];
  /** Without it, rows are told apart by their place. */
  keyOf?: (row: Row) => string;
  /** Tells the rows that stand over a group of others; their first cell takes the whole width, or that of what stays. */
  isHeading?: ((row: Row) => boolean) | undefined;
  /** Gives the tooltip of a row. */
  titleOf?: (row: Row) => string;
  isSelected?: (row: Row, place: number) => boolean;
  /** Called on a click in a row, when the keys go to it, and but for lists when one of its controls gets the focus. */
  onSelect?: (row: Row, place: number) => void;
  /**
   * For choosing among rows that hold one control at most, or fields once they are chosen: the arrows move through its rows
   * instead of its cells. Coming to it chooses nothing; the arrows, Space and a click do.
   */
  isList?: boolean;
  /** Called on a double click in a row, beside its controls. */
  onOpen?: (row: Row) => void;
  /** Gives every row a button that removes it. */
  onRemove?: ((row: Row, place: number) => unknown) | undefined;
  /** The name of that button, where what it takes from the list lives on or has a name of its own. */
  removeLabel?: string | ((row: Row) => string);
  /** Stands in the place of the rows while there are none, and says how to get some. */
  empty?: string;
  /** For thousands of rows, all of one height: only those in view are drawn. Rows that are edited need a key. */
  isLong?: boolean;
  /**
   * For more columns than there is room for, each with a width: they scroll sideways, but for so many first ones, which
   * say which row it is.
   */
  staying?: number | undefined;
  /**
   * For columns of figures: each is at least as wide as what it holds, and the first takes the rest. In a narrow place
   * they scroll sideways, one by one. In a wide table each has its own width, and the last that stays takes the rest.
   */
  hasFigures?: boolean;
  /** For comments: a row is as high as its texts, of which none is cut. */
  isLog?: boolean;
  /** It is what its window shows: the focus comes to it when that has gone with the window before. */
  isOfWindow?: boolean;
  /** In pixels, however many rows there are; less when the dialog around it is short of room. */
  height?: number | undefined;
}

/** A table of records whose cells hold texts or fields. It is one stop for Tab; the arrows move within it. */
export function Grid<Row>(props: GridProps<Row>) {
  const { label, rows, keyOf, isHeading, titleOf, isSelected, onSelect, isList, onOpen, onRemove } = props;
  const { empty, isLong, staying = 0, hasFigures, isLog, isOfWindow, height } = props;
  const columns = onRemove ? [...props.columns, removalColumn(onRemove, props.removeLabel)] : props.columns;
  const frame = useRef<HTMLDivElement>(null);
  const table = useRef<HTMLTableElement>(null);
  const { first, end, rowHeight, reveal } = useRowWindow(isLong ? frame : null, rows.length);
  const stayingWidths = columns.slice(0, staying).map(({ width = 0 }) => width);
  useWholeColumns(hasFigures ? frame : null, stayingWidths);
  const current = isSelected ? rows.findIndex(isSelected) : -1;
  const show = (place: number) => {
    if (isLong) reveal(place);
    else table.current!.tBodies[0].rows[place].scrollIntoView({ block: 'nearest' });
  };
  const showCurrent = useEffectEvent(() => show(current));
  useEffect(() => {
    if (current >= 0) showCurrent();
  }, [current]);
  const keys = useGridKeys({
    box: table,
    count: rows.length,
    current,
    isList,
    reveal: show,
    choose: (place) => onSelect?.(rows[place], place),
  });
  useLayoutEffect(() => {
    if (isOfWindow) takeFreeFocus(table.current!.querySelector('[tabindex="0"]'));
  }, [isOfWindow]);

  // A selected row is drawn wherever it is: what is typed into it may move it out of view, and it keeps the focus.
  const places = drawnPlaces(first, end, current < 0 ? undefined : current);

  const lefts = stayingWidths.map((_, index) => grownWithText(sum(stayingWidths.slice(0, index))));
  const classOf = (index: number) => classNames(columns[index].align, index < staying && 'stays');
  const widthOf = (index: number) => {
    const { width } = columns[index];
    const own = width && grownWithText(width);
    return own && index === staying - 1 ? `max(${own}, var(--name-width, 0px) - ${lefts[index]})` : own;
  };

  // In a small window they scroll sideways rather than leave nothing to the columns that share the rest.
  const leastWidth = hasFigures ? undefined : grownWithText(sum(columns.map(({ width = 110 }) => width)));

  /** How many columns the first cell of a row takes. */
  const firstSpan = (row: Row) => (isHeading?.(row) ? staying || columns.length : 1);

  const drawnRow = (row: Row, place: number) => (
    <tr
      data-i={place}
      aria-rowindex={isLong ? place + 2 : undefined}
      title={titleOf?.(row)}
      className={classNames(isHeading?.(row) && 'heading', isSelected?.(row, place) && 'selected')}
      aria-selected={isSelected?.(row, place)}
      onClick={() => onSelect?.(row, place)}
      onDoubleClick={({ target }) => (target as Element).closest(controls) || onOpen?.(row)}
      onFocus={({ target }) => {
        // A button that is pressed selects on its click: what shows the selection could else move it away before that.
        if (!isList && !target.matches('td, button:active')) onSelect?.(row, place);
      }}
    >
      {columns.map(({ head, id = head, cell }, index) =>
        index > 0 && index < firstSpan(row) ? null : (
          <td
            key={id}
            colSpan={index === 0 ? firstSpan(row) : 1}
            className={classOf(index)}
            style={{ left: lefts[index] }}
          >
            {cell(row, place)}
          </td>
        ),
      )}
    </tr>
  );
  return (
    <div
      ref={frame}
      className={classNames(
        'grid',
        isList && 'list',
        hasFigures && (staying ? 'whole' : 'figures'),
        isLog && 'log',
        !!height && 'yielding',
      )}
      style={{ height }}
    >
      <table
        ref={table}
        aria-label={label}
        aria-rowcount={isLong ? rows.length + 1 : undefined}
        style={{ '--least-width': leastWidth } as CSSProperties}
        {...keys}
      >
        <thead>
          <tr>
            {columns.map(({ head, scale = head, id = head, title }, index) => (
              <th
                key={id}
                title={title}
                className={classOf(index)}
                style={{ left: lefts[index], width: widthOf(index) }}
              >
                {scale}
              </th>
            ))}
          </tr>
        </thead>
        <tbody onPointerOver={showCutCell}>
          <DrawnRows
            places={places}
            count={rows.length}
            rowHeight={rowHeight}
            keyAt={(place) => keyOf?.(rows[place]) ?? place}
          >
            {(place) => drawnRow(rows[place], place)}
          </DrawnRows>
        </tbody>
      </table>
      {rows.length === 0 && empty && <p className="muted">{empty}</p>}
    </div>
  );
}

/** The tooltip of a cell is that of the control in it which the pointer is on. A control's own one goes before it. */
function showCutCell({ target }: PointerEvent): void {
  const cell = (target as Element).closest('td');
  if (!cell) return;
  const control = (target as Element).closest<HTMLElement>(controls);
  if (control || !cell.querySelector(controls)) showCutText(control ?? cell, cell);
}

function removalColumn<Row>(
  onRemove: (row: Row, place: number) => unknown,
  label: GridProps<Row>['removeLabel'],
): GridColumn<Row> {
  const nameOf = (row: Row, place: number) =>
    (typeof label === 'function' ? label(row) : label) ?? `Delete row ${place + 1}`;
  return {
    id: 'removal',
    head: '',
    width: 34,
    align: 'center',
    cell: (row, place) => <RemovalButton title={nameOf(row, place)} onRemove={() => onRemove(row, place)} />,
  };
}
