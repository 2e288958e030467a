/*
 * Tests how the stored configuration is read, which backend follows from it, when that backend
 * stays the same object, and what is written back. The store reads its configuration as it is
 * created, so each load stubs the storage first and then imports the module anew. Tests look into
 * the shared map for what was written, and one writes to it as another tab would.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { type AppConfig, defaultAppConfig } from './app-config';

const key = 'vantrel.config.v1';
const stored = new Map<string, string>();

const onServer = {
  storage: 'server',
  serverUrl: 'https://plan.example',
  token: 'first',
  user: { email: 'ada@plan.example', name: 'Ada', role: 'planner' },
} as const;

/** The store of a page that has just been loaded, in a browser that keeps this text. */
async function loadPage(text: string | null, setItem: Storage['setItem'] = stored.set.bind(stored)) {
  stored.clear();
  if (text !== null) stored.set(key, text);
  vi.stubGlobal('localStorage', { getItem: (name: string) => stored.get(name) ?? null, setItem });
  vi.resetModules();
  return (await import('./config-store')).configStore.getState;
}

afterEach(() => vi.unstubAllGlobals());

// Text that is no JSON object counts as empty. Within an object each field stands for itself: an
// unreadable size or user does not cost the theme.
test.each([
  [null, {}],
  ['{', {}],
  ['[]', {}],
  ['{"mode":"p6"}', { mode: 'p6' }],
  ['{"mode":"gantt","fontSize":"big","user":{"email":1},"theme":"dark"}', { theme: 'dark' }],
])('what is missing or unreadable in %s takes its default', async (text, kept) => {
  const state = await loadPage(text);
  expect(state().config).toEqual({ ...defaultAppConfig, ...kept });
});

test.each<Partial<AppConfig>>([
  { storage: 'gdrive' },
  { ...onServer, token: null },
  { ...onServer, serverUrl: '' },
  { ...onServer, storage: 'local' },
])('the incomplete choice %j works as the local place', async (change) => {
  const inBrowser = await loadPage(null);
  inBrowser().update(change);
  expect(inBrowser().backend.label).toBe('This browser');

  vi.stubGlobal('vantrelDesktop', { invoke: async () => null });
  // Here the incomplete choice is already stored when the page loads, whereas above it came by an
  // update; both must end at the local place.
  const inDesktopHost = await loadPage(JSON.stringify(change));
  expect(inDesktopHost().backend.label).toBe('This computer (local database)');
});

// Of the user, only the email and the role are part of the backend's identity, so a new name keeps
// the object and a new role replaces it.
test.each<[Partial<AppConfig>, boolean]>([
  [{ theme: 'dark', mode: 'p6', serverPdf: false }, true],
  [{ user: { ...onServer.user, name: 'Ada L.' } }, true],
  [{ token: 'second' }, false],
  [{ serverUrl: 'https://other.example' }, false],
  [{ user: { ...onServer.user, email: 'bob@plan.example' } }, false],
  [{ user: { ...onServer.user, role: 'viewer' } }, false],
])('after the change %j it is the same backend: %s', async (change, isSame) => {
  const state = await loadPage(JSON.stringify(onServer));
  const before = state().backend;
  state().update(change);
  expect(state().backend === before).toBe(isSame);
  expect(JSON.parse(stored.get(key)!)).toMatchObject({ ...onServer, ...change });
});

test('signing out forgets the user, and keeps the address, the folder and the look', async () => {
  const kept = { serverUrl: onServer.serverUrl, cloudFolder: { id: 'f1', name: 'Site' }, font: 'mono' };
  const state = await loadPage(JSON.stringify({ ...onServer, ...kept }));
  expect(state().backend).toMatchObject({ kind: 'server', user: onServer.user });

  state().signOut();
  expect(state().backend).toMatchObject({ label: 'This browser', user: null });
  expect(JSON.parse(stored.get(key)!)).toEqual({ ...defaultAppConfig, ...kept });
});

test('a change in one tab does not bring back the token that another has signed out', async () => {
  const state = await loadPage(JSON.stringify(onServer));
  // Written straight to the map, without a storage event: this page still holds the old token, and
  // its update must start from what is stored.
  stored.set(key, JSON.stringify({ ...onServer, storage: 'local', token: null, user: null }));
  state().update({ theme: 'dark' });
  expect(JSON.parse(stored.get(key)!)).toMatchObject({ theme: 'dark', storage: 'local', token: null });
});

test('a change that the browser refuses to keep holds for the page', async () => {
  const state = await loadPage(null, () => {
    throw new Error('The quota has been exceeded.');
  });
  state().update(onServer);
  // The second update must build on the first one in memory, since the storage has kept neither.
  state().update({ configured: true });
  expect(state().config).toMatchObject({ ...onServer, configured: true });
  expect(state().backend.kind).toBe('server');
});
