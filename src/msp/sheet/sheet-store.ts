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

/** Columns as wide as they were dragged, or as the size of the texts asks, with room for their numbers. */
export function drawnColumns(
  columns: readonly MspColumn[],
  { widths, fontSize, numberWidth }: ColumnRoom,
): MspColumn[] {
  const growth = Math.max(1, (fontSize ?? defaultFontSize) / defaultFontSize);
  return columns.map((column) => {
    const usual = Math.max(column.width, numberWidth?.(column) ?? 0);
    return { ...column, width: widths.get(column.key) ?? Math.round(usual * growth) };
  });
}

interface ColumnRoom {
  widths: SheetState['widths'];
  fontSize: number | undefined;
  /** In which width the longest number of a column has room; 0 for columns of texts. */
  numberWidth?: (column: MspColumn) => number;
}
