import { clamp } from '../../basics/numbers';
import type { ColumnDef } from '../../core/fields/column';
import { p6BandStyles } from '../../core/layouts/band-styles';
import type { BandStyle, P6Layout } from '../../core/layouts/layout';
import { type ShownColumn, shownColumns } from '../../core/layouts/layout-columns';
import type { AppConfig } from '../../state/app-config';
import type { NeededWidth } from './needed-widths';

/** By how much the table is drawn wider than its layout says, so that a larger text size cuts off no date. */
export function tableScale({ fontSize }: AppConfig): number {
  // The table's text is a pixel smaller than the window's, and a layout's widths are meant for 12 pixels.
  return Math.max(1, (fontSize - 1) / 12);
}

/** What decides how wide columns are drawn, beside the layout. */
interface ColumnRoom {
  /** Of the text. */
  scale: number;
  neededWidth: NeededWidth;
  /** They stand beside a chart. */
  hasChart: boolean;
}

/**
 * The columns of a layout as wide as they are drawn. Those without a width of their own grow with their texts, but a single
 * long text must not take the room of all others.
 */
export function drawnColumns(
  columns: P6Layout['columns'],
  known: ReadonlyMap<string, ColumnDef>,
  { scale, neededWidth, hasChart }: ColumnRoom,
): ShownColumn[] {
  return shownColumns(columns, known).map((column, place) => {
    const width = Math.round(column.width * scale);
    const most = width * (column.hasOwnWidth ? 1 : mostGrowth(column, hasChart));
    return { ...column, width: most > width ? clamp(neededWidth(column, place), width, most) : width };
  });
}

/** An ID is of no use without its end. A name is read from its beginning: beside a chart, dates need the room more. */
function mostGrowth({ id }: ColumnDef, hasChart: boolean): number {
  if (id === 'code') return 3;
  return id === 'name' && hasChart ? 1 : 2;
}

/** The colours of the bands; null leaves them to the style sheet, as the modern look does. */
export function drawnBandStyles({ groupOptions }: P6Layout, look: string): readonly BandStyle[] | null {
  return groupOptions?.bandStyles ?? (look === 'modern' ? null : p6BandStyles);
}
