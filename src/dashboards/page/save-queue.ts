import type { Dashboard } from '../../core/reports/dashboard';

/** Saves changed dashboards a moment after the last change, each for itself and one save after the other. */
export interface SaveQueue {
  put: (dashboard: Dashboard) => void;
  /** Those whose last change is not stored yet, by their ids. */
  unsaved: () => ReadonlyMap<string, Dashboard>;
  /** Saves at once whatever waits, also what could not be saved before; done when all has been tried. */
  flush: () => Promise<void>;
  /** Forgets the changes of a dashboard; done when none of them can arrive any more. */
  drop: (id: string) => Promise<void>;
}

interface SaveQueueOptions {
  save: (dashboard: Dashboard) => Promise<void>;
  /** A dashboard is stored as it was last changed. */
  onSaved: (dashboard: Dashboard) => void;
  /** What could not be saved stays in the queue, and is tried again with its next change. */
  onFailure: (dashboard: Dashboard, error: unknown) => void;
  /** Runs something after some milliseconds, unless the result is called before. */
  later: (ms: number, run: () => void) => () => void;
}

interface Entry {
  latest: Dashboard;
  stopWaiting: () => void;
  /** The latest is to be saved now, or as soon as the save before it has ended. */
  isDue: boolean;
  saving: Promise<void> | null;
}

const pauseMs = 350;

export function createSaveQueue({ save, onSaved, onFailure, later }: SaveQueueOptions): SaveQueue {
  const entries = new Map<string, Entry>();

  const saveWhileDue = async (entry: Entry) => {
    while (entry.isDue) {
      entry.isDue = false;
      const { latest } = entry;
      const isDropped = () => entries.get(latest.id) !== entry;
      try {
        await save(latest);
        if (isDropped()) return;
        if (entry.latest === latest) {
          entries.delete(latest.id);
          onSaved(latest);
          return;
        }
      } catch (error) {
        if (isDropped()) return;
        onFailure(latest, error);
      }
    }
    entry.saving = null;
  };
  const start = (entry: Entry) => {
    entry.stopWaiting();
    entry.isDue = true;
    entry.saving ??= saveWhileDue(entry);
    return entry.saving;
  };

  return {
    put: (dashboard) => {
      const entry = entries.get(dashboard.id) ?? { latest: dashboard, stopWaiting() {}, isDue: false, saving: null };
      entries.set(dashboard.id, entry);
      entry.stopWaiting();
      entry.latest = dashboard;
      entry.stopWaiting = later(pauseMs, () => void start(entry));
    },
    unsaved: () => new Map([...entries].map(([id, { latest }]) => [id, latest])),
    flush: async () => {
      await Promise.all([...entries.values()].map(start));
    },
    drop: async (id) => {
      const entry = entries.get(id);
      if (!entry) return;
      entries.delete(id);
      entry.stopWaiting();
      entry.isDue = false;
      await entry.saving;
    },
  };
}
