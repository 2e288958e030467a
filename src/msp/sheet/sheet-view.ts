import type { MouseEvent } from 'react';
import type { MspSheetContext, MspSheetRow } from '../../core/tasks/sheet/records';

/** In pixels. */
export const sheetRowHeight = 21;
export const sheetHeaderHeight = 40;

/** Positions below the last row that take the names of new tasks. */
export const blankRowsAfterLast = 12;

/** The part of the sheet that is drawn, for both of its panes. A position is the place of a row, or a blank one below. */
export interface SheetView {
  context: MspSheetContext;
  rows: readonly MspSheetRow[];
  /** The positions to draw. */
  first: number;
  end: number;
  actions: SheetActions;
}

/** What a pointer does to a row in either pane. They stay the same while the sheet is shown. */
export interface SheetActions {
  /** Selects the row, with Shift and Ctrl as their keys are held. */
  press: (event: Pick<MouseEvent, 'button' | 'shiftKey' | 'ctrlKey' | 'metaKey'>, position: number) => void;
  showMenu: (event: MouseEvent, position: number) => void;
}

/** Where a position begins, counted from the top of the first. */
export function positionTop(position: number): number {
  return position * sheetRowHeight;
}
