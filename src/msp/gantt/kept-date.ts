import { type RefObject, useLayoutEffect } from 'react';
import type { Time } from '../../basics/time';
import { type Timescale, timeAt } from '../../panes/gantt/timescale';
import { projectStore } from '../../state/project-store';

let kept: { opened: number; date: Time } | null = null;

/** The date at the left edge of the last chart of the open project, so that its next view goes on there. */
export function keptDate(): Time | null {
  return kept?.opened === projectStore.getState().opened ? kept.date : null;
}

/** Takes note of the date at the left edge when the chart goes. */
export function useKeptDate(pane: RefObject<HTMLElement | null>, scale: Timescale): void {
  useLayoutEffect(() => {
    const element = pane.current;
    const { opened } = projectStore.getState();
    return () => {
      if (element) kept = { opened, date: timeAt(scale, element.scrollLeft) };
    };
  }, [pane, scale]);
}
