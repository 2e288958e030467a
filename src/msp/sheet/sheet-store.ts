import type { MspColumn } from '../../core/tasks/sheet/records';
import { defaultFontSize } from '../../state/msp-settings';
import { createStore } from '../../ui/create-store';
import type { SheetPlace } from './sheet-places';
import { blankRowsAfterLast } from './sheet-view';

/** The cell that keys act on. */
interface ActiveCell {
  place: SheetPlace;
  /** The key of its column. */
  column: string;
  /** A command has taken what was typed into it, so Enter goes on from there, as it would have from the editor. */
  isTaken?: true;
}

/** How the editor of the active cell was opened. */
export interface CellEdit {
  /** The character that opened it, which begins a new text. */
  begun?: string;
  /** Typing goes on at the end of the text, in place of replacing it. */
  caret?: 'end';
}

interface SheetState {
  active: ActiveCell | null;
  editing: CellEdit | null;
  /** How many there are below the last row. */
  blankRows: number;
  /** The position above which dragged rows would be put. */
  dropAt: number | null;
  /** Where a range of selected rows begins. */
  anchor: SheetPlace | null;
  /** The widths that columns were dragged to, by their keys. */
  widths: ReadonlyMap<string, number>;
  /** The list of columns that can be added is open. */
  isAddingColumn: boolean;
}

/** What the task sheet shows beside its rows, for as long as it is drawn. */
export const sheetStore = createStore<SheetState>(() => ({
  active: null,
  editing: null,
  blankRows: blankRowsAfterLast,
  dropAt: null,
  anchor: null,
  widths: new Map(),
  isAddingColumn: false,
}));

/** Columns as wide as they were dragged, or as the size of the texts asks. The task IDs have room for so many digits. */
export function drawnColumns(
  columns: readonly MspColumn[],
  { widths, fontSize, digits = 0 }: { widths: SheetState['widths']; fontSize: number | undefined; digits?: number },
): MspColumn[] {
  const growth = Math.max(1, (fontSize ?? defaultFontSize) / defaultFontSize);
  return columns.map((column) => {
    const usual = column.key === 'id' ? Math.max(column.width, 10 + 9 * digits) : column.width;
    return { ...column, width: widths.get(column.key) ?? Math.round(usual * growth) };
  });
}
