import { aNumberFrom, aText, listOf, orNull, recordOf, recordWith, valuesOf } from '../basics/shapes';
import type { DisplayRoute } from '../platform/address';
import { kept } from '../platform/kept';
import { createStore } from '../ui/create-store';

/** Where a display window stands on the screens, in their pixels, and what it shows. */
export interface DisplayPlacement {
  view: string;
  /** The dashboard, and what else was chosen in it. */
  choices?: DisplayRoute['choices'];
  /** What it kept of its layout, as the next window reads it; absent for the layout that its view begins with. */
  layout?: unknown;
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
  /** Keeps a setup as the last one, in the place of a namesake; tells whether the browser has. */
  save: (setup: DisplaySetup) => boolean;
  remove: (name: string) => void;
  setQueue: (queue: DisplayPlacement[]) => void;
}

/** A size or a place that no window can have gives way to the usual size, and to the browser's choice of the place. */
const aPlacement = recordWith<DisplayPlacement>(
  {
    view: aText,
    choices: valuesOf(aText),
    layout: (value) => value,
    x: orNull(aNumberFrom(-1e5, 1e5)),
    y: orNull(aNumberFrom(-1e5, 1e5)),
    w: aNumberFrom(100, 1e5),
    h: aNumberFrom(100, 1e5),
    screen: aText,
  },
  ['view'],
  () => ({ x: null, y: null, w: 1400, h: 900 }),
);

const aSetup = recordOf<DisplaySetup>({ name: aText, windows: listOf(aPlacement) }, ['name', 'windows']);
const readSetups = (stored: unknown) => listOf(aSetup)(stored) ?? [];

/** The Displays dialog, the setups that the user has kept, and the windows that wait for the browser. */
export const displaysStore = createStore<DisplaysState>((set) => {
  const keptSetups = kept('vantrel.displays.v1', readSetups, (setups) => set({ setups }));
  return {
    open: false,
    setups: keptSetups.initial,
    queue: [],
    show: (open) => set({ open }),
    save: (setup) => keptSetups.change((setups) => [...setups.filter(({ name }) => name !== setup.name), setup]),
    remove: (removed) => keptSetups.change((setups) => setups.filter(({ name }) => name !== removed)),
    setQueue: (queue) => set({ queue }),
  };
});
