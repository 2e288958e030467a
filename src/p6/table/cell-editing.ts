import { type RefObject, useLayoutEffect } from 'react';
import type { ColumnDef } from '../../core/fields/column';
import { p6UiStore } from '../../state/p6-ui-store';
import { projectStore } from '../../state/project-store';
import { type TableRows, visibleColumns } from '../../state/table-rows';
import { takeFreeFocus } from '../../ui/focus';

/** Opens the editor of a cell, if the table shows its column and values can be typed there. */
export function startEditing(id: string, field: string): void {
  if (visibleColumns().some((column) => column.id === field && column.set)) {
    p6UiStore.getState().setEditing({ id, field });
  }
}

/** Goes on from a cell to the next editable one of its row, or to the one before, if there is any. */
export function editNeighbour(id: string, field: string, way: -1 | 1): void {
  const editable = visibleColumns().filter((column) => column.set);
  const next = editable[editable.findIndex((column) => column.id === field) + way];
  if (!next) return;
  p6UiStore.getState().setFocusField(next.id);
  startEditing(id, next.id);
}

export function stopEditing(): void {
  p6UiStore.getState().setEditing(null);
}

/** Ends an edit whose cell is gone, with its row, column, table or project, so that it does not come back later. */
export function useEditingOnlyOf(
  rowOf: TableRows['rowOf'],
  columns: readonly ColumnDef[],
  table: RefObject<HTMLElement | null>,
): void {
  const isGone = p6UiStore.useValue(
    ({ editing }) =>
      editing !== null && (rowOf(editing.id) === undefined || !columns.some(({ id }) => id === editing.field)),
  );
  useLayoutEffect(() => {
    if (!isGone) return;
    stopEditing();
    takeFreeFocus(table.current);
  }, [isGone, table]);

  useLayoutEffect(() => {
    const stopListening = projectStore.subscribe((now, before) => now.opened !== before.opened && stopEditing());
    return () => {
      stopListening();
      stopEditing();
    };
  }, []);
}
