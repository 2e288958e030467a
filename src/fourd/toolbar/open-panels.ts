import { createStore } from '../../ui/create-store';

/** What is open around the 3D view. The panels share one place; the animation editor has its own. */
export const openPanels = createStore(() => ({
  panel: null as 'sections' | 'viewpoints' | null,
  hasEditor: false,
}));
