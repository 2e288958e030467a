import type { KeyboardEvent } from 'react';
import { flushSync } from 'react-dom';
import { clamp } from '../../basics/numbers';
import { closeFocusBand, openNearestBand } from '../../commands/activities/bands';
import { p6UiStore } from '../../state/p6-ui-store';
import { projectStore } from '../../state/project-store';
import { visibleColumns } from '../../state/table-rows';
import { isField, isMenuKey, rowStepsOfKey } from '../../ui/keys';
import { startEditing } from './cell-editing';
import { showRowMenu } from './table-menus';
import type { TableSelection } from './table-selection';
import type { TableViewport } from './table-viewport';

/** Moves through the table and opens its bands, editor and menu. The keys that it takes reach no other listener. */
export function handleTableKeys(event: KeyboardEvent, selection: TableSelection, viewport: TableViewport): void {
  const { key, shiftKey, altKey, ctrlKey, metaKey, target } = event;
  const { editing, focusField } = p6UiStore.getState();
  const focusRow = projectStore.getState().selectedActivity;
  if (editing || altKey || isField(target)) return;

  const steps = rowStepsOfKey(key, viewport.rowsPerPage());
  if (steps !== undefined) {
    selection.move(steps, shiftKey);
    viewport.showFocusRow();
  } else if (key === 'ArrowLeft' || key === 'ArrowRight') {
    event.stopPropagation();
    // In the chart they are left to the browser, which scrolls it through time.
    if (target !== event.currentTarget) return;
    moveFocusField(key === 'ArrowLeft' ? -1 : 1, viewport);
  } else if (key === 'F2' || key === 'Enter') {
    const field = focusField ?? (key === 'F2' ? 'name' : null);
    if (focusRow !== null && field !== null) startEditing(focusRow, field);
  } else if ((key === '-' || key === '+') && !ctrlKey && !metaKey) {
    // Drawn at once: the panes can only scroll to rows that they have room for.
    flushSync(() => void (key === '+' ? openNearestBand() : closeFocusBand()));
    viewport.showFocusRow();
  } else if (isMenuKey(event)) {
    viewport.showFocusRow();
    if (focusRow !== null) showRowMenu(viewport.belowFocusRow(), focusRow);
  } else if (key !== ' ') return;
  event.preventDefault();
  event.stopPropagation();
}

function moveFocusField(way: -1 | 1, viewport: TableViewport): void {
  const { focusField, setFocusField } = p6UiStore.getState();
  const columns = visibleColumns();
  if (columns.length === 0) return;
  const place = clamp(columns.findIndex(({ id }) => id === focusField) + way, 0, columns.length - 1);
  setFocusField(columns[place].id);
  viewport.showColumn(place);
}
