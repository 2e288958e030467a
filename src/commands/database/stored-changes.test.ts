import { beforeEach, describe, expect, test, vi } from 'vitest';
import { exampleProject } from '../../core/schedule/example-project.fixture';
import type { Schedule } from '../../core/schedule/schedule';
import { makeProjectFile, type ProjectFile, projectFileFormat, projectFileOf } from '../../interchange/project-file';
import { configStore } from '../../state/config-store';
import { projectStore } from '../../state/project-store';
import { type StoredProject, VersionConflictError } from '../../storage/backend';
import { browserBackend } from '../../storage/browser-backend';
import { askToConfirm } from '../../ui/dialogs/questions';
import { delayMs } from '../../ui/timing';
import { openProjectFromBackend } from '../files/open-from-backend';
import { applyProjectFile } from '../files/project-file';
import { saveProjectToBackend } from '../files/save-to-backend';
import { deleteProjects } from './delete-projects';
import { openProjectsTogether } from './open-together';
import { updateStoredProjects } from './update-stored-projects';

vi.mock('../../ui/dialogs/questions');
vi.stubGlobal('document', { hidden: true });

let placesMade = 0;

/** Chooses a new place that keeps projects in memory. What `failing` names cannot be saved there. */
function enterPlace() {
  const stored = new Map<string, StoredProject>();
  const failing = new Map<string, Error>();
  /** Saves and reads wait for this. */
  const line = { isFree: Promise.resolve() };
  const put = (id: string, project: ProjectFile) => {
    const version = (stored.get(id)?.version ?? 0) + 1;
    stored.set(id, { project: projectFileOf(JSON.parse(JSON.stringify(project))), version });
    return version;
  };
  const backend = {
    ...browserBackend(`place ${++placesMade}`, 'Site office'),
    listProjects: async () => [],
    getProject: async (id: string) => {
      const found = stored.get(id) ?? null;
      await line.isFree;
      return found;
    },
    saveProject: async (id: string, project: ProjectFile, expected?: number) => {
      await line.isFree;
      const failure = failing.get(project.schedule!.projectCode);
      if (failure) throw failure;
      const version = stored.get(id)?.version;
      if (version && expected && version !== expected) throw new VersionConflictError('Ann was first.', version);
      return put(id, project);
    },
    deleteProject: async (id: string) => void stored.delete(id),
  };
  configStore.setState({ backend });
  const schedule = (id: string) => stored.get(id)!.project.schedule!;
  /** What a colleague stores meanwhile. */
  const colleagueNames = (id: string, projectName: string) =>
    put(id, { ...stored.get(id)!.project, schedule: { ...schedule(id), projectName } });
  const holdBack = () => {
    let free = () => {};
    line.isFree = new Promise((resolve) => {
      free = resolve;
    });
    return free;
  };
  return { stored, failing, put, schedule, colleagueNames, holdBack };
}

const project = projectStore.getState;
const example = (projectCode: string, rest: Partial<Schedule> = {}) =>
  exampleProject({ A: { name: 'Dig' } }, [], { projectCode, ...rest });
const fileOf = (schedule: Schedule, rest: Partial<ProjectFile> = {}) =>
  makeProjectFile({ ...projectFileOf({ format: projectFileFormat }), schedule, ...rest });
const rename = (name: string) => project().updateActivity(project().schedule!.activities[0].id, { name });
const fileUnder = (node: string, ...ids: string[]) => updateStoredProjects(ids, { change: () => ({ eps: [node] }) });
const versions = () => [...place.stored.values()].map(({ version }) => version);
const linkOf = (activityId: string) => ({ activityId, elementId: 'e', profileId: 'new' });

let place: ReturnType<typeof enterPlace>;

beforeEach(() => {
  vi.resetAllMocks();
  place = enterPlace();
  for (const code of ['P', 'Q', 'R']) place.put(code, fileOf(example(code)));
});

describe.each([
  ['a project', () => openProjectFromBackend('P')],
  ['one of several projects', () => openProjectsTogether(['P', 'Q', 'R'])],
])('%s that is filed anew while it is open', (_, open) => {
  beforeEach(open);

  test('is saved under its new node, also after undo and redo', async () => {
    rename('Pour');
    rename('Cure');
    project().undo();
    await fileUnder('EAST', 'P');
    await saveProjectToBackend();
    for (const step of [project().undo, project().redo, project().redo]) {
      step();
      expect(project().scheduleDirty).toBe(false);
      await saveProjectToBackend();
    }
    expect(place.schedule('P')).toMatchObject({ eps: ['EAST'], activities: [{ name: 'Cure' }] });
  });

  test('does not hide that a colleague was first', async () => {
    rename('Pour');
    place.colleagueNames('P', 'By Ann');
    await fileUnder('EAST', 'P');
    for (let press = 0; press < 2; press++) await expect(saveProjectToBackend()).rejects.toThrow('Ann was first.');
    expect(place.schedule('P')).toMatchObject({ eps: ['EAST'], projectName: 'By Ann', activities: [{ name: 'Dig' }] });
  });

  test('keeps its node when it is saved at the same time, and closed before that is done', async () => {
    const free = place.holdBack();
    const filing = fileUnder('EAST', 'P', 'Q');
    rename('Pour');
    const saving = saveProjectToBackend();
    const opening = openProjectFromBackend('R');
    free();
    await Promise.all([filing, saving, opening]);
    expect(place.schedule('P')).toMatchObject({ eps: ['EAST'], activities: [{ name: 'Pour' }] });
    expect(place.schedule('Q').eps).toEqual(['EAST']);
    expect(askToConfirm).not.toHaveBeenCalled();
    rename('In R');
    await saveProjectToBackend();
    expect(place.schedule('R').activities[0].name).toBe('In R');
  });

  test('is stored anew after it was deleted, and not under its old id', async () => {
    await deleteProjects(['P']);
    project().undo();
    await saveProjectToBackend();
    expect([place.stored.has('P'), place.stored.size]).toEqual([false, 3]);
  });
});

test('what is stored anew while it is being read is opened as it is then', async () => {
  const free = place.holdBack();
  const opening = openProjectFromBackend('P');
  await delayMs(0);
  const filing = fileUnder('EAST', 'P');
  free();
  await Promise.all([opening, filing]);
  rename('Pour');
  await saveProjectToBackend();
  expect(place.schedule('P')).toMatchObject({ eps: ['EAST'], activities: [{ name: 'Pour' }] });
});

test('a change of three stored projects that fails at the second says what is done, and can be repeated', async () => {
  place.failing.set('Q', new Error('No line.'));
  await expect(fileUnder('EAST', 'P', 'Q', 'R')).rejects.toThrow('Q: No line. Changed before it: P.');
  place.failing.clear();
  expect(await fileUnder('EAST', 'P', 'Q', 'R')).toEqual(['P', 'Q', 'R']);
});

describe('several projects that are open as one', () => {
  const tables = { PROJECT: [{ proj_id: '7' }] };

  beforeEach(async () => {
    place.put('Q', fileOf(example('Q', { sourceXer: tables }), { links: [linkOf('id-A')] }));
    await openProjectsTogether(['P', 'Q', 'R']);
    rename('Pour');
  });

  test('are saved each to its own copy with its own model work and tables, after a restart too', async () => {
    project().setLinks([linkOf('p1~id-A')]);
    await saveProjectToBackend();
    expect(project().status).toBe(
      'Saved 3 projects (P, Q, R). 4D links and paths made while several projects are open were not saved.',
    );
    // The session is kept without the tables.
    applyProjectFile(projectFileOf(JSON.parse(JSON.stringify(fileOf(project().schedule!)))));
    await saveProjectToBackend();
    expect(project().status).toBe('Saved 3 projects (P, Q, R).');
    expect(versions()).toEqual([3, 4, 3]);
    expect(place.schedule('P').activities[0].name).toBe('Pour');
    expect(place.stored.get('Q')!.project).toMatchObject({ links: [linkOf('id-A')], schedule: { sourceXer: tables } });
  });

  test.each([
    [new Error('No line.'), 'Save failed: Q: No line. Saved before it: P. Not saved either: R.'],
    [
      new VersionConflictError('Ann was first.', 5),
      'Not saved: Q: Ann was first. Saved before it: P. Not saved either: R.',
    ],
  ])('that fail at the second say so, and go on from there: %s', async (failure, status) => {
    place.failing.set('Q', failure);
    await expect(saveProjectToBackend()).rejects.toThrow('Q: ');
    expect(project().status).toBe(status);
    place.failing.clear();
    project().undo();
    await saveProjectToBackend();
    expect(versions()).toEqual([3, 3, 2]);
    expect(place.schedule('P').activities[0].name).toBe('Dig');
  });

  test('are new projects in another place, and one when they are saved as new', async () => {
    const before = place;
    place = enterPlace();
    place.put('P', fileOf(example('OTHER')));
    await saveProjectToBackend();
    await saveProjectToBackend();
    expect([versions(), place.schedule('P').projectCode]).toEqual([[1, 2, 2, 2], 'OTHER']);
    await saveProjectToBackend(true);
    project().undo();
    await saveProjectToBackend();
    expect(project().schedule!.projects).toBeUndefined();
    expect(versions()).toEqual([1, 2, 2, 2, 2]);
    place = before;
    expect(versions()).toEqual([1, 2, 1]);
  });
});
