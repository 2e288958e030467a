import { configStore } from '../../state/config-store';
import { projectStore } from '../../state/project-store';
import { subscribeToAll } from '../../ui/create-store';
import { ModelViewer } from '../viewer/model-viewer';
import { showProject } from './show-project';
import { teardownStore } from './teardown-store';
import { viewerFeed } from './viewer-feed';
import { viewerStore } from './viewer-store';

/**
 * Shows the viewer in an element and keeps it in step with the stores, past React, since the date changes with every
 * frame. The result lets it rest; what changes meanwhile is caught up with at the next showing.
 */
export function mountViewer(container: HTMLElement): () => void {
  const known = viewerStore.getState();
  const viewer = known.viewer ?? new ModelViewer(container);
  const feed = known.feed ?? viewerFeed(viewer, ModelViewer.demoObjects);
  viewer.attach(container);
  viewerStore.setState({ viewer, feed, failure: null });
  showProject();
  return subscribeToAll(projectStore, configStore, teardownStore)(showProject);
}
