import type { Schedule } from '../core/schedule/schedule';
import type { Autosave } from '../storage/session-record';
import { createStore } from '../ui/create-store';

interface AutosaveState {
  /** A session that has been left, until it is restored or discarded. Others may follow it. */
  offer: Autosave | null;
  /** When the open project was last autosaved. */
  autosavedAt: number | null;
  /** The project as it was then, which is not kept in memory for this alone. */
  autosaved: WeakRef<Schedule> | null;
  /**
   * Is told when a project is about to be saved as it is now, by the `session` of the project store. What it gives resolves,
   * once that has been stored, when no older work is left to be offered again.
   */
  followSave: (session: number) => () => Promise<void>;
}

export const autosaveStore = createStore<AutosaveState>(() => ({
  offer: null,
  autosavedAt: null,
  autosaved: null,
  followSave: () => async () => {},
}));
