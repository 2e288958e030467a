import type { PointerEvent, RefObject } from 'react';
import { clamp } from '../../basics/numbers';
import { sheetRows } from '../../state/task-sheet';
import { useDrag } from '../../ui/drag';
import { selectAt } from './sheet-selection';
import { sheetStore } from './sheet-store';
import { positionTop, sheetHeaderHeight, sheetRowHeight } from './sheet-view';

/** Answers a press on the rows: drawn over others, it selects them all. Beyond the edge, the sheet scrolls along. */
export function useRowDrag(sheet: RefObject<HTMLElement | null>): (press: PointerEvent) => void {
  const startDrag = useDrag();
  return (press) => {
    const { pointerType, shiftKey, ctrlKey, metaKey, target } = press;
    // Fingers scroll, and within a text that is being typed the mouse selects letters.
    if (pointerType !== 'mouse' || shiftKey || ctrlKey || metaKey || (target as Element).closest('.cell-edit')) return;
    startDrag(press, { cursor: 'default', onMove: ({ y }) => selectTo(sheet.current!, y), onCancel: () => {} });
  };
}

function selectTo(sheet: HTMLElement, y: number): void {
  // A text that could not be taken keeps all as it is.
  if (sheetStore.getState().editing) return;
  const height = sheet.clientHeight - sheetHeaderHeight;
  const fromTop = y - sheet.getBoundingClientRect().top - sheetHeaderHeight;
  const inReach = clamp(fromTop, -sheetRowHeight, height + sheetRowHeight);
  const position = clamp(Math.floor((sheet.scrollTop + inReach) / sheetRowHeight), 0, sheetRows().length - 1);
  selectAt(position, { range: true, add: false });
  sheet.scrollTop = clamp(sheet.scrollTop, positionTop(position + 1) - height, positionTop(position));
}
