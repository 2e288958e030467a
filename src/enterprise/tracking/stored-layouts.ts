import { type TrackingLayout, trackingLayoutsOf } from '../../core/company/tracking/tracking-layouts';
import { readStored, writeStored } from '../../platform/local-storage';

const layoutsKey = 'vantrel.tracking.v1';

/** The layouts that this browser keeps. */
export function loadTrackingLayouts(): TrackingLayout[] {
  return trackingLayoutsOf(readStored<unknown>(layoutsKey, []));
}

/** Keeps them; a browser that refuses goes on without. */
export function saveTrackingLayouts(layouts: readonly TrackingLayout[]): void {
  writeStored(layoutsKey, layouts);
}
