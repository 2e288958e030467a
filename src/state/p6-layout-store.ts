import { dayMs } from '../basics/time';
import { sameContent } from '../basics/unchanged';
import { withUnits } from '../core/fields/filter-units';
import { type ActivityFilter, allFilters } from '../core/fields/filters';
import type { BarOptions, P6Layout } from '../core/layouts/layout';
import { completeLayout, readFilters, readLayouts } from '../core/layouts/read-layout';
import { isRearranged, withSizesOf } from '../core/layouts/rearranged';
import { classicLayout, displayWindowLayout, standardLayouts } from '../core/layouts/standard-layouts';
import { displayOpenedAt, displayRouteFromHash } from '../platform/address';
import { kept } from '../platform/kept';
import { onStoredElsewhere, readStored, readStoredText, removeStored, writeStored } from '../platform/local-storage';
import { createStore } from '../ui/create-store';
// The unit that is shown must be known before filters are read.
import './prefs-store';

interface P6LayoutState {
  layout: P6Layout;
  /** The current layout as it was when it was opened or last saved. */
  asOpened: P6Layout;
  saved: P6Layout[];
  customFilters: ActivityFilter[];
  set: (change: Partial<P6Layout>) => void;
  setBars: (change: Partial<BarOptions>) => void;
  /** Makes a copy of a layout the current one. */
  open: (layout: P6Layout) => void;
  /**
   * Names the current layout and keeps it as the last of the saved ones, in the place of a namesake; tells whether the
   * browser has kept it.
   */
  saveAs: (name: string) => boolean;
  /** Gives the saved layout that is the current one the sizes that this now has; nothing else of it changes. */
  saveSizes: () => void;
  remove: (name: string) => void;
  /** Keeps a filter as the last of the custom ones, in the place of one with its id; tells whether the browser has. */
  saveFilter: (filter: ActivityFilter) => boolean;
  deleteFilter: (id: string) => void;
}

const mainLayoutKey = 'vantrel.p6.layout.v1';
const filtersKey = 'vantrel.p6.filters.v1';
/** The id of a display window follows. */
const displayLayoutKey = `${mainLayoutKey}.d.`;

/** The layout of this window's activity table, and the layouts and filters that the user has kept. */
export const p6LayoutStore = createStore<P6LayoutState>((setState, getState) => {
  const display = displayRouteFromHash();
  const layoutKey = display ? displayLayoutKey + display.id : mainLayoutKey;
  const saved = kept('vantrel.p6.layouts.v1', readLayouts, (list) => setState({ saved: list }));
  keepFilterUnits();
  const filters = kept(filtersKey, readFilters, (customFilters) =>
    setState({ customFilters, layout: withKnownFilters(getState().layout, customFilters) }),
  );

  const show = (layout: P6Layout, asOpened = getState().asOpened) => {
    writeStored(layoutKey, { ...layout, asOpened });
    setState({ layout, asOpened });
  };
  const set = (change: Partial<P6Layout>) => show({ ...getState().layout, ...change });
  // It may stand on a wall for longer than layouts are kept.
  if (display) onStoredElsewhere(layoutKey, () => readStoredText(layoutKey) === null && set({}));

  const preset = display ? displayWindowLayout(display.view) : classicLayout;
  const stored: unknown = readStored(layoutKey, { ...preset, asOpened: preset });
  const layout = completeLayout(stored);
  return {
    layout: withKnownFilters(layout, filters.initial),
    asOpened:
      openedBefore(stored) ??
      [...saved.initial, preset, ...standardLayouts].find(({ name }) => name === layout.name) ??
      layout,
    saved: saved.initial,
    customFilters: filters.initial,
    set,
    setBars: (change) => set({ bars: { ...getState().layout.bars, ...change } }),
    open: (next) => {
      const opened = withKnownFilters(completeLayout(next), getState().customFilters);
      show(opened, opened);
    },
    saveAs: (name) => {
      const named = { ...getState().layout, name };
      show(named, named);
      return saved.change((list) => [...list.filter((one) => one.name !== name), named]);
    },
    saveSizes: () => {
      const { layout: current, asOpened } = getState();
      if (sameContent(withSizesOf(asOpened, current), asOpened)) return;
      saved.change((list) => list.map((one) => (sameContent(one, asOpened) ? withSizesOf(one, current) : one)));
      show(current, withSizesOf(asOpened, current));
    },
    remove: (name) => saved.change((list) => list.filter((one) => one.name !== name)),
    saveFilter: (filter) => filters.change((list) => [...list.filter(({ id }) => id !== filter.id), filter]),
    deleteFilter: (id) => filters.change((list) => list.filter((one) => one.id !== id)),
  };
});

/** Once another unit is shown, nobody could tell any more which one the filters of an earlier build mean. */
function keepFilterUnits(): void {
  const stored = readStored<ActivityFilter[]>(filtersKey, []);
  if (!Array.isArray(stored) || readFilters(stored).length < stored.length) return;
  const whole = withUnits(stored);
  if (whole !== stored) writeStored(filtersKey, whole);
}

/** Earlier builds kept the current layout alone. */
function openedBefore(stored: unknown): P6Layout | null {
  const { asOpened } = (stored ?? {}) as { asOpened?: unknown };
  return asOpened ? completeLayout(asOpened) : null;
}

/** Whether the current layout has changes that another one would take away. */
export function hasUnsavedLayout(): boolean {
  const { layout, asOpened, customFilters } = p6LayoutStore.getState();
  return isRearranged(withKnownFilters(asOpened, customFilters), layout);
}

/**
 * Whether the current layout was opened from the saved ones, and is still the same there. A built-in one may have a namesake
 * among them, and another window may have saved its own changes.
 */
export function isOwnLayout(): boolean {
  const { asOpened, saved, customFilters } = p6LayoutStore.getState();
  const namesake = saved.find(({ name }) => name === asOpened.name);
  return namesake !== undefined && !isRearranged(withKnownFilters(namesake, customFilters), asOpened);
}

/** The layout without the filters that have been deleted since it was kept. */
function withKnownFilters(layout: P6Layout, customFilters: readonly ActivityFilter[]): P6Layout {
  const known = new Set(allFilters(customFilters).map(({ id }) => id));
  const filters = layout.filters.filter((id) => known.has(id));
  return filters.length < layout.filters.length ? { ...layout, filters } : layout;
}

/** What a display window has kept of its layout; nothing before that was changed. */
export function displayLayout(id: string): unknown {
  return readStored<unknown>(displayLayoutKey + id, undefined);
}

/** Has a display window that is being opened begin with what another one had kept. */
export function keepDisplayLayout(id: string, layout: unknown): void {
  writeStored(displayLayoutKey + id, layout);
}

/** For how long the layout of a display window is kept after it was opened. */
const keptMs = 30 * dayMs;

/** Drops the layouts of display windows that were opened long ago: each has one of its own, and few are seen again. */
export function forgetOldDisplayLayouts(): void {
  removeStored((key) => {
    const openedAt = key.startsWith(displayLayoutKey) ? displayOpenedAt(key.slice(displayLayoutKey.length)) : null;
    return openedAt !== null && openedAt < Date.now() - keptMs;
  });
}
