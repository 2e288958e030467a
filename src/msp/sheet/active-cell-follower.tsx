import { type RefObject, useLayoutEffect, useRef } from 'react';
import { findActivity } from '../../core/schedule/lookups';
import type { MspSheetRow } from '../../core/tasks/sheet/records';
import { mspUiStore } from '../../state/msp-ui-store';
import { projectStore } from '../../state/project-store';
import { activate } from './active-cell';
import { placeAt, positionOf, positionOfRecord, rowAt } from './sheet-places';
import { activeCellId } from './sheet-row';
import { isSelected, isSheetSelecting } from './sheet-selection';
import { sheetStore } from './sheet-store';
import type { SheetViewport } from './sheet-viewport';

interface ActiveCellFollowerProps {
  root: RefObject<HTMLElement | null>;
  sheet: RefObject<HTMLElement | null>;
  viewport: SheetViewport;
  rows: readonly MspSheetRow[];
}

/**
 * Brings the active cell into view whenever it is another, names it to assistive technology, and keeps one where there
 * was one when its row goes. This draws nothing; it is a component so that the sheet is not drawn again for another cell.
 */
export function ActiveCellFollower({ root, sheet, viewport, rows }: ActiveCellFollowerProps) {
  useLayoutEffect(followSelection, []);
  useLayoutEffect(keepActiveTask, []);
  useWayBackToSelection(rows);
  const active = sheetStore.useValue((state) => state.active);
  const last = useRef({ active, position: 0 });
  // biome-ignore lint/correctness/useExhaustiveDependencies: the rows decide where the cell lies
  useLayoutEffect(() => {
    if (!active) return sheet.current!.removeAttribute('aria-activedescendant');
    const before = last.current;
    const position = positionOf(active.place);
    if (position === undefined) {
      return sheetStore.setState({ active: { ...active, place: placeAt(before.position) }, editing: null });
    }
    last.current = { active, position };
    sheet.current!.setAttribute('aria-activedescendant', activeCellId(position, active.column));
    const hasMoved = active !== before.active || position !== before.position;
    // A cell that is being pressed must stay under the pointer, for the second click.
    if (hasMoved && !root.current?.matches(':active')) viewport.showActiveCell();
  }, [active, rows, root, sheet, viewport]);
  return null;
}

/** Has the active cell go with a selection that was made elsewhere, such as that of a task which has just been added. */
function followSelection(): () => void {
  const follow = (kind: 'task' | 'wbs', id: string | null | undefined, isNew: boolean) => {
    if (id == null || isSheetSelecting() || sheetStore.getState().editing) return;
    const position = positionOfRecord(kind, id);
    if (position !== undefined) activate(position, isNew ? 'name' : undefined);
  };
  const stopTasks = projectStore.subscribe((now, before) => {
    if (now.selectedActivities === before.selectedActivities) return;
    const { active } = sheetStore.getState();
    const row = active && rowAt(active.place);
    if (!row || !isSelected(row)) follow('task', now.selectedActivity, now.schedule !== before.schedule);
  });
  // A summary task is only selected elsewhere when it is new.
  const stopSummaries = mspUiStore.subscribe(({ selWbs }, before) => {
    if (selWbs !== before.selWbs) follow('wbs', selWbs.values().next().value, true);
  });
  return () => {
    stopTasks();
    stopSummaries();
  };
}

/**
 * Has the active cell go back to what is selected when that is shown again, such as after a search: keys and commands would
 * mean different rows.
 */
function useWayBackToSelection(rows: readonly MspSheetRow[]): void {
  const task = projectStore.useValue((state) => state.selectedActivity);
  const summary = mspUiStore.useValue(({ selWbs }) => selWbs.values().next().value);
  const hidden = useRef<string>(undefined);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the rows decide what is shown
  useLayoutEffect(() => {
    const id = task ?? summary;
    const position = id === undefined ? undefined : positionOfRecord(task === null ? 'wbs' : 'task', id);
    const isBack = position !== undefined && hidden.current === id;
    hidden.current = position === undefined ? id : undefined;
    if (isBack && !sheetStore.getState().editing) activate(position);
  }, [rows, task, summary]);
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
    if (positionOf(active.place) === undefined && findActivity(schedule.activities, active.place)) keep(active.place);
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
