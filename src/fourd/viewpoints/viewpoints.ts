import { makeId } from '../../basics/ids';
import { changedById } from '../../basics/lists';
import { dayInFilesAndReports } from '../../basics/time';
import { askForName, isLossConfirmed } from '../../commands/questions';
import type { Viewpoint } from '../../core/model/records';
import { projectStore } from '../../state/project-store';
import { pauseTour } from '../teardown/tour';
import { clearView } from '../viewport/view-driver';
import { currentCamera, currentView, showMoment } from '../viewport/view-settings';

const question = 'Name of the viewpoint';

/**
 * Shows a viewpoint. The sequence plays on from there, and a tour leaves the camera alone for a while; a preview ends, as
 * it would bring its own moment back at the next frame. Tells whether the view was free for it.
 */
export function showViewpoint({ time, view, camera }: Viewpoint, flightMs = 900): boolean {
  if (!clearView()) return false;
  pauseTour();
  showMoment({ date: time, view, camera }, flightMs);
  return true;
}

/** Keeps what the view shows now under a name that is asked for. */
export async function saveViewpoint(): Promise<void> {
  // Playback goes on behind the question.
  const moment = currentMoment();
  if (!moment) return;
  const number = projectStore.getState().presentation.viewpoints.length + 1;
  const name = await askForName(question, `Viewpoint ${number} – ${dayInFilesAndReports(moment.time)}`);
  if (name === null) return;
  const viewpoint = { id: makeId('vp'), name, ...moment, createdAt: new Date().toISOString() };
  setViewpoints([...projectStore.getState().presentation.viewpoints, viewpoint]);
  projectStore.getState().setStatus(`Saved viewpoint "${name}".`);
}

/** Puts what the view shows now in the place of a viewpoint's own. */
export function updateViewpoint(id: string): void {
  const moment = currentMoment();
  if (moment) patchViewpoint(id, moment);
}

export async function renameViewpoint({ id, name: oldName }: Viewpoint): Promise<void> {
  const name = await askForName(question, oldName);
  if (name !== null) patchViewpoint(id, { name });
}

export async function deleteViewpoint({ id, name }: Viewpoint): Promise<void> {
  if (!(await isLossConfirmed(`Delete the viewpoint "${name}"?`))) return;
  setViewpoints(projectStore.getState().presentation.viewpoints.filter((viewpoint) => viewpoint.id !== id));
}

function currentMoment(): Pick<Viewpoint, 'time' | 'camera' | 'view'> | null {
  const camera = currentCamera();
  return camera ? { time: projectStore.getState().time, camera, view: currentView() } : null;
}

function patchViewpoint(id: string, patch: Partial<Viewpoint>): void {
  const { viewpoints } = projectStore.getState().presentation;
  setViewpoints(changedById(viewpoints, id, (viewpoint) => ({ ...viewpoint, ...patch })));
}

function setViewpoints(viewpoints: Viewpoint[]): void {
  const { presentation, setPresentation } = projectStore.getState();
  setPresentation({ ...presentation, viewpoints });
}
