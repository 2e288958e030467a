/*
 * Lists the viewpoints kept in the project store's presentation and hands each click to the
 * functions that save, show or change them. Those functions write a new list to the store, and the
 * panel draws its rows from there, so it holds no copy of its own. A row passes on its whole
 * viewpoint, except to Update, which needs only the id since the new moment comes from the view.
 */
import { Image, Plus } from 'lucide-react';
import { formatDay } from '../../basics/dates';
import type { Viewpoint } from '../../core/model/records';
import { projectStore } from '../../state/project-store';
import { EmptyList } from '../../ui/controls/empty-list';
import { IconButton } from '../../ui/controls/icon-button';
import { RemovalButton } from '../../ui/controls/removal-button';
import { ToolButton } from '../../ui/controls/tool-button';
import { savePicture } from './save-picture';
import { deleteViewpoint, renameViewpoint, saveViewpoint, showViewpoint, updateViewpoint } from './viewpoints';
import './viewpoints-panel.css';

/** Saves moments of the 3D view, and shows them again. */
export function ViewpointsPanel() {
  const viewpoints = projectStore.useValue((state) => state.presentation.viewpoints);
  return (
    <section className="view-panel viewpoints" aria-label="Viewpoints">
      <header className="panel-row">
        <h3>Viewpoints</h3>
        <ToolButton label="Save viewpoint" icon={Plus} primary onClick={() => saveViewpoint()} />
      </header>
      <p className="muted">
        A viewpoint keeps the date, the camera, the section planes and box, the colour mode and the dates to simulate.
      </p>
      {viewpoints.length === 0 ? (
        <EmptyList of="viewpoints">Save viewpoint keeps what the view shows now.</EmptyList>
      ) : (
        <ul data-rows>
          {viewpoints.map((viewpoint) => (
            <ViewpointRow key={viewpoint.id} viewpoint={viewpoint} />
          ))}
        </ul>
      )}
    </section>
  );
}

/**
 * A double click shows the viewpoint three times: each of its two clicks starts a flight of the
 * default 900 ms, then the third call, with 0 ms, puts the camera there at once.
 */
function ViewpointRow({ viewpoint }: { viewpoint: Viewpoint }) {
  // A null time reads as "any date". Update writes the store's current time in its place, so such
  // a row names a day from then on.
  const { id, name, time } = viewpoint;
  return (
    <li>
      <button
        type="button"
        className="link"
        title="Show this viewpoint"
        onClick={() => showViewpoint(viewpoint)}
        // It comes after two clicks, and ends their flight.
        onDoubleClick={() => showViewpoint(viewpoint, 0)}
      >
        {name}
      </button>
      <div className="panel-row">
        <small className="muted">{time === null ? 'any date' : formatDay(time)}</small>
        <ToolButton label="Update" title="Replace with the current view" onClick={() => updateViewpoint(id)} />
        <ToolButton label="Rename" title="Rename" onClick={() => renameViewpoint(viewpoint)} />
        <IconButton icon={Image} title="Save as image (1920 × 1080 PNG)" onClick={() => savePicture(viewpoint)} />
        <RemovalButton title="Delete" onRemove={() => deleteViewpoint(viewpoint)} />
      </div>
    </li>
  );
}
