/*
 * Tests that unusable parts of kept display setups are mended or dropped; the storage is stubbed
 * before the import because the store reads it when created.
 */
import { expect, test, vi } from 'vitest';

test('a kept setup with sizes or places that no window can have opens in the usual size, where the browser likes', async () => {
  const choices = { dashboard: 'd1' };
  const sound = { view: 'gantt', choices, layout: { zoom: 2 }, x: -1920, y: 0, w: 1920, h: 1040 };
  const windows = [
    sound,
    { view: 'table', choices: { dashboard: 5 }, x: 'left', y: 10, w: -5, h: 1e9 },
    { x: 0, y: 0, w: 800, h: 600 },
  ];
  const kept = JSON.stringify([{ name: 'Office', windows }, { windows }, null]);
  vi.stubGlobal('localStorage', { getItem: () => kept });
  const { displaysStore } = await import('./displays-store');
  // Width -5 is below 100 and height 1e9 above 1e5, so both are replaced; y stays.
  const mended = { view: 'table', choices: {}, x: null, y: 10, w: 1400, h: 900 };
  expect(displaysStore.getState().setups).toEqual([{ name: 'Office', windows: [sound, mended] }]);
});
