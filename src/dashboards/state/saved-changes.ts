import { messageOf } from '../../basics/errors';
import { makeId } from '../../basics/ids';
import { onStoredElsewhere, writeStored } from '../../platform/local-storage';
import type { StorageBackend } from '../../storage/backend';
import { keepChanges } from './kept-changes';
import { reportsStore, sayIfClosed } from './reports-store';
import { createSaveQueue, type SaveQueue } from './save-queue';

/** Gets another value with each change of the stored dashboards, which the browser tells its other windows. */
const storedKey = 'vantrel.reports.stored.v1';

/** Has the other windows of this browser that show dashboards list them anew. */
export function tellOtherWindows(): void {
  writeStored(storedKey, makeId('stored'));
}

/** Calls back whenever another window has told so; the result stops that. */
export const onDashboardsStoredElsewhere = (callback: () => void) => onStoredElsewhere(storedKey, callback);

const queues = new Map<StorageBackend, SaveQueue>();

/** What saves the changed dashboards of a place. A change goes to where its dashboard came from. */
export function changesOf(backend: StorageBackend): SaveQueue {
  const queue = queues.get(backend) ?? queueFor(backend);
  queues.set(backend, queue);
  return queue;
}

let isWatching = false;

/**
 * From now on, saves at once whenever the window is hidden or left, and keeps in this browser what may come too late.
 * The result is for the closing of the reports.
 */
export function saveWhenLeaving(): () => void {
  if (!isWatching) {
    document.addEventListener('visibilitychange', () => document.hidden && saveAll());
    // Phones know only the second.
    for (const name of ['beforeunload', 'pagehide']) window.addEventListener(name, leave);
  }
  isWatching = true;
  return saveAll;
}

function leave(event: Event): void {
  const at = new Date().toISOString();
  const unsaved = [...queues].flatMap(([{ place }, queue]) =>
    [...queue.unsaved().values()].map((dashboard) => ({ place, dashboard, at })),
  );
  saveAll();
  // The browser then asks whether to stay.
  if (!keepChanges(unsaved)) event.preventDefault();
}

function saveAll(): void {
  for (const queue of queues.values()) void queue.flush();
}

function queueFor(backend: StorageBackend): SaveQueue {
  return createSaveQueue({
    save: backend.saveDashboard,
    onSaved: ({ id }) => {
      tellOtherWindows();
      if (reportsStore.getState().unsaved?.id === id) reportsStore.setState({ unsaved: null });
    },
    onFailure: ({ id, name }, error) => {
      const text = `“${name}” could not be saved: ${messageOf(error)}`;
      reportsStore.setState({ unsaved: { id, text } });
      sayIfClosed(text);
    },
  });
}
