/*
 * Checks the settings store of the Microsoft Project layout, and the selection of tasks, as a
 * window would use them. Opening a window loads the modules anew over a map that serves as
 * localStorage, so their start-up code reads what the map holds. Tests then change the store or
 * the map and look at either, or at a second window. A change by another window is a write to the
 * map followed by a storage event.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { exampleProject } from '../core/schedule/example-project.fixture';

const storageKey = 'vantrel.msp.ui.v1';

/** The modules of a newly opened window whose browser has kept a record of the layout. */
async function openWindow(record: unknown = {}) {
  const kept = new Map([[storageKey, JSON.stringify(record)]]);
  vi.stubGlobal('localStorage', { getItem: (key: string) => kept.get(key) ?? null, setItem: kept.set.bind(kept) });
  // The store reads what is kept while its module loads, so the stub comes first and cached
  // modules are dropped. Without the reset, a second window would get the first one's store with
  // its state.
  vi.resetModules();
  const ui = await import('./msp-ui-store');
  const selection = await import('./task-selection');
  const { projectStore } = await import('./project-store');
  return { kept, ui, selection, projectStore };
}

afterEach(() => vi.unstubAllGlobals());

test('what the browser has kept comes back, and what no screen could work with takes its default', async () => {
  const record = { autoCalc: false, pxPerDay: 0, sheetWidth: 'wide', format: { baseline: true, barText: 'all' } };
  const { ui, kept } = await openWindow(record);
  const { getState } = ui.mspUiStore;
  expect(getState()).toMatchObject({ autoCalc: false, pxPerDay: 12, sheetWidth: 640, view: 'gantt' });
  expect(getState().format).toMatchObject({ baseline: true, barText: 'resources', summaryTasks: true });

  const condition = { join: 'or', field: 'udf:Zone', test: 'within', value: 'A', value2: 'C' } as const;
  const customFilters = [{ name: 'Zones', rows: [condition] }];
  // Only fields of `MspSettings` are written. `view` and `customFilter` last as long as the
  // window, so the next one starts with 'gantt' and null.
  getState().set({ view: 'tracking', pxPerDay: 3, customFilters, customFilter: 'Zones' });
  const { ui: next } = await openWindow(JSON.parse(kept.get(storageKey)!));
  const expected = { view: 'gantt', pxPerDay: 3, autoCalc: false, customFilters, customFilter: null };
  expect(next.mspUiStore.getState()).toMatchObject(expected);
});

test("windows keep each other's settings, and show the same filters", async () => {
  const others = new EventTarget();
  vi.stubGlobal('addEventListener', others.addEventListener.bind(others));
  const { ui, kept } = await openWindow();
  const stored = () => JSON.parse(kept.get(storageKey)!);
  const customFilters = [{ name: 'Mine', rows: [] }];
  kept.set(storageKey, JSON.stringify({ pxPerDay: 3, customFilters }));
  others.dispatchEvent(Object.assign(new Event('storage'), { key: storageKey }));
  expect(ui.mspUiStore.getState()).toMatchObject({ pxPerDay: 12, customFilters });
  // Lays just the changed field over what is stored: writing all settings of this window would put
  // its 12 in the place of the other's 3.
  ui.mspUiStore.setState({ showTimeline: false });
  expect(stored()).toMatchObject({ pxPerDay: 3, customFilters, showTimeline: false });

  ui.mspUiStore.setState({ customFilter: 'Mine' });
  kept.set(storageKey, JSON.stringify({ customFilters: [] }));
  others.dispatchEvent(Object.assign(new Event('storage'), { key: storageKey }));
  expect(ui.mspUiStore.getState().customFilter).toBeNull();
});

// Steps within 0.01 of the current zoom are passed over: from 12.005, zooming out needs a step
// below 11.995 and so gives 6. At 48 and 0.4 no further step exists, and the zoom stays.
test.each([
  [48, 48, 24],
  [0.4, 0.8, 0.4],
  [1, 1.6, 0.8],
  [12.005, 24, 6],
])('from %d pixels per day, zooming leads to the next step', async (pxPerDay, larger, smaller) => {
  const { ui } = await openWindow({ pxPerDay });
  ui.zoomIn();
  expect(ui.mspUiStore.getState().pxPerDay).toBe(larger);
  ui.mspUiStore.setState({ pxPerDay });
  ui.zoomOut();
  expect(ui.mspUiStore.getState().pxPerDay).toBe(smaller);
});

test('selected tasks and summary tasks come in the order of the outline, by their kind and id', async () => {
  const { selection, projectStore } = await openWindow();
  const wbs = [{ id: 'id-B', parentId: null, code: 'S', name: 'Summary', seq: 1 }];
  const project = exampleProject({ A: { wbsId: 'id-B' }, B: { wbsId: 'id-B' }, C: { wbsId: 'id-B' } }, [], { wbs });
  projectStore.getState().setSchedule(project);
  // The summary and one task share the id 'id-B', so only the kind tells their rows apart.
  selection.selectTaskRows(new Set(['id-C', 'id-B']), new Set(['id-B']));
  expect(selection.selectedTasksInRowOrder()).toEqual(['id-B', 'id-C']);
  expect(selection.selectedRowsInRowOrder().map(({ kind, id }) => `${kind} ${id}`)).toEqual([
    'wbs id-B',
    'activity id-B',
    'activity id-C',
  ]);
  // Whoever selects a task anew means it alone.
  projectStore.getState().selectActivity('id-A');
  expect(selection.selectedRowsInRowOrder()).toEqual([{ kind: 'activity', id: 'id-A' }]);
});
