import { changedById } from '../../basics/lists';
import { animationFrameAt } from '../../core/model/animation';
import type { Animation } from '../../core/model/records';
import { projectStore } from '../../state/project-store';
import { createStore } from '../../ui/create-store';
import { showMoment } from '../viewport/view-settings';
import type { Channel } from './channels';

interface EditorState {
  /** The animation that was chosen. Without it, the first one is shown. */
  chosen: string | null;
  /** The time that is looked at, in seconds. It changes at every frame of a preview. */
  head: number;
  selected: { channel: Channel; t: number } | null;
  isPreviewing: boolean;
  isExportOpen: boolean;
}

/** What the animation editor shows. It outlasts a visit to another layout. */
export const editorStore = createStore<EditorState>(() => ({
  chosen: null,
  head: 0,
  selected: null,
  isPreviewing: false,
  isExportOpen: false,
}));

projectStore.subscribe(({ opened }, before) => {
  if (opened !== before.opened) editorStore.setState(editorStore.getInitialState());
});

export function shownAnimation(): Animation | undefined {
  return animationToShow(projectStore.getState().presentation.animations, editorStore.getState().chosen);
}

/** The chosen animation, else the first. */
export function animationToShow(animations: readonly Animation[], chosen: string | null): Animation | undefined {
  return animations.find(({ id }) => id === chosen) ?? animations[0];
}

/** Gives an animation other values in some fields. None of this can be undone, nor can what else is presented. */
export function changeAnimation(id: string, fields: Partial<Animation>): void {
  const { presentation, setPresentation } = projectStore.getState();
  const animations = changedById(presentation.animations, id, (animation) => ({ ...animation, ...fields }));
  setPresentation({ ...presentation, animations });
}

/** Moves the head and shows the animation at that time, as far as it has keys. */
export function showAt(t: number): void {
  editorStore.setState({ head: t });
  showHead();
}

export function showHead(): void {
  const animation = shownAnimation();
  if (animation) showMoment(animationFrameAt(animation, editorStore.getState().head));
}
