import type { RefObject } from 'react';
import type { Time } from '../../basics/time';
import { largestZoom, smallestZoom } from '../../core/layouts/layout';
import { isHeightInSight } from '../../panes/gantt/sideways-view';
import { offsetOf, type Timescale } from '../../panes/gantt/timescale';
import { p6LayoutStore } from '../../state/p6-layout-store';
import { projectStore } from '../../state/project-store';
import { type GanttCommand, useWindowEvent } from '../../state/window-events';
import { activityTableHeaderHeight as headHeight, type RowView } from '../table/row-view';
import { placedActivity } from './chart-lines';

const zoomStep = 1.5;

/** Answers the commands that change the scale. They are written to the layout, and so need no chart. */
export function answerZoomCommand(command: GanttCommand): void {
  const { layout, set } = p6LayoutStore.getState();
  if (command === 'zoom-in') set({ zoom: Math.min(largestZoom, layout.zoom * zoomStep) });
  else if (command === 'zoom-out') set({ zoom: Math.max(smallestZoom, layout.zoom / zoomStep) });
  else if (command === 'fit') set({ zoom: 1, timescale: 'auto' });
}

/** Lets a chart answer the command that brings the bar of the focus activity into view. */
export function useScrollToSelected(pane: RefObject<HTMLElement | null>, view: RowView, scale: Timescale | null): void {
  useWindowEvent('vantrel:gantt', (command) => {
    const { selectedActivity } = projectStore.getState();
    if (command !== 'scroll-to-selected' || selectedActivity === null) return;
    const placed = placedActivity(view, selectedActivity);
    const element = pane.current;
    if (!placed || !element) return;
    const { start } = placed.activity;
    element.scrollTop = placed.y - view.rowHeight / 2 - element.clientHeight / 3;
    if (scale && start !== null) element.scrollLeft = offsetOf(scale, start) - roomBeforeBar;
  });
}

/** When the bar of the focus activity starts, if its row is in sight. */
export function selectedStartInSight(pane: HTMLElement, view: RowView): Time | null {
  const { selectedActivity } = projectStore.getState();
  const placed = selectedActivity === null ? undefined : placedActivity(view, selectedActivity);
  return placed && isHeightInSight(pane, placed.y, headHeight) ? placed.activity.start : null;
}

/** In pixels. */
const roomBeforeBar = 60;
