import { createStore } from '../../ui/create-store';
import type { ModelViewer } from '../viewer/model-viewer';
import type { Feed } from './viewer-feed';

interface ViewerState {
  /** The one viewer of the window, from the first showing of the 3D view on. It outlasts visits to other layouts. */
  viewer: ModelViewer | null;
  /** Gives that viewer what has changed. */
  feed: Feed | null;
  /** Why there is none. */
  failure: string | null;
}

export const viewerStore = createStore<ViewerState>(() => ({ viewer: null, feed: null, failure: null }));

/** Gives back all that the 3D view holds, when the window has no more use for it. */
export function closeViewer(): void {
  viewerStore.getState().viewer?.dispose();
  viewerStore.setState({ viewer: null, feed: null });
}
