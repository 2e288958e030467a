import { aNumberFrom, aText, listOf, orNull, recordOf } from '../basics/shapes';
import { readStored, writeStored } from '../platform/local-storage';
import { createStore } from '../ui/create-store';

/** Where a display window stands on the screens, in their pixels, and what it shows. */
export interface DisplayPlacement {
  view: string;
  /** Null leaves the place to the browser. */
  x: number | null;
  y: number | null;
  w: number;
  h: number;
  /** The monitor that it was placed on. */
  screen?: string;
}

/** Display windows that are opened together. */
export interface DisplaySetup {
  name: string;
  windows: DisplayPlacement[];
}

interface DisplaysState {
  /** Whether the Displays dialog is shown. */
  open: boolean;
  setups: DisplaySetup[];
  /** The windows that the browser has not let open yet. */
  queue: DisplayPlacement[];
  show: (open: boolean) => void;
  /** Keeps a setup as the last one, in the place of a namesake. */
  save: (setup: DisplaySetup) => void;
  remove: (name: string) => void;
  setQueue: (queue: DisplayPlacement[]) => void;
}

const setupsKey = 'vantrel.displays.v1';

export const displaysStore = createStore<DisplaysState>((set) => {
  /** Other main windows keep theirs under the same key, so a change starts from what is there now. */
  const keep = (change: (setups: DisplaySetup[]) => DisplaySetup[]) => {
    const setups = change(readDisplaySetups());
    writeStored(setupsKey, setups);
    set({ setups });
  };
  return {
    open: false,
    setups: readDisplaySetups(),
    queue: [],
    show: (open) => set({ open }),
    save: (setup) => keep((setups) => [...setups.filter(({ name }) => name !== setup.name), setup]),
    remove: (removed) => keep((setups) => setups.filter(({ name }) => name !== removed)),
    setQueue: (queue) => set({ queue }),
  };
});

const aPixelCount = aNumberFrom(-1e6, 1e6);

const aPlacement = recordOf<DisplayPlacement>(
  { view: aText, x: orNull(aPixelCount), y: orNull(aPixelCount), w: aPixelCount, h: aPixelCount, screen: aText },
  ['view', 'x', 'y', 'w', 'h'],
);

const aSetup = recordOf<DisplaySetup>({ name: aText, windows: listOf(aPlacement) }, ['name', 'windows']);

/** The setups that the browser keeps. */
export function readDisplaySetups(): DisplaySetup[] {
  return listOf(aSetup)(readStored(setupsKey, [])) ?? [];
}

const anywhere = { x: null, y: null };

/** Setups to begin with. */
export const exampleDisplaySetups: readonly DisplaySetup[] = [
  {
    name: 'Two monitors: Gantt + details',
    windows: [
      { view: 'gantt', ...anywhere, w: 1400, h: 900 },
      { view: 'details', ...anywhere, w: 900, h: 700 },
    ],
  },
  {
    name: 'Progress update: sheet + Gantt',
    windows: [
      { view: 'progress', ...anywhere, w: 1200, h: 900 },
      { view: 'gantt', ...anywhere, w: 1400, h: 900 },
    ],
  },
  {
    name: 'Three monitors: table, Gantt, dashboard',
    windows: [
      { view: 'table', ...anywhere, w: 1100, h: 900 },
      { view: 'gantt', ...anywhere, w: 1400, h: 900 },
      { view: 'dashboard', ...anywhere, w: 1400, h: 900 },
    ],
  },
];
