import { projectStore } from '../../state/project-store';
import { recorderStore } from './recorder-store';
import { teardownStore } from './teardown-store';

/*
 * One thing at a time moves the 3D view by itself: the player, on which a tour and a recording ride, or an animation
 * that is previewed or exported. Whoever begins stops the other, but an export gives way to nobody.
 */

/** The animation that has the view now. */
let drive: { end: () => void; stop: (() => void) | null } | null = null;

/**
 * Takes over the view for an animation. `stop` is called when something else takes it over, and must give the view back
 * at once; with null, as for an export, nothing else can. The result ends the drive.
 */
export function driveView(stop: (() => void) | null): () => void {
  clearView();
  projectStore.getState().setPlaying(false);
  // A recording outlasts the player by a moment.
  recorderStore.getState().recording?.stop();
  teardownStore.setState({ tour: 'off' });
  const stopWatching = stop ? projectStore.subscribe(({ playing }) => playing && clearView()) : holdPlayer();
  const end = () => {
    stopWatching();
    if (drive === own) drive = null;
  };
  const own = { end, stop };
  drive = own;
  return end;
}

/** Stops a preview for what is about to move the view. Tells whether that may begin. */
export function clearView(): boolean {
  if (refuseWhileFilming()) return false;
  const before = drive;
  before?.end();
  before?.stop?.();
  return true;
}

/** Says so if an export has the view, which then shows nothing that the planner could move, change or keep. */
export function refuseWhileFilming(): boolean {
  if (!drive || drive.stop) return false;
  projectStore.getState().setStatus('The 3D view is busy with an export. Wait for its end, or cancel it first.');
  return true;
}

/** Keeps the player at its date while an export shows others. The result lets it go. */
function holdPlayer(): () => void {
  let { time: held } = projectStore.getState();
  return projectStore.subscribe(({ playing, time, opened }, before) => {
    if (opened !== before.opened) held = time;
    if (!playing && time === held) return;
    projectStore.setState({ playing: false, time: held });
    refuseWhileFilming();
  });
}
