import { messageOf } from '../../basics/errors';
import { projectStore } from '../../state/project-store';
import type { StorageBackend } from '../../storage/backend';
import { reportsStore, sayInReports } from './reports-store';
import { createSaveQueue, type SaveQueue } from './save-queue';

const queues = new Map<StorageBackend, SaveQueue>();

/** What saves the changed dashboards of a place. A change goes to where its dashboard came from. */
export function changesOf(place: StorageBackend): SaveQueue {
  const queue = queues.get(place) ?? queueFor(place);
  queues.set(place, queue);
  return queue;
}

/** Saves at once when the window is hidden or left, and asks before what cannot be saved is lost. The result ends it. */
export function saveWhenLeaving(): () => void {
  const watching = new AbortController();
  const { signal } = watching;
  const saveAll = () => [...queues.values()].map((queue) => queue.flush());
  document.addEventListener('visibilitychange', () => document.hidden && saveAll(), { signal });
  window.addEventListener('pagehide', saveAll, { signal });
  window.addEventListener(
    'beforeunload',
    (event) => {
      saveAll();
      // The browser's question also gives a save that has just begun the time to end.
      if ([...queues.values()].some((queue) => queue.unsaved().size > 0)) event.preventDefault();
    },
    { signal },
  );
  return () => {
    watching.abort();
    saveAll();
  };
}

function queueFor(place: StorageBackend): SaveQueue {
  /** What was said of the dashboards that could not be saved, until they are. */
  const complaints = new Map<string, string>();
  return createSaveQueue({
    save: place.saveDashboard,
    onSaved: ({ id }) => {
      const { message } = reportsStore.getState();
      if (message && message.text === complaints.get(id)) sayInReports('');
      complaints.delete(id);
    },
    onFailure: ({ id, name }, error) => {
      const text = `“${name}” could not be saved: ${messageOf(error)}`;
      complaints.set(id, text);
      sayInReports(text, true);
      const { view, setStatus } = projectStore.getState();
      if (view !== 'dashboards') setStatus(text);
    },
    later: (ms, run) => {
      const timer = setTimeout(run, ms);
      return () => clearTimeout(timer);
    },
  });
}
