/*
 * Runs the storing, filing, deleting and opening commands against a place kept in memory, and
 * checks what it then holds, what the open project reports and what is refused. The commands find
 * that place through the config store and the open project through the project store; the tests
 * edit through the second and look into the first by way of `place`. Both are set up again before
 * each test, so the versions start from 1. Several tests swap functions of the backend to delay,
 * reject or interleave calls, and there the order in which the commands are started is what is
 * being tested.
 */
import { beforeEach, describe, expect, test, vi } from 'vitest';
import { scheduleProject } from '../../core/engine/schedule-project';
import type { ActivityPatch } from '../../core/schedule/activity';
import { exampleProject } from '../../core/schedule/example-project.fixture';
import type { Schedule } from '../../core/schedule/schedule';
import { parseProjectFile, projectParts, serializeProjectFile } from '../../interchange/project-file';
import { headerRow } from '../../interchange/xer/tables';
import { configStore } from '../../state/config-store';
import { failedSavesStore } from '../../state/failed-saves';
import { projectStore } from '../../state/project-store';
import { VersionConflictError } from '../../storage/backend';
import { askToConfirm, askToSave } from '../../ui/dialogs/questions';
import { openProjectFromBackend } from '../files/open-from-backend';
import { applyProjectFile } from '../files/project-file';
import { lossByLeaving, replaceProject } from '../files/replace-project';
import { maySaveFirst } from '../files/save-first';
import { saveProjectToBackend } from '../files/save-to-backend';
import { runSchedule } from '../run-schedule';
import { deleteProjects } from './delete-projects';
import { enterMemoryPlace } from './memory-place.fixture';
import { openProjectsTogether } from './open-together';
import { updateStoredProjects } from './update-stored-projects';

// Without a factory the dialogs become mock functions that return undefined, so a test can also
// claim that nobody was asked.
vi.mock('../../ui/dialogs/questions');
vi.stubGlobal('document', { hidden: true });

/**
 * This is the getter itself and not a state: each `project()` reads the store anew, while what is
 * destructured from it stays as it was at that moment.
 */
const project = projectStore.getState;
const example = (projectCode: string, rest: Partial<Schedule> = {}) =>
  exampleProject({ A: { name: 'Dig' } }, [], { projectCode, ...rest });
/**
 * While several projects are open as one, the id of an activity carries its member in front:
 * `p2~id-A` is the activity of the second project in the order of opening, here Q.
 */
const renameIn = (member: string, name: string) => project().updateActivity(`${member}~id-A`, { name });
/**
 * Takes the first activity, which is that of P whether P is open alone or as the first of three.
 * So the same test body serves both.
 */
const edit = (patch: ActivityPatch) => project().updateActivity(project().schedule!.activities[0].id, patch);
const rename = (name: string) => edit({ name });
const fileUnder = (node: string, ...ids: string[]) => updateStoredProjects(ids, { change: () => ({ eps: [node] }) });
/** What a colleague's page does, of which this one hears nothing. */
const fileElsewhere = async (filing: Pick<Schedule, 'eps' | 'strategicPriority'>) => {
  // Only the name of the place differs. The copied functions still write to the same storage, so
  // the stored project changes while whatever goes by the name of the place takes it for another
  // one. The real name comes back after the await, when the change is through.
  configStore.setState({ backend: { ...place.backend, place: 'elsewhere' } });
  await updateStoredProjects(['P'], { change: () => filing });
  configStore.setState({ backend: place.backend });
};
const versions = () => place.ids().map(place.version);
const linkOf = (activityId: string) => ({ activityId, elementId: 'e', profileId: 'new' });

/**
 * Helpers read this variable when they are called, so a test that assigns another place to it
 * turns `versions` to that one too.
 */
let place: ReturnType<typeof enterMemoryPlace>;

/** Lets the saves and the answers of the place wait for the result to be called. */
function holdBack(): () => void {
  // The wrappers below call these originals, so they have to be taken before the backend gets its
  // new functions.
  const { getProject, saveProject } = place.backend;
  let free = () => {};
  // A promise runs its executor at once, so `free` is already the real resolver when it is
  // returned.
  const isFree = new Promise<void>((resolve) => {
    free = resolve;
  });
  // Reads first and waits afterwards: the caller gets the project as it was before anything that
  // is written in between.
  place.backend.getProject = async (id) => {
    const found = await getProject(id);
    await isFree;
    return found;
  };
  // Here the wait comes first, so nothing is written until the place is set free.
  place.backend.saveProject = (...save) => isFree.then(() => saveProject(...save));
  return free;
}

/** Refuses the saves of a project until the result is called. */
function refuse(wanted: string, failure: Error): () => void {
  // A refused save never reaches the storage, so the version of that project stays. Other ids pass
  // through.
  const { saveProject } = place.backend;
  place.backend.saveProject = (id, ...save) => (id === wanted ? Promise.reject(failure) : saveProject(id, ...save));
  return () => {
    place.backend.saveProject = saveProject;
  };
}

beforeEach(() => {
  vi.resetAllMocks();
  project().setSchedule(null);
  failedSavesStore.setState({ failures: [] });
  place = enterMemoryPlace({ P: example('P'), Q: example('Q'), R: example('R') });
});

// Runs the whole block twice. A project that is open alone carries its own fields, one of several
// keeps them in its member entry, and filing has to reach both.
describe.each([
  ['a project', () => openProjectFromBackend('P')],
  ['one of several projects', () => openProjectsTogether(['P', 'Q', 'R'])],
])('%s that is filed anew while it is open', (_, open) => {
  // Runs after the outer setup, which has to provide the place that is opened from here.
  beforeEach(open);

  // The undo leaves one step to redo when the filing comes. The loop then goes back to Dig, on to
  // Pour and on to the note, all of them states that were made before the filing, and saves each.
  // EAST must survive the last save, and no step may leave the schedule marked dirty.
  test('is saved under its new node, also after undo and redo', async () => {
    rename('Pour');
    edit({ notes: 'At night' });
    project().undo();
    await fileUnder('EAST', 'P');
    await saveProjectToBackend();
    for (const step of [project().undo, project().redo, project().redo]) {
      step();
      expect(project().scheduleDirty).toBe(false);
      await saveProjectToBackend();
    }
    expect(place.schedule('P')).toMatchObject({ eps: ['EAST'], activities: [{ name: 'Pour', notes: 'At night' }] });
  });

  // Filing writes to the project that Ann has just saved. Knowing the result of that write must
  // not count as having seen her work.
  test('does not hide that a colleague was first', async () => {
    rename('Pour');
    place.save('P', example('P', { projectName: 'By Ann' }));
    await fileUnder('EAST', 'P');
    // The second press shows that a refusal does not take over the newer version, which would let
    // the next save through.
    for (let press = 0; press < 2; press++) await expect(saveProjectToBackend()).rejects.toThrow('Ann was first.');
    expect(place.schedule('P')).toMatchObject({ eps: ['EAST'], projectName: 'By Ann', activities: [{ name: 'Dig' }] });
  });

  // Two filings from elsewhere raise the stored version, but no work is behind them, so the save
  // passes and the open project takes on both values.
  test('is saved over what colleagues have only filed anew, and stays filed so until it is filed from here', async () => {
    rename('Pour');
    const { past } = project();
    await fileElsewhere({ eps: ['WEST'] });
    await fileElsewhere({ strategicPriority: 20 });
    await saveProjectToBackend();
    const filed = { eps: ['WEST'], strategicPriority: 20 };
    expect(place.schedule('P')).toMatchObject({ ...filed, activities: [{ name: 'Pour' }] });
    const { schedule } = project();
    // With several projects open the filing of P lies in the `rest` of the first member; alone, it
    // lies in the schedule itself.
    expect(schedule!.projects?.[0].rest ?? schedule).toMatchObject(filed);
    // `past` was taken after the rename. An equal length shows that taking on the filing adds no
    // step to undo.
    expect(project().past).toHaveLength(past.length);

    // The later filing wins: NORTH comes from elsewhere, then EAST from here, and the next save
    // must not bring NORTH or WEST back.
    await fileElsewhere({ eps: ['NORTH'] });
    await fileUnder('EAST', 'P');
    rename('Cure');
    await saveProjectToBackend();
    expect(place.schedule('P')).toMatchObject({ eps: ['EAST'], activities: [{ name: 'Cure' }] });
  });

  test('is not saved over work, whether that was filed anew before or after it was stored', async () => {
    rename('Pour');
    await fileElsewhere({ eps: ['WEST'] });
    // Kept from before Ann's save. At this point only the filing differs from what was opened, so
    // a save would still pass.
    const filed = place.project('P');
    place.save('P', example('P', { projectName: 'By Ann' }));
    await expect(saveProjectToBackend()).rejects.toThrow('Ann was first.');
    // Filing on top of Ann's work must not make the stored project look as if it had merely been
    // filed.
    await fileElsewhere({ eps: ['NORTH'] });
    await expect(saveProjectToBackend()).rejects.toThrow('Ann was first.');
    // Somebody puts an earlier version back, with all that it says of itself.
    await place.backend.saveProject('P', filed);
    await expect(saveProjectToBackend()).rejects.toThrow('Ann was first.');
  });

  // None of the three commands is awaited when the next one starts. They overlap while the place
  // holds its answers back, and the filing and the rename must both arrive.
  test('keeps its node when it is saved at the same time, and closed before that is done', async () => {
    const free = holdBack();
    const filing = fileUnder('EAST', 'P', 'Q');
    rename('Pour');
    const saving = saveProjectToBackend();
    const opening = openProjectFromBackend('R');
    // Has to come before the await, or the held calls would never end.
    free();
    await Promise.all([filing, saving, opening]);
    expect(place.schedule('P')).toMatchObject({ eps: ['EAST'], activities: [{ name: 'Pour' }] });
    expect(place.schedule('Q').eps).toEqual(['EAST']);
    // The rename was on its way to the place when R was opened, so there was no loss to ask about.
    expect(askToConfirm).not.toHaveBeenCalled();
    // The late end of P's save must leave nothing behind that keeps R from being saved to its own
    // copy.
    rename('In R');
    await saveProjectToBackend();
    expect(place.schedule('R').activities[0].name).toBe('In R');
  });
});

describe('a stored project that is being read', () => {
  /** Opens P, which is handed out as it was before something else is done. */
  const openDuring = (work: () => Promise<unknown>) => {
    const { getProject } = place.backend;
    // Works for one read only. It puts the original back at once, so that `work` can read projects
    // without starting itself again.
    place.backend.getProject = async (id) => {
      place.backend.getProject = getProject;
      const found = await getProject(id);
      await work();
      return found;
    };
    return openProjectFromBackend('P');
  };

  test('is opened as it has been filed meanwhile; a save that fails under it stays in view', async () => {
    replaceProject(example('OWN'));
    const { saveProject } = place.backend;
    place.backend.saveProject = () => Promise.reject(new Error('No line.'));
    await openDuring(async () => {
      // The failure is swallowed here so that the filing below still runs; the test looks for it
      // in the failed saves instead.
      await saveProjectToBackend().catch(() => {});
      place.backend.saveProject = saveProject;
      await fileUnder('EAST', 'P');
    });
    // Version 1 was handed out, and the filing made it 2. The open project must have the later
    // version together with the later node.
    expect(project()).toMatchObject({ copies: [{ version: 2 }], schedule: { projectCode: 'P', eps: ['EAST'] } });
    expect(failedSavesStore.getState().failures).toMatchObject([{ parts: { schedule: { projectCode: 'OWN' } } }]);
  });

  test('is not opened, which would bring it back, when it is deleted meanwhile', async () => {
    // P was read before it was deleted, so that read succeeds. The refusal has to come from what
    // happened afterwards.
    await expect(openDuring(() => deleteProjects(['P']))).rejects.toThrow('Project not found');
  });
});

// P is changed before the failure at Q, and R is not reached. The repeated call names P again
// although it has its node already.
test('a change of three stored projects that fails at the second says what is done, and can be repeated', async () => {
  const allow = refuse('Q', new Error('No line.'));
  await expect(fileUnder('EAST', 'P', 'Q', 'R')).rejects.toThrow('Q: No line. Changed before it: P.');
  allow();
  expect(await fileUnder('EAST', 'P', 'Q', 'R')).toEqual(['P', 'Q', 'R']);
});

test('a project that no other one moves gets no new version by being scheduled together with it', async () => {
  // Stores the projects with their dates calculated. Otherwise the common run would give Q and R
  // new dates, which would be a change to save.
  for (const id of place.ids()) place.save(id, scheduleProject(place.schedule(id)).schedule);
  await openProjectsTogether(['P', 'Q', 'R']);
  edit({ originalDurationHours: 400, remainingDurationHours: 400 });
  runSchedule();
  await saveProjectToBackend();
  expect(project().status).toBe('Saved 1 project (P). Nothing has changed in Q, R.');
});

describe('several projects that are open as one', () => {
  /** As an earlier build has stored them. */
  const tables = { ERMHDR: [{ quotes: 'typed' }], PROJECT: [{ proj_id: '7' }] };

  // Q is stored a second time, with tables and a link, so it starts at version 2 while P and R
  // start at 1. The rename then gives P something to save.
  beforeEach(async () => {
    place.save('Q', example('Q', { sourceXer: tables }), { links: [linkOf('id-A')] });
    await openProjectsTogether(['P', 'Q', 'R']);
    rename('Pour');
  });

  test('are saved each to its own copy with its own model work and tables, after a restart too', async () => {
    project().setLinks([linkOf('p1~id-A')]);
    await saveProjectToBackend();
    // The session is kept without the tables.
    applyProjectFile(parseProjectFile(serializeProjectFile(projectParts(project()))));
    renameIn('p2', 'Drill');
    await saveProjectToBackend();
    expect(project().status).toBe('Saved 1 project (Q). Nothing has changed in P, R.');
    // P went from 1 to 2 in the first save, Q from 2 to 3 in the second, and R was never written.
    expect(versions()).toEqual([2, 3, 1]);
    expect(place.schedule('P').activities[0].name).toBe('Pour');
    expect(place.project('Q')).toMatchObject({
      links: [linkOf('id-A')],
      // Or the next opening would take the codes for those of that build.
      schedule: { activities: [{ name: 'Drill' }], sourceXer: { ...tables, ERMHDR: [headerRow()] } },
    });
  });

  test('have 4D work that no save stores: whoever leaves them is asked until they are one new project', async () => {
    project().setLinks([linkOf('p1~id-A')]);
    await saveProjectToBackend();
    const leftOut =
      'Save leaves out 4D links made while several projects are open: "Save as New Project" or a project file';
    expect(project().status).toContain(leftOut);
    expect(lossByLeaving()).toContain(leftOut);
    // What is made of stored projects lacks nothing that a save would bring.
    expect(await maySaveFirst('all', 'The report')).toBe(true);
    expect(askToSave).not.toHaveBeenCalled();

    await saveProjectToBackend(true);
    expect(lossByLeaving()).toBeNull();
    // The new project is the last in the list. Its link keeps the prefixed id, as the activities
    // of the joined project do.
    expect(place.project(place.ids().at(-1)!).links).toEqual([linkOf('p1~id-A')]);
  });

  test.each([
    [new Error('No line.'), 'Save failed: Q: No line. Saved: P, R.'],
    [new VersionConflictError('Ann was first.', 5), 'Not saved: Q: Ann was first. Saved: P, R.'],
  ])('are saved but for the one that fails, which is named and saved the next time: %s', async (failure, status) => {
    // With the rename from the setup, each of the three now has a change: Pour in P, Drill in Q,
    // Blast in R.
    renameIn('p2', 'Drill');
    renameIn('p3', 'Blast');
    const allow = refuse('Q', failure);
    // The second press reports P and R as saved again but writes no new version of them: they stay
    // at 2, and Q is still at the 2 of its setup.
    for (let press = 0; press < 2; press++) {
      await expect(saveProjectToBackend()).rejects.toThrow('Q: ');
      expect([project().status, versions()]).toEqual([status, [2, 2, 2]]);
    }
    allow();
    // Takes back Blast, the last edit. So R is written once more with Dig, Q at last with Drill,
    // and P stays at 2.
    project().undo();
    await saveProjectToBackend();
    expect(versions()).toEqual([2, 3, 3]);
    expect(place.ids().map((id) => place.schedule(id).activities[0].name)).toEqual(['Pour', 'Drill', 'Dig']);
  });

  // The other place has a P of its own, which is a different project. The three arrive beside it
  // under new ids, and the second save finds nothing to write.
  test('are new projects in another place, and one when they are saved as new', async () => {
    const before = place;
    place = enterMemoryPlace({ P: example('OTHER') });
    await saveProjectToBackend();
    await saveProjectToBackend();
    expect([versions(), place.schedule('P').projectCode]).toEqual([[1, 1, 1, 1], 'OTHER']);
    await saveProjectToBackend(true);
    // Steps back to before the joined project was stored as one. It must stay one project, so the
    // next save raises only the newest entry to 2.
    project().undo();
    await saveProjectToBackend();
    expect(project().schedule!.projects).toBeUndefined();
    expect(versions()).toEqual([1, 1, 1, 1, 2]);
    // Looks into the first place again: its projects have kept the versions from the setup.
    place = before;
    expect(versions()).toEqual([1, 2, 1]);
  });
});
