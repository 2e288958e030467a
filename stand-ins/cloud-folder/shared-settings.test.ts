/*
 * Tests how shared settings travel between the browser and a cloud folder. A map takes the place
 * of the browser's local storage, and a stubbed window notes the events. Before each test Ana is
 * signed in to a OneDrive folder that has "team" while her browser still keeps "old". The tests
 * then sync, change, break the network or switch folders, and compare what getSharedSetting gives
 * with what the folder holds. The chosen backend stands in configStore, which all tests share, so
 * the setup sets it anew each time.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { configStore } from '../../src/state/config-store';
import {
  changeSharedSetting,
  changeSharedSettingAtOnce,
  getSharedSetting,
  sharedSettingKeys,
  startSharedSettingsSync,
  syncSharedSettings,
} from '../../src/state/shared-settings';
import { heldAfter, type TeamFolder, teamFolder } from './team-folder.fixture';

/**
 * The tests depend on the order of these keys: the first two are named here, and one test also
 * uses the fifth.
 */
const [eps, portfolios] = sharedSettingKeys;
const local = new Map<string, string>();
const events: string[] = [];
let folder: TeamFolder;

/** What the browser has kept of the folder's settings. */
const keptOfFolder = (key: string) => `${folder.ana.place} ${key}`;
/**
 * Reads with a newly opened backend of Ben, so it tells what has arrived in the folder and not
 * what Ana's browser shows.
 */
const inFolder = (key: string) => folder.openAs('ben').getShared(key);
/**
 * Fails as fetch does without a network. Being a mock, it also counts the requests.
 */
const breakNetwork = () => vi.fn(() => Promise.reject(new TypeError('Failed to fetch')));

beforeEach(async () => {
  // The map is emptied, not replaced, because the stubbed storage is bound to this one.
  local.clear();
  events.length = 0;
  // Map.set needs its map as "this", hence the bind. A missing key gives null, as in a real local
  // storage.
  vi.stubGlobal('localStorage', { getItem: (key: string) => local.get(key) ?? null, setItem: local.set.bind(local) });
  vi.stubGlobal('window', { dispatchEvent: ({ type }: Event) => events.push(type) });
  vi.stubGlobal('CustomEvent', Event);
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  folder = teamFolder('onedrive');
  // Without a sign-in the sync would wait and send nothing, as a test below shows.
  await folder.team.ana.signIn();
  await folder.ben.changeShared(eps, () => ['team']);
  local.set(keptOfFolder(eps), '["old"]');
  configStore.setState({ backend: folder.ana });
});

afterEach(() => {
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

it('takes what the folder has and gives it what it lacks', async () => {
  // The text "{" cannot be parsed, so nothing is uploaded for portfolios. The fifth key is
  // readable and missing in the folder, so it goes up.
  local.set(keptOfFolder(portfolios), '{').set(keptOfFolder(sharedSettingKeys[4]), '["mine"]');
  await syncSharedSettings(folder.ana);
  expect(getSharedSetting(eps, [])).toEqual(['team']);
  expect(await Promise.all([eps, portfolios, sharedSettingKeys[4]].map(inFolder))).toEqual([
    ['team'],
    undefined,
    ['mine'],
  ]);
  expect(events).toEqual(['vantrel:portfolios']);
});

it('uploads nothing after a failed read, and asks no more', async () => {
  const onRequest = breakNetwork();
  folder.team.onRequest = onRequest;
  await syncSharedSettings(folder.ana);
  // There are several keys to read, yet one failed request ends the whole sync.
  expect(onRequest).toHaveBeenCalledOnce();
  expect(events).toEqual([]);
});

it('waits for a sign-in that the user has brought about', async () => {
  const signedOut = teamFolder('gdrive');
  await signedOut.ben.changeShared(eps, () => ['other team']);
  const onRequest = vi.fn();
  signedOut.team.onRequest = onRequest;
  const stop = startSharedSettingsSync();
  configStore.setState({ backend: signedOut.ana });
  // Gives a request that should not be made the time to show up.
  await new Promise((resolve) => setTimeout(resolve, 20));
  expect(onRequest).not.toHaveBeenCalled();
  // Listing the projects is the user's own act and brings about the sign-in. The waiting sync then
  // goes on without another call.
  await signedOut.ana.listProjects();
  await vi.waitFor(() => expect(getSharedSetting(eps, [])).toEqual(['other team']), 30_000);
  // Ends the sync, which would otherwise still follow configStore in later tests.
  stop();
});

it('drops a late answer when another window has changed the value', async () => {
  // One request has passed and the second is held, so the sync is under way when the value
  // changes.
  const sync = await heldAfter(folder, 'ana', 1, () => syncSharedSettings(folder.ana));
  // Another window shares the local storage but not this module's memory, so the value is changed
  // there directly.
  local.set(keptOfFolder(eps), '["new"]');
  await sync.finish();
  expect(getSharedSetting(eps, [])).toEqual(['new']);
  expect(events).toEqual([]);
});

describe('the structure of one place stays out of the others', () => {
  const visit = async ({ ana }: TeamFolder) => {
    configStore.setState({ backend: ana });
    await syncSharedSettings(ana);
  };
  const add = (name: string) => changeSharedSettingAtOnce(eps, [], (list) => [...(list as string[]), name]);

  it('a new folder begins empty, whatever the browser and the folder before it have', async () => {
    // A bare key holds the browser's own value; a folder's value has the folder's place before the
    // key.
    local.set(eps, '["own"]').set(portfolios, '["own"]');
    await visit(folder);
    await add('of the first client');
    const second = teamFolder('gdrive');
    await second.team.ana.signIn();
    await visit(second);
    // Neither the browser's own values nor those of the first client show up, and the sync has
    // written no file into the new folder.
    expect([getSharedSetting(eps, []), await second.names()]).toEqual([[], []]);
    await add('of the second client');
    expect(await second.openAs('ben').getShared(eps)).toEqual(['of the second client']);
    expect(await inFolder(eps)).toEqual(['team', 'of the first client']);
  });

  it('the browser has its own again as soon as a folder is left, also while that still answers', async () => {
    local.set(eps, '["own"]');
    const sync = await heldAfter(folder, 'ana', 1, () => visit(folder));
    // The user leaves while the folder's answer is still on its way. When it arrives, it must not
    // replace the browser's own value.
    configStore.getState().signOut();
    await sync.finish();
    expect(getSharedSetting(eps, [])).toEqual(['own']);
    await visit(folder);
    expect(getSharedSetting(eps, [])).toEqual(['team']);
  });

  it('what has not reached a folder is sent when that is chosen again', async () => {
    await visit(folder);
    folder.team.onRequest = breakNetwork();
    await expect(add('late')).rejects.toThrow('Cannot reach OneDrive');
    configStore.getState().signOut();
    folder.team.onRequest = undefined;
    // The failed change is kept for the folder, so it does not appear among the browser's own
    // settings.
    expect(getSharedSetting(eps, [])).toEqual([]);
    // A new backend for the same folder, as when the user chooses it again. The sync now sends
    // "late" after "team".
    await visit({ ...folder, ana: folder.openAs('ana') });
    expect([getSharedSetting(eps, []), await inFolder(eps)]).toEqual([
      ['team', 'late'],
      ['team', 'late'],
    ]);
  });

  it('what an earlier build kept for the folder in use goes on to it, and only to that one', async () => {
    local.clear();
    // These values stand under bare keys, with nothing to tell which folder they belong to.
    local.set(eps, '["team"]').set(portfolios, '["has not arrived"]');
    const start = async ({ ana }: TeamFolder) => {
      configStore.setState({ backend: ana });
      // The second call stops the sync as soon as it has started. What it has begun for the folder
      // still runs to its end, and the next line waits for that.
      startSharedSettingsSync()();
      await vi.waitFor(async () => expect(await ana.getShared(portfolios)).toBeDefined(), 30_000);
    };
    await start(folder);
    expect([getSharedSetting(eps, []), await inFolder(portfolios)]).toEqual([['team'], ['has not arrived']]);
    const next = teamFolder('gdrive');
    await next.team.ana.signIn();
    // With a value already there, the wait in start is over at once, so the sync below is awaited
    // explicitly before eps is looked up.
    await next.ben.changeShared(portfolios, () => []);
    await start(next);
    await syncSharedSettings(next.ana);
    expect(await next.openAs('ben').getShared(eps)).toBeUndefined();
  });
});

it("adds to the team's value of the moment, or fails and changes nothing", async () => {
  const add = (name: string) => changeSharedSetting(eps, [], (list) => [...(list as string[]), name]);
  await syncSharedSettings(folder.ana);
  // Ana's browser still keeps only "team". Her seven additions must build on the folder's value,
  // or "Ben" would be lost.
  await folder.ben.changeShared(eps, () => ['team', 'Ben']);
  await Promise.all([...'abcdefg'].map(add));
  const all = ['team', 'Ben', ...'abcdefg'];
  expect(await inFolder(eps)).toEqual(all);

  folder.team.onRequest = breakNetwork();
  await expect(add('lost')).rejects.toThrow('Cannot reach OneDrive');
  folder.team.onRequest = undefined;
  configStore.getState().signOut();
  // After signing out the change goes to the browser's own value. It starts from the empty
  // default, so "lost" was not kept there, and the folder stays as it was.
  await add('alone');
  expect([getSharedSetting(eps, []), await inFolder(eps)]).toEqual([['alone'], all]);
});

it('shows at once what is typed, and sends it together; what has failed goes along with the next change', async () => {
  const add = (name: string) => changeSharedSettingAtOnce(portfolios, [], (list) => [...(list as string[]), name]);
  local.set(keptOfFolder(portfolios), '["mine"]');
  await folder.ben.changeShared(portfolios, () => ['Ben']);
  const changeShared = vi.spyOn(folder.ana, 'changeShared');
  const typed = [...'abcdefg'].map(add);
  // Read before any request has been awaited: the additions appear on top of the value kept in the
  // browser.
  expect(getSharedSetting(portfolios, [])).toEqual(['mine', ...'abcdefg']);
  await Promise.all(typed);
  // Seven changes reach the folder in two calls.
  expect(changeShared).toHaveBeenCalledTimes(2);
  // The additions are applied again to the folder's value, so "mine", which was only kept in the
  // browser, gives way to "Ben".
  const all = ['Ben', ...'abcdefg'];
  expect([getSharedSetting(portfolios, []), await inFolder(portfolios)]).toEqual([all, all]);

  folder.team.onRequest = breakNetwork();
  await expect(add('late')).rejects.toThrow('Cannot reach OneDrive');
  expect(getSharedSetting(portfolios, [])).toEqual([...all, 'late']);
  folder.team.onRequest = undefined;
  await folder.ben.changeShared(portfolios, (list) => [...(list as string[]), 'Ben again']);
  // Sends the failed "late" together with "last". Both come after what Ben has added in the
  // meantime.
  await add('last');
  const whole = [...all, 'Ben again', 'late', 'last'];
  expect([getSharedSetting(portfolios, []), await inFolder(portfolios)]).toEqual([whole, whole]);
});
