import type { ColumnDef } from '../../core/fields/column';
import { p6BandStyles } from '../../core/layouts/band-styles';
import type { BandStyle, P6Layout } from '../../core/layouts/layout';
import { type ShownColumn, shownColumns } from '../../core/layouts/layout-columns';
import type { AppConfig } from '../../state/app-config';

/** By how much the table is drawn wider than its layout says, so that a larger text size cuts off no date. */
export function tableScale({ fontSize }: AppConfig): number {
  // The table's text is a pixel smaller than the window's, and a layout's widths are meant for 12 pixels.
  return Math.max(1, (fontSize - 1) / 12);
}

/** The columns of a layout as wide as they are drawn. */
export function drawnColumns(
  columns: P6Layout['columns'],
  known: ReadonlyMap<string, ColumnDef>,
  scale: number,
  moneySigns: number,
): ShownColumn[] {
  return shownColumns(columns, known, moneySigns).map((column) => ({
    ...column,
    width: Math.round(column.width * scale),
  }));
}

/** The colours of the bands; null leaves them to the style sheet, as the modern look does. */
export function drawnBandStyles({ groupOptions }: P6Layout, look: string): readonly BandStyle[] | null {
  return groupOptions?.bandStyles ?? (look === 'modern' ? null : p6BandStyles);
}
