import type { MouseEvent, RefObject, UIEvent } from 'react';
import type { ColumnContext } from '../../core/fields/column';
import type { BandStyle } from '../../core/layouts/layout';
import type { ShownColumn } from '../../core/layouts/layout-columns';
import type { Schedule } from '../../core/schedule/schedule';
import type { TableRows } from '../../state/table-rows';

export const activityTableHeaderHeight = 36;

/** What the table and the chart beside it share: the rows, which of them are drawn, and how they answer the mouse. */
export interface RowView extends TableRows {
  schedule: Schedule;
  rowHeight: number;
  /** The first row to draw, and the one after the last. */
  first: number;
  end: number;
  /** Null leaves the colours of the bands to the style sheet. */
  bandStyles: readonly BandStyle[] | null;
  actions: RowActions;
}

/** The same for as long as the table is shown, so that rows need not be drawn again for them. */
export interface RowActions {
  /** For a press on the row of an activity, and for a click that came without one. */
  select: (event: MouseEvent, activityId: string) => void;
  showMenu: (event: MouseEvent, activityId: string) => void;
}

export interface PaneProps {
  view: RowView;
  /** The element that scrolls. */
  pane: RefObject<HTMLDivElement | null>;
  /** Keeps the other pane at the same height. */
  onScroll: (event: UIEvent<HTMLElement>) => void;
}

/** What all rows of the table pane are drawn with. It stays the same while they scroll. */
export interface RowLook extends Pick<RowView, 'rowHeight' | 'bandStyles' | 'actions'> {
  columns: readonly ShownColumn[];
  context: ColumnContext;
  /** Gives the keys back to the table after an edit. */
  backToTable: () => void;
}

/** The id of the element that is the row of an activity. */
export function rowElementId(activityId: string): string {
  return `p6t-row-${activityId}`;
}
