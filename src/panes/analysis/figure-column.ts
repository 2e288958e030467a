import type { ReactNode } from 'react';
import type { GridColumn } from '../../ui/controls/grid';

/** A column of figures. It is wide enough for most amounts, so that it keeps its width while rows are scrolled. */
export function figure<Row>(head: string, cell: (row: Row) => ReactNode, width = 62): GridColumn<Row> {
  return { head, width, align: 'right', cell };
}
