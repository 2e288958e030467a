import { createStore } from '../../ui/create-store';

export type RibbonTabId = 'task' | 'resource' | 'report' | 'project' | 'view' | 'format';

interface FrameState {
  tab: RibbonTabId;
  /** The File page covers the layout. */
  isBackstageOpen: boolean;
}

/** How the frame stands. It begins anew whenever the layout is shown. */
export const frameStore = createStore<FrameState>(() => ({ tab: 'task', isBackstageOpen: false }));

export function resetFrame(): void {
  frameStore.setState(frameStore.getInitialState());
}
