import { type RefObject, useLayoutEffect } from 'react';
import type { Time } from '../../basics/time';
import { offsetOf, type Timescale, timeAt } from '../../panes/gantt/timescale';
import { projectStore } from '../../state/project-store';

/** The date at the left edge of the chart that was shown last, so that the next view of the project goes on there. */
let left: { opened: number; date: Time } | null = null;

/** The date at the left edge of a chart that opens: at first, the status date is in view with some time before it. */
export function openingDate(scale: Timescale): Time | null {
  const { opened, schedule } = projectStore.getState();
  if (left?.opened === opened) return left.date;
  const statusDate = schedule?.dataDate ?? null;
  return statusDate === null ? null : timeAt(scale, offsetOf(scale, statusDate) - roomBeforeStatusDate);
}

/** In pixels. */
const roomBeforeStatusDate = 200;

/** Takes note of the date at the left edge when the chart goes. */
export function useKeptDate(pane: RefObject<HTMLElement | null>, scale: Timescale): void {
  useLayoutEffect(() => {
    const element = pane.current;
    const { opened } = projectStore.getState();
    return () => {
      if (element) left = { opened, date: timeAt(scale, element.scrollLeft) };
    };
  }, [pane, scale]);
}
