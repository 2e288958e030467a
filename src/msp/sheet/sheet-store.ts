import type { MspColumn } from '../../core/tasks/sheet/records';
import { defaultFontSize } from '../../state/msp-settings';
import { createStore } from '../../ui/create-store';
import type { CursorState } from './cell-cursor';
import { blankRowsAfterLast } from './sheet-view';

interface SheetState extends CursorState {
  /** How many there are below the last row. */
  blankRows: number;
  /** The position above which dragged rows would be put. */
  dropAt: number | null;
  /** The key of the row where a range of selected ones begins. */
  anchor: string | null;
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
