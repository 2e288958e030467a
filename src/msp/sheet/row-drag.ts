import type { PointerEvent, RefObject } from 'react';
import { clamp } from '../../basics/numbers';
import { moveSelectedRows } from '../../commands/tasks/outline';
import { recordOfRow } from '../../core/tasks/sheet/columns';
import { hasOutlineOrder } from '../../core/tasks/sheet/sheet-rows';
import { sheetRowOptions, sheetRows } from '../../state/task-sheet';
import { useDrag } from '../../ui/drag';
import { isSelected, selectAt } from './sheet-selection';
import { sheetStore } from './sheet-store';
import { positionTop, sheetHeaderHeight, sheetRowHeight } from './sheet-view';

/**
 * Answers a press on the rows: drawn over others, it selects them all. On the task ID of a selected row, it takes the
 * selected rows to another place. Beyond the edge, the sheet scrolls along.
 */
export function useRowDrag(sheet: RefObject<HTMLElement | null>): (press: PointerEvent) => void {
  const startDrag = useDrag();
  return (press) => {
    const { pointerType, shiftKey, ctrlKey, metaKey, target, clientY } = press;
    // Fingers scroll, and within a text that is being typed the mouse selects letters.
    if (pointerType !== 'mouse' || shiftKey || ctrlKey || metaKey || (target as Element).closest('.cell-edit')) return;
    const pane = sheet.current!;
    const pressed = Math.floor(placeUnder(pane, clientY));
    if ((target as Element).closest('.msp-td.id') && areRowsHeldAt(pressed)) {
      let dropAt: number | null = null;
      const showAt = (place: number | null) => {
        dropAt = place;
        sheetStore.setState({ dropAt });
      };
      startDrag(press, {
        cursor: 'grabbing',
        onMove: ({ y }) => showAt(clamp(Math.round(scrolledTo(pane, y)), 0, sheetRows().length)),
        onDrop: () => {
          const [above, below] = [sheetRows()[dropAt! - 1], sheetRows()[dropAt!]];
          showAt(null);
          moveSelectedRows(above ? recordOfRow(above) : null, below ? recordOfRow(below) : null);
        },
        onCancel: () => {
          // A mere click selects its row alone.
          if (dropAt === null) selectAt(pressed, { range: false, add: false });
          showAt(null);
        },
      });
    } else startDrag(press, { cursor: 'default', onMove: ({ y }) => selectTo(pane, y), onCancel: () => {} });
  };
}

/** Whether a press on the task ID at a position takes the selected rows along. */
export function areRowsHeldAt(position: number): boolean {
  const row = sheetRows()[position];
  return row !== undefined && isSelected(row) && hasOutlineOrder(sheetRowOptions());
}

function selectTo(sheet: HTMLElement, y: number): void {
  // A text that could not be taken keeps all as it is.
  if (sheetStore.getState().editing) return;
  const position = clamp(Math.floor(scrolledTo(sheet, y)), 0, sheetRows().length - 1);
  selectAt(position, { range: true, add: false });
}

/** The place under the pointer, in rows from the top of the first. Near an edge of the sheet, what lies beyond comes into view. */
function scrolledTo(sheet: HTMLElement, y: number): number {
  const place = placeUnder(sheet, y);
  const position = clamp(Math.floor(place), 0, sheetRows().length - 1);
  const height = sheet.clientHeight - sheetHeaderHeight;
  sheet.scrollTop = clamp(sheet.scrollTop, positionTop(position + 1) - height, positionTop(position));
  return place;
}

function placeUnder(sheet: HTMLElement, y: number): number {
  const height = sheet.clientHeight - sheetHeaderHeight;
  const fromTop = y - sheet.getBoundingClientRect().top - sheetHeaderHeight;
  return (sheet.scrollTop + clamp(fromTop, -sheetRowHeight, height + sheetRowHeight)) / sheetRowHeight;
}
