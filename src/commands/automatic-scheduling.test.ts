/*
 * Puts edits, runs and levellings through the shared project store and checks when a run follows
 * by itself and what it leaves there. A test starts a watcher on the store, changes the schedule,
 * moves the faked clock past the rest time and reads dates, status, report or the dirty flag.
 * Watchers, mode, backend and spies outlive a test unless they are undone, so each is handed to
 * `onTestFinished`.
 */
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { withResourceLimit } from '../core/edits/schedule-settings';
import { at, exampleAssignment, exampleProject, exampleResource } from '../core/schedule/example-project.fixture';
import { defaultLevelingOptions } from '../core/schedule/options';
import { configStore } from '../state/config-store';
import { projectStore } from '../state/project-store';
import type { StorageBackend } from '../storage/backend';
import { scheduleAfterEdits, startAutomaticScheduling } from './automatic-scheduling';
import { commitSchedule, setStatusText } from './commit-schedule';
import { saveProjectToBackend } from './files/save-to-backend';
import { levelProject } from './level-project';
import { runSchedule } from './run-schedule';
import { clearLeveling } from './tasks/project/leveling';

const always = () => true;
/** As the Project layout does. */
const calculateAfterEdits = () => scheduleAfterEdits(250, always);

beforeEach(() => {
  vi.useFakeTimers();
});

test('an edit of an activity is followed by a run; one of a register or a name and a levelling are not', () => {
  // Watching starts here and now; only the function that stops it is kept for the end. Left
  // running, it would schedule in the store that the next tests use.
  onTestFinished(startAutomaticScheduling());
  const { setSchedule, updateActivity } = projectStore.getState();
  setSchedule(exampleProject({ A: {} }, [], { scheduleOptions: { autoSchedule: true } }));

  commitSchedule((schedule) => ({ ...schedule, registers: { issues: [] } }), 'Edit issues');
  commitSchedule((schedule) => ({ ...schedule, projectName: 'Bridge' }), 'Project details');
  vi.runAllTimers();
  expect(projectStore.getState().scheduleReport).toBeNull();
  levelProject(defaultLevelingOptions);
  const { scheduleReport } = projectStore.getState();
  vi.runAllTimers();
  // Levelling makes a report of its own, so the report must still be the very same object after
  // the timers; a check for null would not do.
  expect(projectStore.getState().scheduleReport).toBe(scheduleReport);

  updateActivity('id-A', { remainingDurationHours: 8 });
  // Alone this edit wants no run, but one is already due for the changed duration. It must start
  // the rest anew without cancelling that run.
  commitSchedule((schedule) => ({ ...schedule, registers: { risks: [] } }), 'Edit risks');
  vi.runAllTimers();
  expect(projectStore.getState().scheduleReport).not.toBe(scheduleReport);
});

test('a burst of edits leads to one run after the last, which keeps what that has said', async () => {
  const { setSchedule, updateActivity } = projectStore.getState();
  setSchedule(exampleProject({ A: {}, B: {} }));
  onTestFinished(calculateAfterEdits());
  for (const hours of [8, 16, 24]) {
    updateActivity('id-A', { remainingDurationHours: hours });
    setStatusText(`${hours} hours left. Press F9 to schedule.`);
    expect(projectStore.getState().scheduleDirty).toBe(true);
    // 200 ms fall short of the 250 of rest, so the next edit puts the run off again; after the
    // last, 50 ms are left.
    vi.advanceTimersByTime(200);
  }
  await vi.advanceTimersByTimeAsync(50);
  expect(projectStore.getState().scheduleDirty).toBe(false);
  // "Press F9 to schedule." is cut from what the edit said, and the sentence of the run is put
  // behind the rest.
  expect(projectStore.getState().status).toMatch(/^24 hours left\. Scheduled: finish /);
});

test('a plan that had no dates when it was opened has them after undo too', () => {
  const { setSchedule, updateActivity, undo } = projectStore.getState();
  const finish = () => {
    vi.runAllTimers();
    return projectStore.getState().schedule!.activities[0].finish;
  };
  setSchedule(exampleProject({ A: {} }));
  onTestFinished(calculateAfterEdits());
  updateActivity('id-A', { remainingDurationHours: 8 });
  expect(finish()).toBe(at('2026-03-09 17:00'));
  undo();
  // Undo brings back the plan without dates, so a run has to follow it too: five days of eight
  // hours, from Monday the 9th to Friday the 13th.
  expect(finish()).toBe(at('2026-03-13 17:00'));
});

test('a project with a loop is tried once after each edit that may end it', () => {
  const { setSchedule, updateActivity, setScheduleReport } = projectStore.getState();
  setSchedule(exampleProject({ A: {}, B: {} }, ['A FS B', 'B FS A']));
  // Set before the watcher starts, which then waits for a run without any edit; that is the first
  // try below.
  projectStore.setState({ scheduleDirty: true });
  onTestFinished(calculateAfterEdits());
  const runs = () => {
    // With the old report gone, one that is there afterwards comes from a run in between, even
    // from one that failed on the loop.
    setScheduleReport(null);
    vi.runAllTimers();
    return projectStore.getState().scheduleReport !== null;
  };
  expect(runs()).toBe(true);
  updateActivity('id-A', { name: 'Piling' });
  expect(runs()).toBe(false);
  updateActivity('id-A', { remainingDurationHours: 8 });
  expect(runs()).toBe(true);
});

test('what is levelled stays so in the Project layout until that is cleared; elsewhere a run takes it back, and says so', async () => {
  const { setSchedule, updateActivity, undo, redo } = projectStore.getState();
  const { mode } = configStore.getState().config;
  onTestFinished(() => configStore.getState().update({ mode }));
  configStore.getState().update({ mode: 'msp' });
  const dayOfB = async () => {
    await vi.runAllTimersAsync();
    const [, { start }] = projectStore.getState().schedule!.activities;
    return new Date(start!).getUTCDate();
  };
  // 40 units in 40 hours take the whole limit of 1 per hour, so A and B cannot overlap: levelling
  // moves B from Monday the 9th to Monday the 16th.
  const week = { budgetQty: 40, remainingQty: 40 };
  setSchedule(
    exampleProject({ A: {}, B: {} }, [], {
      resources: [exampleResource('crew', { maxUnitsPerHour: 1 })],
      assignments: [exampleAssignment('A', 'crew', week), exampleAssignment('B', 'crew', week)],
    }),
  );
  runSchedule();
  const stopCalculating = calculateAfterEdits();
  onTestFinished(stopCalculating);

  levelProject();
  expect(await dayOfB()).toBe(16);
  runSchedule();
  expect(await dayOfB()).toBe(16);
  updateActivity('id-A', { baselineStart: at('2026-03-09 08:00') });
  expect(await dayOfB()).toBe(16);
  // Six days take A through Monday the 16th, so the automatic run has to level anew to put B on
  // the 17th.
  updateActivity('id-A', { remainingDurationHours: 48 });
  expect(await dayOfB()).toBe(17);
  undo();
  expect(await dayOfB()).toBe(16);
  const status = () => projectStore.getState().status;
  commitSchedule((schedule) => withResourceLimit(schedule, 'crew', 2), 'Resource limit');
  expect([await dayOfB(), status()]).toEqual([9, expect.stringMatching(/ The levelling delays no task any more\.$/)]);
  undo();
  expect(await dayOfB()).toBe(16);
  await clearLeveling.run();
  expect(await dayOfB()).toBe(9);
  updateActivity('id-A', { remainingDurationHours: 48 });
  expect(await dayOfB()).toBe(9);

  stopCalculating();
  configStore.getState().update({ mode: 'p6' });
  levelProject();
  runSchedule();
  expect([await dayOfB(), status()]).toEqual([9, expect.stringMatching(/ The levelling was taken back\.$/)]);
  // There is nothing left to take back, so this run must not become an undo step: the first undo
  // below has to lead to the levelled 17th.
  runSchedule();
  expect(status()).not.toMatch(/levelling/);
  const steps: [step: () => void, day: number, status: string][] = [
    [undo, 17, 'Undid: Schedule by logic'],
    [undo, 9, 'Undid: Level resources'],
    [redo, 17, 'Redid: Level resources'],
    [redo, 9, 'Redid: Schedule by logic'],
  ];
  for (const [step, day, text] of steps) {
    step();
    expect([await dayOfB(), status()]).toEqual([day, text]);
  }

  // A run that an edit wants belongs to that edit, so that automatic runs leave the way back open.
  undo();
  updateActivity('id-A', { remainingDurationHours: 56 });
  runSchedule();
  expect(await dayOfB()).toBe(9);
  undo();
  // One undo takes back the edit and its run together, and the levelled plan needs no further run.
  expect([await dayOfB(), projectStore.getState().scheduleDirty]).toEqual([17, false]);
});

test('a save right after an edit has the dates that follow; a project that has just failed is not tried for it', async () => {
  const { setSchedule, updateActivity, setScheduleReport } = projectStore.getState();
  const saveProject = vi.fn<StorageBackend['saveProject']>().mockResolvedValue(1);
  const { backend } = configStore.getState();
  configStore.setState({ backend: { ...backend, saveProject } });
  onTestFinished(() => configStore.setState({ backend }));
  onTestFinished(calculateAfterEdits());
  setSchedule(exampleProject({ A: {}, B: {} }, ['A FS B']));
  updateActivity('id-A', { remainingDurationHours: 16 });
  // The clock has not moved since the edit, so the dates can only come from a run made for the
  // save: A fills Monday and Tuesday, B starts on Wednesday the 11th.
  await saveProjectToBackend();
  const [[, { schedule }]] = saveProject.mock.calls;
  expect(schedule!.activities[1].start).toBe(at('2026-03-11 08:00'));

  setSchedule(exampleProject({ A: {}, B: {} }, ['A FS B', 'B FS A']));
  updateActivity('id-A', { remainingDurationHours: 16 });
  // The rest passes and the run fails on the loop, which ends the wait. The save then finds no run
  // due, and the cleared report stays null.
  vi.advanceTimersByTime(250);
  setScheduleReport(null);
  await saveProjectToBackend();
  expect(projectStore.getState().scheduleReport).toBeNull();
});

test('an edit made while a large project is being levelled is kept, and levelled with', async () => {
  const tasks = Object.fromEntries(Array.from({ length: 600 }, (_, i) => [`A${i}`, {}]));
  const { setSchedule, updateActivity } = projectStore.getState();
  setSchedule(
    exampleProject(tasks, [], {
      scheduleOptions: { levelWhenScheduling: true },
      resources: [exampleResource('crew', { maxUnitsPerHour: 1 })],
    }),
  );
  projectStore.setState({ scheduleDirty: true });
  // Each step is taken for a long one, after which the page lives.
  let now = 0;
  vi.spyOn(performance, 'now').mockImplementation(() => (now += 1000));
  onTestFinished(() => void vi.restoreAllMocks());
  onTestFinished(calculateAfterEdits());
  vi.advanceTimersByTime(250);
  // Comes while the run pauses between two steps. That run finds another schedule in the store
  // than it began with and gives up; the renewed wait leads to a second one, which starts from the
  // new name.
  updateActivity('id-A0', { name: 'Piling' });
  expect(projectStore.getState().scheduleDirty).toBe(true);
  await vi.runAllTimersAsync();
  const { schedule, scheduleDirty } = projectStore.getState();
  expect([schedule!.activities[0].name, scheduleDirty]).toEqual(['Piling', false]);
});
