import { RecordKeys } from '../../basics/ids';
import { isKeyAt, keyTolerance, moveOnly, putKey, removeKey } from '../../core/model/animation';
import type { CameraKey, Key } from '../../core/model/records';
import { projectStore } from '../../state/project-store';
import { currentCamera, currentView } from '../viewport/view-settings';
import { animationChannelLabels, type Channel } from './channels';
import { changeAnimation, editorStore, showAt, shownAnimation } from './editor-store';

/** Tells the keys of an animation apart on the screen, so that a key that is moved keeps the focus. */
export const keyNames = new RecordKeys<Key>();

/** "Camera key at 2.0 s" */
export function keyTitle(channel: Channel, t: number): string {
  return `${animationChannelLabels[channel]} key at ${t.toFixed(1)} s`;
}

/** Puts a key that keeps what the 3D view shows now, and moves the head there. */
export function addKey(channel: Channel, t = editorStore.getState().head): void {
  const animation = shownAnimation();
  const key = currentKey(channel, t);
  if (!animation || !key) return;
  changeAnimation(animation.id, { [channel]: putKey<Key>(animation[channel], key) });
  editorStore.setState({ head: t, selected: { channel, t } });
}

function currentKey(channel: Channel, t: number): Key | null {
  const camera = currentCamera();
  const keys = {
    camera: camera && { t, camera, interp: 'smooth' },
    time: { t, date: projectStore.getState().time },
    view: { t, view: currentView() },
  };
  return keys[channel];
}

/** Selects a key and shows the animation at its time. */
export function selectKey(channel: Channel, { t }: Key): void {
  editorStore.setState({ selected: { channel, t } });
  showAt(t);
}

/**
 * Gives the function that moves a key to one time after another, as a drag goes. It always starts from the keys as they
 * are now, so that none that is passed on the way comes along. It does nothing once another project has been opened.
 */
export function keyMover(channel: Channel, key: Key): (t: number) => void {
  const { id, duration, [channel]: keys } = shownAnimation()!;
  let last = key.t;
  return (t) => {
    if (Math.abs(t - last) <= keyTolerance || shownAnimation()?.id !== id) return;
    const { keys: next, moved } = moveOnly<Key>(keys, key, t, duration);
    last = moved.t;
    keyNames.handOn(key, moved);
    changeAnimation(id, { [channel]: next });
    editorStore.setState({ head: last, selected: { channel, t: last } });
  };
}

export function removeSelectedKey(): void {
  const animation = shownAnimation();
  const { selected } = editorStore.getState();
  if (!animation || !selected) return;
  const { channel, t } = selected;
  changeAnimation(animation.id, { [channel]: removeKey<Key>(animation[channel], t) });
  editorStore.setState({ selected: null });
}

/** Whether a key of the keyboard removes the selected key of the animation. */
export function isRemoval({ key }: { key: string }): boolean {
  return key === 'Delete' || key === 'Backspace';
}

/** Sets how the camera moves on from a key. */
export function setMovement(t: number, interp: CameraKey['interp']): void {
  const animation = shownAnimation();
  if (!animation) return;
  changeAnimation(animation.id, {
    camera: animation.camera.map((key) => (isKeyAt(key, t) ? { ...key, interp } : key)),
  });
}
