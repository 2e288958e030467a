import { useLayoutEffect, useRef } from 'react';
import type { MspSheetRow } from '../../core/tasks/sheet/records';
import { mspUiStore } from '../../state/msp-ui-store';
import { projectStore } from '../../state/project-store';
import { isSelected, isSheetSelecting, selectRows } from './sheet-selection';
import { sheetStore } from './sheet-store';
import { taskCursor } from './task-cursor';

/** Keeps the sheet and the selection, which is that of all layouts, together: keys and commands mean the same rows. */
export function useCommonSelection(rows: readonly MspSheetRow[]): void {
  useLayoutEffect(followSelection, []);
  useShownSelection(rows);
}

/** Has the active cell go with a selection that was made elsewhere, such as that of a task which has just been added. */
function followSelection(): () => void {
  const follow = (id: string | null | undefined, isNew: boolean) => {
    if (isSheetSelecting() || sheetStore.getState().editing) return;
    const position = taskCursor.positionOf(id);
    if (position !== undefined) taskCursor.activate(position, isNew ? 'name' : undefined);
  };
  const stopTasks = projectStore.subscribe((now, before) => {
    if (now.selectedActivities === before.selectedActivities) return;
    const row = taskCursor.row();
    if (!row || !isSelected(row)) follow(now.selectedActivity, now.schedule !== before.schedule);
  });
  // A summary task is only selected elsewhere when it is new.
  const stopSummaries = mspUiStore.subscribe(({ selWbs }, before) => {
    if (selWbs !== before.selWbs) follow(selWbs.values().next().value, true);
  });
  return () => {
    stopTasks();
    stopSummaries();
  };
}

/**
 * Leads to the first task that a search finds, unless a selected one is among them. What else becomes hidden does not stay
 * selected: commands must not mean what nobody sees.
 */
function useShownSelection(rows: readonly MspSheetRow[]): void {
  const { schedule, ganttFilter } = projectStore.getState();
  const text = ganttFilter.text.trim();
  const before = useRef({ schedule: null as typeof schedule, text });
  // biome-ignore lint/correctness/useExhaustiveDependencies: the rows decide what is shown
  useLayoutEffect(() => {
    const isOtherSearch = text !== '' && text !== before.current.text;
    // Neither an edit nor the way from another layout takes anything out of the selection.
    const isEdited = schedule !== before.current.schedule;
    before.current = { schedule, text };
    if (isEdited) return;
    const shown = rows.filter(isSelected);
    const found = rows.findIndex(({ kind }) => kind === 'task');
    if (isOtherSearch && found >= 0 && !shown.some(({ kind }) => kind === 'task')) return taskCursor.moveToRow(found);
    const { selectedActivity, selectedActivities } = projectStore.getState();
    const count = selectedActivities.size + mspUiStore.getState().selWbs.size;
    // A task may stand in several groups.
    if (new Set(shown.map(({ kind, id }) => kind + id)).size === count) return;
    selectRows(
      shown,
      shown.find(({ id }) => id === selectedActivity),
    );
  }, [rows]);
}
