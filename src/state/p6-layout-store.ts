import type { ActivityFilter } from '../core/fields/filters';
import type { BarOptions, P6Layout } from '../core/layouts/layout';
import { completeLayout, readFilters, readLayouts } from '../core/layouts/read-layout';
import { classicLayout, displayWindowLayout } from '../core/layouts/standard-layouts';
import { displayRouteFromHash } from '../platform/address';
import { readStored, writeStored } from '../platform/local-storage';
import { createStore } from '../ui/create-store';

export interface P6LayoutState {
  layout: P6Layout;
  saved: P6Layout[];
  customFilters: ActivityFilter[];
  set: (change: Partial<P6Layout>) => void;
  setBars: (change: Partial<BarOptions>) => void;
  /** Makes a copy of a layout the current one. */
  open: (layout: P6Layout) => void;
  /** Names the current layout and keeps it as the last of the saved ones, in the place of a namesake. */
  saveAs: (name: string) => void;
  remove: (name: string) => void;
  /** Keeps a filter as the last of the custom ones, in the place of one with its id. */
  saveFilter: (filter: ActivityFilter) => void;
  deleteFilter: (id: string) => void;
}

/** The layout of this window's activity table, and the layouts and filters that the user has kept. */
export const p6LayoutStore = createStore<P6LayoutState>((setState, getState) => {
  const display = displayRouteFromHash();
  const layoutKey = `vantrel.p6.layout.v1${display ? `.d.${display.id}` : ''}`;
  const saved = keptList('vantrel.p6.layouts.v1', readLayouts);
  const filters = keptList('vantrel.p6.filters.v1', readFilters);

  const show = (layout: P6Layout) => {
    writeStored(layoutKey, layout);
    setState({ layout });
  };
  const set = (change: Partial<P6Layout>) => show({ ...getState().layout, ...change });

  return {
    layout: completeLayout(readStored(layoutKey, display ? displayWindowLayout(display.view) : classicLayout)),
    saved: saved.initial,
    customFilters: filters.initial,
    set,
    setBars: (change) => set({ bars: { ...getState().layout.bars, ...change } }),
    open: (layout) => show(completeLayout(layout)),
    saveAs: (name) => {
      set({ name });
      setState({ saved: saved.change((list) => [...list.filter((one) => one.name !== name), getState().layout]) });
    },
    remove: (name) => setState({ saved: saved.change((list) => list.filter((one) => one.name !== name)) }),
    saveFilter: (filter) =>
      setState({ customFilters: filters.change((list) => [...list.filter(({ id }) => id !== filter.id), filter]) }),
    deleteFilter: (id) => {
      setState({ customFilters: filters.change((list) => list.filter((one) => one.id !== id)) });
      set({ filters: getState().layout.filters.filter((applied) => applied !== id) });
    },
  };
});

/** A list that all windows share: a change starts from what is kept now, which another window may have written. */
function keptList<Item>(key: string, read: (stored: unknown) => Item[]) {
  let list = read(readStored(key, []));
  let isKept = true;
  return {
    initial: list,
    change: (change: (list: Item[]) => Item[]): Item[] => {
      // After the browser has refused a write, what it holds is older than what this window has.
      list = change(isKept ? read(readStored(key, list)) : list);
      isKept = writeStored(key, list);
      return list;
    },
  };
}
