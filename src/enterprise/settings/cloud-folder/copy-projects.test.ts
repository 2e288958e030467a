/*
 * Runs copyProjects between throwaway browser backends on a fake IndexedDB and checks both the
 * message it returns and what the folder holds afterwards. Most tests fill a source and a folder
 * through placeWith, copy with a scripted dialogue, then list the folder again. The group about
 * open projects also goes through the shared project and config stores, so that a later save can
 * be followed into the folder. Failures are staged by spreading a real backend and replacing one
 * method, which leaves the others working on the same data.
 */
import 'fake-indexeddb/auto';
import { describe, expect, it, vi } from 'vitest';
import { makeId } from '../../../basics/ids';
import { replaceProject } from '../../../commands/files/replace-project';
import { saveProjectToBackend } from '../../../commands/files/save-to-backend';
import { mergeProjects } from '../../../core/merged-projects/merge';
import { configStore } from '../../../state/config-store';
import { projectStore } from '../../../state/project-store';
import type { StorageBackend } from '../../../storage/backend';
import { browserBackend } from '../../../storage/browser-backend';
import { dashboardNamed, projectNamed } from '../../../storage/contract.fixture';
import { copyProjects } from './copy-projects';

/**
 * A new id for each call keeps the data of one test out of the next. The code serves as the
 * project's id too, so "B" in two places counts as the same project, and the name tells whose
 * state it is.
 */
async function placeWith(name: string, ...codes: string[]) {
  const place = browserBackend(makeId('test'));
  for (const code of codes) await place.saveProject(code, projectNamed(code, name));
  return place;
}

// The browser has A and B, the folder B and C, so only B is in both. With yes, A and B are copied;
// with no, B drops out of the work and the progress counts to 1 instead of 2.
it.each([
  [true, 'mine', 'Copying 2 of 2…', 'Copied 2 projects from this browser to the cloud folder.'],
  [
    false,
    'theirs',
    'Copying 1 of 1…',
    'Copied 1 project from this browser to the cloud folder. Left 1 project in the folder unchanged.',
  ],
])('asks once about what the folder holds, and goes by the answer %s', async (answer, nameOfB, progress, message) => {
  const folder = await placeWith('theirs', 'B', 'C');
  const dialogue = { confirm: vi.fn(async () => answer), say: vi.fn() };
  expect(await copyProjects(await placeWith('mine', 'A', 'B'), folder, dialogue)).toBe(message);
  // The blank line right after B proves that C is not listed, since the browser has no C to
  // replace it with. The name shown is the folder's, not the one about to be copied.
  expect(dialogue.confirm).toHaveBeenCalledExactlyOnceWith(
    expect.stringContaining(':\n• B theirs\n\n'),
    expect.anything(),
  );
  expect(dialogue.say).toHaveBeenLastCalledWith(progress);
  // C stays in the folder in both cases: copying adds and replaces, but removes nothing.
  expect((await folder.listProjects()).map(({ name }) => name)).toEqual(['mine', nameOfB, 'theirs']);
});

describe('what is open of the copied projects', () => {
  // Opens the given projects with unsaved edits, copies everything twice and then makes the folder
  // the backend in use. The open copies claim version 1, the state that placeWith has just stored.
  const copyWhileOpen = async (folder: StorageBackend, ...ids: string[]) => {
    const browser = await placeWith('mine', 'A', 'B', 'C');
    const { place } = browser;
    const members = ids.map((id) => {
      return { copies: [{ place, id, version: 1 }], schedule: projectNamed(id, 'edited').schedule! };
    });
    // Merged members bring their copies along; a single schedule does not, so the next line sets
    // its copy by hand.
    replaceProject(ids.length > 1 ? mergeProjects(members) : members[0].schedule);
    if (ids.length === 1) projectStore.getState().setCopies(members[0].copies);
    // C moves on in storage while an open C would still stand at version 1. The copy made of C is
    // therefore not the state that the open project began from.
    await browser.saveProject('C', projectNamed('C', 'mine from another tab'));
    // Answering no matters only where the folder holds something: in the second run for all three,
    // in the first for an A that the team had there already.
    const copy = () => copyProjects(browser, folder, { confirm: async () => false, say: () => {} });
    await copy();
    // The second time, the folder holds them all, and keeps them.
    await copy();
    // Switched only after both copies, so that the save under test goes to the folder and has to
    // rely on what copying noted about the open projects.
    configStore.setState({ backend: folder });
  };
  const listed = async (folder: StorageBackend) =>
    (await folder.listProjects()).map(({ id, name, version }) => `${id} ${name} ${version}`);

  // Copying stores each project as version 1. Saving then lifts just the open ones to 2 under the
  // same ids, so the list stays at three entries; a lost link would show as a fourth entry or a
  // rejected save.
  it.each([
    [['A'], ['A edited 2', 'B mine 1', 'C mine from another tab 1']],
    [
      ['A', 'B'],
      ['A edited 2', 'B edited 2', 'C mine from another tab 1'],
    ],
  ])('is saved as the next version of the copies: %j', async (open, expected) => {
    const folder = await placeWith('theirs');
    await copyWhileOpen(folder, ...open);
    await saveProjectToBackend();
    expect(await listed(folder)).toEqual(expected);
  });

  // Both cases start with the team's A in the folder and must end with the same list. Open C
  // differs from the copied C because of the other tab; open A was never copied, as the answer was
  // to keep the team's.
  it.each([
    ['has another state than what was copied', 'C'],
    ['was left as the team has it', 'A'],
  ])('is not saved over what %s', async (_, open) => {
    const folder = await placeWith('theirs', 'A');
    await copyWhileOpen(folder, open);
    await expect(saveProjectToBackend()).rejects.toThrow('saved in another tab');
    expect(await listed(folder)).toEqual(['A theirs 1', 'B mine 1', 'C mine from another tab 1']);
  });
});

it('stops at a failure and says how far it came', async () => {
  const folder = await placeWith('theirs');
  // The first save reaches the real folder and every later one fails. A is therefore stored, B
  // gives the error and C is not tried, which makes "1 of 3".
  const saveProject = vi.fn().mockImplementationOnce(folder.saveProject).mockRejectedValue(new Error('It is full.'));
  const dialogue = { confirm: vi.fn(), say: vi.fn() };
  const copying = copyProjects(await placeWith('mine', 'A', 'B', 'C'), { ...folder, saveProject }, dialogue);
  await expect(copying).rejects.toThrow('Copied 1 of 3 projects, then B failed: It is full.');
  // An empty folder has nothing to replace, so no question may come up.
  expect(dialogue.confirm).not.toHaveBeenCalled();
  expect(await folder.listProjects()).toMatchObject([{ id: 'A' }]);
});

it('brings the dashboards along with the projects that they show, and leaves what the team has', async () => {
  const browser = await placeWith('mine', 'A', 'B');
  const folder = await placeWith('theirs');
  await browser.saveDashboard({ ...dashboardNamed('monthly', 'Monthly report'), projectId: 'B' });
  await browser.saveDashboard(dashboardNamed('weekly', 'My weekly'));
  await folder.saveDashboard(dashboardNamed('weekly', 'Weekly of the team'));
  const copyTo = (place: StorageBackend) => copyProjects(browser, place, { confirm: async () => false, say: () => {} });

  // Null for the monthly one means that the folder lacks it, so it is saved. The error for the
  // weekly one must not pass for absence, or the team's dashboard would be written over.
  const getDashboard = async (id: string) => {
    if (id === 'weekly') throw new Error('The file is damaged.');
    return null;
  };
  await expect(copyTo({ ...folder, getDashboard })).rejects.toThrow(
    'Copied 2 projects and 1 dashboard from this browser to the cloud folder. ' +
      'A dashboard was not copied: “My weekly”. The file is damaged.',
  );
  // The second run uses the folder's own getDashboard. Both projects and the monthly dashboard are
  // there from the run that was rejected, so they now count as kept along with the team's weekly
  // one.
  expect(await copyTo(folder)).toBe(
    'Copied 0 projects from this browser to the cloud folder. Left 2 projects and 2 dashboards in the folder unchanged.',
  );
  const [monthly, weekly] = await folder.listDashboards();
  expect([monthly.name, weekly.name]).toEqual(['Monthly report', 'Weekly of the team']);
  // The dashboard's project id still leads to the right project because projects are copied under
  // their own ids.
  expect((await folder.getProject(monthly.projectId!))?.project.schedule?.projectName).toBe('mine');
});

it('brings the structure along, and leaves what the team has', async () => {
  const own = {
    'vantrel.eps.v1': [['N | North'], ['N', 'Mine']],
    'vantrel.portfolios.v1': [{ id: 'p', name: 'Mine', description: '', projectIds: ['A', 'B'] }],
    'vantrel.epsobs.v1': { N: 'Ann', 'N/Mine': 'Ann' },
    'vantrel.activitycodes.v1': [{ name: 'Zone', values: [{ value: 'E' }, { value: 'W' }] }],
  };
  // Stands behind the stubbed localStorage, which holds strings, hence the JSON. Project codes are
  // left out on purpose of neither side: the expected result has no such key, as a setting that
  // the source lacks is skipped.
  const kept = new Map(Object.entries(own).map(([key, value]) => [key, JSON.stringify(value)]));
  vi.stubGlobal('window', { dispatchEvent: () => true });
  vi.stubGlobal('localStorage', { getItem: (key: string) => kept.get(key) ?? null, setItem: kept.set.bind(kept) });
  const shared = new Map<string, unknown>([
    ['vantrel.eps.v1', [['N | Theirs']]],
    ['vantrel.portfolios.v1', [{ id: 'p', name: 'Theirs', description: '', projectIds: ['C', 'A'] }]],
    ['vantrel.epsobs.v1', { N: 'Ben' }],
    ['vantrel.activitycodes.v1', [{ name: 'Zone', values: [{ value: 'W', description: 'West' }] }]],
  ]);
  // Map.set returns the map, so the chained get hands back the value just stored.
  const changeShared: StorageBackend['changeShared'] = async (key, change) =>
    shared.set(key, change(shared.get(key))).get(key);
  const dialogue = { confirm: async () => false, say: () => {} };
  await copyProjects(await placeWith('mine'), { ...(await placeWith('theirs')), changeShared }, dialogue);
  // On each conflict the team's side wins: the portfolio's name, Ben for N and the description of
  // W. What only the browser has comes after it: B in the portfolio, Ann for N/Mine and zone E.
  expect(Object.fromEntries(shared)).toEqual({
    'vantrel.eps.v1': [['N | Theirs'], ['N', 'Mine']],
    'vantrel.portfolios.v1': [{ id: 'p', name: 'Theirs', description: '', projectIds: ['C', 'A', 'B'] }],
    'vantrel.epsobs.v1': { N: 'Ben', 'N/Mine': 'Ann' },
    'vantrel.activitycodes.v1': [{ name: 'Zone', values: [{ value: 'W', description: 'West' }, { value: 'E' }] }],
  });
  // The source is only read, so its own paths must come out as they went in.
  expect(Object.fromEntries(kept)).toMatchObject({ 'vantrel.eps.v1': JSON.stringify(own['vantrel.eps.v1']) });
});
