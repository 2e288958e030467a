/*
 * Checks the P6 layout store across reloads and across windows of one browser. A map usually
 * serves as localStorage and outlives the windows: each opening loads the store's module afresh,
 * so opening again on the same map is a reload or a second window. The address hash makes it the
 * main window or a display window, which decides the key of its layout. Changes by another window
 * go straight into the map, followed by a storage event where the open window is to hear of them.
 */
import { afterEach, expect, test, vi } from 'vitest';
import type { ActivityFilter } from '../core/fields/filters';
import { classicLayout, standardLayouts } from '../core/layouts/standard-layouts';

const layoutKey = 'vantrel.p6.layout.v1';
const filter = (id: string): ActivityFilter => ({ id, name: id, match: 'all', rules: [{ field: 'tf', op: 'empty' }] });

/** The store of a newly opened window of a browser that keeps its settings in a map. */
async function openWindow(kept: Map<string, string>, hash = '') {
  return (await loadStore(kept, hash)).p6LayoutStore.getState;
}

async function loadStore(kept: Map<string, string>, hash = '') {
  vi.stubGlobal('localStorage', { getItem: (key: string) => kept.get(key) ?? null, setItem: kept.set.bind(kept) });
  // The store takes its key and its preset from the hash while it loads, so both globals must be
  // set before the import.
  vi.stubGlobal('location', { hash });
  vi.resetModules();
  return import('./p6-layout-store');
}

afterEach(() => vi.unstubAllGlobals());

test('a kept layout is completed, and what has the wrong shape in it is passed over', async () => {
  const note = { id: 't', date: 0, activityId: null, text: 'Note', color: '#0b2545', show: true };
  // One text fails by its colour and one by its date. Each is dropped singly, while the good one
  // and the rest of `bars` stay.
  const texts = [note, { ...note, color: 'url(x)' }, { ...note, date: null }];
  const stored = { name: 'Old', columns: 5, sort: null, zoom: 0, groupBy: 'status', bars: { float: true, texts } };
  const store = await openWindow(new Map([[layoutKey, JSON.stringify(stored)]]));
  const bars = { ...classicLayout.bars, float: true, texts: [note] };
  expect(store().layout).toEqual({ ...classicLayout, name: 'Old', groupBy: 'status', bars });
});

test('every standard layout is opened as it is', async () => {
  const store = await openWindow(new Map());
  for (const layout of standardLayouts) {
    store().open(layout);
    expect(store().layout).toEqual(layout);
  }
});

test('a window knows after a reload whether its layout was changed, also one that an earlier build has kept', async () => {
  const kept = new Map<string, string>();
  const isChanged = async (hash?: string) => (await loadStore(kept, hash)).hasUnsavedLayout();
  expect([await isChanged(), await isChanged('#display=gantt&id=7')]).toEqual([false, false]);
  (await openWindow(kept))().set({ groupBy: 'status' });
  expect(await isChanged()).toBe(true);
  // Without `asOpened` in the record, the store compares with the layout of the same name, here
  // the classic one. Another zoom alone does not count as a change that could be lost, but another
  // grouping does.
  kept.set(layoutKey, JSON.stringify({ ...classicLayout, zoom: 2 }));
  expect(await isChanged()).toBe(false);
  kept.set(layoutKey, JSON.stringify({ ...classicLayout, groupBy: 'status' }));
  expect(await isChanged()).toBe(true);
});

test('a layout saved under a known name takes its place, at the end', async () => {
  const kept = new Map<string, string>();
  const store = await openWindow(kept);
  store().saveAs('Weekly');
  store().saveAs('Monthly');
  store().set({ zoom: 2 });
  store().saveAs('Weekly');
  const { saved } = (await openWindow(kept))();
  // Saving removes the namesake and appends: Weekly, Monthly becomes Monthly, Weekly. Monthly was
  // saved before the zoom changed and keeps its 1.
  expect(saved.map(({ name, zoom }) => `${name} ${zoom}`)).toEqual(['Monthly 1', 'Weekly 2']);
});

test('filters of an earlier build keep the unit that was shown when they are first opened', async () => {
  const rule = { field: 'tf', op: 'le', value: '50' };
  const kept = new Map([
    ['vantrel.p6.filters.v1', JSON.stringify([{ ...filter('F1'), rules: [rule] }])],
    ['vantrel.p6.prefs.v1', '{"durationUnit":"h"}'],
  ]);
  // Opened only for its effect: while loading, the store writes the unit shown now, 'h', into the
  // kept rule. The later switch to 'd' therefore cannot change what 50 means.
  await openWindow(kept);
  kept.set('vantrel.p6.prefs.v1', '{"durationUnit":"d"}');
  expect((await openWindow(kept))().customFilters[0].rules).toEqual([{ ...rule, unit: 'h' }]);
});

test('windows share their filters without losing any, and keep their own layouts', async () => {
  const kept = new Map([['vantrel.p6.filters.v1', '[{"id":"no rules"}]']]);
  const main = await openWindow(kept);
  const display = await openWindow(kept, '#display=gantt&id=7');
  main().saveFilter(filter('F1'));
  // This window opened before F1 was saved and has had no event since. F1 survives because a
  // change starts from the list that is stored, not from the one in memory.
  display().saveFilter(filter('F2'));
  display().set({ filters: ['F1', 'F2'] });
  display().deleteFilter('F2');
  expect(display().customFilters).toEqual([filter('F1')]);
  expect(display().layout).toMatchObject({ showTable: false, filters: ['F1'] });
  expect((await openWindow(kept))().layout).toEqual(classicLayout);
});

test('a filter that another window deletes is no longer applied here, which changes nothing that is kept', async () => {
  const kept = new Map([['vantrel.p6.filters.v1', JSON.stringify([filter('F1'), filter('F2')])]]);
  const others = new EventTarget();
  vi.stubGlobal('addEventListener', others.addEventListener.bind(others));
  const store = await openWindow(kept);
  store().set({ filters: ['F1', 'critical', 'F2'] });
  // The deletion takes F1 out of the layout in memory only, so the record still names it. The next
  // window drops it again on reading; 'critical' is built in and stays known.
  const keptLayout = kept.get(layoutKey);
  kept.set('vantrel.p6.filters.v1', JSON.stringify([filter('F2')]));
  others.dispatchEvent(Object.assign(new Event('storage'), { key: 'vantrel.p6.filters.v1' }));
  expect(store().customFilters).toEqual([filter('F2')]);
  expect(store().layout.filters).toEqual(['critical', 'F2']);
  expect(kept.get(layoutKey)).toBe(keptLayout);
  expect((await openWindow(kept))().layout.filters).toEqual(['critical', 'F2']);
});

test('layouts of display windows are dropped 30 days after those were opened, and nothing else is', async () => {
  // The id holds the time of opening in base 36, with one more character after it. An id such as
  // '7' gives no time to judge by, so its layout is kept.
  const opened = (daysAgo: number) => `${layoutKey}.d.${(Date.now() - daysAgo * 86_400_000).toString(36)}0`;
  const left = [layoutKey, `${layoutKey}.d.7`, opened(0), opened(29), 'vantrel.p6.layouts.v1', 'other'];
  const storage = Object.fromEntries([opened(31), ...left, opened(400)].map((key) => [key, '{}']));
  const remove = (key: string) => delete storage[key];
  const { forgetOldDisplayLayouts } = await import('./p6-layout-store');
  vi.stubGlobal('localStorage', Object.defineProperty(storage, 'removeItem', { value: remove }));
  forgetOldDisplayLayouts();
  expect(Object.keys(storage)).toEqual(left);
});

test('a display window that stays open keeps its layout when another window drops it', async () => {
  const kept = new Map<string, string>();
  const others = new EventTarget();
  vi.stubGlobal('addEventListener', others.addEventListener.bind(others));
  const key = `${layoutKey}.d.7`;
  (await openWindow(kept, '#display=table&id=7'))().set({ groupBy: 'status' });
  kept.delete(key);
  // On this event the display window finds its record gone and writes its layout again, which is
  // why the next window with id 7 still has the grouping.
  others.dispatchEvent(Object.assign(new Event('storage'), { key }));
  expect((await openWindow(kept, '#display=table&id=7'))().layout).toMatchObject({
    groupBy: 'status',
    showGantt: false,
  });
});

test('a browser without room loses nothing while the page is open, also once another window has found some', async () => {
  const filtersKey = 'vantrel.p6.filters.v1';
  const kept = new Map([[filtersKey, '[]']]);
  // Must come before the window is opened, since `loadStore` binds the `set` that the map has at
  // that moment.
  const full = vi.spyOn(kept, 'set').mockImplementation(() => {
    throw new Error('full');
  });
  const store = await openWindow(kept);
  store().saveFilter(filter('F1'));
  store().saveFilter(filter('F2'));
  expect(store().customFilters).toHaveLength(2);
  full.mockRestore();
  kept.set(filtersKey, JSON.stringify([filter('F3')]));
  store().saveFilter(filter('F4'));
  // What the other window stored comes first, then the two filters that were refused, then the new
  // one.
  expect(store().customFilters.map(({ id }) => id)).toEqual(['F3', 'F1', 'F2', 'F4']);
});

test('what the browser refuses to keep lasts in this window, which is told so', async () => {
  const store = await openWindow(new Map());
  expect(store().saveAs('Weekly')).toBe(true);
  vi.stubGlobal('localStorage', {
    getItem: () => null,
    setItem: () => {
      throw new Error('QuotaExceededError');
    },
  });
  expect([store().saveAs('Monthly'), store().saveFilter(filter('Long'))]).toEqual([false, false]);
  // The refused Monthly must still be there after another change, although reading the storage now
  // gives nothing.
  store().saveAs('Daily');
  expect(
    store()
      .saved.slice(-2)
      .map(({ name }) => name),
  ).toEqual(['Monthly', 'Daily']);
  expect(store().customFilters).toEqual([filter('Long')]);
});
