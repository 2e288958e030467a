/*
 * Puts unsaved changes into browser storage and takes them out against a list of what a place has
 * stored by now. The storage is a Map behind a stubbed `localStorage`, new for each test, which a
 * test can also fill directly or declare full. Where it matters only which changes come back,
 * `taken` reduces them to the names of their dashboards.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import type { Dashboard } from '../../core/reports/dashboard/dashboard';
import { forgetChanges, keepChanges, takeKeptChanges } from './kept-changes';

const minute = (number: number) => `2026-01-01T10:0${number}:00.000Z`;
const board = (id: string, name: string, updatedAt = ''): Dashboard => {
  return { id, name, projectId: null, widgets: [], updatedAt };
};
const user = (name: string) => ({ email: `${name}@site.example`, name, role: 'planner' as const });
const here = { place: 'here', user: null };
/**
 * `over` holds one state, so the change is to a dashboard that was stored before: once that is
 * missing from the list, the change is dropped. A new dashboard needs an empty `over`.
 */
const change = (owner: typeof here | { place: string; user: ReturnType<typeof user> }, dashboard: Dashboard) => {
  return { owner, dashboard, at: minute(1), over: [board(dashboard.id, 'Before')] };
};

let stored: Map<string, string>;
let isFull: boolean;

beforeEach(() => {
  stored = new Map();
  isFull = false;
  const setItem = (key: string, text: string) => {
    if (isFull) throw new Error('QuotaExceededError');
    stored.set(key, text);
  };
  vi.stubGlobal('localStorage', { getItem: (key: string) => stored.get(key) ?? null, setItem });
});

const taken = (...values: Parameters<typeof takeKeptChanges>) =>
  takeKeptChanges(...values).map(({ dashboard }) => dashboard.name);

// 'New' replaces 'Old', having the same place, person and id. 'Arrived' is left out because its
// mark equals that of the listed one, as marks ignore `updatedAt`. 'Gone' is not listed and has an
// `over`, so it counts as deleted, while 'Made just now' has none and comes back.
it('gives a place its changes back once, without what is stored there or deleted', () => {
  keepChanges([change(here, board('a', 'Old')), change({ ...here, place: 'there' }, board('a', 'Other'))]);
  keepChanges([change(here, board('a', 'New')), change(here, board('b', 'Arrived')), change(here, board('c', 'Gone'))]);
  keepChanges([{ ...change(here, board('d', 'Made just now')), over: [] }]);
  const listed = [board('a', 'Stored since', minute(3)), board('b', 'Arrived', minute(2))];
  expect(taken(here, listed)).toEqual(['New', 'Made just now']);
  expect(taken(here, listed)).toEqual([]);
  expect(taken({ ...here, place: 'there' }, listed)).toEqual(['Other']);
});

it('keeps the changes of one person from the next who signs in there', () => {
  const [ann, ben] = ['Ann', 'Ben'].map((name) => ({ place: 'server', user: user(name) }));
  keepChanges([change(ann, board('a', "Ann's")), change(ben, board('a', "Ben's"))]);
  expect(taken(ben, [board('a', 'Stored')])).toEqual(["Ben's"]);
  expect(taken(ann, [board('a', 'Stored')])).toEqual(["Ann's"]);
});

// Matching goes by `at` and the dashboard's id, so the same changes must be passed that were kept.
it('forgets what a window has kept that was not left after all', () => {
  const changes = [change(here, board('a', 'New'))];
  keepChanges(changes);
  forgetChanges(changes);
  expect(taken(here, [board('a', 'Stored')])).toEqual([]);
});

// These entries have neither `by` nor `over`, so they fit any person and `updatedAt` decides. 'a'
// was stored at 10:01, before the kept 10:02, and may be replaced; 'b' was stored at 10:03, so its
// listed state does not get into `over`. The `at` of 10:04 is not compared.
it('goes by the clocks with what earlier builds have kept', () => {
  const kept = ['a', 'b'].map((id) => ({ place: 'here', dashboard: board(id, 'Kept', minute(2)), at: minute(4) }));
  stored.set('vantrel.reports.unsaved.v1', JSON.stringify(kept));
  const listed = [board('a', 'Older', minute(1)), board('b', 'Newer', minute(3))];
  expect(takeKeptChanges(here, listed).map(({ over }) => over.includes(listed[0]))).toEqual([true, false]);
});

// An empty list succeeds even now, as it returns before anything is written.
it('tells when the browser has no room for them', () => {
  isFull = true;
  expect(keepChanges([change(here, board('a', 'New'))])).toBe(false);
  expect(keepChanges([])).toBe(true);
});
