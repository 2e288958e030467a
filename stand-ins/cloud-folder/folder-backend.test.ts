/*
 * Runs the common storage contract against a cloud folder for each provider, then checks the files
 * that the backend leaves there. Each test makes a folder of its own with Ana and Ben as users. It
 * saves through Ana's backend and uses put, names and textOf to change or look at the files past
 * it. So a test can damage a file, put back an older one, or count what is fetched, and then see
 * what the backend makes of it.
 */
import { describe, expect, it } from 'vitest';
import { dashboardNamed, describeContract } from '../../src/storage/contract.fixture';
import { opened, providers, teamFolder, tinyProject } from './team-folder.fixture';

for (const provider of providers) {
  const openEmpty = async () => {
    // Both backends open the same folder, so the contract can check what one user sees of the
    // other's work.
    const { ana, ben } = teamFolder(provider);
    return [ana, ben] as [typeof ana, typeof ben];
  };
  describeContract(`a folder of ${provider}`, openEmpty, { noSchedules: true });
}

const catalog = 'vantrel-catalog.json';

describe.each(providers)('the files in a folder of %s', (provider) => {
  it('are named after usual ids, and no id takes the file of another', async () => {
    const { ana, names } = teamFolder(provider);
    await ana.saveProject('prj-1', tinyProject('', 'P10'));
    await ana.saveDashboard(dashboardNamed('dash-1'));
    expect(await names()).toEqual(['dashboard-dash-1.json', 'prj-1.vantrel.json', catalog]);

    // These ids are chosen to collide. PRJ-1 differs from prj-1 only in case. The project
    // dashboard-x and the dashboard x.vantrel would both become dashboard-x.vantrel.json by the
    // usual pattern.
    await ana.saveProject('PRJ-1', tinyProject('', 'P9'));
    await ana.saveProject('dashboard-x', tinyProject('kept', 'Q'));
    await ana.saveDashboard(dashboardNamed('x.vantrel'));
    // Lower case makes names that differ only in case count as one. Three projects, two dashboards
    // and the catalogue must still give six.
    expect(new Set((await names()).map((name) => name.toLowerCase())).size).toBe(6);
    expect(await opened(ana, 'dashboard-x')).toEqual(['kept', 1]);
    // P9 comes before P10, so codes are ordered by their number; plain text order would turn them
    // round.
    expect(await ana.listProjects()).toMatchObject([{ code: 'P9' }, { code: 'P10' }, { updatedBy: 'Ana Ruiz' }]);
    expect(await ana.listDashboards()).toMatchObject([{ id: 'dash-1' }, { id: 'x.vantrel' }]);
  });

  it('are on their way from the first request on', async () => {
    const { ana, team } = teamFolder(provider);
    const heard: unknown[] = [];
    // The check runs inside each request, so a request sent before the word "sending" makes the
    // save itself fail.
    team.onRequest = () => expect(heard).toEqual(['sending']);
    await ana.saveProject('p', tinyProject('new'), undefined, (share) => heard.push(share));
    expect(heard).toEqual(['sending']);
  });

  it.each(['list', 'save'])('rebuild a damaged catalogue at the next %s', async (next) => {
    const { ana, put, names, textOf } = teamFolder(provider);
    // Saving the same id twice brings it to version 2, which the rebuilt catalogue must find
    // again, along with the slash in the id.
    for (const name of ['first', 'second']) await ana.saveProject('a/b', tinyProject(name, 'A'));
    await put('by-hand.vantrel.json', JSON.stringify(tinyProject('by hand', 'B')));
    await put('broken.vantrel.json', '{');
    expect(await opened(ana, 'by-hand')).toEqual(['by hand', 1]);
    // A file put there by hand opens by its id, but stays out of the list as long as the catalogue
    // can be read.
    expect(await ana.listProjects()).toHaveLength(1);

    await put(catalog, '{"projects": {"a');
    // In the save case the save meets the damaged catalogue first. Its project has code C and
    // sorts behind A and B, so the slice below serves both cases.
    if (next === 'save') await ana.saveProject('c', tinyProject('new', 'C'));
    expect((await ana.listProjects()).slice(0, 2)).toMatchObject([
      { id: 'a/b', name: 'second', version: 2 },
      { id: 'by-hand', name: 'by hand', version: 1 },
    ]);
    // The unreadable text is kept, once, in a file of its own.
    const copies = (await names()).filter((name) => name.startsWith('damaged-'));
    expect(await Promise.all(copies.map(textOf))).toEqual(['{"projects": {"a']);
    await expect(ana.getProject('broken')).rejects.toThrow('is damaged');
  });

  it('are not hidden by a damaged entry or dashboard', async () => {
    const { ana, put, textOf } = teamFolder(provider);
    await ana.saveProject('a', tinyProject('sound', 'A'));
    await ana.saveProject('p', tinyProject('opens'));
    const { projects } = JSON.parse(await textOf(catalog));
    await put(catalog, JSON.stringify({ projects: { ...projects, p: null, '': 1 } }));
    // The entry of p has lost its details, so the list falls back to Untitled. The project still
    // opens under its real name, which comes from its own file.
    expect(await ana.listProjects()).toMatchObject([{ name: 'sound' }, { id: 'p', name: 'Untitled' }]);
    expect(await opened(ana)).toEqual(['opens', 1]);

    await ana.saveDashboard(dashboardNamed('sound'));
    // The place in the array becomes the id: dashboard-0.json is cut off, dashboard-1.json holds
    // null, and dashboard-2.json has a number for a name.
    for (const [place, text] of ['{', 'null', '{"name":1}'].entries()) await put(`dashboard-${place}.json`, text);
    expect(await ana.listDashboards()).toMatchObject([{ id: 'sound' }]);
  });

  it('count as a new version when an older state is put back, but not when only their etag changes', async () => {
    const { ana, put, textOf } = teamFolder(provider);
    await ana.saveProject('p', tinyProject('a "name" with }, and \\'));
    const first = await textOf('p.vantrel.json');
    // The same text written again stays version 1, so a save based on 1 still succeeds and gives
    // 2.
    await put('p.vantrel.json', first);
    expect(await ana.saveProject('p', tinyProject('second'), 1)).toBe(2);

    // Now the text of version 1 replaces version 2. That counts as version 3, so a save based on 2
    // is refused, and one based on the version just opened gives 4.
    await put('p.vantrel.json', first);
    await expect(ana.saveProject('p', tinyProject('third'), 2)).rejects.toMatchObject({ version: 3 });
    expect(await ana.saveProject('p', tinyProject('third'), (await opened(ana))[1])).toBe(4);
  });

  it('are not fetched for a list or a save', async () => {
    const { ana, team } = teamFolder(provider);
    await ana.saveProject('p', tinyProject('first'));
    const { read } = team.ana;
    const fetched = new Set<string>();
    // Set.add returns the set, which is truthy, so the real read always follows and its result is
    // passed on.
    team.ana.read = (file) => fetched.add(file.name) && read(file);
    await ana.saveProject('p', tinyProject('second'), 1);
    await ana.listProjects();
    expect([...fetched]).toEqual([catalog]);
  });

  it('are given up on when others keep changing them', async () => {
    const { ana, team, put } = teamFolder(provider);
    const { write } = team.ana;
    team.ana.write = async (folderId, name, ...rest) => {
      // Ben writes the same file just before each of Ana's writes to it, so she finds it changed
      // at every attempt. Without a limit to her attempts this test would never end.
      if (name.startsWith('vantrel-')) await put(name, '{"projects":{}}');
      return write(folderId, name, ...rest);
    };
    await expect(ana.saveProject('p', tinyProject(''))).rejects.toThrow('The project list in the cloud folder kept');
    await expect(ana.changeShared('key', () => 1)).rejects.toThrow(
      'The shared settings in the cloud folder kept changing',
    );
  });
});
