import {
  type FocusEvent,
  type FormEvent,
  type KeyboardEvent,
  type MouseEvent,
  type RefObject,
  useLayoutEffect,
  useRef,
} from 'react';
import { flushSync } from 'react-dom';
import { clamp } from '../../basics/numbers';
import { cellMoveOfKey } from '../keys';
import { retypeCell, useCellClipboard } from './cell-clipboard';

interface Place {
  row: number;
  /** Before the keys have moved, it is the first in which something can be done. */
  column?: number | undefined;
}

interface GridKeys {
  table: RefObject<HTMLTableElement | null>;
  count: number;
  /** The row that is chosen; -1 for none. */
  current: number;
  /** Its rows are gone to as a whole. */
  isList?: boolean | undefined;
  /** Has a row drawn and brings it to view. */
  reveal: (place: number) => void;
  /** Called when the keys have gone to a row. Coming to the table chooses none. */
  choose: (place: number) => void;
}

/**
 * The properties of a table that is one stop for Tab: the arrows move through its cells, or through the rows of a list, which
 * have their place in `data-i`. Enter, F2 or what is typed goes into the fields of a cell. From there Tab leads through all
 * fields, Enter to the cell below, and Escape back, which keeps what was typed. The focus stays in the table when its row
 * has gone.
 */
export function useGridKeys({ table, count, current, isList = false, reveal, choose }: GridKeys) {
  const at = useRef<Place>({ row: 0 });
  const stop = useRef<HTMLElement>(null);
  const hasFocus = useRef(false);
  /** Whether the focus is in a field, and whether the keys have led it there from the cell. */
  const isInside = useRef(false);
  const isFromCell = useRef(false);
  /** Whether something has been typed since the focus has come to the field. */
  const isTypedInto = useRef(false);

  const stopAt = ({ row, column }: Place) => {
    const { tHead, tBodies } = table.current!;
    const found =
      tBodies[0].querySelector<HTMLTableRowElement>(`tr[data-i="${row}"]`) ??
      tBodies[0].querySelector<HTMLTableRowElement>('tr[data-i]');
    if (found) return isList ? stopOfRow(found) : stopOfCell(cellAt(found, column ?? firstColumn(found)));
    // Without rows, there can still be more columns than are in view.
    const { scrollWidth, clientWidth } = table.current!.parentElement!;
    return scrollWidth > clientWidth ? (tHead?.rows[0].cells[0] ?? null) : null;
  };
  const makeStop = () => {
    const next = stopAt(at.current);
    const body = table.current!.tBodies[0];
    if (isList) {
      for (const row of body.querySelectorAll<HTMLTableRowElement>('tr[data-i]')) {
        row.tabIndex = -1;
        stopOfRow(row).tabIndex = -1;
      }
    } else {
      if (stop.current !== next && !stop.current?.matches(controls)) stop.current?.removeAttribute('tabindex');
      for (const control of body.querySelectorAll<HTMLElement>(controls))
        control.tabIndex = isInside.current && control.ariaDisabled !== 'true' ? 0 : -1;
    }
    stop.current = next;
    // Back from a field, Tab must not lead to its cell.
    if (next) next.tabIndex = isInside.current && !next.matches(controls) ? -1 : 0;
  };
  // After every drawing, as the rows may be others by then.
  useLayoutEffect(() => {
    const focused = table.current!.querySelector(':focus');
    const isLost = hasFocus.current && document.activeElement === document.body;
    if (isLost) isInside.current = false;
    // Its row may have been sorted elsewhere.
    const focusedRow = focused?.closest<HTMLElement>('tr[data-i]');
    if (focusedRow) at.current.row = Number(focusedRow.dataset.i);
    else if (current >= 0) at.current.row = current;
    at.current.row = clamp(at.current.row, 0, Math.max(0, count - 1));
    makeStop();
    // A dialog that comes back from another page goes on where it was left.
    table.current!.querySelector('[data-autofocus]')?.removeAttribute('data-autofocus');
    if (isList && current >= 0) stop.current?.setAttribute('data-autofocus', '');
    if (isLost) stop.current?.focus({ preventScroll: true });
  });

  const goTo = (row: number, column = at.current.column) => {
    flushSync(() => reveal(row));
    at.current = { row, column };
    isInside.current = false;
    makeStop();
    stop.current?.focus({ preventScroll: true });
    stop.current?.closest('td, th')?.scrollIntoView({ block: 'nearest', inline: 'nearest' });
    choose(row);
  };
  useCellClipboard(table, () => goTo(at.current.row));

  const moveThroughList = (event: KeyboardEvent) => {
    const { row } = at.current;
    const isTyping = (event.target as Element).matches(textFields);
    if (isTyping && (event.key === 'Home' || event.key === 'End')) return;
    // A control of the row answers Space itself, and its click chooses the row.
    const chosen = (event.target as Element).matches('tr') ? row : undefined;
    const next = { ArrowUp: row - 1, ArrowDown: row + 1, Home: 0, End: count - 1, ' ': chosen }[event.key];
    if (next === undefined) return;
    event.preventDefault();
    if (next < 0 || next >= count) return;
    goTo(next);
  };
  const moveThroughCells = (event: KeyboardEvent, cell: HTMLTableCellElement) => {
    const { row, column = 0 } = at.current;
    const target = event.target as HTMLElement;
    if (target !== stopOfCell(cell)) {
      if (event.key !== 'Escape') return;
      // A dialog is closed by it, but not with half a text in a field.
      if (!isFromCell.current && !isTypedInto.current && target.closest('[role="dialog"]')) return;
      goTo(row);
    } else if (event.key === 'Tab' || event.altKey) return;
    else if (event.key === 'Delete' || event.key === 'Backspace') {
      if (retypeCell(cell, '')) goTo(row);
    } else if (cellMoveOfKey(event, rowsPerPage)) {
      const [right, down] = cellMoveOfKey(event, rowsPerPage)!;
      const columns = widthOf(table.current!.rows[0].cells);
      const start = columnOf(cell);
      // A cell may take several columns.
      const from = right === 0 ? column : right < 0 ? start : start + cell.colSpan - 1;
      goTo(clamp(row + down, 0, Math.max(0, count - 1)), clamp(from + right, 0, columns - 1));
    } else {
      const field = target === cell ? cell.querySelector<HTMLElement>(enabledControls) : null;
      const isTyped = event.key.length === 1 && event.key !== ' ' && !event.ctrlKey && !event.metaKey;
      if (!field || !(isTyped || ['Enter', 'F2', ' '].includes(event.key))) return;
      isFromCell.current = true;
      field.focus();
      if (field instanceof HTMLInputElement) field.select();
      if (field.ariaHasPopup) field.click();
      // The field gets what is typed.
      if (isTyped) return;
    }
    event.preventDefault();
    event.stopPropagation();
  };
  return {
    role: 'grid',
    onFocus: ({ target }: FocusEvent<HTMLElement>) => {
      hasFocus.current = true;
      const cell = target.closest<HTMLTableCellElement>('td, th');
      const row = target.closest<HTMLTableRowElement>('tr[data-i]');
      if (!row) return;
      at.current.row = Number(row.dataset.i);
      if (!isList && cell) {
        at.current.column = columnOf(cell, at.current.column);
        if (target !== stopOfCell(cell)) isInside.current = true;
      }
      isTypedInto.current = false;
      makeStop();
    },
    onBlur: ({ target, relatedTarget }: FocusEvent<HTMLElement>) => {
      // The planner may only have turned to another window.
      if (target === document.activeElement) return;
      hasFocus.current = false;
      if (table.current!.contains(relatedTarget)) return;
      isInside.current = false;
      isFromCell.current = false;
      makeStop();
    },
    onInput: ({ target }: FormEvent) => {
      isTypedInto.current = isTextOfCell(target as Element);
    },
    // Heard before the field, which else would answer it for itself.
    onKeyDownCapture: (event: KeyboardEvent) => {
      const field = event.target as HTMLElement;
      if (isList || event.key !== 'Enter' || event.nativeEvent.isComposing) return;
      if (!isTextOfCell(field) && !(isFromCell.current && field.matches('select'))) return;
      const next = at.current.row + (event.shiftKey ? -1 : 1);
      const isRow = next >= 0 && next < count;
      // Where nothing has been typed, it answers the dialog.
      const isForDialog = !isRow || field.closest('form, [role="dialog"]:has([data-default])');
      if (!isFromCell.current && !isTypedInto.current && isForDialog) return;
      event.preventDefault();
      event.stopPropagation();
      if (isRow || isFromCell.current) return goTo(clamp(next, 0, count - 1));
      // The text is taken, and the next Enter answers the dialog.
      field.blur();
      field.focus();
    },
    onKeyDown: (event: KeyboardEvent) => {
      const cell = (event.target as Element).closest<HTMLTableCellElement>('td, th');
      if (event.defaultPrevented) return;
      if (isList) moveThroughList(event);
      else if (cell) moveThroughCells(event, cell);
    },
    onMouseDown: () => {
      isFromCell.current = false;
    },
    // Heard before the row, which is chosen by the click.
    onClickCapture: ({ target }: MouseEvent) => {
      const cell = (target as Element).closest<HTMLTableCellElement>('tr[data-i] > td');
      if (!cell || (target as Element).closest(isList ? textFields : `${controls}, label`)) return;
      at.current = { row: Number(cell.closest('tr')!.dataset.i), column: columnOf(cell) };
      isInside.current = false;
      makeStop();
      stop.current?.focus({ preventScroll: true });
    },
  };
}

export const controls = 'button, input, select, textarea, a[href]';
const enabledControls = ':is(button, input, select, textarea, a[href]):not(:disabled)';
const textFields = 'input:not([type="checkbox"], [type="radio"])';

/** What Page Up and Page Down pass over. */
const rowsPerPage = 10;

/** Whether Enter ends a text in a cell. It picks a colour, and an entry of the list that a cell has dropped down. */
function isTextOfCell(field: Element): boolean {
  return field.matches(textFields) && !field.matches('[type="color"], .chooser-list *');
}

/** What has the focus for a row of a list. */
function stopOfRow(row: HTMLTableRowElement): HTMLElement {
  return row.querySelector<HTMLElement>(controls) ?? row;
}

/** What has the focus for a cell: its one button or box to tick, as these leave it the arrows. */
function stopOfCell(cell: HTMLTableCellElement): HTMLElement {
  const [first, ...others] = cell.querySelectorAll<HTMLElement>(controls);
  const isPressed = first?.matches(':is(button, a, [type="checkbox"], [type="radio"]):not(:disabled, [aria-haspopup])');
  return isPressed && others.length === 0 ? first : cell;
}

function cellAt(row: HTMLTableRowElement, column: number): HTMLTableCellElement {
  let end = 0;
  for (const cell of row.cells) {
    end += cell.colSpan;
    if (column < end) return cell;
  }
  return row.cells[row.cells.length - 1];
}

/** The column of a cell, which may take several; then it is the wanted one, if that is among them. */
function columnOf(cell: HTMLTableCellElement, wanted?: number): number {
  const row = cell.parentElement as HTMLTableRowElement;
  if (wanted !== undefined && cellAt(row, wanted) === cell) return wanted;
  return widthOf([...row.cells].slice(0, cell.cellIndex));
}

function firstColumn(row: HTMLTableRowElement): number {
  const cell = row.querySelector(enabledControls)?.closest('td');
  return cell ? columnOf(cell) : 0;
}

function widthOf(cells: Iterable<HTMLTableCellElement>): number {
  return [...cells].reduce((width, { colSpan }) => width + colSpan, 0);
}
