/*
 * Turns a click in the 3D view into a change of the project store, with the viewer telling what
 * lies under the pointer; without a viewer, nothing happens.
 */
import { projectStore } from '../../state/project-store';
import { viewerStore } from './viewer-store';

type ViewportClick = Pick<MouseEvent, 'clientX' | 'clientY' | 'shiftKey' | 'ctrlKey' | 'metaKey'>;

const ghostHint = 'Ghosted elements cannot be clicked. In the Display tab, set Unlinked elements to Show.';

/** Adds a point to the path that is being drawn, or else selects the element under the pointer. */
export function handleViewportClick(click: ViewportClick): void {
  const { viewer } = viewerStore.getState();
  if (!viewer) return;
  const { pathDraft, setPathDraft, selectedElements, selectElements, sim, busy, setStatus } = projectStore.getState();
  if (pathDraft) {
    const point = viewer.pickPoint(click);
    // The height is stored as 0 whatever was hit, and 1.234 m becomes 1.23.
    if (point) setPathDraft([...pathDraft, [toCentimetres(point[0]), 0, toCentimetres(point[2])]]);
    return;
  }
  const id = viewer.pick(click);
  const selection = new Set(click.shiftKey || click.ctrlKey || click.metaKey ? selectedElements : []);
  // A modifier key starts from a copy of the selection, so a selected element is taken out again;
  // without one the set is empty, and a miss clears the selection.
  if (id !== null && !selection.delete(id)) selection.add(id);
  selectElements(selection);
  if (id === null && sim.unlinked === 'ghost' && !busy && viewer.pickGhost(click)) setStatus(ghostHint);
}

const toCentimetres = (metres: number) => Math.round(metres * 100) / 100;
