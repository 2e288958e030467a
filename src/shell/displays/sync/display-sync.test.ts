/*
 * Checks that main and display windows which exchange messages end up with the same project,
 * through edits, undo, scheduling runs, lost messages and windows that end. Windows come from a
 * fixture in which messages wait until a test delivers or loses them, so the order of delivery is
 * part of each scenario. Edits made without a delivery in between therefore happen "at the same
 * time". Tests usually open a desk, act on the project of one window, deliver, and compare the
 * others. Windows, spies and fake timers are reset after each test.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { randomNumbers } from '../../../basics/random-numbers.fixture';
import { scheduleProject } from '../../../core/engine/schedule-project';
import { makeActivity } from '../../../core/schedule/activity';
import { exampleProject } from '../../../core/schedule/example-project.fixture';
import type { Schedule } from '../../../core/schedule/schedule';
import { closeAllWindows, deliverAll, deliverOne, loseAll, openPlainWindow, openWindow } from './windows.fixture';

type OpenWindow = Awaited<ReturnType<typeof openWindow>>;

afterEach(closeAllWindows);
afterEach(() => void vi.restoreAllMocks());
afterEach(() => void vi.useRealTimers());

/**
 * Gives undefined while a window has no schedule, which is how tests see that a display window has
 * lost its project or not yet received one.
 */
const names = ({ project }: OpenWindow) => project().schedule?.activities.map(({ name }) => name);

/** Schedules the project of a window, on demand from another data date. */
function run({ project, work }: OpenWindow, dataDate = project().schedule!.dataDate): Schedule {
  const { schedule, setSchedule, setScheduleReport } = project();
  const { schedule: scheduled, projectFinish, warnings } = scheduleProject({ ...schedule!, dataDate });
  // The result is passed through withoutEdit so that the run does not count as work to be saved; a
  // later test depends on this difference.
  setSchedule(work.withoutEdit(schedule!, scheduled), { keepTime: true });
  setScheduleReport({ at: Date.now(), projectFinish, previousFinish: null, criticalCount: 0, warnings });
  return scheduled;
}

/** A main window with a project of three activities, and windows that have joined it. */
async function openDesk(...displayIds: string[]) {
  const main = await openWindow();
  main.project().setSchedule(scheduleProject(exampleProject({ A: {}, B: {}, C: {} })).schedule);
  const displays: OpenWindow[] = [];
  for (const id of displayIds) displays.push(await openWindow(id, main));
  // Until this delivery the joined windows need not have the project; tests that start from
  // openDesk rely on it being in step.
  await deliverAll();
  return [main, ...displays];
}

test('what is done at the same time in several windows is all there in the end, and the same everywhere', async () => {
  for (let seed = 1; seed <= 15; seed++) {
    // The seed decides the window, the activity, the edit and the deliveries, so a failure can be
    // repeated from the seed in its message.
    const random = randomNumbers(seed);
    const upTo = (count: number) => Math.floor(random() * count);
    const windows = await openDesk('d1', 'd2');
    for (let step = 0; step < 60; step++) {
      const window = windows[upTo(3)];
      const { schedule, updateActivity, addActivity, deleteActivity, undo, redo, selectActivity, commit } =
        window.project();
      const { activities } = schedule!;
      // When all activities have been deleted, upTo(0) is 0 and the lookup gives undefined. The
      // edits that need an activity then do nothing.
      const one = activities[upTo(activities.length)]?.id;
      const edits = [
        () => one && updateActivity(one, { name: `name ${step}` }),
        () => one && updateActivity(one, { originalDurationHours: step }),
        () => addActivity(makeActivity({ id: `new-${step}`, code: `N${step}`, name: 'new' })),
        () => one && deleteActivity(one),
        () => one && selectActivity(one),
        () => commit({ ...schedule!, activities: activities.toReversed() }, 'Reverse'),
        undo,
        redo,
        () => run(window),
      ];
      edits[upTo(edits.length)]();
      // Delivers 0 to 3 messages after a step, so some stay under way while other windows go on
      // editing.
      for (let messages = upTo(4); messages > 0; messages--) await deliverOne(upTo);
    }
    // Windows may differ while messages are under way; they are compared only after all of them
    // have arrived.
    await deliverAll();
    const [main, ...displays] = windows.map(({ project }) => project());
    for (const { schedule, selectedActivity, scheduleDirty } of displays) {
      expect(schedule, `seed ${seed}`).toEqual(main.schedule);
      expect({ selectedActivity, scheduleDirty }).toEqual({
        selectedActivity: main.selectedActivity,
        scheduleDirty: main.scheduleDirty,
      });
    }
    // Dates that no longer follow from the logic must say so.
    if (!main.scheduleDirty) expect(scheduleProject(main.schedule!).schedule).toEqual(main.schedule);
    // Ends the windows of this seed before the next desk opens, or they would take part in its
    // exchange too.
    closeAllWindows();
  }
});

test('a display window belongs to the main window that opened it, and to another only when that has ended', async () => {
  const [one, display] = await openDesk('d1');
  const other = await openWindow();
  // The other project has an id of its own, so the two main windows differ in project as well as
  // in window.
  other.project().setSchedule(exampleProject({ Z: {} }, [], { projectId: '2' }));
  await deliverAll();
  other.project().updateActivity('id-Z', { name: 'elsewhere' });
  display.project().updateActivity('id-A', { name: 'here' });
  await deliverAll();
  expect([one, display, other].map(names)).toEqual([
    ['here', 'Activity B', 'Activity C'],
    ['here', 'Activity B', 'Activity C'],
    ['elsewhere'],
  ]);
  // The display window is counted by its own main window and not by the other, although both were
  // open together.
  expect([one, other].map(({ sync }) => sync.peers.size)).toEqual([1, 0]);

  // Browsers fire pagehide when a page is left, so this stands for closing the main window.
  one.page.dispatchEvent(new Event('pagehide'));
  await deliverAll();
  // The display window gives up the project instead of turning to the other main window, which is
  // still open but has its own project. It then takes up the next one that opens.
  expect(names(display)).toBeUndefined();
  const next = await openWindow();
  next.project().setSchedule(exampleProject({ N: {} }));
  await deliverAll();
  expect(names(display)).toEqual(['Activity N']);
});

test('an edit in a display window is one undo step in the main window, and what others do ends the way back there', async () => {
  const [main, display] = await openDesk('d1');
  for (const name of ['P', 'Po', 'Pour']) {
    display.project().updateActivity('id-A', { name });
    await deliverAll();
  }
  // Three deliveries, as when a name is typed letter by letter, still make a single step. One undo
  // in the display window then leads from "Pour" back to "Activity A".
  expect(main.project().past.map(({ label }) => label)).toEqual(['Edit in display window']);
  display.project().undo();
  await deliverAll();
  expect(names(main)![0]).toBe('Activity A');
  display.project().redo();
  main.project().updateActivity('id-B', { name: 'later' });
  await deliverAll();
  // The edit of B came from the main window, so the display window drops its history: an undo
  // there could otherwise overwrite what was done elsewhere.
  expect(display.project().past).toEqual([]);
  // The first undo takes back "later", the second the name that the display window had redone. The
  // main window keeps both steps.
  main.project().undo();
  main.project().undo();
  await deliverAll();
  expect(names(display)).toEqual(['Activity A', 'Activity B', 'Activity C']);
});

test('an edit in a display window is work that the main window could lose, and a scheduling run is none', async () => {
  const [main, display] = await openDesk('d1');
  const hasWork = () => main.work.unsavedWork(main.project()).length > 0;
  // Sets the starting point, so that only changes from here on count as unsaved.
  main.work.markAsKept(main.project());
  const scheduled = run(display, Date.UTC(2027, 0, 4));
  await deliverAll();
  // The new dates have arrived, yet nothing counts as unsaved.
  expect([main.project().schedule, hasWork()]).toEqual([scheduled, false]);
  display.project().updateActivity('id-A', { name: 'Pour' });
  await deliverAll();
  expect(hasWork()).toBe(true);
});

test('a scheduling run leaves the way back open in all windows', async () => {
  const [main, display] = await openDesk('d1');
  const labels = ({ project }: OpenWindow) => {
    const { past, future } = project();
    return [past.map(({ label }) => label), future.map(({ label }) => label)];
  };
  main.project().updateActivity('id-C', { name: 'Roof' });
  await deliverAll();
  display.project().updateActivity('id-A', { name: 'Dig' });
  display.project().updateActivity('id-B', { name: 'Pour' });
  display.project().undo();
  await deliverAll();
  const before = [main, display].map(labels);
  // The undone name of B waits in the future, and the name of A remains in the past. The main
  // window's edit of C is not among the display window's steps.
  expect(before[1]).toEqual([['Edit name of A'], ['Edit name of B']]);
  for (const [place, window] of [main, display].entries()) {
    // The place shifts the data date, to 4 January for the main window and 5 January for the
    // display window, so the second run has something to change too.
    const scheduled = run(window, Date.UTC(2027, 0, 4 + place, 8));
    await deliverAll();
    expect([main, display].map(labels)).toEqual(before);
    for (const { project } of [main, display]) expect(project().schedule).toEqual(scheduled);
  }
  // After both runs this still takes back "Dig" alone; "Roof" from the main window survives.
  display.project().undo();
  await deliverAll();
  expect(names(main)).toEqual(['Activity A', 'Activity B', 'Roof']);
});

test('a run in a display window that takes a levelling back is told in the main window, and undone there', async () => {
  const [main, display] = await openDesk('d1');
  const { schedule, setSchedule } = main.project();
  const [first, ...others] = schedule!.activities;
  // A delay of 8 hours on one activity is enough to make the schedule count as levelled. The run
  // in the display window removes it, and the undo in the main window must bring it back.
  const leveled = { ...schedule!, activities: [{ ...first, leveledDelayHours: 8 }, ...others] };
  setSchedule(leveled);
  await deliverAll();
  run(display);
  await deliverAll();
  expect(main.project().status).toBe('Scheduled in a display window. The levelling was taken back.');
  main.project().undo();
  await deliverAll();
  for (const { project } of [main, display]) expect(project().schedule).toEqual(leveled);
});

test('another project takes the place of the old one, and takes no edit that was meant for it', async () => {
  const [main, display] = await openDesk('d1');
  const activities = Object.fromEntries(Array.from({ length: 3500 }, (_, place) => [`L${place}`, {}]));
  // Not delivered before the main window changes its project, so this edit arrives too late. The
  // empty history further down shows that it was dropped.
  display.project().updateActivity('id-A', { name: 'late' });
  main.project().setSchedule(exampleProject(activities, [], { sourceXer: { TASK: [] } }));
  await deliverAll();
  // The imported source data stays with the main window; display windows get the schedule without
  // it.
  expect(display.project().schedule).toEqual({ ...main.project().schedule, sourceXer: undefined });
  expect(main.project().past).toEqual([]);
  main.project().setSchedule(null);
  await deliverAll();
  expect(display.project().schedule).toBeNull();
});

test('a window that has joined asks again when its question or the answer gets lost', async () => {
  // Only timeouts are faked, and they also advance with real time, so waiting code does not hang
  // while the test jumps ahead.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'], shouldAdvanceTime: true });
  const [main] = await openDesk();
  const display = await openWindow('d1', main);
  // Loses the first question. After 3 seconds the window asks again; that question is delivered,
  // but its answer is lost. The next 6 seconds bring the attempt that succeeds.
  await loseAll();
  vi.advanceTimersByTime(3000);
  await deliverOne();
  await loseAll();
  expect(names(display)).toBeUndefined();
  vi.advanceTimersByTime(6000);
  await deliverAll();
  expect(names(display)).toEqual(names(main));
});

test('a window that joins while a large project is edited gets it as it is in the end', async () => {
  // Each part of the project is handed over in a turn of its own.
  let now = 0;
  // Each reading of the clock is a second later than the last, so a time limit for one turn looks
  // used up at once.
  vi.spyOn(performance, 'now').mockImplementation(() => (now += 1000));
  const main = await openWindow();
  main.project().setSchedule(exampleProject(Object.fromEntries(Array.from({ length: 5500 }, (_, i) => [`L${i}`, {}]))));
  const display = await openWindow('d1', main);
  // The display window is busy while parts are arriving, so the loop stops in the middle of the
  // handover. The edits below then change a project that is only partly received.
  while (!display.project().busy) await deliverOne();
  // One change near the start and one near the end of the 5500 activities, so that neither early
  // nor late parts may be left stale.
  main.project().updateActivity('id-L1', { name: 'edited' });
  main.project().deleteActivity('id-L5000');
  await vi.waitFor(async () => {
    await deliverAll();
    expect(display.project().schedule).toEqual(main.project().schedule);
  });

  // It goes on waiting when the main window ends before the next one has arrived.
  main.project().setSchedule(main.project().schedule);
  while (!display.project().busy) await deliverOne();
  main.crash();
  await deliverAll();
  // A half-received project must not appear, and neither the busy mark nor its message may stay
  // behind.
  expect(display.project()).toMatchObject({ schedule: null, busy: false, status: '' });
});

test('a copy of a display window can be closed or crash, and the window itself goes on', async () => {
  const [main, display] = await openDesk('d1');
  for (const end of ['stop', 'crash'] as const) {
    // Opens a second window with the same id, as duplicating a browser tab does. The two cannot be
    // told apart by id alone.
    const copy = await openWindow('d1', main);
    await deliverAll();
    copy.project().updateActivity('id-A', { name: `before the ${end}` });
    await deliverAll();
    expect(names(display)![0]).toBe(`before the ${end}`);
    if (end === 'stop') copy.sync.stop();
    else copy.crash();
    await deliverAll();
    main.project().updateActivity('id-B', { name: `after the ${end}` });
    await deliverAll();
    // Had the end of the copy been taken for the end of "d1", this later edit would no longer
    // reach the window that remains.
    expect(names(display)![1]).toBe(`after the ${end}`);
    expect(main.sync.peers.size).toBe(1);
  }
  display.crash();
  await deliverAll();
  expect(main.sync.peers.size).toBe(0);
});

test.each(['closes', 'crashes'])('if the main window %s, its display windows know the last edits', async (end) => {
  const [main, display] = await openDesk('d1');
  // Read before the main window ends, because its successor needs this name to claim the edits.
  const session = main.sessionName();
  // Holds the state before both edits, as an autosave a few seconds old would. What the test
  // restores must therefore come from the display window.
  const autosaved = main.project().schedule!;
  main.project().updateActivity('id-A', { name: 'seconds before the end' });
  await deliverAll();
  // Left undelivered on purpose: when the main window ends, only the display window knows of this
  // edit.
  display.project().updateActivity('id-B', { name: 'never arrived' });
  if (end === 'crashes') main.crash();
  else {
    main.page.dispatchEvent(new Event('pagehide'));
    main.sync.stop();
  }
  await deliverAll();
  const next = await openWindow();
  await deliverAll();
  const restored = next.withUnsavedEdits(autosaved, session);
  expect(restored.activities.map(({ name }) => name)).toEqual([
    'seconds before the end',
    'never arrived',
    'Activity C',
  ]);
  const another = { ...autosaved, projectId: 'another' };
  // With toBe the very same object must come back, so a different project is left untouched. The
  // next line asks the same for a different session.
  expect(next.withUnsavedEdits(another, session)).toBe(another);
  expect(next.withUnsavedEdits(autosaved, 'the same project in another tab')).toBe(autosaved);
});

test('a window that knows only whole states gets them, and is heard', async () => {
  const [main, display] = await openDesk('d1');
  const sourceXer = { TASK: [{ task_id: '1' }] };
  // Gives the main window source data that the plain window never receives, to see whether its
  // answer wipes them out.
  main.project().commit({ ...main.project().schedule!, sourceXer }, 'Import');
  const plain = openPlainWindow('old');
  plain.post({ t: 'hello', view: 'gantt' });
  await deliverAll();
  const { schedule } = plain.heard.flatMap((message) => (message.t === 'snapshot' ? message.state : []))[0];
  expect(schedule).toEqual({ ...main.project().schedule, sourceXer: undefined });

  const [first, ...others] = schedule!.activities;
  const edited = { ...schedule!, activities: [{ ...first, name: 'from an old window' }, ...others] };
  // This state lacks the source data. The main window must take the new name and still keep its
  // own sourceXer.
  plain.post({ t: 'state', state: { schedule: edited, selectedActivity: first.id } });
  // It shows the project of another main window.
  plain.post({ t: 'state', state: { schedule: { ...edited, projectId: '2', activities: [] } } });
  await deliverAll();
  expect(main.project().schedule).toEqual({ ...edited, sourceXer });
  expect(main.project().past.at(-1)!.label).toBe('Edit in display window');
  expect(display.project()).toMatchObject({ schedule: edited, selectedActivity: first.id });

  display.project().updateActivity(first.id, { name: 'from a new one' });
  await deliverAll();
  // Real time passes here, so that messages sent with a delay can also be delivered before the
  // check.
  await new Promise((resolve) => setTimeout(resolve, 100));
  await deliverAll();
  const states = plain.heard.flatMap((message) => (message.t === 'state' ? message.state : []));
  // Earlier states may still carry the old name, so the last one heard is what counts.
  expect(states.at(-1)!.schedule!.activities[0].name).toBe('from a new one');
});
