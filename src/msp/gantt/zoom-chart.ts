import { clamp } from '../../basics/numbers';
import { dayMs } from '../../basics/time';
import { zoomSteps } from '../../state/msp-settings';
import { mspUiStore } from '../../state/msp-ui-store';
import { projectStore } from '../../state/project-store';
import { sendGanttCommand } from '../../state/window-events';
import { ganttRange } from './msp-timescale';

/** The scale, in pixels per day, at which some days fill a width as far as the chart can be zoomed. */
export function scaleToFill(width: number, days: number): number {
  return clamp(width / days, zoomSteps[0], zoomSteps.at(-1)!);
}

/** Gives the chart a scale at which it shows a number of days. */
export function zoomToDays(days: number): void {
  mspUiStore.setState({ pxPerDay: scaleToFill(shownChart()?.clientWidth ?? usualWidth, days) });
}

/** Has the chart show the whole project; in a view without one, the next chart does. */
export function zoomToProject(): void {
  const { schedule } = projectStore.getState();
  if (shownChart()) sendGanttCommand('fit');
  else if (schedule) {
    const { origin, end } = ganttRange(schedule);
    zoomToDays((end - origin) / dayMs);
  }
}

/** In pixels, where no chart is on screen. */
const usualWidth = 800;

function shownChart(): Element | null {
  return document.querySelector('.msp-chart');
}
