import { afterEach, beforeEach, expect, it, vi } from 'vitest';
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

const [eps, portfolios] = sharedSettingKeys;
const local = new Map<string, string>();
const events: string[] = [];
let folder: TeamFolder;

const inFolder = (key: string) => folder.openAs('ben').getShared(key);
const breakNetwork = () => vi.fn(() => Promise.reject(new TypeError('Failed to fetch')));

beforeEach(async () => {
  local.clear();
  events.length = 0;
  vi.stubGlobal('localStorage', { getItem: (key: string) => local.get(key) ?? null, setItem: local.set.bind(local) });
  vi.stubGlobal('window', { dispatchEvent: ({ type }: Event) => events.push(type) });
  vi.stubGlobal('CustomEvent', Event);
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  folder = teamFolder('onedrive');
  await folder.team.ana.signIn();
  await folder.ben.changeShared(eps, () => ['team']);
  local.set(eps, '["old"]');
  configStore.setState({ backend: folder.ana });
});

afterEach(() => {
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

it('takes what the folder has and gives it what it lacks', async () => {
  local.set(portfolios, '{').set(sharedSettingKeys[4], '["mine"]');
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
  await new Promise((resolve) => setTimeout(resolve, 20));
  expect(onRequest).not.toHaveBeenCalled();
  await signedOut.ana.listProjects();
  await vi.waitFor(() => expect(getSharedSetting(eps, [])).toEqual(['other team']), 30_000);
  stop();
});

it.each([
  ['the place has been left', () => configStore.getState().signOut(), ['old']],
  ['another window has changed the value', () => local.set(eps, '["new"]'), ['new']],
])('drops a late answer when %s', async (_, meanwhile, value) => {
  const sync = await heldAfter(folder, 'ana', 1, () => syncSharedSettings(folder.ana));
  meanwhile();
  await sync.finish();
  expect(getSharedSetting(eps, [])).toEqual(value);
  expect(events).toEqual([]);
});

it("adds to the team's value of the moment, or fails and changes nothing", async () => {
  const add = (name: string) => changeSharedSetting(eps, [], (list) => [...(list as string[]), name]);
  await syncSharedSettings(folder.ana);
  await folder.ben.changeShared(eps, () => ['team', 'Ben']);
  await Promise.all([...'abcdefg'].map(add));
  const all = ['team', 'Ben', ...'abcdefg'];
  expect(await inFolder(eps)).toEqual(all);

  folder.team.onRequest = breakNetwork();
  await expect(add('lost')).rejects.toThrow('Cannot reach OneDrive');
  configStore.getState().signOut();
  await add('alone');
  expect(getSharedSetting(eps, [])).toEqual([...all, 'alone']);
});

it('shows at once what is typed, and sends it together; what has failed goes along with the next change', async () => {
  const add = (name: string) => changeSharedSettingAtOnce(portfolios, [], (list) => [...(list as string[]), name]);
  local.set(portfolios, '["mine"]');
  await folder.ben.changeShared(portfolios, () => ['Ben']);
  const changeShared = vi.spyOn(folder.ana, 'changeShared');
  const typed = [...'abcdefg'].map(add);
  expect(getSharedSetting(portfolios, [])).toEqual(['mine', ...'abcdefg']);
  await Promise.all(typed);
  expect(changeShared).toHaveBeenCalledTimes(2);
  const all = ['Ben', ...'abcdefg'];
  expect([getSharedSetting(portfolios, []), await inFolder(portfolios)]).toEqual([all, all]);

  folder.team.onRequest = breakNetwork();
  await expect(add('late')).rejects.toThrow('Cannot reach OneDrive');
  expect(getSharedSetting(portfolios, [])).toEqual([...all, 'late']);
  folder.team.onRequest = undefined;
  await folder.ben.changeShared(portfolios, (list) => [...(list as string[]), 'Ben again']);
  await add('last');
  const whole = [...all, 'Ben again', 'late', 'last'];
  expect([getSharedSetting(portfolios, []), await inFolder(portfolios)]).toEqual([whole, whole]);
});
