import { areRowsHeldAt } from './row-drag';
import { showRowMenu } from './sheet-menus';
import { selectAt } from './sheet-selection';
import { sheetStore } from './sheet-store';
import type { SheetActions } from './sheet-view';
import { taskCursor } from './task-cursor';

/** How the rows of both panes answer a pointer. `backToSheet` takes the focus, which ends what is being typed. */
export function sheetActions(backToSheet: () => void): SheetActions {
  return {
    press: (event, position, column) => {
      const { button, shiftKey, ctrlKey, metaKey } = event;
      // What is still being typed may sort the pressed row elsewhere.
      const place = taskCursor.placeAt(position);
      if (sheetStore.getState().editing) backToSheet();
      if (sheetStore.getState().editing) return event.preventDefault();
      const pressed = taskCursor.positionOf(place);
      if (pressed === undefined) return;
      // The menu of the other button may be meant for all selected rows; blank ones have none.
      const isHeld = column === 'id' && !shiftKey && !ctrlKey && !metaKey && areRowsHeldAt(pressed);
      const selects = button === 0 ? !isHeld : typeof place === 'number';
      if (selects) selectAt(pressed, { range: shiftKey, add: ctrlKey || metaKey });
      taskCursor.activate(pressed, column);
    },
    showMenu: (event, position) => {
      event.preventDefault();
      if (!sheetStore.getState().editing) showRowMenu({ x: event.clientX, y: event.clientY }, position);
    },
  };
}
