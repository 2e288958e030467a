import { takingTurns } from '../../basics/turns';
import { contentMark } from '../../basics/unchanged';
import type { Dashboard } from '../../core/reports/dashboard/dashboard';
import { readDashboard } from '../../core/reports/dashboard/read-dashboard';

/** A changed dashboard that is not stored yet. */
export interface DashboardChange {
  dashboard: Dashboard;
  /** ISO text of the moment at which it was changed. */
  at: string;
  /**
   * What it may take the place of: the state that it was made from, and those that were sent since, as they may have
   * arrived without an answer. A new dashboard has none.
   */
  over: readonly KnownState[];
}

/** A state of a dashboard, or the mark of one. */
type KnownState = Dashboard | string;

/** Saves changed dashboards a moment after the last change, each for itself and one save after the other. */
export interface SaveQueue {
  /** Takes a dashboard as it has become, and as it was before; without that, it is new. */
  put: (dashboard: Dashboard, before?: Dashboard) => void;
  /** Takes a change that was made earlier, and could not be saved then. */
  resume: (change: DashboardChange) => void;
  /** Those whose last change is not stored yet, by their ids. */
  unsaved: () => ReadonlyMap<string, DashboardChange>;
  /** Saves at once whatever waits, also what could not be saved before; done when all has been tried. */
  flush: () => Promise<void>;
  /** Forgets the changes of a dashboard; done when none of them can arrive any more. */
  drop: (id: string) => Promise<void>;
}

interface SaveQueueOptions {
  /** A late change could not be saved when it was made: others may have stored the dashboard since. */
  save: (dashboard: Dashboard, change: DashboardChange, isLate: boolean) => Promise<void>;
  /** A dashboard is stored as it was last changed. */
  onSaved: (dashboard: Dashboard) => void;
  /** What could not be saved stays in the queue, and is tried again with its next change. */
  onFailure: (dashboard: Dashboard, error: unknown) => void;
}

interface Entry {
  latest: DashboardChange;
  isLate: boolean;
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
    entries.delete(entry.latest.dashboard.id);
  };
  const saveNow = (entry: Entry) => {
    clearTimeout(entry.timer);
    entry.isDue = true;
    return entry.inTurn(async () => {
      if (!entry.isDue) return;
      entry.isDue = false;
      const { dashboard } = entry.latest;
      entry.latest = { ...entry.latest, over: [...new Set([...entry.latest.over, dashboard])] };
      const isHeld = () => entries.get(dashboard.id) === entry;
      try {
        await save(dashboard, entry.latest, entry.isLate);
        if (!isHeld()) return;
        entry.isLate = false;
        entry.latest = { ...entry.latest, over: [dashboard] };
        if (entry.latest.dashboard !== dashboard) return;
        forget(entry);
        onSaved(dashboard);
      } catch (error) {
        entry.isLate = true;
        if (isHeld()) onFailure(dashboard, error);
      }
    });
  };
  const take = (latest: DashboardChange, isLate: boolean) => {
    const { id } = latest.dashboard;
    const entry = entries.get(id) ?? { latest, isLate, isDue: false, inTurn: takingTurns() };
    entries.set(id, entry);
    entry.latest = latest;
    clearTimeout(entry.timer);
    entry.timer = setTimeout(() => void saveNow(entry), pauseMs);
  };

  return {
    put: (dashboard, before) => {
      const over = entries.get(dashboard.id)?.latest.over ?? (before ? [before] : []);
      take({ dashboard, at: new Date().toISOString(), over }, false);
    },
    resume: (change) => take(change, true),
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

/**
 * Stands for what has been made of a dashboard, as any place gives it back. Unlike a date, it needs no clocks that agree.
 * What is chosen in its slicers is no work, and does not count. Nor do the ids of widgets: those that were stored without
 * one get another with each reading.
 */
export function stateMark(state: KnownState): string {
  if (typeof state === 'string') return state;
  const { widgets, slices, ...others } = readDashboard(state) ?? state;
  return contentMark({ ...others, widgets: widgets.map((widget) => ({ ...widget, id: '' })), updatedAt: '' });
}
