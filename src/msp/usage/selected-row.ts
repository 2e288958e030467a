import { useRef, useState } from 'react';
import { placeFinder } from '../../core/schedule/lookups';
import { taskOfRow, type UsageRow } from '../../core/tasks/usage/usage-rows';
import { projectStore } from '../../state/project-store';
import { placeAfterMove } from '../../ui/rows/row-selection';

/** The kind of rows that show which task is selected. */
export type SelectableKind = 'task' | 'assignment';

interface SelectedRow {
  /** None when the selected task has no row. */
  place: () => number | undefined;
  /** Selects the task that a row is about, if there is one. */
  press: (place: number) => void;
  /** Selects a task some rows further down, or up, and gives its place. From nowhere, the way begins at a given row. */
  move: (steps: number, from: number) => number | undefined;
}

/** The row of the selected task. Of one with several rows, it is the one that was pressed last, or else any. */
export function useSelectedRow(rows: readonly UsageRow[], kind: SelectableKind): SelectedRow {
  const [placeOfTask] = useState(() =>
    placeFinder<UsageRow>((row) => (row.kind === kind ? (taskOfRow(row) ?? null) : null)),
  );
  const last = useRef(-1);
  const select = (place: number) => {
    last.current = place;
    projectStore.getState().selectActivity(taskOfRow(rows[place])!);
  };
  const placeOfSelected = () => {
    const { selectedActivity } = projectStore.getState();
    if (selectedActivity === null) return undefined;
    const row = rows[last.current];
    const isLast = row?.kind === kind && taskOfRow(row) === selectedActivity;
    return isLast ? last.current : placeOfTask(rows, selectedActivity);
  };
  return {
    place: placeOfSelected,
    press: (place) => {
      if (taskOfRow(rows[place]) === undefined) return;
      let own = place;
      while (rows[own].kind !== kind) own--;
      select(own);
    },
    move: (steps, from) => {
      const isSelectable = (place: number) => rows[place].kind === kind;
      const next = placeAfterMove(rows.length, placeOfSelected() ?? from, steps, isSelectable);
      if (next !== undefined) select(next);
      return next;
    },
  };
}
