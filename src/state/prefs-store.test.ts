/*
 * Checks that the preferences store reads what is stored again with each change, repairs values it
 * cannot use, and passes the result on to the formatters. A map stands behind `localStorage`, so a
 * test can alter the stored text as another window would. Both tests share one store.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { displaySettings } from '../core/fields/display';
import { prefsStore } from './prefs-store';

const key = 'vantrel.p6.prefs.v1';
const stored = new Map<string, string>();

beforeEach(() => {
  stored.clear();
  vi.stubGlobal('localStorage', {
    getItem: (name: string) => stored.get(name) ?? null,
    setItem: (name: string, value: string) => stored.set(name, value),
  });
});

test('preferences that cannot be read give way to the usual ones', () => {
  const { getState } = prefsStore;
  stored.set(key, '{"decimals":"many","durationUnit":"h","currencyDecimals":900}');
  // An empty change is enough to have the text read again: "many" gives way to 1, and 900 is
  // clamped to 6.
  getState().set({});
  expect(getState()).toMatchObject({ decimals: 1, durationUnit: 'h', currencyDecimals: 6 });
  stored.set(key, '{');
  getState().set({});
  expect(getState()).toMatchObject({ decimals: 1, durationUnit: 'd' });
});

test('a change holds at once, is kept, and leaves what another window has changed', () => {
  prefsStore.getState().set({ decimals: 2 });
  stored.set(key, JSON.stringify({ ...JSON.parse(stored.get(key)!), currency: '$' }));
  prefsStore.getState().set({ showTime: true });
  const expected = { decimals: 2, currency: '$', showTime: true };
  expect(displaySettings).toMatchObject(expected);
  expect(prefsStore.getState()).toMatchObject(expected);
  expect(JSON.parse(stored.get(key)!)).toMatchObject(expected);
});
