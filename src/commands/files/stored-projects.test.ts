/*
 * Runs the real save and open commands against a storage place that holds back each answer until
 * the test gives it, so that a test decides in which order presses, edits, answers and failures
 * meet. Every request to save or read a project is listed as it reaches the backend, and a test
 * answers it by its index and then looks at the stores, the status line and the later requests.
 * The stores belong to their modules and outlive a test; a new place, an empty list of failures
 * and a newly opened BRIDGE set each test apart from the one before.
 */
import { beforeEach, describe, expect, test, vi } from 'vitest';
import { createBaseline } from '../../core/edits/baselines';
import { mergeProjects } from '../../core/merged-projects/merge';
import { agreedOn } from '../../core/schedule/baselines';
import { exampleProject } from '../../core/schedule/example-project.fixture';
import { makeProjectFile, type ProjectFile, projectFileOf, projectParts } from '../../interchange/project-file';
import { configStore } from '../../state/config-store';
import { failedSavesStore, failureAdvice, failureStatus } from '../../state/failed-saves';
import { projectStore } from '../../state/project-store';
import { storedCopy } from '../../state/stored-copy';
import { type OnSaving, type StoredProject, VersionConflictError } from '../../storage/backend';
import { browserBackend } from '../../storage/browser-backend';
import { askBeforeLoss, askToConfirm, showMessage } from '../../ui/dialogs/questions';
import { delayMs } from '../../ui/timing';
import { cuttingThrough, pasteActivities } from '../activities/clipboard';
import { runCommand } from '../command';
import { announceWork } from '../long-work';
import { runSchedule } from '../run-schedule';
import { applyImportedSchedule } from './import-schedule';
import { openProjectFromBackend } from './open-from-backend';
import { replaceProject } from './replace-project';
import { loadSample } from './samples';
import { saveProjectToBackend } from './save-to-backend';
import { saveAsNew, saveProject, saveProjectByKeys } from './stored-projects';

// Vitest moves this call above the imports, so the commands loaded there get the mocked questions
// too. A mock that has been given no answer returns undefined, which counts as a no.
vi.mock('../../ui/dialogs/questions');
vi.stubGlobal('document', { hidden: true });

/**
 * The function itself, not a state: it has to be called again after each step to see what that
 * step changed.
 */
const project = projectStore.getState;
const example = (projectCode: string) => exampleProject({ A: { name: 'Dig' } }, [], { projectCode });
const rename = (name: string) => project().updateActivity('id-A', { name });
/**
 * Looks at the backend that is chosen at the moment of the call, so after a change of place it
 * tells of the copy there.
 */
const copy = () => storedCopy(project(), configStore.getState().backend);
/**
 * Undefined once no failure is kept, which is how the tests see that a later success has cleared
 * it. The advice depends on which session is open now, not on the one that failed.
 */
const notice = () => {
  const failure = failedSavesStore.getState().failures.at(0);
  return failure && failureStatus(failure) + failureAdvice(failure, project().session);
};
/**
 * Takes everything but the schedule from the project that is open at the call. What is in `rest`
 * goes last and can replace even the schedule, as the test of damaged projects does.
 */
const fileOf = (code: string, rest: Partial<ProjectFile> = {}) => ({
  ...makeProjectFile({ ...projectParts(project()), schedule: example(code) }),
  ...rest,
});

/** A request that waits for the test to answer it. An answer resolves when all that follows from it has happened. */
interface Held<Answer> {
  id: string;
  answer: (answer: Answer | Error) => Promise<void>;
}

/**
 * Counts on through all tests. What is remembered by place and id, such as the unanswered saves in
 * store-work, can therefore not match a request of a later test.
 */
let placesMade = 0;

/** Chooses a new place, which holds back every answer. */
function enterPlace() {
  const saves: (Held<number> & { file: ProjectFile; expected?: number; onProgress?: OnSaving })[] = [];
  const reads: Held<StoredProject | null>[] = [];
  // The executor of a promise runs at once, so a request is in its list as soon as the backend has
  // been called.
  const hold = <Answer>(keep: (answer: Held<Answer>['answer']) => void) =>
    new Promise<Answer>((resolve, reject) =>
      keep((answer) => {
        if (answer instanceof Error) reject(answer);
        else resolve(answer);
        // A turn of the timer lets the promise callbacks that are already due run first. Work that
        // takes more turns, such as comparing files in steps, needs `vi.waitFor` in the test.
        return delayMs(0);
      }),
    );
  configStore.setState({
    backend: {
      ...browserBackend(`place ${++placesMade}`, 'Site office'),
      saveProject: (id, file, expected, onProgress) =>
        hold((answer) => saves.push({ id, file, expected, onProgress, answer } as (typeof saves)[number])),
      getProject: (id) => hold((answer) => reads.push({ id, answer })),
    },
  });
  return { saves, reads };
}

/**
 * Set only before each test. A test that enters another place itself keeps this one for the
 * requests of the first place.
 */
let place: ReturnType<typeof enterPlace>;
/** A conflict is looked into before it is told. */
const refuse = async (save: number, error: Error) => {
  await place.saves[save].answer(error);
  // After a conflict storeWork reads the stored project, and the save would hang without this
  // answer. ANN holds other work than the save, so the conflict itself goes on to the caller.
  if (error instanceof VersionConflictError) await place.reads.at(-1)!.answer({ project: fileOf('ANN'), version: 2 });
};
/**
 * The name of the activity shows which state of the work was sent, the number on which version it
 * was to build; undefined stands for a project not stored before.
 */
const written = () => place.saves.map(({ file, expected }) => [file.schedule?.activities[0].name, expected]);
const pressKeys = () => void runCommand(saveProjectByKeys);

beforeEach(() => {
  vi.resetAllMocks();
  failedSavesStore.setState({ failures: [] });
  place = enterPlace();
  replaceProject(example('BRIDGE'));
});

describe('saving', () => {
  test('presses that pile up wait, and make one more version of the same stored project', async () => {
    pressKeys();
    pressKeys();
    place.saves[0].onProgress?.(0.4);
    expect(project()).toMatchObject({ status: 'Saving BRIDGE to Site office… 40%', busy: true });
    place.saves[0].onProgress?.('sending');
    expect(project()).toMatchObject({ status: 'Sending…', busy: true });
    // Dig is already on its way, so Pour has to wait as a save of its own. Cure then replaces the
    // parts of that waiting save, and Pour is never sent. Strike is not followed by a press and
    // stays unsaved.
    for (const name of ['Pour', 'Cure']) {
      rename(name);
      pressKeys();
    }
    rename('Strike');
    await place.saves[0].answer(1);
    await place.saves[1].answer(2);
    expect(written()).toEqual([
      ['Dig', undefined],
      ['Cure', 1],
    ]);
    expect(place.saves.map(({ id }) => id)).toEqual([expect.stringMatching(/^prj-/), place.saves[0].id]);
    expect(copy()).toMatchObject({ id: place.saves[0].id, version: 2 });
    expect(project().status).toBe('Saved BRIDGE to Site office (version 2). Changes made meanwhile are not saved yet.');
  });

  test('a save behind a failed one as new leaves the original alone too', async () => {
    pressKeys();
    await place.saves[0].answer(1);
    void runCommand(saveAsNew);
    rename('Pour');
    pressKeys();
    await place.saves[1].answer(new Error('No line.'));
    const [original, , next] = place.saves;
    // Expecting 0 rather than undefined shows the shared target at work: before sending, `write`
    // put a copy with a new id and version 0 there, and the failure left it in place for the save
    // behind.
    expect([next.id === original.id, next.expected]).toEqual([false, 0]);
  });

  test('as new leaves the stored project alone, and a save behind it goes to the copy', async () => {
    pressKeys();
    // The work is the same as in the save under way, but a plain save cannot stand in for one as
    // new, so this one queues.
    void saveProjectToBackend(true);
    await place.saves[0].answer(1);
    rename('Pour');
    pressKeys();
    await place.saves[1].answer(1);
    const [original, asNew, next] = place.saves;
    // Both stored projects are at version 1 by now, so it is the ids that show where the last save
    // went.
    expect([asNew.id === original.id, asNew.expected, next.id, next.expected]).toEqual([false, undefined, asNew.id, 1]);
  });

  test('saves belong to the project for which they were asked, whatever is open when they end', async () => {
    pressKeys();
    rename('Pour');
    pressKeys();
    replaceProject(example('TOWER'));
    pressKeys();
    await place.saves[0].answer(1);
    // The first save has ended, but its session is no longer open, so its copy is not recorded
    // with TOWER.
    expect(copy()).toBeNull();
    await place.saves[1].answer(new Error('No line.'));
    await place.saves[2].answer(1);
    const [first, second, tower] = place.saves;
    expect([second.id, second.expected, second.file.schedule?.projectCode]).toEqual([first.id, 1, 'BRIDGE']);
    expect([tower.id === first.id, tower.expected, copy()?.id]).toEqual([false, undefined, tower.id]);
    // The success of TOWER forgets only failures of its own session; the one of BRIDGE stays.
    expect(notice()).toBe('Save failed: No line. These changes to BRIDGE are no longer open.');
  });

  test('an update from a file stays the stored project, also for a save that is on its way', async () => {
    vi.mocked(askToConfirm).mockResolvedValue(true);
    pressKeys();
    await applyImportedSchedule(example('BRIDGE'));
    await place.saves[0].answer(1);
    pressKeys();
    // A copy is recorded only while the session of its save is open. Expecting version 1 shows
    // that the update kept the session.
    expect(place.saves[1]).toMatchObject({ id: place.saves[0].id, expected: 1 });
  });

  test('a silent place holds up no other work and no other place, where its id and version do not count', async () => {
    pressKeys();
    await place.saves[0].answer(3);
    pressKeys();
    await announceWork('Exporting…', async () => {});
    const other = enterPlace();
    pressKeys();
    expect(other.saves[0].id).not.toBe(place.saves[0].id);
    expect(other.saves[0].expected).toBeUndefined();
    await other.saves[0].answer(1);
    // This late answer belongs to the first place and must not touch the version known at the
    // other.
    await place.saves[1].answer(4);
    expect(copy()).toMatchObject({ id: other.saves[0].id, version: 1 });
  });

  test('saves elsewhere do not cut a project off from the one that it came from, unless it was saved as new', async () => {
    // Kept so that the test can return to the very backend whose requests `place` lists.
    const office = configStore.getState().backend;
    pressKeys();
    await place.saves[0].answer(1);
    const elsewhere = enterPlace();
    rename('Pour');
    pressKeys();
    await elsewhere.saves[0].answer(1);
    configStore.setState({ backend: office });
    pressKeys();
    await place.saves[1].answer(2);
    expect(place.saves[1]).toMatchObject({ id: place.saves[0].id, expected: 1 });

    void saveProjectToBackend(true);
    await place.saves[2].answer(1);
    enterPlace();
    expect(copy()).toBeNull();
  });

  test.each([
    [
      new VersionConflictError('Ann was first.', 2),
      'Not saved: Ann was first.',
      'Ann was first. Use "Save as new" to keep your version, or reopen the project.',
    ],
    [new Error('Viewers cannot save.'), 'Save failed: Viewers cannot save.', 'Viewers cannot save.'],
  ])('a failure is shown once and keeps the version: %s', async (error, status, alert) => {
    pressKeys();
    await place.saves[0].answer(1);
    void runCommand(saveProject);
    // The second command gets the promise of the save under way, so one failure reaches both and
    // still shows one message.
    void runCommand(saveProject);
    await refuse(1, error);
    // Slicing off the error's own words leaves the advice: the sentence about "Save as new" for
    // the conflict, nothing for the other error.
    expect([project().status, vi.mocked(showMessage).mock.calls, notice()]).toEqual([
      status,
      [[alert]],
      status + alert.slice(error.message.length),
    ]);

    pressKeys();
    // Without a change the next press would stand in for the save under way, and there would be no
    // save 3.
    rename('Pour');
    pressKeys();
    await refuse(2, error);
    expect(notice()).toContain(alert);
    await place.saves[3].answer(2);
    // The refused saves left the known version at 1, the success cleared the notice, and a failure
    // after pressing the keys added no message to the one shown before.
    expect([place.saves[3].expected, notice(), vi.mocked(showMessage).mock.calls.length]).toEqual([1, undefined, 1]);
  });

  test('an own save whose answer was lost does not stand in the way of the next one', async () => {
    pressKeys();
    await place.saves[0].answer(1);
    for (const name of ['Pour', 'Cure']) {
      rename(name);
      pressKeys();
      await place.saves.at(-1)!.answer(name === 'Pour' ? new Error('No line') : new VersionConflictError('Who?', 2));
    }
    // The stored project turns out to be Pour, whose answer was lost. It matches the file
    // remembered as unanswered, so Cure is sent again on top of version 2 instead of being
    // refused.
    await place.reads[0].answer({ project: place.saves[1].file, version: 2 });
    await vi.waitFor(() => expect(written().at(-1)).toEqual(['Cure', 2]));
    await place.saves[3].answer(3);
    expect([copy()?.version, notice()]).toEqual([3, undefined]);
  });

  test('nor does a first one make a second project', async () => {
    pressKeys();
    await place.saves[0].answer(new Error('No line'));
    rename('Pour');
    pressKeys();
    await place.saves[1].answer(new VersionConflictError('Who?', 1));
    await place.reads[0].answer({ project: place.saves[0].file, version: 1 });
    await vi.waitFor(() => expect(written().at(-1)).toEqual(['Pour', 1]));
    // The id is recorded before the first file is sent, so all three requests name the same
    // project although the first answer was lost.
    expect(new Set(place.saves.map(({ id }) => id)).size).toBe(1);
  });

  test('projects that are first stored together are linked by their new copies, also if an answer is lost', async () => {
    const merged = mergeProjects(['ONE', 'TWO'].map((code) => ({ schedule: example(code) })));
    const link = { id: 'new', predecessorId: 'p1~id-A', successorId: 'p2~id-A', type: 'FS', lagHours: 0 } as const;
    replaceProject({ ...merged, relationships: [link] });
    const answerNext = async (answer: number | Error) => {
      const count = place.saves.length;
      // Each project is looked up before it is saved, so the read and the save that belong
      // together have the same index.
      await vi.waitFor(() => expect(place.reads.length).toBeGreaterThan(count));
      await place.reads[count].answer(null);
      await vi.waitFor(() => expect(place.saves.length).toBeGreaterThan(count));
      await place.saves[count].answer(answer);
    };
    pressKeys();
    await answerNext(new Error('No line'));
    await answerNext(1);
    await vi.waitFor(() => expect(notice()).toContain('Saved: TWO.'));
    pressKeys();
    await answerNext(1);
    // ONE is sent first and its answer is lost, TWO is stored, and the second press sends only ONE
    // again. The link in TWO already names the id that ONE keeps.
    const [lost, second, first] = place.saves;
    const [known] = second.file.schedule!.externalRelationships!;
    expect([known.predecessor?.projectId, first.id]).toEqual([lost.id, lost.id]);
  });

  test('several projects saved as new become one, stored and open, that keeps its baselines and can be scheduled', async () => {
    const members = ['ONE', 'TWO'].map((code) => ({ schedule: example(code) }));
    replaceProject(createBaseline(mergeProjects(members), 'Contract').schedule);
    void saveProjectToBackend(true);
    await place.saves[0].answer(1);
    // Taken before the stored project is opened, to check both the schedule that the save left
    // open and the one read back.
    const open = project().schedule;
    const opening = openProjectFromBackend(place.saves[0].id);
    await delayMs(0);
    // The round trip through JSON gives the command new objects, as a real read would, and drops
    // what JSON cannot carry.
    await place.reads[0].answer({
      project: projectFileOf(JSON.parse(JSON.stringify(place.saves[0].file))),
      version: 1,
    });
    await opening;
    runSchedule();
    expect(project().status).toMatch(/^Scheduled/);
    for (const single of [open!, project().schedule!]) {
      expect(single.projects).toBeUndefined();
      // Both projects had an activity A; as codes have to differ within one project, the second
      // has become A-0010.
      expect(single.activities.map(({ code }) => code)).toEqual(['A', 'A-0010']);
      expect(single.activities.filter((one) => agreedOn(single.baselines![0], one))).toHaveLength(2);
    }
  });
});

describe('opening', () => {
  /** Asks for a stored project; `outcome` tells whether it was opened, or why not. */
  async function ask(id: string) {
    // The failure is turned into its message at once, as a rejection that nobody handles while the
    // answer is held would fail the run.
    const outcome = openProjectFromBackend(id).catch((error) => error.message);
    await delayMs(0);
    // The outcome goes inside an object because an async function that returned the promise itself
    // would wait for it, and the test could not answer first. If no read has been asked for,
    // `answer` is simply absent.
    return { outcome, ...place.reads.at(-1)! };
  }

  test('the later of two wins, and goes on with its own version and the name of its model', async () => {
    loadSample('rc');
    const [earlier, later] = [await ask('a'), await ask('b')];
    await later.answer({ project: fileOf('TOWER', { modelFileName: 'tower.ifc' }), version: 7 });
    await earlier.answer({ project: fileOf('ROAD'), version: 2 });
    expect([await earlier.outcome, await later.outcome]).toEqual([false, true]);
    expect(project().status).toBe('Opened TOWER (version 7). Open tower.ifc with Import model to see the 4D links.');
    pressKeys();
    expect(place.saves[0]).toMatchObject({ id: 'b', expected: 7, file: { modelFileName: 'tower.ifc' } });
  });

  test('what was cut comes back as itself once its project has been stored and opened again, and to another as a copy', async () => {
    vi.mocked(askBeforeLoss).mockResolvedValue(true);
    project().updateActivity('id-A', { status: 'in-progress', percentComplete: 70 });
    project().setActivitySelection(new Set(['id-A']));
    await runCommand(cuttingThrough(() => true));
    pressKeys();
    const { id, file } = place.saves[0];
    await place.saves[0].answer(1);
    // The same file is opened under both ids, so only the id decides between the activity itself
    // with its 70 percent and a copy that starts at 0.
    for (const [opened, progress] of [
      [id, 70],
      ['other', 0],
    ] as const) {
      const { answer, outcome } = await ask(opened);
      await answer({ project: file, version: 1 });
      await outcome;
      await runCommand(pasteActivities);
      expect(project().schedule!.activities).toMatchObject([{ name: 'Dig', percentComplete: progress }]);
    }
  });

  test('what was looked for in one project does not hide the activities of the next', () => {
    project().setGanttFilter({ text: 'slab', kind: 'critical' });
    replaceProject(example('NEXT'));
    expect(project().ganttFilter).toEqual({ text: '', kind: 'critical' });
  });

  test('work done meanwhile is given up only with consent', async () => {
    vi.mocked(askBeforeLoss).mockResolvedValue(false);
    const { answer, outcome } = await ask('a');
    rename('Pour');
    await answer({ project: fileOf('TOWER'), version: 1 });
    expect([await outcome, project().schedule?.activities[0].name, copy()]).toEqual([false, 'Pour', null]);
  });

  test('a yes to the update of one project does not update another that has arrived under the question', async () => {
    const { answer, outcome } = await ask('a');
    // While the question about BRIDGE is open, TOWER arrives and is opened; that outcome, true,
    // serves as the yes. The implementation holds for one call, so the second question, about
    // TOWER, gets undefined and thus a no.
    vi.mocked(askToConfirm).mockImplementationOnce(async () => {
      await answer({ project: fileOf('TOWER'), version: 1 });
      return outcome;
    });
    await applyImportedSchedule(example('BRIDGE-2'));
    expect(vi.mocked(askToConfirm).mock.lastCall?.[0]).toContain('(TOWER)');
    // The imported schedule is opened, but as a project without a stored copy, so a save would not
    // overwrite TOWER.
    expect([project().schedule?.projectCode, copy()]).toEqual(['BRIDGE-2', null]);
  });

  test('a project is read only after its own save has ended', async () => {
    pressKeys();
    await place.saves[0].answer(1);
    pressKeys();
    await ask(place.saves[0].id);
    expect(place.reads).toHaveLength(0);
    await place.saves[1].answer(2);
    expect(place.reads).toHaveLength(1);
  });

  test.each([
    [() => null, 'Project not found'],
    [() => new SyntaxError('Unexpected end'), 'The stored project is damaged.'],
    [() => ({ project: fileOf('', { schedule: { activities: 5 } as never }), version: 1 }), 'is damaged'],
  ])('what cannot be opened changes nothing: %#', async (stored, sentence) => {
    const { schedule } = project();
    const { answer, outcome } = await ask('a');
    // The row is a function because the table is built before any project is opened, while
    // `fileOf` needs the one that is open.
    await answer(stored());
    expect(await outcome).toContain(sentence);
    expect(project()).toMatchObject({ schedule, busy: false, copies: [] });
  });
});
