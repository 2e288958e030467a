import { rememberedLast } from '../../basics/remembered';
import type { Time } from '../../basics/time';
import { sameJson } from '../../basics/unchanged';
import type { SimSettings, ViewSettings } from '../../core/model/records';
import { effectiveTheme } from '../../state/app-config';
import { configStore } from '../../state/config-store';
import { type ProjectStoreState, projectStore } from '../../state/project-store';
import { teardownStore } from './teardown-store';
import { viewerStore } from './viewer-store';

/** Whether a film has the view now, in place of the stores. */
let isFilming = false;

/** Shows the project in the 3D view as it is now; while a film has the view, at its end. */
export function showProject(): void {
  if (!isFilming) showIn(projectStore.getState());
}

interface Film {
  /** The project as it was when the film began. Whatever is edited meanwhile, the film is of one piece. */
  project: ProjectStoreState;
  /** Puts the 3D view at a moment, past the stores. Nothing is selected in a film. */
  show: (date: Time, view: ViewSettings) => void;
  /** Shows the project again. To be called however the film ends. */
  end: () => void;
}

/** Takes the 3D view from the stores, so that an animation can be rendered picture by picture. */
export function beginFilm(): Film {
  const project = projectStore.getState();
  const looks = currentLooks();
  const selectedElements: ReadonlySet<string> = new Set();
  const simOf = rememberedLast(
    (colorMode: SimSettings['colorMode'], dateSource: SimSettings['dateSource']): SimSettings => ({
      ...project.sim,
      colorMode,
      dateSource,
    }),
  );
  let view3d = project.view3d;
  isFilming = true;
  return {
    project,
    show: (time, view) => {
      const { cuts, box } = view;
      if (!sameJson({ cuts, box }, { cuts: view3d.cuts, box: view3d.box })) view3d = { cuts, box };
      const sim = simOf(view.colorMode ?? project.sim.colorMode, view.dateSource ?? project.sim.dateSource);
      showIn({ ...project, time, sim, view3d, selectedElements, pathDraft: null }, looks);
    },
    end: () => {
      isFilming = false;
      showProject();
    },
  };
}

/** What the view shows beside the project. */
function currentLooks() {
  return { theme: effectiveTheme(configStore.getState().config), teardown: teardownStore.getState() };
}

function showIn(project: ProjectStoreState, { theme, teardown } = currentLooks()): void {
  viewerStore.getState().feed?.(project, theme, teardown);
}
