import type { MouseEvent } from 'react';
import type { MspSheetContext, MspSheetRow } from '../../core/tasks/sheet/records';
import { mspUiStore } from '../../state/msp-ui-store';
import { projectStore } from '../../state/project-store';

/** In pixels. */
export const sheetRowHeight = 21;
export const sheetHeaderHeight = 40;

/** Positions below the last row that take the names of new tasks. There are more while the window has room. */
export const blankRowsAfterLast = 12;

/** The part of the sheet that is drawn, for both of its panes. A position is the place of a row, or a blank one below. */
export interface SheetView {
  context: MspSheetContext;
  rows: readonly MspSheetRow[];
  /** How many positions there are. */
  count: number;
  /** Those to draw. */
  first: number;
  end: number;
  actions: SheetActions;
}

/** What a pointer does to a row in either pane. They stay the same while the sheet is shown. */
export interface SheetActions {
  /**
   * Selects the row, with Shift and Ctrl as their keys are held, and makes a cell of it the active one: that of a column,
   * or the one below or above the last. A text that cannot be taken keeps its editor, and all else as it is.
   */
  press: (event: MouseEvent, position: number, column?: string) => void;
  showMenu: (event: MouseEvent, position: number) => void;
}

/** Where a position begins, counted from the top of the first. */
export function positionTop(position: number): number {
  return position * sheetRowHeight;
}

/** Whether a row is selected. Each reads it for itself, so that a key press draws two rows and not all. */
export function useIsSelected(row: Pick<MspSheetRow, 'kind' | 'id'> | undefined): boolean {
  const isTask = projectStore.useValue(
    ({ selectedActivities, selectedActivity }) =>
      row?.kind === 'task' && (selectedActivities.has(row.id!) || selectedActivity === row.id),
  );
  const isSummary = mspUiStore.useValue(({ selWbs }) => row?.kind === 'wbs' && selWbs.has(row.id!));
  return isTask || isSummary;
}
