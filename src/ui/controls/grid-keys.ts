import { type FocusEvent, type FormEvent, type KeyboardEvent, type MouseEvent, type RefObject, useRef } from 'react';
import { clamp } from '../../basics/numbers';
import { cellMoveOfKey } from '../keys';
import { type RowKeys, useRowKeys } from '../rows/use-row-keys';
import { retypeCell, useCellClipboard } from './cell-clipboard';

interface GridKeys extends RowKeys {
  box: RefObject<HTMLTableElement | null>;
  current: number;
  choose: (place: number) => void;
  /** Its rows are gone to as a whole. */
  isList?: boolean | undefined;
}

/**
 * The properties of a table that is one stop for Tab: the arrows move through its cells, or through the rows of a list.
 * Enter, F2 or what is typed goes into the fields of a cell. From there Tab leads through all fields, Enter to the cell
 * below, and Escape back, which keeps what was typed.
 */
export function useGridKeys({ isList, ...rowKeys }: GridKeys) {
  const { box: table, count, current, choose } = rowKeys;
  /** Before the keys have moved, it is the first in which something can be done. */
  const column = useRef<number>(undefined);
  /** Whether the focus is in a field, and whether the keys have led it there from the cell. */
  const isInside = useRef(false);
  const isFromCell = useRef(false);
  /** Whether something has been typed since the focus has come to the field. */
  const isTypedInto = useRef(false);

  const makeCellStop = (row: HTMLElement | undefined) => {
    const stop = row ? stopOfCell(cellAt(row as HTMLTableRowElement, column.current)) : headToScroll(table.current!);
    const last = table.current!.querySelector(':is(td, th)[tabindex]');
    if (last !== stop) last?.removeAttribute('tabindex');
    for (const control of table.current!.tBodies[0].querySelectorAll<HTMLElement>(controls))
      control.tabIndex = isInside.current && control.ariaDisabled !== 'true' ? 0 : -1;
    // Back from a field, Tab must not lead to its cell.
    if (stop) stop.tabIndex = isInside.current && !stop.matches(controls) ? -1 : 0;
    return stop;
  };
  const rows = useRowKeys({
    ...rowKeys,
    makeStop: (row, drawn) => (isList && row ? makeListStop(row, drawn, current >= 0) : makeCellStop(row)),
    onLeave: () => {
      isInside.current = isFromCell.current = false;
    },
  });
  const goTo = (row: number, to = column.current) => {
    column.current = to;
    isInside.current = false;
    rows.goTo(row);
    choose(row);
  };
  useCellClipboard(table, () => goTo(rows.place.current));

  const onClickCapture = ({ target }: MouseEvent) => {
    const cell = (target as Element).closest<HTMLTableCellElement>('tr[data-i] > td');
    if (!cell || (target as Element).closest(isList ? textFields : `${controls}, label`)) return;
    column.current = columnOf(cell);
    isInside.current = false;
    rows.stopAt(Number(cell.closest('tr')!.dataset.i))?.focus({ preventScroll: true });
  };
  if (isList) {
    const onKeyDown = (event: KeyboardEvent) => {
      const isTyping = (event.target as Element).matches(textFields);
      if (event.defaultPrevented || (isTyping && ['Home', 'End'].includes(event.key))) return;
      const row = rows.place.current;
      // Beyond the last row, an arrow would go to the same one again, and so into its field.
      const leadsOn = { ArrowUp: row > 0, ArrowDown: row < count - 1 }[event.key] ?? true;
      if (leadsOn) rows.handlers.onKeyDown(event);
      else event.preventDefault();
      // A control of the row answers Space itself, and its click chooses the row.
      if (event.key !== ' ' || !(event.target as Element).matches('tr')) return;
      event.preventDefault();
      choose(row);
    };
    return { role: 'grid', ...rows.handlers, onKeyDown, onClickCapture };
  }

  const moveThroughCells = (event: KeyboardEvent, cell: HTMLTableCellElement) => {
    const row = rows.place.current;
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
      const from = right === 0 ? (column.current ?? 0) : right < 0 ? start : start + cell.colSpan - 1;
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
    ...rows.handlers,
    // Heard before the row, which is chosen by the click.
    onClickCapture,
    onFocus: (event: FocusEvent<HTMLElement>) => {
      const cell = event.target.closest<HTMLTableCellElement>('tr[data-i] > td');
      if (cell) column.current = columnOf(cell, column.current);
      if (cell && event.target !== stopOfCell(cell)) isInside.current = true;
      isTypedInto.current = false;
      rows.handlers.onFocus(event);
    },
    onInput: ({ target }: FormEvent) => {
      isTypedInto.current = isTextOfCell(target as Element);
    },
    // Heard before the field, which else would answer it for itself.
    onKeyDownCapture: (event: KeyboardEvent) => {
      const field = event.target as HTMLElement;
      if (event.key !== 'Enter' || event.nativeEvent.isComposing) return;
      if (!isTextOfCell(field) && !(isFromCell.current && field.matches('select'))) return;
      const next = rows.place.current + (event.shiftKey ? -1 : 1);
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
      // Without rows, the browser scrolls the head.
      if (cell && count > 0 && !event.defaultPrevented) moveThroughCells(event, cell);
    },
    onMouseDown: () => {
      isFromCell.current = false;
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

/** Gives the focus of a list's row to its control, if it has one. */
function makeListStop(row: HTMLElement, drawn: readonly HTMLElement[], isChosen: boolean) {
  const stopOf = (one: HTMLElement) => one.querySelector<HTMLElement>(controls) ?? one;
  const stop = stopOf(row);
  for (const one of drawn.flatMap((row) => [row, stopOf(row)])) {
    one.tabIndex = one === stop ? 0 : -1;
    // A dialog that comes back from another page goes on where it was left.
    one.toggleAttribute('data-autofocus', isChosen && one === stop);
  }
  return stop;
}

/** What has the focus for a cell: its one button or box to tick, as these leave it the arrows. */
function stopOfCell(cell: HTMLTableCellElement): HTMLElement {
  const [first, ...others] = cell.querySelectorAll<HTMLElement>(controls);
  const isPressed = first?.matches(':is(button, a, [type="checkbox"], [type="radio"]):not(:disabled, [aria-haspopup])');
  return isPressed && others.length === 0 ? first : cell;
}

function cellAt(row: HTMLTableRowElement, column = firstColumn(row)): HTMLTableCellElement {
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

/** Without rows, there can still be more columns than are in view. */
function headToScroll(table: HTMLTableElement): HTMLElement | undefined {
  const { scrollWidth, clientWidth } = table.parentElement!;
  return scrollWidth > clientWidth ? table.tHead?.rows[0].cells[0] : undefined;
}

function widthOf(cells: Iterable<HTMLTableCellElement>): number {
  return [...cells].reduce((width, { colSpan }) => width + colSpan, 0);
}
