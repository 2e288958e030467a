/*
 * Checks that a kept box template is read part by part, so that one unusable value does not cost
 * the others.
 */
import { expect, test, vi } from 'vitest';

test.each([
  ['{"fields":["code",7,"no such column"],"width":9000}', ['code', '', 'no such column', ''], 150],
  ['{"fields":"code","width":200}', ['code', 'name', 'start', 'finish'], 200],
  ['[', ['code', 'name', 'start', 'finish'], 150],
])('of a kept box template, what can be read counts: %s', async (kept, fields, width) => {
  vi.stubGlobal('localStorage', { getItem: () => kept });
  // Makes the import below run the module again with this case's storage.
  vi.resetModules();
  const { networkBoxStore } = await import('./network-box-store');
  expect(networkBoxStore.getState()).toMatchObject({ fields, width });
});
