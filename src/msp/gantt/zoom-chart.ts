import { clamp } from '../../basics/numbers';
import { zoomSteps } from '../../state/msp-settings';
import { mspUiStore } from '../../state/msp-ui-store';

/** The scale, in pixels per day, at which some days fill a width as far as the chart can be zoomed. */
export function scaleToFill(width: number, days: number): number {
  return clamp(width / days, zoomSteps[0], zoomSteps.at(-1)!);
}

/** Gives the chart a scale at which it shows a number of days. */
export function zoomToDays(days: number): void {
  const width = document.querySelector('.msp-chart')?.clientWidth ?? usualWidth;
  mspUiStore.setState({ pxPerDay: scaleToFill(width, days) });
}

/** In pixels, where no chart is on screen. */
const usualWidth = 800;
