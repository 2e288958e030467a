import { flushSync } from 'react-dom';
import { makeId } from '../../basics/ids';
import { clamp } from '../../basics/numbers';
import { playbackSpan } from '../../commands/playback';
import { askForName, isLossConfirmed } from '../../commands/questions';
import { leastSeconds, mostSeconds, newAnimation, withDuration } from '../../core/model/animation';
import type { Animation } from '../../core/model/records';
import { projectStore } from '../../state/project-store';
import { keepingFocus } from '../../ui/focus';
import { currentCamera, currentView } from '../viewport/view-settings';
import { viewerStore } from '../viewport/viewer-store';
import { changeAnimation, editorStore, shownAnimation } from './editor-store';
import { stopPreview } from './preview';

export function chooseAnimation(id: string | null): void {
  stopPreview();
  editorStore.setState({ chosen: id, head: 0, selected: null });
}

/** Makes an animation of the whole schedule, as the 3D view is seen now. */
export function addAnimation(): void {
  const { presentation, setPresentation, setStatus } = projectStore.getState();
  const span = playbackSpan();
  const camera = currentCamera();
  if (!span || !camera) return;
  const name = `Animation ${presentation.animations.length + 1}`;
  const animation = newAnimation(makeId('anim'), name, span, camera, currentView());
  flushSync(() => {
    setPresentation({ ...presentation, animations: [...presentation.animations, animation] });
    chooseAnimation(animation.id);
  });
  // Its tracks have taken room from the view, to which the camera answers.
  viewerStore.getState().viewer?.resize();
  const cameraNow = currentCamera() ?? camera;
  changeAnimation(animation.id, { camera: animation.camera.map((key) => ({ ...key, camera: cameraNow })) });
  setStatus(
    'New animation: the whole schedule in 30 s. Move the camera and click the Camera channel to add camera keys.',
  );
}

export async function renameAnimation({ id, name: oldName }: Animation): Promise<void> {
  const name = await askForName('Name of the animation', oldName);
  if (name) changeAnimation(id, { name });
}

export async function deleteAnimation({ id, name }: Animation): Promise<void> {
  if (!(await isLossConfirmed(`Delete the animation "${name}"?`))) return;
  const { presentation, setPresentation } = projectStore.getState();
  // The button that was pressed goes with the last one.
  keepingFocus(() => {
    if (id === shownAnimation()?.id) chooseAnimation(null);
    setPresentation({ ...presentation, animations: presentation.animations.filter((one) => one.id !== id) });
  });
}

/**
 * Makes a film as long as was typed, its keys and the head with it. `entered` is the animation as it was before the
 * typing began: on the way to 120 a length of 1 is passed, and there the keys would lose their places.
 */
export function setLength(entered: Animation, typed: number): void {
  const before = shownAnimation();
  if (before?.id !== entered.id) return;
  const duration = clamp(typed || entered.duration, leastSeconds, mostSeconds);
  const { camera, time, view } = withDuration(entered, duration);
  changeAnimation(entered.id, { duration, camera, time, view });
  const stretch = duration / before.duration;
  editorStore.setState(({ head, selected }) => ({
    head: Math.min(head * stretch, duration),
    selected: selected && { ...selected, t: selected.t * stretch },
  }));
}
