import type { MouseEvent } from 'react';
import { projectStore } from '../../state/project-store';
import { tableRows } from '../../state/table-rows';
import { afterMove, afterPress, type RowSelection, type SelectableRows } from '../../ui/rows/row-selection';

export interface TableSelection {
  press: (event: MouseEvent, activityId: string) => void;
  /** Moves the focus some rows down, or up. */
  move: (steps: number, extend: boolean) => void;
}

/** Selects activities by their rows. The selection is the project's, but each table has an anchor of its own. */
export function tableSelection(): TableSelection {
  let anchor: string | null = null;
  const change = (next: (before: RowSelection, rows: SelectableRows) => RowSelection) => {
    const { selectedActivities, selectedActivity, setActivitySelection } = projectStore.getState();
    const after = next({ ids: selectedActivities, focus: selectedActivity, anchor }, activityRows());
    anchor = after.anchor;
    setActivitySelection(after.ids, after.focus);
  };
  return {
    press: ({ button, shiftKey, ctrlKey, metaKey }, id) => {
      if (button === 1) return;
      const press = { range: shiftKey, add: ctrlKey || metaKey, menu: button === 2 };
      change((before, rows) => afterPress(before, rows, id, press));
    },
    // From a focus in a closed band, the way begins at that band.
    move: (steps, extend) =>
      change((before, rows) => afterMove(before, { ...rows, placeOf: tableRows().rowOrBandOf }, steps, extend)),
  };
}

function activityRows(): SelectableRows {
  const { rows, rowOf } = tableRows();
  return {
    count: rows.length,
    idAt: (place) => (rows[place].kind === 'activity' ? rows[place].id : undefined),
    placeOf: rowOf,
  };
}
