import { projectStore } from '../../state/project-store';
import { clearView, driveView } from '../viewport/view-driver';
import { editorStore, showAt, shownAnimation } from './editor-store';

/** Plays the animation in the 3D view, from the head on; from the start when the head is at the end. */
export function startPreview(): void {
  const animation = shownAnimation();
  if (!animation || !clearView()) return;
  driveView(() => {
    stopWatching();
    editorStore.setState({ isPreviewing: false });
  });
  const stopWatching = projectStore.subscribe(({ view, opened }, before) => {
    if (view === 'dashboards' || opened !== before.opened) clearView();
  });
  const { head } = editorStore.getState();
  editorStore.setState({ isPreviewing: true, head: head < animation.duration ? head : 0 });
}

/** Ends the preview where it is. */
export function stopPreview(): void {
  if (editorStore.getState().isPreviewing) clearView();
}

/** Plays on by the milliseconds that have passed on the clock, up to the end. */
export function advancePreview(elapsedMs: number): void {
  const { isPreviewing, head } = editorStore.getState();
  const duration = shownAnimation()?.duration ?? 0;
  if (!isPreviewing) return;
  const reached = Math.min(head + elapsedMs / 1000, duration);
  showAt(reached);
  if (reached === duration) stopPreview();
}
