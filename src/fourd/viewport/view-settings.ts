import { sameJson } from '../../basics/unchanged';
import type { AnimationFrame, CameraPose, SectionState, ViewSettings } from '../../core/model/records';
import { projectStore } from '../../state/project-store';
import { refuseWhileFilming } from './view-driver';
import { viewerStore } from './viewer-store';

/** The settings of the 3D view as they are now, for a viewpoint or an animation to keep. */
export function currentView(): ViewSettings {
  const { view3d, sim } = projectStore.getState();
  return structuredClone({ ...sectionsOf(view3d), colorMode: sim.colorMode, dateSource: sim.dateSource });
}

/** Shows the 3D view under kept settings. What they have in common with the present ones is left alone. */
function applyView(view: ViewSettings): void {
  const { view3d, sim, setView3d, setSim } = projectStore.getState();
  const sections = sectionsOf(view);
  if (!sameJson(sections, sectionsOf(view3d))) setView3d(structuredClone(sections));
  const { colorMode = sim.colorMode, dateSource = sim.dateSource } = view;
  if (colorMode !== sim.colorMode || dateSource !== sim.dateSource) setSim({ colorMode, dateSource });
}

/** Shows a kept moment: its date, its settings and its camera, as far as it has them. */
export function showMoment({ date, view, camera }: AnimationFrame, flightMs = 0): void {
  if (date !== null) projectStore.getState().setTime(date);
  if (view) applyView(view);
  if (camera) viewerStore.getState().viewer?.setCamera(camera, flightMs);
}

/** The pose that the planner has given the camera; null before there is a 3D view, and while an export has it. */
export function currentCamera(): CameraPose | null {
  if (refuseWhileFilming()) return null;
  return viewerStore.getState().viewer?.getCamera() ?? null;
}

/** A view kept without a legend has none: it must not inherit the one that is shown. */
function sectionsOf({ cuts, box, legend = false }: SectionState): Required<SectionState> {
  return { cuts, box, legend };
}
