import { clamp } from '../../basics/numbers';
import { placeFinder } from '../../core/schedule/lookups';
import { projectStore } from '../../state/project-store';
import type { createStore } from '../../ui/create-store';

/**
 * A position that stays with its record, wherever an edit or a scheduling run sorts that: the key of a row or, for a blank
 * one, its number below the last row.
 */
export type SheetPlace = string | number;

/** How the editor of the active cell was opened. */
export interface CellEdit {
  /** The character that opened it, which begins a new text. */
  begun?: string;
  /** Typing goes on at the end of the text, in place of replacing it. */
  caret?: 'end';
}

export interface CursorState {
  /**
   * The cell that keys act on, with the key of its column. Once a command has taken what was typed into it, Enter goes on
   * from there, as it would have from the editor.
   */
  active: { place: SheetPlace; column: string; isTaken?: true } | null;
  editing: CellEdit | null;
}

interface CursorSheet<Row, Column> {
  store: ReturnType<typeof createStore<CursorState>>;
  rows: () => readonly Row[];
  keyOf: (row: Row) => string;
  /** How many there are below the last row. They take the names of new records. */
  blankRows: () => number;
  columns: () => readonly Column[];
  /** The key of the selected row. */
  selected: () => string | null;
  /** Selects the row at a position; extending, all rows from the one that was selected first. */
  select: (position: number, extend: boolean) => void;
  isTypable: (row: Row | undefined, column: Column) => boolean;
  /** What the status line says of a text that a row does not take. */
  refusal: (row: Row | undefined) => string;
  /** A new name is always typed in the first blank row. */
  fillsFirstBlankRow?: true;
}

export type CellCursor = ReturnType<typeof cellCursor>;

/** The active cell of a sheet: where it is, where keys take it, and whether it can be typed into. */
export function cellCursor<Row extends object, Column extends { key: string }>(sheet: CursorSheet<Row, Column>) {
  const { store, rows, columns } = sheet;
  const positionOfKey = placeFinder(sheet.keyOf);
  const cursor = {
    /** None when its row is not shown any more. */
    positionOf(place: SheetPlace | null | undefined): number | undefined {
      if (typeof place === 'number') return rows().length + place;
      return place == null ? undefined : positionOfKey(rows(), place);
    },
    /** The place of a position, or of the nearest one that there is. */
    placeAt(position: number): SheetPlace {
      const all = rows();
      const inside = clamp(position, 0, all.length + sheet.blankRows() - 1);
      return inside < all.length ? sheet.keyOf(all[inside]) : inside - all.length;
    },
    selectedPosition(): number | undefined {
      return cursor.positionOf(sheet.selected());
    },
    /** Where the active cell is. */
    position(): number | undefined {
      return cursor.positionOf(store.getState().active?.place);
    },
    /** The same if it is out of view. Assistive technology follows it, so it is drawn there too. */
    positionOutside(first: number, end: number): number | undefined {
      const position = cursor.position();
      return position !== undefined && (position < first || position >= end) ? position : undefined;
    },
    /** The row of the active cell; none for a blank one. */
    row(): Row | undefined {
      return rows()[cursor.position() ?? -1];
    },
    /** The place of its column among those that are shown, or -1. */
    columnPlace(): number {
      return columns().findIndex(({ key }) => key === store.getState().active?.column);
    },
    /** Makes a cell the active one. Without a column, it lies in that of the one before. */
    activate(position: number, column = store.getState().active?.column ?? 'name'): void {
      store.setState({ active: { place: cursor.placeAt(position), column } });
    },
    /** Gives the keyboard a cell to begin with: the name of the selected record, or else of the first row. */
    activateFirst(): void {
      if (!store.getState().active) cursor.activate(cursor.selectedPosition() ?? 0, 'name');
    },
    /** Moves the active cell to another row and selects that. */
    moveToRow(position: number, extend = false): void {
      const inside = cursor.positionOf(cursor.placeAt(position))!;
      sheet.select(inside, extend);
      cursor.activate(inside);
    },
    /** The same for some rows down, or up. Far down is the last row, not the blank ones below it. */
    moveDown(steps: number, extend = false): void {
      cursor.moveToRow(steps === Infinity ? rows().length - 1 : (cursor.position() ?? 0) + steps, extend);
    },
    /** Moves the active cell some columns to the right, or to the left, as far as there are any. */
    moveSideways(steps: number): void {
      const place = cursor.columnPlace();
      // From a column that is not shown any more, the way leads to the first.
      const next = columns()[place < 0 ? 0 : clamp(place + steps, 0, columns().length - 1)];
      if (next) cursor.moveToColumn(next.key);
    },
    moveToColumn(column: string): void {
      const { active } = store.getState();
      if (active) store.setState({ active: { place: active.place, column } });
    },
    isTaken(): boolean {
      return store.getState().active?.isTaken === true;
    },
    /** Opens the editor of the active cell; false where nothing can be typed. */
    startEditing(editing: CellEdit = {}): boolean {
      const position = cursor.position();
      const column: Column | undefined = columns()[cursor.columnPlace()];
      if (position === undefined || !column || !sheet.isTypable(cursor.row(), column)) return false;
      if (sheet.fillsFirstBlankRow && !cursor.row()) cursor.activate(rows().length);
      store.setState({ editing });
      return true;
    },
    /** The same for what is typed: the status line says why it is lost. */
    startTyping(editing: CellEdit): void {
      if (!cursor.startEditing(editing)) projectStore.getState().setStatus(sheet.refusal(cursor.row()));
    },
  };
  return cursor;
}
