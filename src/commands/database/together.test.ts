/*
 * Follows stored projects that are worked on in company: several opened as one network, a
 * reflection that is edited apart and merged back into its source, and the deletion of what is
 * open. Each test starts with `a` and `b` at version 1 in a memory place and an unrelated project
 * OPEN on the screen. Commands read and write the place that the config store names, edits go to
 * the project store, and the tests compare the two. The version numbers tell which projects were
 * really written, so many expectations rest on them.
 */
import { beforeEach, describe, expect, test, vi } from 'vitest';
import { formatDay } from '../../basics/dates';
import { doneByPeriod } from '../../core/cost/stored-actuals';
import { assignBaseline, createBaseline } from '../../core/edits/baselines';
import { storePeriodPerformance } from '../../core/edits/periods';
import { recorded } from '../../core/edits/progress';
import { withProjectDay } from '../../core/edits/project-details';
import { changeRiskMatrix, withLabel } from '../../core/edits/risk-matrix';
import { mergeProjects } from '../../core/merged-projects/merge';
import type { Relationship } from '../../core/schedule/activity';
import { agreedOn } from '../../core/schedule/baselines';
import {
  at,
  exampleAssignment,
  exampleBaseline,
  exampleProject,
  exampleResource,
  linkTexts,
} from '../../core/schedule/example-project.fixture';
import { findActivity } from '../../core/schedule/lookups';
import type { Schedule } from '../../core/schedule/schedule';
import { configStore } from '../../state/config-store';
import { projectStore } from '../../state/project-store';
import { askBeforeLoss, askToSave } from '../../ui/dialogs/questions';
import { commitSchedule } from '../commit-schedule';
import { packSource } from '../files/kept-source';
import { openProjectFromBackend } from '../files/open-from-backend';
import { replaceProject } from '../files/replace-project';
import { saveProjectToBackend } from '../files/save-to-backend';
import { moveDataDate } from '../move-data-date';
import { runSchedule } from '../run-schedule';
import { deleteProjects } from './delete-projects';
import { enterMemoryPlace } from './memory-place.fixture';
import { openProjectsTogether } from './open-together';
import { createReflection, mergeOpenReflection } from './reflections';

// The dialogs answer only what a test or the setup tells them to.
vi.mock('../../ui/dialogs/questions');
vi.stubGlobal('document', { hidden: true });

const project = projectStore.getState;
/**
 * Reads the store at each call, so it follows every edit, undo and opening.
 */
const open = () => project().schedule!;
/**
 * Two activities with the ids `id-X` and `id-Y`, where Y follows X. Whatever stands in `rest` wins
 * over these defaults.
 */
const example = (projectCode: string, rest: Partial<Schedule> = {}) =>
  exampleProject({ X: {}, Y: {} }, ['X FS Y'], { projectCode, ...rest });
const rename = (id: string, name: string) => project().updateActivity(id, { name });
const names = ({ activities }: Schedule) => activities.map(({ name }) => name);

let place: ReturnType<typeof enterMemoryPlace>;

beforeEach(() => {
  vi.resetAllMocks();
  // The reset above also takes away earlier answers, so the yes has to be given again after it.
  // Tests about a refusal replace it.
  vi.mocked(askBeforeLoss).mockResolvedValue(true);
  place = enterMemoryPlace({ a: example('A'), b: example('B') });
  replaceProject(example('OPEN'));
});

describe('opening together', () => {
  // The order of the request counts: `b` becomes p1 and `a` becomes p2, and the unknown id is
  // passed over. So the link leads from Y of B to X of A.
  test('a link between two projects waits while each is open alone, and is there again when both are', async () => {
    expect(await openProjectsTogether(['b', 'gone', 'a'])).toBe(true);
    expect(project().status).toBe(
      'Opened 2 projects together: B + A. Press F9 to schedule them as one network; Commit saves each project back.',
    );
    const link: Relationship = { id: 'new', predecessorId: 'p1~id-Y', successorId: 'p2~id-X', type: 'SS', lagHours: 8 };
    project().addRelationship(link);
    await saveProjectToBackend();
    await openProjectFromBackend('a');
    rename('id-X', 'Dig');
    await saveProjectToBackend();
    // Both saves wrote `a`, the project of the successor, and none wrote `b`. The link is
    // therefore kept with `a`, and has to survive a save of `a` while its other end is not open.
    expect([place.ids(), place.version('a'), place.version('b')]).toEqual([['a', 'b'], 3, 1]);
    // Now in the opposite order, so the prefixes are swapped. The link must find its ends again
    // all the same.
    await openProjectsTogether(['a', 'b']);
    expect(linkTexts(open())).toContain('Y SS+8 X');
    expect(names(open())[0]).toBe('Dig');
  });

  // Ann's version of B is no obstacle as long as B has nothing to save; the save of A goes through
  // and only mentions it.
  test('a newer version of one of them is not overwritten, which fails a save only if there is something to save', async () => {
    await openProjectsTogether(['a', 'b']);
    rename('p2~id-X', 'Dig');
    await saveProjectToBackend();
    place.save('b', example('B', { projectName: 'by Ann' }));
    rename('p1~id-X', 'Pour');
    await saveProjectToBackend();
    expect(project().status).toBe('Saved 1 project (A). Only others have changed B: reopen the projects to see that.');
    // The first undo takes Pour back in A. The second takes Dig back in B, which now differs from
    // what was last saved there, and so the save meets Ann's version.
    project().undo();
    project().undo();
    await expect(saveProjectToBackend()).rejects.toThrow('Ann was first.');
    expect(place.schedule('b').projectName).toBe('by Ann');
  });

  // A project that is saved in two places has a copy in each, with a version of its own. Saving in
  // one must neither replace nor advance what is known of the other.
  test('after a save elsewhere, each goes on as the one that it came from', async () => {
    await openProjectsTogether(['a', 'b']);
    const elsewhere = enterMemoryPlace();
    rename('p2~id-X', 'Dig');
    await saveProjectToBackend();
    expect(elsewhere.ids()).toHaveLength(2);
    configStore.setState({ backend: place.backend });
    await saveProjectToBackend();
    // No project was added on the return, and only `b`, which has the rename, was written.
    expect([place.ids(), place.version('a'), place.version('b')]).toEqual([['a', 'b'], 1, 2]);

    configStore.setState({ backend: elsewhere.backend });
    rename('p2~id-X', 'Pour');
    await saveProjectToBackend();
    place.save('b', example('B', { projectName: 'by Ann' }));
    configStore.setState({ backend: place.backend });
    // The saves elsewhere say nothing about this place: here version 2 of `b` is the last one
    // known, and Ann has stored the third.
    await expect(saveProjectToBackend()).rejects.toThrow('Ann was first.');
  });

  test.each([[['a']], [['a', 'b']]])(
    'what is saved elsewhere still knows where it came from when it is opened there: %j',
    async (ids) => {
      await openProjectsTogether(ids);
      const laptop = enterMemoryPlace();
      await saveProjectToBackend();
      // Opened by the ids that the other place has given. What ties them to `a` and `b` must have
      // been stored with them.
      await openProjectsTogether(laptop.ids());
      rename(open().activities[0].id, 'Dig');
      configStore.setState({ backend: place.backend });
      await saveProjectToBackend();
      // `a` is written as its second version and no project is added, whether it travelled alone
      // or with `b`.
      expect([place.ids(), place.version('a'), names(place.schedule('a'))[0]]).toEqual([['a', 'b'], 2, 'Dig']);
    },
  );

  // Both projects close January, and only A closes February. The joined project can keep only the
  // month that both have, and has to say which one it drops.
  test('a new project of several has all that was agreed on each, and the months that all have closed', async () => {
    const closedAt = (date: string) => (schedule: Schedule) => storePeriodPerformance(schedule, at(date)).schedule;
    // The cost is a total to date that replaces the one before: 400 and then 1000 in A means 600
    // more after January. At 50 per unit, 400 stands for 8 units.
    const spent = (cost: number) => (schedule: Schedule) => {
      const assignments = [exampleAssignment('X', 'mason', { actualQty: cost / 50, actualCost: cost })];
      return { ...schedule, resources: [exampleResource('mason', { pricePerUnit: 50 })], assignments };
    };
    const entered = {
      a: [spent(400), closedAt('2026-01-31'), spent(1000), closedAt('2026-02-28')],
      b: [spent(200), closedAt('2026-01-31'), spent(300)],
    };
    for (const [id, edits] of Object.entries(entered)) {
      await openProjectFromBackend(id);
      // The order matters, since closing a period records what has been spent up to that step.
      for (const edit of edits) commitSchedule(edit, 'Work');
      const finish = id === 'a' ? at('2026-07-31') : at('2026-06-30');
      commitSchedule((schedule) => withProjectDay(schedule, 'mustFinishBy', finish), 'Must Finish By');
      commitSchedule((schedule) => createBaseline(schedule, 'Rev 1').schedule, 'Add baseline');
      commitSchedule((schedule) => createBaseline(schedule, `Only ${id}`).schedule, 'Add baseline');
      // Rev 1 is the first baseline of each project, so both have the one of the same name
      // assigned.
      commitSchedule((schedule) => assignBaseline(schedule, schedule.baselines![0].id), 'Assign');
      await saveProjectToBackend();
    }
    await openProjectsTogether(['a', 'b']);
    await saveProjectToBackend(true);
    expect(project().status).toMatch(/Closed periods that not all projects have were left out: 28-Feb-26\.$/);
    // The third id, after `a` and `b`, is that of the new project.
    const whole = place.schedule(place.ids()[2]);
    expect(formatDay(whole.mustFinishBy)).toBe('31-Jul-26');
    // Rev 1 exists in both projects and becomes one baseline over all four activities. The other
    // two cover only the pair of activities that they came with.
    expect(whole.baselines!.map((one) => [one.name, whole.activities.filter((x) => agreedOn(one, x)).length])).toEqual([
      ['Rev 1', 4],
      ['Only a', 2],
      ['Only b', 2],
    ]);
    expect(whole.baselineInfo).toMatchObject({ name: 'Rev 1', baselineId: whole.baselines![0].id });
    // Asks for the cost by closed period, with the present totals as the upper end. A shows 400
    // and B 200 for January; the 600 that A spent later stands in no closed month of the joined
    // project.
    const paidByMonth = whole.assignments.map((one) => {
      const now = { units: one.actualQty, cost: one.actualCost };
      const done = doneByPeriod(whole, findActivity(whole.activities, one.activityId)!, one, now, at('2026-03-31'));
      return done.map(({ cost }) => cost);
    });
    expect(paidByMonth).toEqual([[400], [200]]);
  });

  // The work was planned for 9 March, and moving the data date pushes it to the 16th or later.
  // Reporting it complete must still propose the planned start, which the new project has to take
  // over from its members.
  test('a new project of several records late work by the plan before their data dates moved on', async () => {
    const begun = { dataDate: at('2026-03-09 08:00'), noStatusDate: false };
    for (const id of ['a', 'b']) place.save(id, example(id.toUpperCase(), begun));
    await openProjectsTogether(['a', 'b']);
    runSchedule();
    moveDataDate(at('2026-03-16'), 'Data Date');
    runSchedule();
    await saveProjectToBackend(true);
    const work = project().schedule!.activities[0];
    const patch = recorded(project().schedule!, work, { status: 'complete' });
    expect(patch).toMatchObject({ actualStart: at('2026-03-09 08:00') });
  });

  // With one project left it is an ordinary opening, with a plain copy and no prefixes. With none
  // left the request fails and A stays on the screen.
  test('a single one that is left opens alone', async () => {
    await openProjectsTogether(['gone', 'a']);
    expect(project()).toMatchObject({ copies: [{ id: 'a', version: 1 }], status: 'Opened A (version 1).' });
    await expect(openProjectsTogether(['gone', 'lost'])).rejects.toThrow('No projects to open.');
    expect(open().projectCode).toBe('A');
  });

  // The stored schedule lists `a` and `b` as members with their copies, as a joined project in
  // memory does. Opened from the place it is a project of its own, so its edits must go to `both`.
  test('a stored project that names others as its members is saved into none of them', async () => {
    const members = ['a', 'b'].map((id) => {
      return { copies: [{ place: place.backend.place, id, version: 1 }], schedule: place.schedule(id) };
    });
    place.save('both', mergeProjects(members));
    for (const ids of [['both', 'a'], ['both']]) {
      await openProjectsTogether(ids);
      rename(open().activities[0].id, 'Dig');
      await saveProjectToBackend();
      expect(place.schedule('both').projects).toBeUndefined();
    }
    // `both` was written once in each round, from 1 to 3, and the projects that it names were not
    // touched.
    expect([place.version('both'), place.version('a'), place.version('b')]).toEqual([3, 1, 1]);
    // The ids keep the prefixes from the merge. The codes had to become distinct, so the second X
    // and Y got a suffix.
    expect(place.schedule('both').activities.map(({ id, code }) => `${id} ${code}`)).toEqual([
      'p1~id-X X',
      'p1~id-Y Y',
      'p2~id-X X-0010',
      'p2~id-Y Y-0010',
    ]);
  });

  // The check comes before anything is replaced, so the sound project `a` is not opened either.
  test('a damaged one is named and changes nothing, and a later request overtakes an earlier one', async () => {
    place.save('bad', { ...example('BAD'), activities: 5 as never });
    await expect(openProjectsTogether(['a', 'bad'])).rejects.toThrow(/^BAD: .*damaged/);
    expect(open().projectCode).toBe('OPEN');
    // Both requests start together. The earlier one resolves to false instead of failing, and B,
    // which was asked for last, is what is open.
    expect(await Promise.all([openProjectsTogether(['a', 'b']), openProjectFromBackend('b')])).toEqual([false, true]);
    expect(open().projectCode).toBe('B');
  });

  // The save is left running on purpose. The opening has to wait for it, or it would read version
  // 1 without the rename.
  test('the own save of several ends before one of them is read', async () => {
    await openProjectsTogether(['a', 'b']);
    rename('p2~id-X', 'Dig');
    void saveProjectToBackend();
    await openProjectFromBackend('b');
    expect([names(open())[0], project().copies[0].version]).toEqual(['Dig', 2]);
  });
});

describe('reflections', () => {
  const link = { elementId: 'wall', activityId: 'id-X' };
  // Leaves a new reflection of `a` open with one rename that is not saved. A new project comes
  // last in the list, which is how its id is found.
  const reflect = async () => {
    await createReflection('a');
    const id = place.ids().at(-1)!;
    await openProjectFromBackend(id);
    rename('id-X', 'Dig');
    return id;
  };
  // The last question that was asked, cut at its blank lines: the question itself, the summary and
  // what becomes of edits in the source.
  const question = () => vi.mocked(askBeforeLoss).mock.lastCall?.[0].split('\n\n');
  const summary =
    '0 added, 0 deleted, 1 changed activity; 0 relationships added, 0 deleted, 0 changed; 0 assignments and 0 WBS elements changed';

  // Two reflections are made here, so the codes run from A-R to A-R2. The second one is open and
  // merged.
  test('a reflection is a copy with the 4D links, and brings its changes back as they are in memory', async () => {
    place.save('a', example('A', { sourceXer: { PROJECT: [{ proj_id: '1' }] } }), { links: [link] as never });
    expect(await createReflection('a')).toBe(
      'Created reflection A-R. Open it, make your changes, then Merge Reflection brings them back to A.',
    );
    const id = await reflect();
    expect(place.project(id).links).toMatchObject([link]);
    // An edit of the source after the copy was taken. The merge must add to it and not replace it.
    place.save('a', { ...place.schedule('a'), registers: { issues: [{ id: 'i', activityId: null, values: {} }] } });
    expect(await mergeOpenReflection()).toBe(`Merged into A: ${summary}.`);
    expect(question()).toEqual([
      'Merge the reflection into A?',
      `${summary}.`,
      'Edits that have been made in A since it was copied stay.',
    ]);
    expect(place.project('a').schedule).toMatchObject({ projectCode: 'A', registers: { issues: [{ id: 'i' }] } });
    expect([names(place.schedule('a'))[0], place.schedule('a').reflectionOf]).toEqual(['Dig', undefined]);
    // The rename reached the source straight from memory: the stored reflection still has the old
    // name. The open project stays a reflection of `a`.
    expect([names(place.schedule(id))[0], open().reflectionOf?.dbId]).toEqual(['Activity X', 'a']);
    await openProjectsTogether(place.ids().slice(-2));
    expect(open().projectCode).toBe('A-R + A-R2');
  });

  // Each side changes the length of another activity, so neither has dates that fit both changes,
  // and the merge has to calculate them.
  test('what both have planned is scheduled together, and later work in the source outlasts another merge', async () => {
    const id = await reflect();
    const setHours = (activity: string, originalDurationHours: number) =>
      project().updateActivity(activity, { originalDurationHours, remainingDurationHours: originalDurationHours });
    setHours('id-X', 80);
    await saveProjectToBackend();
    await openProjectFromBackend('a');
    setHours('id-Y', 16);
    await saveProjectToBackend();
    await openProjectFromBackend(id);
    expect(await mergeOpenReflection()).toContain('Both had changed the plan, so it was scheduled anew.');
    const finishes = () => place.schedule('a').activities.map(({ finish }) => finish);
    // X takes 80 hours, ten working days up to Friday 20 March. Y follows with 16 hours on Monday
    // and Tuesday, up to the 24th.
    expect(finishes()).toEqual([at('2026-03-20 17:00'), at('2026-03-24 17:00')]);

    const [first, second] = place.schedule('a').activities;
    // The source gets another name for X after the merge, while the reflection still says Dig. Dig
    // was brought over already, so the second merge has only Pour to bring.
    place.save('a', { ...place.schedule('a'), activities: [{ ...first, name: 'Excavate' }, second] });
    rename('id-Y', 'Pour');
    await mergeOpenReflection();
    expect(names(place.schedule('a'))).toEqual(['Excavate', 'Pour']);
  });

  test('what has been merged once is no change any more when the reflection is opened again', async () => {
    const id = await reflect();
    await saveProjectToBackend();
    // This edit is merged but never stored in the reflection, so it is gone when the reflection is
    // opened again.
    rename('id-Y', 'Pour');
    await mergeOpenReflection();
    expect(names(place.schedule('a'))).toEqual(['Dig', 'Pour']);
    // Puts the source back to its first state, so that a change brought over a second time would
    // show.
    place.save('a', example('A'));
    await openProjectFromBackend(id);
    expect(names(open())).toEqual(['Dig', 'Activity Y']);
    await mergeOpenReflection();
    expect(names(place.schedule('a'))).toEqual(['Activity X', 'Activity Y']);
  });

  // The levels are matched by their position and not by their label, since the same word can stand
  // for different levels on the two sides.
  test('risks keep their levels where the copy has given these other names', async () => {
    const risk = (id: string, Probability: string) => ({ id, activityId: null, values: { Probability } });
    const risks = [risk('r1', 'High')];
    place.save('a', example('A', { registers: { risks } }));
    await reflect();
    // The two new risks are entered in the source after the copy, and so use its old labels.
    place.save('a', example('A', { registers: { risks: [...risks, risk('r2', 'High'), risk('r3', 'Very High')] } }));
    // Renames level 3 from High to Major and level 4 from Very High to High. A risk that merely
    // kept the word High would rise by one level.
    for (const [level, name] of [
      [3, 'Major'],
      [4, 'High'],
    ] as const)
      commitSchedule((schedule) => changeRiskMatrix(schedule, (matrix) => withLabel(matrix, level, name)), 'Levels');
    await mergeOpenReflection();
    const { registers, riskMatrix } = place.schedule('a');
    // r1 and r2 were High and are now Major; r3 was Very High and is now High. All three keep
    // their level.
    expect(registers!.risks!.map(({ values }) => values.Probability)).toEqual(['Major', 'Major', 'High']);
    expect(riskMatrix!.probability[4].label).toBe('High');
  });

  // Each activity is moved on one side and lengthened on the other, in opposite roles, so both
  // directions of the merge are covered.
  test('work that is planned by hand lasts as long in its new place as the copy says', async () => {
    const byHand = { taskMode: 'manual', start: at('2026-03-09 08:00'), finish: at('2026-03-13 17:00') } as const;
    place.save('a', exampleProject({ X: byHand, Y: byHand }, [], { projectCode: 'A' }));
    const id = await reflect();
    const changes = [
      { start: at('2026-03-16 08:00'), finish: at('2026-03-20 17:00') },
      { originalDurationHours: 120, remainingDurationHours: 120 },
    ];
    const plan = async (...activities: string[]) => {
      // The position in the arguments picks the change: the first activity is moved, the second
      // gets 120 hours. Inside this callback `place` is that index and not the memory place.
      activities.forEach((activity, place) => void project().updateActivity(activity, changes[place]));
      await saveProjectToBackend();
    };
    await plan('id-X', 'id-Y');
    await openProjectFromBackend('a');
    await plan('id-Y', 'id-X');
    await openProjectFromBackend(id);
    await mergeOpenReflection();
    expect(question()?.at(-1)).toBe('Edits that have been made in A since it was copied stay.');
    const spans = place.schedule('a').activities.map(({ start, finish }) => [start, finish]);
    // The move and the length are combined: 120 hours are fifteen working days, from Monday 16
    // March to Friday 3 April.
    expect(spans).toEqual(Array(2).fill([at('2026-03-16 08:00'), at('2026-04-03 17:00')]));
  });

  // Neither link makes a loop alone, only the two together. This has to be found before the user
  // is asked and before anything is written.
  test('links of both that make a loop are told, and nothing is merged', async () => {
    place.save('a', exampleProject({ X: {}, Y: {} }, [], { projectCode: 'A' }));
    await reflect();
    const link = (from: string, to: string): Relationship => {
      return { id: `${from}${to}`, predecessorId: `id-${from}`, successorId: `id-${to}`, type: 'FS', lagHours: 0 };
    };
    project().addRelationship(link('X', 'Y'));
    place.save('a', { ...place.schedule('a'), relationships: [link('Y', 'X')] });
    await expect(mergeOpenReflection()).rejects.toThrow(/^Nothing was merged, .* Logic loop between: X, Y\. /);
    expect(linkTexts(place.schedule('a'))).toEqual(['Y FS X']);
    expect(askBeforeLoss).not.toHaveBeenCalled();
  });

  test('one of an earlier build says what is lost', async () => {
    const id = await reflect();
    // Takes out the state at the time of copying. Without it the merge cannot tell an edit in the
    // source from one in the reflection.
    const { asCopied: _, ...reflectionOf } = open().reflectionOf!;
    place.save(id, { ...open(), reflectionOf });
    await openProjectFromBackend(id);
    place.save('a', example('A', { baselines: [exampleBaseline({})] }));
    await mergeOpenReflection();
    expect(question()?.at(-1)).toContain('Edits that have been made in A since to its activities, ');
    // The rename arrives, and the baseline added to the source is still there: the warning is
    // about activities and does not extend to everything in the source.
    expect([names(place.schedule('a'))[0], place.schedule('a').baselines?.length]).toEqual(['Dig', 1]);
  });

  // The stored name has doubled quotes, and opening reads it anew from the tables with a single
  // one. The kept state still has the doubled form, so a plain comparison would take that for an
  // edit.
  test('what a newer build reads anew in the tables of a reflection is no edit of it', async () => {
    const quoted = 'a 2"" pipe';
    const tables = { PROJECT: [{ proj_id: '1' }], TASK: [{ task_id: 'id-X', task_name: quoted }] };
    const [first, second] = example('A').activities;
    const before = example('A', { activities: [{ ...first, name: quoted }, second], projectId: '' });
    const asCopied = await packSource(before);
    const reflectionOf = { dbId: 'a', code: 'A', createdAt: '', asCopied };
    place.save('a', before);
    place.save('r', { ...before, reflectionOf, sourceXer: tables });
    await openProjectFromBackend('r');
    expect(names(open())[0]).toBe('a 2" pipe');
    await mergeOpenReflection();
    expect(question()?.[1]).toContain('0 changed activities');
  });

  // `save` puts the rename into the copy, `drop` copies the stored state without it, and null
  // gives up, so no project is made.
  test.each([
    ['save', 'Dig'],
    ['drop', 'Activity X'],
    [null, undefined],
  ] as const)('the source is saved first if the user likes (%s)', async (answer, name) => {
    await openProjectFromBackend('a');
    rename('id-X', 'Dig');
    vi.mocked(askToSave).mockResolvedValue(answer);
    // The unsaved edit belongs to A, so copying B gives no reason to ask.
    await createReflection('b');
    expect(askToSave).not.toHaveBeenCalled();
    const known = place.ids();
    await createReflection('a');
    expect(vi.mocked(askToSave).mock.lastCall?.[0]).toContain('Save the changes to A first?');
    // Looks for an id that was not there before; when the user gave up there is none, and the
    // comparison is with undefined.
    const made = place.ids().find((id) => !known.includes(id));
    expect(made && names(place.schedule(made))[0]).toBe(name);
  });

  test('what a colleague saves under the question stays', async () => {
    await reflect();
    // Saves in the source while the question is open. The save returns its version, which is above
    // 0, so the same call also answers yes.
    vi.mocked(askBeforeLoss).mockImplementationOnce(async () => place.save('a', example('A')) > 0);
    await expect(mergeOpenReflection()).rejects.toThrow('A has been saved by someone else meanwhile');
    expect(names(place.schedule('a'))[0]).toBe('Activity X');
    // The second attempt reads Ann-like changes afresh and asks again, this time with the standing
    // yes, so the rename goes in.
    await mergeOpenReflection();
    expect(names(place.schedule('a'))[0]).toBe('Dig');
  });

  test('without a yes, a reflection or its source nothing is written', async () => {
    await expect(mergeOpenReflection()).rejects.toThrow('Open a reflection first.');
    await reflect();
    vi.mocked(askBeforeLoss).mockResolvedValue(false);
    // A no is not an error: the result is an empty text and the source stays at version 1.
    expect([await mergeOpenReflection(), place.version('a')]).toEqual(['', 1]);
    await deleteProjects(['a']);
    await expect(mergeOpenReflection()).rejects.toThrow('The source project A is no longer in the database.');
    await expect(createReflection('a')).rejects.toThrow('Project not found.');
  });
});

describe('deleting', () => {
  // The save starts while the deletion is still under way. It must not bring `a` back under its
  // old id, but give the open project a new one and go on with that.
  test('the open project stays open, and is saved as a new one by whatever save comes next', async () => {
    await openProjectFromBackend('a');
    const deleting = deleteProjects(['a']);
    rename('id-X', 'Dig');
    const saving = saveProjectToBackend();
    await Promise.all([deleting, saving]);
    expect(place.ids()).toEqual(['b', expect.stringMatching(/^prj-/)]);
    expect(project().copies).toMatchObject([{ id: place.ids()[1] }]);
  });

  test('one of several that are open becomes new too, whatever is undone', async () => {
    await openProjectsTogether(['a', 'b']);
    rename('p1~id-X', 'Dig');
    await deleteProjects(['a']);
    // Goes back to a state from before the deletion, when this member still had its copy in `a`.
    // The deletion has to hold for that state too.
    project().undo();
    await saveProjectToBackend();
    expect(place.ids()).toEqual(['b', expect.stringMatching(/^prj-/)]);
    // `b` was neither edited nor deleted, so the save passes it over.
    expect(place.version('b')).toBe(1);
  });

  test('a failure tells what is gone already', async () => {
    const { deleteProject } = place.backend;
    // Fails at the second project only, so the first is gone by then. The message names the
    // projects by code, not by id.
    place.backend.deleteProject = async (id) => {
      if (id === 'b') throw new Error('No line.');
      return deleteProject(id);
    };
    await expect(deleteProjects(['a', 'b'])).rejects.toThrow('B: No line. Deleted before it: A.');
  });
});
