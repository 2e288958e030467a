import { takingTurns } from '../../basics/turns';
import type { Dashboard } from '../../core/reports/dashboard/dashboard';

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
}

interface Entry {
  latest: Dashboard;
  timer?: ReturnType<typeof setTimeout>;
  /** The latest is to be saved as soon as the save before it has ended. */
  isDue: boolean;
  inTurn: ReturnType<typeof takingTurns>;
}

const pauseMs = 350;

export function createSaveQueue({ save, onSaved, onFailure }: SaveQueueOptions): SaveQueue {
  const entries = new Map<string, Entry>();
  const forget = (entry: Entry) => {
    clearTimeout(entry.timer);
    entry.isDue = false;
    entries.delete(entry.latest.id);
  };
  const saveNow = (entry: Entry) => {
    clearTimeout(entry.timer);
    entry.isDue = true;
    return entry.inTurn(async () => {
      if (!entry.isDue) return;
      entry.isDue = false;
      const { latest } = entry;
      const isHeld = () => entries.get(latest.id) === entry;
      try {
        await save(latest);
        if (!isHeld() || entry.latest !== latest) return;
        forget(entry);
        onSaved(latest);
      } catch (error) {
        if (isHeld()) onFailure(latest, error);
      }
    });
  };

  return {
    put: (dashboard) => {
      const entry = entries.get(dashboard.id) ?? { latest: dashboard, isDue: false, inTurn: takingTurns() };
      entries.set(dashboard.id, entry);
      entry.latest = dashboard;
      clearTimeout(entry.timer);
      entry.timer = setTimeout(() => void saveNow(entry), pauseMs);
    },
    unsaved: () => new Map([...entries].map(([id, { latest }]) => [id, latest])),
    flush: async () => {
      await Promise.all([...entries.values()].map(saveNow));
    },
    drop: async (id) => {
      const entry = entries.get(id);
      if (!entry) return;
      forget(entry);
      await entry.inTurn(async () => {});
    },
  };
}
