/*
 * Draws the rows it is given as a tree grid, on screen as a window of rows and on paper in full.
 * Selection and collapsed nodes belong to the parent: clicks and keys end in its callbacks, and
 * the change comes back as new props. A key goes first to the shared row keys and, if they did not
 * take it, to answerRowKey. The row under selection.focus links these parts, as keys act on it and
 * Tab stops there.
 */
import { type KeyboardEvent, type PointerEvent, useLayoutEffect, useRef } from 'react';
import type { ProjectTreeRow } from '../../core/company/project-tree';
import { gridPages } from '../../panes/printing/printed-grid';
import { noProject, usePrintedView } from '../../panes/printing/printed-view';
import { classNames } from '../../ui/class-names';
import { showCutText } from '../../ui/controls/cut-text';
import { takeFreeFocus } from '../../ui/focus';
import { isField, isPressedBySpace } from '../../ui/keys';
import { DrawnRows } from '../../ui/rows/room-of-rows';
import type { RowPress, RowSelection } from '../../ui/rows/row-selection';
import { drawnPlaces } from '../../ui/rows/row-window';
import { useRowKeys } from '../../ui/rows/use-row-keys';
import { useRowWindow } from '../../ui/rows/use-row-window';
import { grownWithText } from '../../ui/text-size';
import { columns, type ProjectRowCells } from './project-cells';

type Press = Pick<RowPress, 'range' | 'add'>;

interface ProjectTableProps {
  rows: readonly ProjectTreeRow[];
  selection: RowSelection;
  /**
   * The rowIds of closed nodes. They decide the toggle keys and aria-expanded; no row is left out
   * because of them, so rows must come without what is hidden.
   */
  collapsed: ReadonlySet<string>;
  /** The focus has come to a row, which selects nothing. */
  onFocus: (row: ProjectTreeRow) => void;
  onPress: (row: ProjectTreeRow, press: Press) => void;
  onToggle: (row: ProjectTreeRow) => void;
  onDoubleClick: (row: ProjectTreeRow) => void;
  /** Enter was pressed on a project. */
  onEnter: () => void;
  /**
   * Gives the cells in the order of the columns, or a single one that spans the row. isStop is
   * true just for the row where Tab stops, and false for print.
   */
  cells: (row: ProjectTreeRow, isStop: boolean) => ProjectRowCells;
  /** The cells of a row above the tree that is none of its projects. */
  above: ProjectRowCells | false;
  /** Stands in the place of the rows while there are none. */
  empty: string;
}

/** The tree of projects. It is one stop for Tab, and the field of the row that has the focus is the next. */
export function ProjectTable(props: ProjectTableProps) {
  const { rows, selection, collapsed, onFocus, onPress, onToggle, onDoubleClick, onEnter, cells, above, empty } = props;
  const frame = useRef<HTMLDivElement>(null);
  const firstClicked = useRef<ProjectTreeRow>(undefined);
  const { first, end, rowHeight, reveal } = useRowWindow(frame, rows.length, 'tr[data-i]');
  const current = rows.findIndex(({ rowId }) => rowId === selection.focus);
  // Without a focus, or with one on a row that is not listed, current is -1 and the first row is
  // the stop, so that Tab can still enter the table.
  const stop = Math.max(0, current);

  usePrintedView((_, setup) => {
    const printed = rows.map((row) => cells(row, false));
    return gridPages(
      {
        label: 'Projects',
        columns: columns.map((column, place) => ({ ...column, cell: (row: ProjectRowCells) => row[place] })),
        rows: above ? [above, ...printed] : printed,
        isHeading: ({ length }) => length === 1,
      },
      noProject,
      setup,
    );
  });

  const { goTo, handlers } = useRowKeys({
    box: frame,
    count: rows.length,
    current,
    reveal,
    // In a frame of 400 pixels with rows of 20, a page is 20 - 2 = 18 rows; a very low frame still
    // gives 1, so that the key moves.
    rowsPerPage: () => Math.max(1, Math.floor(frame.current!.clientHeight / rowHeight) - 2),
    // A node would take the place of the projects that are selected.
    isPassed: (place, { shiftKey }) => shiftKey && rows[place].kind !== 'project',
    choose: (place, { shiftKey, ctrlKey, metaKey }) => {
      // Shift extends a range and a bare key selects the row alone. With Ctrl or Cmd nothing is
      // pressed, so the focus moves and the selection stays; Space can then add the row.
      if (shiftKey || !(ctrlKey || metaKey)) onPress(rows[place], { range: shiftKey, add: false });
    },
  });
  // The keys have made the stop for Tab by now.
  useLayoutEffect(() => takeFreeFocus(frame.current!.querySelector('tr[tabindex="0"]')), []);
  const answerRowKey = ({ key }: KeyboardEvent, row: ProjectTreeRow): boolean => {
    const isNode = row.kind === 'eps';
    // Right opens a closed node and Left closes an open one. Left on a closed node falls through
    // to the step to its parent.
    const isCollapsed = collapsed.has(row.rowId);
    if (key === ' ') onPress(row, { range: false, add: true });
    else if (key === 'Enter' && !isNode) onEnter();
    else if (isNode && (key === 'Enter' || key === (isCollapsed ? 'ArrowRight' : 'ArrowLeft'))) onToggle(row);
    else if (key === 'ArrowLeft' && row.depth > 0) {
      // The parent is the nearest row above with less depth: among depths 0, 1, 2, 2 the last row
      // finds place 1. This needs parents to be listed before their children.
      const parent = rows.findLastIndex(({ depth }, place) => place < current && depth < row.depth);
      goTo(parent);
      onPress(rows[parent], { range: false, add: false });
    } else return false;
    return true;
  };
  const onKeyDown = (event: KeyboardEvent) => {
    if (isField(event.target) || isPressedBySpace(event.target) || event.altKey) return;
    handlers.onKeyDown(event);
    if (!event.defaultPrevented && current >= 0 && answerRowKey(event, rows[current])) event.preventDefault();
  };

  const drawnRow = (place: number) => {
    const row = rows[place];
    const isNode = row.kind === 'eps';
    return (
      <tr
        data-i={place}
        aria-rowindex={place + 2}
        aria-level={row.depth + 1}
        aria-expanded={isNode ? !collapsed.has(row.rowId) : undefined}
        aria-selected={selection.ids.has(row.rowId)}
        className={classNames(selection.ids.has(row.rowId) && 'selected')}
        onFocus={() => onFocus(row)}
        onClickCapture={({ detail, target }) => {
          // In a field, a double click selects a word.
          if (detail < 2) firstClicked.current = isField(target) ? undefined : row;
        }}
        onClick={({ detail, shiftKey, ctrlKey, metaKey }) => {
          // The second click of a double click is passed over; with Ctrl it would take back what
          // the first one picked.
          if (detail < 2) onPress(row, { range: shiftKey, add: ctrlKey || metaKey });
        }}
        // It means the row under its first click. By the second, the list may be a newer one.
        onDoubleClick={() => {
          // Empty after a click in a field: the capture handler sees that click although the
          // priority field stops it from bubbling.
          if (firstClicked.current?.kind === 'project') onDoubleClick(firstClicked.current);
        }}
      >
        <Cells cells={cells(row, place === stop)} />
      </tr>
    );
  };
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the keys belong to its rows
    <div ref={frame} className="grid list projects" {...handlers} onKeyDown={onKeyDown}>
      {/* biome-ignore lint/a11y/noNoninteractiveElementToInteractiveRole: its rows are selected and collapsed */}
      <table role="treegrid" aria-label="Projects" aria-multiselectable aria-rowcount={rows.length + 1}>
        <thead>
          <tr>
            {columns.map(({ head, ...column }) => (
              <th
                key={head}
                className={'align' in column ? column.align : undefined}
                style={{ width: 'width' in column ? grownWithText(column.width) : undefined }}
              >
                {head}
              </th>
            ))}
          </tr>
          {above && (
            <tr className="projects-unsaved" onPointerOver={showCutCell}>
              <Cells cells={above} />
            </tr>
          )}
        </thead>
        <tbody onPointerOver={showCutCell}>
          <DrawnRows
            places={drawnPlaces(first, end, rows.length > 0 ? stop : undefined)}
            count={rows.length}
            rowHeight={rowHeight}
            keyAt={(place) => rows[place].rowId}
          >
            {drawnRow}
          </DrawnRows>
        </tbody>
      </table>
      {rows.length === 0 && empty && <p className="muted">{empty}</p>}
    </div>
  );
}

function Cells({ cells }: { cells: ProjectRowCells }) {
  if (cells.length === 1) return <td colSpan={columns.length}>{cells}</td>;
  // A row may give fewer cells than there are columns: an EPS node gives three, and the other four
  // stay empty.
  return columns.map((column, place) => (
    <td key={column.head} className={'align' in column ? column.align : undefined}>
      {cells[place]}
    </td>
  ));
}

function showCutCell({ target }: PointerEvent): void {
  // One listener serves the whole body, so the cell is sought from the inner element under the
  // pointer.
  const cell = (target as Element).closest('td');
  if (cell && !cell.querySelector('input')) showCutText(cell);
}
