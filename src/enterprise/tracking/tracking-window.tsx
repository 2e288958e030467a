import { WindowPane } from '../../panes/window-pane';

/** The figures of all projects side by side. */
export function TrackingWindow() {
  return <WindowPane tools={null}>{null}</WindowPane>;
}
