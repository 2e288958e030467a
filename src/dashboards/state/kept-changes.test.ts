import { beforeEach, expect, it, vi } from 'vitest';
import type { Dashboard } from '../../core/reports/dashboard/dashboard';
import { keepChanges, takeKeptChanges } from './kept-changes';

const board = (id: string, name: string, minute = 0): Dashboard => {
  return { id, name, projectId: null, widgets: [], updatedAt: `2026-01-01T10:0${minute}:00.000Z` };
};
const change = (place: string, dashboard: Dashboard, minute: number) => {
  return { place, dashboard, at: `2026-01-01T10:0${minute}:00.000Z` };
};

let isFull: boolean;

beforeEach(() => {
  const stored = new Map<string, string>();
  isFull = false;
  const setItem = (key: string, text: string) => {
    if (isFull) throw new Error('QuotaExceededError');
    stored.set(key, text);
  };
  vi.stubGlobal('localStorage', { getItem: (key: string) => stored.get(key) ?? null, setItem });
});

it('gives a place its changes back once, without what is newer there or deleted', () => {
  keepChanges([change('here', board('a', 'Old'), 1), change('there', board('a', 'Other'), 1)]);
  keepChanges([
    change('here', board('a', 'New'), 2),
    change('here', board('b', 'Late'), 2),
    change('here', board('c', 'Gone'), 2),
  ]);
  const stored = [board('a', 'Stored', 1), board('b', 'Saved since', 3)];
  expect(takeKeptChanges('here', stored)).toEqual([board('a', 'New')]);
  expect(takeKeptChanges('here', stored)).toEqual([]);
  expect(takeKeptChanges('there', stored)).toEqual([]);
  expect(keepChanges([])).toBe(true);
});

it('tells when the browser has no room for them', () => {
  isFull = true;
  expect(keepChanges([change('here', board('a', 'New'), 1)])).toBe(false);
});
