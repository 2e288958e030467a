/*
 * Tests presence by open databases, on an IndexedDB in memory and with a `navigator` that has no
 * locks.
 */
import 'fake-indexeddb/auto';
import { expect, test, vi } from 'vitest';
import { hasGone, holdPresence } from './presence';

// It asks for some seconds.
const startTimer = globalThis.setTimeout;

test('without locks, everybody who asks hears whether a page is there', async () => {
  vi.stubGlobal('navigator', {});
  vi.stubGlobal('setTimeout', (due: () => void) => startTimer(due, 300));
  const letGo = await holdPresence('a');
  await holdPresence('b');
  // The second question meets a deletion that still waits, so the shortened timer answers it.
  expect([await hasGone('a'), await hasGone('a'), await hasGone('never there')]).toEqual([false, false, true]);
  letGo();
  await vi.waitFor(async () => expect(await hasGone('a')).toBe(true));
});
