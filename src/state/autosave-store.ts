import type { Schedule } from '../core/schedule/schedule';
import type { Autosave } from '../storage/autosave-record';
import { createStore } from '../ui/create-store';

interface AutosaveState {
  /** The last session as it was found at the start, until it is restored or discarded. */
  offer: Autosave | null;
  /** When the open project was last autosaved. */
  autosavedAt: number | null;
  /** The project as it was then, which is not kept in memory for this alone. */
  autosaved: WeakRef<Schedule> | null;
}

export const autosaveStore = createStore<AutosaveState>(() => ({ offer: null, autosavedAt: null, autosaved: null }));
