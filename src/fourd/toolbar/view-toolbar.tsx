import { projectStore } from '../../state/project-store';
import { viewerStore } from '../viewport/viewer-store';
import { openPanels } from './open-panels';

/** The buttons at the top right of the 3D view, and the panel that is open below them. */
export function ViewToolbar() {
  const viewer = viewerStore.useValue((state) => state.viewer);
  const isOpen = projectStore.useValue(({ schedule }) => schedule !== null);
  const { hasEditor } = openPanels.useValue((state) => state);
  if (!viewer || !isOpen) return null;
  return (
    <div className="view-tools">
      <div className="view-bar">
        <button type="button" className="tb" title="Zoom All: show the whole model" onClick={() => viewer.zoomAll()}>
          Zoom All
        </button>
        <button
          type="button"
          className="tb"
          aria-pressed={hasEditor}
          title="Animation editor: keyframes and video export"
          onClick={() => openPanels.setState({ hasEditor: !hasEditor })}
        >
          Animation
        </button>
      </div>
    </div>
  );
}
