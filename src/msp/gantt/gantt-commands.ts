import type { RefObject } from 'react';
import { flushSync } from 'react-dom';
import type { Time } from '../../basics/time';
import { isHeightInSight } from '../../panes/gantt/sideways-view';
import { offsetOf, type Timescale } from '../../panes/gantt/timescale';
import { mspUiStore } from '../../state/msp-ui-store';
import { useWindowEvent } from '../../state/window-events';
import { positionTop, type SheetView, sheetHeaderHeight } from '../sheet/sheet-view';
import { taskCursor } from '../sheet/task-cursor';
import { scaleToFill } from './zoom-chart';

/** Answers the commands that concern the width of the chart; the sheet scrolls both panes down to a task. */
export function useGanttCommands(pane: RefObject<HTMLElement | null>, { rows }: SheetView, scale: Timescale): void {
  useWindowEvent('vantrel:gantt', (command) => {
    const element = pane.current;
    if (!element) return;
    if (command === 'fit') {
      const pxPerDay = scaleToFill(element.clientWidth - 20, scale.days);
      // The chart keeps the date in its middle when it is drawn with the new scale, and goes to its beginning only then.
      flushSync(() => mspUiStore.setState({ pxPerDay }));
      element.scrollLeft = 0;
    } else if (command === 'scroll-to-selected') {
      const start = rows[taskCursor.selectedPosition() ?? -1]?.fig.start ?? null;
      if (start !== null) element.scrollLeft = offsetOf(scale, start) - roomBeforeBar;
    }
  });
}

/** When the bar of the selected task starts, if its row is in sight. */
export function selectedStartInSight(pane: HTMLElement, { rows }: SheetView): Time | null {
  const position = taskCursor.selectedPosition() ?? -1;
  const isInSight = isHeightInSight(pane, positionTop(position + 0.5), sheetHeaderHeight);
  return isInSight ? (rows[position]?.fig.start ?? null) : null;
}

/** In pixels. */
const roomBeforeBar = 40;
