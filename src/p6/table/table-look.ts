import { clamp } from '../../basics/numbers';
import type { ColumnDef } from '../../core/fields/column';
import { p6BandStyles } from '../../core/layouts/band-styles';
import type { BandStyle, P6Layout } from '../../core/layouts/layout';
import { type ShownColumn, shownColumns, totalWidth } from '../../core/layouts/layout-columns';
import type { AppConfig } from '../../state/app-config';

/** By how much the table is drawn wider than its layout says, so that a larger text size cuts off no date. */
export function tableScale({ fontSize }: AppConfig): number {
  // The table's text is a pixel smaller than the window's, and a layout's widths are meant for 12 pixels.
  return Math.max(1, (fontSize - 1) / 12);
}

/** Tells how wide the column at a place must be to show all its texts in whole, in pixels. */
export type NeededWidth = (column: ColumnDef, place: number) => number;

/** What decides how wide columns are drawn, beside the layout. */
interface ColumnRoom {
  /** Of the text. */
  scale: number;
  neededWidth: NeededWidth;
  /** What they can take together, in pixels, before names and lists are cut. Beside a chart, these stay as they are. */
  room: number;
}

/**
 * The columns of a layout as wide as they are drawn. Those without a width of their own grow with their texts, but a single
 * long text must not take the room of all others.
 */
export function drawnColumns(
  columns: P6Layout['columns'],
  known: ReadonlyMap<string, ColumnDef>,
  { scale, neededWidth, room }: ColumnRoom,
): ShownColumn[] {
  const fitted = shownColumns(columns, known).map((column, place) => {
    const width = Math.round(column.width * scale);
    const mostWidth = width * (column.id === 'code' ? 3 : 2);
    return {
      ...column,
      width: isReadFromBeginning(column) ? width : clamp(neededWidth(column, place), width, mostWidth),
    };
  });
  // Whatever width the layout gives to some, so that no column moves while another one is sized.
  let spare = room - totalWidth(fitted);
  return fitted.map((column, place) => {
    if (column.ownWidth !== undefined) return { ...column, width: Math.round(column.ownWidth * scale) };
    if (spare <= 0 || !isReadFromBeginning(column)) return column;
    const growth = clamp(neededWidth(column, place) - column.width, 0, Math.min(column.width, spare));
    spare -= growth;
    return { ...column, width: column.width + growth };
  });
}

/** Names and lists tell something without their ends; IDs, dates and figures do not. */
const isReadFromBeginning = ({ id }: ColumnDef) => namesAndLists.has(id);
const namesAndLists = new Set(['name', 'notes', 'preds', 'succs', 'resources']);

/** The colours of the bands; null leaves them to the style sheet, as the modern look does. */
export function drawnBandStyles({ groupOptions }: P6Layout, look: string): readonly BandStyle[] | null {
  return groupOptions?.bandStyles ?? (look === 'modern' ? null : p6BandStyles);
}
