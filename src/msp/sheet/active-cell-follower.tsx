import { type RefObject, useLayoutEffect, useRef } from 'react';
import { findActivity } from '../../core/schedule/lookups';
import { recordOfRow } from '../../core/tasks/sheet/columns';
import type { MspColumn, MspSheetRow } from '../../core/tasks/sheet/records';
import { mspUiStore } from '../../state/msp-ui-store';
import { projectStore } from '../../state/project-store';
import { selectedRowsInRowOrder } from '../../state/task-selection';
import { sheetContext } from '../../state/task-sheet';
import { takeFreeFocus } from '../../ui/focus';
import type { SheetPlace } from './cell-cursor';
import { useCommonSelection } from './common-selection';
import { activeCellId } from './sheet-row';
import { sheetStore } from './sheet-store';
import type { SheetViewport } from './sheet-viewport';
import { taskCursor } from './task-cursor';

interface ActiveCellFollowerProps {
  root: RefObject<HTMLElement | null>;
  sheet: RefObject<HTMLElement | null>;
  viewport: SheetViewport;
  rows: readonly MspSheetRow[];
  columns: readonly MspColumn[];
}

/**
 * Brings the active cell into view whenever it is another, names it to assistive technology, and leads it to the next row
 * when its own goes; when that comes back, the cell does too. This draws nothing; it is a component so that the sheet is
 * not drawn again for another cell.
 */
export function ActiveCellFollower({ root, sheet, viewport, rows, columns }: ActiveCellFollowerProps) {
  useCommonSelection(rows);
  useLayoutEffect(keepActiveTask, []);
  useEndOfLostEdit(sheet, rows, columns);
  const active = sheetStore.useValue((state) => state.active);
  const last = useRef({ active, position: 0, rows });
  /** Where the active cell was while its row was shown, and where it waits for that. */
  const away = useRef<{ from: SheetPlace; waiting: typeof active }>(null);
  useLayoutEffect(() => {
    if (!active) return sheet.current!.removeAttribute('aria-activedescendant');
    const before = last.current;
    const home = away.current?.waiting === active ? away.current.from : active.place;
    const position = taskCursor.positionOf(active.place);
    const back = home === active.place ? undefined : taskCursor.positionOf(home);
    if (back !== undefined) {
      away.current = null;
      return taskCursor.moveToRow(back);
    }
    if (position === undefined) {
      // A search has just led it to what it found.
      if (active !== sheetStore.getState().active) return;
      const above = positionAbove(rows, before.rows[before.position]);
      const next = above ?? positionOfNext(before);
      // What is inserted or deleted next is meant for this row.
      if (selectedRowsInRowOrder().length === 0) taskCursor.moveToRow(next);
      else taskCursor.activate(next);
      away.current = { from: above === undefined ? active.place : home, waiting: sheetStore.getState().active };
      return;
    }
    last.current = { active, position, rows };
    sheet.current!.setAttribute('aria-activedescendant', activeCellId(position, active.column));
    const hasMoved = active !== before.active || position !== before.position;
    // A cell that is being pressed must stay under the pointer, for the second click.
    if (hasMoved && !root.current?.matches(':active')) viewport.showActiveCell();
  }, [active, rows, root, sheet, viewport]);
  return null;
}

/** A text that could not be taken goes with its row or column. The sheet then has the keys again. */
function useEndOfLostEdit(sheet: RefObject<HTMLElement | null>, rows: unknown, columns: unknown): void {
  // biome-ignore lint/correctness/useExhaustiveDependencies: rows and columns decide whether the editor is drawn
  useLayoutEffect(() => {
    const pane = sheet.current!;
    if (!sheetStore.getState().editing || pane.querySelector('.cell-edit')) return;
    sheetStore.setState({ editing: null });
    takeFreeFocus(pane);
  }, [sheet, rows, columns]);
}

/** Where the row above a hidden one is, such as the closed summary task over it; none for what is no longer there. */
function positionAbove(rows: readonly MspSheetRow[], hidden: MspSheetRow | undefined): number | undefined {
  const numberOf = (row: MspSheetRow) => {
    const record = recordOfRow(row);
    return record ? sheetContext()!.rowNo(record) : undefined;
  };
  const number = hidden && numberOf(hidden);
  if (number === undefined) return undefined;
  return Math.max(
    0,
    rows.findLastIndex((row) => (numberOf(row) ?? Infinity) < number),
  );
}

/** Where the row is that has followed one which is gone, and those that went with it. */
function positionOfNext({ rows, position }: { rows: readonly MspSheetRow[]; position: number }): number {
  for (let place = position - 1; place >= 0; place--) {
    const above = rows[place] && taskCursor.positionOf(rows[place].key);
    if (above !== undefined) return above + 1;
  }
  return 0;
}

/**
 * Keeps the task with the active cell in the sheet. An edit or a scheduling run may have it fail the filter, and the keys
 * that follow would land in another row.
 */
function keepActiveTask(): () => void {
  const keep = (keptTask: string | null) => {
    if (mspUiStore.getState().keptTask !== keptTask) mspUiStore.setState({ keptTask });
  };
  const stopProject = projectStore.subscribe(({ schedule }, before) => {
    const { active } = sheetStore.getState();
    if (!schedule || schedule === before.schedule || typeof active?.place !== 'string') return;
    if (taskCursor.positionOf(active.place) === undefined && findActivity(schedule.activities, active.place))
      keep(active.place);
  });
  const stopSheet = sheetStore.subscribe(
    ({ active }, before) => void (active?.place !== before.active?.place && keep(null)),
  );
  return () => {
    stopProject();
    stopSheet();
    keep(null);
  };
}
