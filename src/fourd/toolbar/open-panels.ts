import { createStore } from '../../ui/create-store';
import { refuseWhileFilming } from '../viewport/view-driver';

/** What is open around the 3D view. The panels share one place; the animation editor has its own. */
export const openPanels = createStore(() => ({
  panel: null as 'sections' | 'viewpoints' | null,
  hasEditor: false,
}));

/** Opens the animation editor, or closes it. While there is an export, it stays with the button that cancels that. */
export function toggleEditor(): void {
  if (!refuseWhileFilming()) openPanels.setState(({ hasEditor }) => ({ hasEditor: !hasEditor }));
}
