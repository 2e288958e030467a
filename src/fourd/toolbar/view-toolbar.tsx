/*
 * Shows the tools over the 3D view once there are both a schedule and a viewer, and binds the keys
 * that link elements. Which panel is open is kept in `openPanels`, outside these components, so
 * other parts of the view can go by it. The buttons that move the camera first ask
 * `refuseWhileFilming`, and do nothing if it refuses; opening a panel is not held back by that.
 */
import { projectStore } from '../../state/project-store';
import { type Choice, Select } from '../../ui/controls/choices';
import { useFocusAfterMouse } from '../../ui/use-focus-after-mouse';
import type { StandardView } from '../viewer/camera/poses';
import type { ModelViewer } from '../viewer/model-viewer';
import { ViewpointsPanel } from '../viewpoints/viewpoints-panel';
import { refuseWhileFilming } from '../viewport/view-driver';
import { viewerStore } from '../viewport/viewer-store';
import { BarToggle } from './bar-toggle';
import { useLinkKeys } from './link-keys';
import { openPanels, toggleEditor } from './open-panels';
import { SectionsPanel } from './sections-panel';

/** The buttons at the top right of the 3D view, and the panel that is open below them. */
export function ViewToolbar() {
  const viewer = viewerStore.useValue((state) => state.viewer);
  const isOpen = projectStore.useValue(({ schedule }) => schedule !== null);
  // Stands before the return, as hooks must run at each drawing. The keys are thus listened to
  // even while the tools are not shown.
  useLinkKeys();
  return isOpen && viewer && <Tools viewer={viewer} />;
}

function Tools({ viewer }: { viewer: ModelViewer }) {
  const { panel, hasEditor } = openPanels.useValue((state) => state);
  const focusAfterMouse = useFocusAfterMouse();
  // One field holds the name of the open panel, so opening one closes the other. With 'sections'
  // open, the button of the sections gives null and that of the viewpoints gives 'viewpoints'.
  const toggle = (one: typeof panel) => openPanels.setState({ panel: panel === one ? null : one });
  return (
    <section className="view-tools" aria-label="View tools" {...focusAfterMouse}>
      <div className="view-bar">
        <button
          type="button"
          className="tb"
          title="Zoom All: show the whole model"
          onClick={() => refuseWhileFilming() || viewer.zoomAll()}
        >
          Zoom All
        </button>
        <DirectionChooser onChoose={(view) => refuseWhileFilming() || viewer.viewFrom(view)} />
        <BarToggle
          title="Section planes and section box"
          isOn={panel === 'sections'}
          onToggle={() => toggle('sections')}
        >
          Sections
          <CutMark />
        </BarToggle>
        <BarToggle
          title="Saved viewpoints: date, camera and view settings"
          isOn={panel === 'viewpoints'}
          onToggle={() => toggle('viewpoints')}
        >
          Viewpoints
        </BarToggle>
        <BarToggle title="Animation editor: keyframes and video export" isOn={hasEditor} onToggle={toggleEditor}>
          Animation
        </BarToggle>
      </div>
      {panel === 'sections' && <SectionsPanel viewer={viewer} />}
      {panel === 'viewpoints' && <ViewpointsPanel />}
    </section>
  );
}

/** Stands behind the name of the sections while any of them cuts the model. */
function CutMark() {
  // Planes and a box that are there but switched off do not count.
  const isCut = projectStore.useValue(({ view3d }) => view3d.box?.on === true || view3d.cuts.some(({ on }) => on));
  return isCut && ' •';
}

/**
 * The first entry, with the empty value, is the one that the closed list rests on. It names no
 * direction.
 */
const directions: readonly Choice<StandardView | ''>[] = [
  ['', 'View…'],
  ['iso', 'Isometric'],
  ['top', 'Top'],
  ['front', 'Front'],
  ['back', 'Back'],
  ['left', 'Left'],
  ['right', 'Right'],
];

/** It always shows "View…", so that the same direction can be chosen twice. */
function DirectionChooser({ onChoose }: { onChoose: (view: StandardView) => void }) {
  // The value is fixed, so React puts the list back to the first entry after a choice. That entry
  // is itself empty and is not passed on.
  return (
    <Select
      title="Look from a standard direction"
      value=""
      options={directions}
      onChange={(view) => view && onChoose(view)}
    />
  );
}
