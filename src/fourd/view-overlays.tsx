import { LivePanel } from './teardown/live-panel';
import { TeardownPanel } from './teardown/teardown-panel';
import { LegendStrip } from './toolbar/legend-strip';
import { ViewToolbar } from './toolbar/view-toolbar';
import './view-overlays.css';

/**
 * What lies over the 3D view: the teardown panel at its left, the toolbar with its panels at its right, and below them
 * the legend and the live panel.
 */
export function ViewOverlays() {
  return (
    <>
      <TeardownPanel />
      <ViewToolbar />
      <LegendStrip />
      <LivePanel />
    </>
  );
}
