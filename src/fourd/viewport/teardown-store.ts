import type { TourState } from '../../core/model/playback/live-panel';
import type { TeardownCut } from '../../core/model/records';
import { createStore } from '../../ui/create-store';
import type { ExplodeMode } from '../viewer/explode';

/** How the teardown panel takes the model apart. The view shows it while the panel is open. */
export interface Teardown {
  isOpen: boolean;
  /** 0 to 1. */
  explode: number;
  explodeBy: ExplodeMode;
  cut: TeardownCut | null;
  /** The elements on which work is under way stand out. */
  focus: boolean;
  tour: TourState;
}

export const teardownStore = createStore<Teardown>(() => ({
  isOpen: false,
  explode: 0,
  explodeBy: 'storeys',
  cut: null,
  focus: false,
  tour: 'off',
}));
