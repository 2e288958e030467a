import { WindowPane } from '../../panes/window-pane';

/** All projects of the place in use, in the enterprise structure. */
export function ProjectsWindow() {
  return <WindowPane tools={null}>{null}</WindowPane>;
}
