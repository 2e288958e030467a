/*
 * Drives the project store through its actions and checks the schedule and the undo history that
 * result. Each test starts from three linked activities and a clock that it moves itself, because
 * the time between edits decides whether they share an undo step. An entry in `past` holds the
 * state before its step, so undo puts that state back and hands the present one to `future`. The
 * last test turns to the window tabs of the UI store.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { scheduleProject } from '../core/engine/schedule-project';
import { mergeProjects } from '../core/merged-projects/merge';
import { at, exampleAssignment, exampleProject, exampleResource } from '../core/schedule/example-project.fixture';
import type { Schedule } from '../core/schedule/schedule';
import { beforeTyping } from './history';
import { p6UiStore } from './p6-ui-store';
import { projectStore } from './project-store';

const store = () => projectStore.getState();
const nameOf = (code: string) => store().schedule!.activities.find((activity) => activity.code === code)?.name;

beforeEach(() => {
  vi.useFakeTimers();
  // Without `keepTime` this opens a new project, which empties `past`, `future` and the selection,
  // so no steps carry over between tests that share the store.
  store().setSchedule(exampleProject({ A: {}, B: {}, C: {} }, ['A FS B', 'B FS C']));
});

afterEach(() => {
  vi.useRealTimers();
});

test('undo and redo walk through every state, in whatever way it was made', () => {
  const states: Schedule[] = [store().schedule!];
  const edits: (() => void)[] = [
    () => store().updateActivity('id-A', { name: 'Dig' }),
    () => store().deleteActivity('id-B'),
    () => store().addActivity({ ...exampleProject({ D: {} }).activities[0] }),
    () => store().commit({ ...store().schedule!, dataDate: at('2026-03-16'), wbs: [] }, 'Data date'),
    () => store().updateActivity('id-A', { notes: 'By hand' }),
  ];
  for (const edit of edits) {
    edit();
    // A run follows each edit and replaces the schedule without a step of its own. Undo and redo
    // must therefore bring back the states after the runs, not the bare edits.
    store().setSchedule(scheduleProject(store().schedule!).schedule, { keepTime: true });
    states.push(store().schedule!);
  }
  for (let round = 0; round < 2; round++) {
    for (let i = edits.length - 1; i >= 0; i--) {
      store().undo();
      expect(store().schedule).toEqual(states[i]);
    }
    // One undo more than there are steps: with `past` empty it does nothing, so the redos still
    // start from the first state.
    store().undo();
    for (let i = 1; i <= edits.length; i++) {
      store().redo();
      expect(store().schedule).toEqual(states[i]);
    }
  }
  store().undo();
  expect(store().status).toBe('Undid: Edit notes of A');
  store().commit({ ...states[4], projectName: 'New' }, 'Rename');
  expect(store().future).toEqual([]);
  // The first undo takes back the rename and leads to `states[4]`, the second takes back the data
  // date and leads to `states[3]`.
  store().undo();
  store().undo();
  expect(store().schedule).toEqual(states[3]);
});

test('the remaining duration follows a typed percentage, and the percentage what remains, each in the same step', () => {
  const begun = { status: 'in-progress', actualStart: at('2026-03-09 08:00') } as const;
  store().setSchedule(exampleProject({ A: begun }));
  const before = store().schedule;
  const progress = () => {
    const [{ percentComplete, remainingDurationHours }] = store().schedule!.activities;
    return [percentComplete, remainingDurationHours];
  };
  store().updateActivity('id-A', { percentComplete: 25 });
  // The activity takes 40 hours in all, so 25 percent leaves 30; in the other direction, 10 hours
  // left make 75 percent.
  expect(progress()).toEqual([25, 30]);
  const [activity] = store().schedule!.activities;
  store().commit({ ...store().schedule!, activities: [{ ...activity, remainingDurationHours: 10 }] }, 'Resize');
  expect(progress()).toEqual([75, 10]);
  // Two undos for two edits: the figure that follows from the typed one must not add a step.
  store().undo();
  store().undo();
  expect(store().schedule).toEqual(before);
});

test('a percentage of units leaves as much time as those still take that set the dates', () => {
  const times = { start: at('2026-03-09 08:00'), finish: at('2026-03-13 17:00') };
  const records = {
    resources: [exampleResource('crew', { calendarId: 'std' })],
    assignments: [exampleAssignment('A', 'crew', { remainingQty: 40, remainingPerHour: 1 })],
  };
  store().setSchedule(exampleProject({ A: { type: 'resource-dependent', pctType: 'units', ...times } }, [], records));
  // Of 40 units, 75 percent books 30 as actual and leaves 10, which take 10 hours at 1 per hour.
  store().updateActivity('id-A', { status: 'in-progress', actualStart: times.start, percentComplete: 75 });
  expect(store().schedule).toMatchObject({
    activities: [{ percentComplete: 75, remainingDurationHours: 10 }],
    assignments: [{ actualQty: 30, remainingQty: 10 }],
  });
});

test('an amendment is made once to every state that undo and redo lead to, and is none of their steps', () => {
  const rename = (projectName: string) => store().commit({ ...store().schedule!, projectName }, 'Rename');
  const amend = (text: string) =>
    store().amend((schedule) => ({ ...schedule, projectCode: schedule.projectCode + text }));
  const state = () => store().schedule!.projectCode + store().schedule!.projectName;
  const code = store().schedule!.projectCode;
  for (const name of ['1', '2', '3', '4']) rename(name);
  store().undo();
  store().undo();
  // The project now stands at '2' with steps on both sides, so the amendment has to reach the
  // entries of `past` as well as those of `future`.
  amend('+');
  store().undo();
  amend('-');
  for (const name of ['2', '3', '4']) {
    store().redo();
    expect(state()).toBe(`${code}+-${name}`);
  }
  // The rename empties `future`, so the next amendment concerns the present state and `past`; the
  // undos from '5' must meet it at each earlier name.
  rename('5');
  amend('*');
  for (const name of ['4', '3', '2', '1']) {
    store().undo();
    expect(state()).toBe(`${code}+-*${name}`);
  }
});

describe('one undo step', () => {
  const rename = (name: string, id = 'id-A') => store().updateActivity(id, { name });

  test('holds a run of like edits, each soon after the other', () => {
    rename('D');
    // 1000 ms is within the 1200 that `sameEditMs` allows. The time counts from the latest edit,
    // not the first, so three edits over 2000 ms still make one entry.
    vi.advanceTimersByTime(1000);
    rename('Di');
    vi.advanceTimersByTime(1000);
    rename('Dig');
    expect(store().past).toHaveLength(1);
    // 1300 ms is too long and starts a second step. The name of B starts a third without any wait,
    // as the activity id is part of what makes edits alike.
    vi.advanceTimersByTime(1300);
    rename('Digg');
    rename('Pour', 'id-B');
    expect(store().past).toHaveLength(3);
  });

  test('ends with an undo and with another command', () => {
    store().commit({ ...store().schedule!, projectName: 'X' }, 'Rename');
    rename('D');
    store().undo();
    // No time has passed since 'D', but the undo has cleared `lastEdit`, so this gets an entry of
    // its own beside that of the commit.
    rename('E');
    expect([store().past.length, store().future.length]).toEqual([2, 0]);
    store().undo();
    expect([nameOf('A'), store().schedule!.projectName]).toEqual(['Activity A', 'X']);

    rename('F');
    store().commit({ ...store().schedule!, projectName: 'Y' }, 'Rename');
    // 'F' was the last field edit, yet its entry is no longer the newest in `past`, so 'G' cannot
    // join it and undo leads back to 'F'.
    rename('G');
    store().undo();
    expect([nameOf('A'), store().schedule!.projectName]).toEqual(['F', 'Y']);
  });
});

test('undo names the work that it takes back', () => {
  const { schedule, setSchedule, upsertAssignment, deleteAssignment, updateActivity, undo } = store();
  const crew = { id: 'r', code: 'CREW', name: 'Crew', type: 'labor', unit: 'h', pricePerUnit: 1 } as const;
  setSchedule({ ...schedule!, resources: [crew] });
  const costs = { budgetQty: 0, actualQty: 0, remainingQty: 0, budgetCost: 0, actualCost: 0, remainingCost: 0 };
  const assignment = { id: 'w', activityId: 'id-A', resourceId: 'r', ...costs };
  upsertAssignment(assignment);
  upsertAssignment({ ...assignment, budgetQty: 4 });
  // Joins the step before it, as the same field changes again. The actual quantity below is
  // another field and starts a new step, although both carry the same label.
  upsertAssignment({ ...assignment, budgetQty: 48 });
  upsertAssignment({ ...assignment, budgetQty: 48, actualQty: 8 });
  deleteAssignment('w');
  updateActivity('id-A', { codes: { Zone: 'Z1' } }, 'Edit code Zone');
  expect(store().past.map(({ label }) => label)).toEqual([
    'Assign CREW to A',
    'Edit CREW on A',
    'Edit CREW on A',
    'Remove CREW from A',
    'Edit code Zone of A',
  ]);
  // Three undos take back the code, the removal and the actual quantity, in that order; the budget
  // of 48 stays.
  undo();
  undo();
  undo();
  expect(store().schedule!.assignments).toMatchObject([{ budgetQty: 48, actualQty: 0 }]);
});

test('the history keeps the sixty newest steps; what changes nothing is none', () => {
  // The very same schedule object is no edit, so `commit` returns before it records anything.
  store().commit(store().schedule!, 'Nothing');
  expect(store().past).toHaveLength(0);
  for (let i = 0; i < 61; i++) store().commit({ ...store().schedule!, projectName: String(i) }, `Edit ${i}`);
  expect(store().past).toHaveLength(60);
  // Of 61 entries the oldest, with the original name, has dropped out; the next one holds the
  // state before 'Edit 1', which is named '0'.
  expect(store().past[0].s.projectName).toBe('0');
});

test('a long text, typed with pauses, does not cost the way back to what was done before it', () => {
  const documents = [{ id: 'd', activityId: null, values: {} }];
  store().setSchedule({ ...store().schedule!, registers: { documents } });
  const before = store().schedule;
  const write = (description: string) =>
    store().editRegisterRow('documents', 'd', 'Document description', (row) => ({ ...row, description }));
  write('x');
  // The text of a register is nothing that a scheduling run depends on, so no new run is wanted.
  expect(store().scheduleDirty).toBe(false);
  store().deleteActivity('id-A');
  for (let i = 0; i < 200; i++) {
    // 2000 ms is too long for one step, so each text is recorded by itself, far more often than
    // the sixty entries that are kept.
    vi.advanceTimersByTime(2000);
    write('word '.repeat(i));
    if (i !== 100) continue;
    // Halfway, 57 steps move over to `future` and back, which must not cost the oldest entries
    // either.
    for (let steps = 0; steps < 57; steps++) store().undo();
    for (let steps = 0; steps < 57; steps++) store().redo();
  }
  expect(store().past).toHaveLength(60);
  store().undo();
  expect(store().schedule!.registers?.documents?.[0].description).toBe('word '.repeat(198));
  // The first 'x' and the deletion must still be among the sixty entries: it is steps within the
  // long text that have given way, not the oldest ones.
  while (store().past.length > 0) store().undo();
  expect(store().schedule).toEqual(before);
});

test('what was typed into a field last is known until another edit has followed, undone or not', () => {
  const nameBefore = () => beforeTyping(store().past, store().future, 'name')?.projectName;
  const rename = (projectName: string) =>
    store().commit({ ...store().schedule!, projectName }, 'Rename', undefined, 'name');
  const name = store().schedule!.projectName;
  for (const typed of ['R', 'Ro', 'Roa', 'Road']) rename(typed);
  store().undo();
  expect(nameBefore()).toBe(name);
  store().commit({ ...store().schedule!, projectCode: 'X' }, 'Edit');
  expect(nameBefore()).toBeUndefined();
  // The first undo takes back the other edit, the second a step of the typing. The other edit
  // still ends what was known, even while it waits in `future`.
  store().undo();
  store().undo();
  expect(nameBefore()).toBeUndefined();
  rename('Rope');
  // Typing into the field again goes on from its steps in `past`, so the answer is the name before
  // the first 'R'.
  expect(nameBefore()).toBe(name);
});

test('an edit that could not be saved to one of several open projects is refused', () => {
  const { schedule } = store();
  store().setSchedule(mergeProjects([1, 2].map(() => ({ schedule: schedule! }))));
  // The refusal is thrown before anything is set, so neither the schedule nor `past` changes.
  expect(() => store().commit({ ...store().schedule!, originalBudget: 5 }, 'Budget')).toThrow(/single project/);
  expect(store().past).toHaveLength(0);
});

test('a new state of the project keeps selection and time, another project does not', () => {
  const { schedule, selectActivity, setActivitySelection, setSchedule, setTime, toggleWbs } = store();
  setActivitySelection(new Set(['id-A', 'id-B']), 'id-B');
  setTime(5);
  toggleWbs('w');
  // Only A is left of the selected pair. The focus was on B, so it moves to the first activity
  // that remains selected.
  setSchedule({ ...schedule!, activities: schedule!.activities.slice(0, 1) }, { keepTime: true });
  expect(store()).toMatchObject({ time: 5, selectedActivity: 'id-A', selectedActivities: new Set(['id-A']) });
  selectActivity(null);
  // Without `keepTime` this counts as another project: there is no data date, so the time becomes
  // the earliest start, 7, and the folded WBS rows are forgotten.
  setSchedule({ ...schedule!, dataDate: null, activities: [{ ...schedule!.activities[0], start: 7 }] });
  expect(store()).toMatchObject({ time: 7, selectedActivity: null, collapsedWbs: new Set(), past: [] });
});

test('closing the last window tab leaves the activities', () => {
  const ui = () => p6UiStore.getState();
  ui().show('wbs');
  ui().closeTab('wbs');
  // Nothing remains after this one, so the row falls back to 'activities', which is also shown.
  ui().closeTab('activities');
  expect(ui()).toMatchObject({ window: 'activities', tabs: ['activities'] });
});
