import type { RefObject } from 'react';
import { flushSync } from 'react-dom';
import { offsetOf, type Timescale } from '../../panes/gantt/timescale';
import { mspUiStore } from '../../state/msp-ui-store';
import { projectStore } from '../../state/project-store';
import { useWindowEvent } from '../../state/window-events';
import type { SheetView } from '../sheet/sheet-view';
import { taskPositions } from './link-lines';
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
      const { selectedActivity } = projectStore.getState();
      const position = selectedActivity === null ? undefined : taskPositions(rows).get(selectedActivity);
      const start = position === undefined ? null : rows[position].fig.start;
      if (start !== null) element.scrollLeft = offsetOf(scale, start) - roomBeforeBar;
    }
  });
}

/** In pixels. */
const roomBeforeBar = 40;
