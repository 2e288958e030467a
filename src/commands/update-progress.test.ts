/*
 * Checks what is recorded when work is said to have gone as planned, with small projects in the
 * real store whose hours can be counted by hand. A test puts in a schedule, often one that has
 * been run, then edits it, moves the data date or runs it again, records progress and reads back
 * hours left, dates or booked quantities. Which plan the record goes by depends on the order of
 * those steps, so moving a run before or after an edit changes what a test proves. The stores are
 * shared, so the tests put in projects of their own.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { standardCalendar } from '../core/calendar/calendar';
import { projectEvMetrics } from '../core/cost/earned-value';
import { mergeProjects } from '../core/merged-projects/merge';
import {
  at,
  exampleAssignment,
  exampleCalendar,
  exampleProject,
  exampleResource,
} from '../core/schedule/example-project.fixture';
import type { Schedule } from '../core/schedule/schedule';
import { configStore } from '../state/config-store';
import { projectStore } from '../state/project-store';
import { editCell } from './activities/cells';
import { estimateProgress } from './activities/progress';
import { runCommand } from './command';
import { commitRecord } from './commit-schedule';
import { levelProject } from './level-project';
import { moveDataDate } from './move-data-date';
import { runSchedule, scheduledByLogic } from './run-schedule';
import { editTaskCell } from './tasks/edit-cell';
import { recordProgressToDataDate, updateProgress } from './update-progress';

const dataDate = at('2026-03-09 08:00');
/**
 * Four weeks of work that starts and finishes at one moment, as before any run. Taken at its word,
 * it would be over by the next data date.
 */
const added = { hours: 160, start: dataDate, finish: dataDate };
/**
 * Between the two dates lie 40 working hours of the standard calendar, which is behind many of the
 * numbers below.
 */
const nextWeek = at('2026-03-16 08:00');

/** Opens a project whose work has the dates that a run gives it. */
function open(project: Schedule): void {
  // The run comes before the project enters the store, so it is no edit and no undo step there.
  projectStore.getState().setSchedule(scheduledByLogic(project).schedule);
}

// The flag outlives a test in the shared store, and with it set the next project would be treated
// as one of the Project layout.
afterEach(() => projectStore.setState({ inProjectLayout: false }));

test('work that was never scheduled gets its dates first, and is a week on instead of done', () => {
  projectStore.getState().setSchedule(exampleProject({ A: added, B: added }, ['A FS B']));
  const close = vi.fn();
  updateProgress(nextWeek, undefined, close);
  const { schedule, past, status } = projectStore.getState();
  // A has done 40 of 160 hours, which is 25%, and ends after four weeks on Friday, 3 April. B
  // follows on the Monday.
  expect(schedule!.activities).toMatchObject([
    { status: 'in-progress', percentComplete: 25, remainingDurationHours: 120, finish: at('2026-04-03 17:00') },
    { status: 'not-started', start: at('2026-04-06 08:00') },
  ]);
  // The dates had to be worked out first, yet undo has a single step to take back.
  expect(past.map(({ label }) => label)).toEqual(['Update Progress to 16-Mar-26']);
  expect(status).toMatch(/^Progress updated to 16-Mar-26: 1 started, 0 finished, 1 in progress. Scheduled: finish/);
  expect(close).toHaveBeenCalledOnce();
});

test.each([
  ['of its own', 'task'],
  ['of who works on it, at his pace', 'resource-dependent'],
] as const)('work on plan has an SPI of 1.00 on Friday and on Sunday, by the calendar %s', (_whose, type) => {
  // Four days of ten hours make 40 a week, as five days of eight do. So 80 hours take two weeks by
  // either calendar, and half is due on Friday evening.
  const fourDays = exampleCalendar(Array(4).fill('7-17'), 'four');
  const work = { budgetQty: 80, remainingQty: 80, remainingPerHour: 1, budgetCost: 800, remainingCost: 800 };
  open(
    exampleProject({ A: { hours: 80, type } }, [], {
      calendars: [standardCalendar(), fourDays],
      resources: [exampleResource('Rigger', { calendarId: 'four' })],
      assignments: [exampleAssignment('A', 'Rigger', work)],
    }),
  );
  // The second update builds on the first. No work lies between Friday evening and Sunday, so
  // nothing may be earned or fall due.
  for (const date of ['2026-03-13 17:00', '2026-03-15']) {
    updateProgress(at(date), undefined, vi.fn());
    expect(projectEvMetrics(projectStore.getState().schedule!).spi).toBeCloseTo(1, 3);
  }
});

test('what was edited since the last run goes by its new dates, up to any date', async () => {
  const { setSchedule, setActivitySelection, updateActivity } = projectStore.getState();
  const { activities } = scheduledByLogic(exampleProject({ A: {}, B: {} }, ['A FS B'])).schedule;
  // Both ways of recording have to agree: the update with its own date, and the estimate after the
  // data date was moved.
  for (const record of [() => updateProgress(nextWeek, undefined, vi.fn()), estimateToNextWeek]) {
    setSchedule(exampleProject({}, [], { activities, relationships: exampleProject({}, ['A FS B']).relationships }));
    setActivitySelection(new Set(['id-A']));
    // The dates in the store still say that A ends on 13 March. Going by them would complete it,
    // while 40 of the new 160 hours give 25%.
    updateActivity('id-A', { originalDurationHours: 160, remainingDurationHours: 160 });
    await record();
    expect(projectStore.getState().schedule!.activities).toMatchObject([
      { status: 'in-progress', percentComplete: 25, remainingDurationHours: 120 },
      { status: 'not-started' },
    ]);
  }
});

/**
 * Estimates what is selected, so callers set the selection first. Moving the date does not run the
 * schedule.
 */
function estimateToNextWeek() {
  moveDataDate(at('2026-03-16'), 'Data date');
  return runCommand(estimateProgress);
}

test('what is edited after progress was taken back goes by its new dates too', async () => {
  const { setActivitySelection, updateActivity, undo } = projectStore.getState();
  open(exampleProject({ A: {} }));
  updateProgress(nextWeek, undefined, vi.fn());
  undo();
  // Undo brings back a schedule that counts as up to date. Only the edit that follows makes its
  // dates stale, and the plan of the undone update must not be used in their place.
  expect(projectStore.getState().scheduleDirty).toBe(false);
  setActivitySelection(new Set(['id-A']));
  updateActivity('id-A', { originalDurationHours: 160, remainingDurationHours: 160 });
  await estimateToNextWeek();
  expect(projectStore.getState().schedule!.activities[0].percentComplete).toBe(25);
});

test('nothing is recorded when such work cannot be scheduled', () => {
  // Each waits for the other, so no run can give them dates, and the plan fails before anything is
  // committed.
  const loop = exampleProject({ A: added, B: added }, ['A FS B', 'B FS A']);
  projectStore.getState().setSchedule(loop);
  const close = vi.fn();
  updateProgress(nextWeek, ['id-A'], close);
  // The very same object is still in the store, so not even an equal copy was committed.
  expect(projectStore.getState().schedule).toBe(loop);
  expect(projectStore.getState().status).toMatch(/^No progress is recorded. Logic loop between: A, B/);
  // The dialog stays open when there is no result, since it is where the refusal can be read.
  expect(close).not.toHaveBeenCalled();
  const { config } = configStore.getState();
  // In this mode the same refusal names tasks with their row numbers. The config is put back below
  // because other tests share it.
  configStore.setState({ config: { ...config, mode: 'msp' } });
  recordProgressToDataDate(undefined, 'Mark on track');
  expect(projectStore.getState().status).toMatch(/between: 1 Activity A, 2 Activity B/);
  configStore.setState({ config });
});

/** A and B are to take a week each, one after the other, and C two weeks beside them. */
function moveOnAFortnight(inProjectLayout: boolean) {
  // A is planned for 9 to 13 March, B for 16 to 20 March and C for both weeks, so all of it lies
  // before the new data date of 23 March. The plan is made before the date moves; otherwise
  // nothing would lie before it.
  const planned = exampleProject({ A: {}, B: {}, C: { hours: 80 } }, ['A FS B']);
  open(planned);
  projectStore.setState({ inProjectLayout });
  moveDataDate(at('2026-03-23'), 'Data date');
}

const progress = () =>
  projectStore
    .getState()
    .schedule!.activities.map(({ status, remainingDurationHours }) => [status, remainingDurationHours]);

test.each([true, false])(
  'what is said of late work stands, and all else goes as planned (Project: %s)',
  async (isInMsp) => {
    moveOnAFortnight(isInMsp);
    const { updateActivity, setActivitySelection } = projectStore.getState();
    // The 24 hours are left as of 23 March, so they must not be worked off by the weeks before. B
    // waits for A and cannot have begun, while C has nothing that contradicts its plan.
    updateActivity('id-A', { status: 'in-progress', actualStart: dataDate, remainingDurationHours: 24 });
    // The Project layout schedules by itself, which puts off what has not begun.
    if (isInMsp) runSchedule();
    setActivitySelection(new Set(['id-A', 'id-B', 'id-C']));
    await runCommand(estimateProgress);
    expect(progress()).toEqual([
      ['in-progress', 24],
      ['not-started', 40],
      ['complete', 0],
    ]);
  },
);

test('after a run in the other layouts, what has not begun is put off for good', async () => {
  moveOnAFortnight(false);
  runSchedule();
  projectStore.getState().setActivitySelection(new Set(['id-C']));
  await runCommand(estimateProgress);
  // The run has moved C to start on the data date, and of that plan nothing lies before it: all 80
  // hours are left.
  expect(progress()[2]).toEqual(['not-started', 80]);
});

// The run at 23 March has already moved the open work. Going back to 16 March must still find the
// first plan: A is done, B is just due to begin, and C has 40 of 80 hours left.
test('a data date that is corrected has the same plan before it', async () => {
  moveOnAFortnight(true);
  runSchedule();
  moveDataDate(at('2026-03-16'), 'Data date');
  runSchedule();
  projectStore.getState().setActivitySelection(new Set(['id-A', 'id-B', 'id-C']));
  await runCommand(estimateProgress);
  expect(progress()).toEqual([
    ['complete', 0],
    ['not-started', 40],
    ['in-progress', 40],
  ]);
});

test('so it has where a level of effort is under way, though runs tell how far that is', () => {
  const effort = { type: 'loe', status: 'in-progress', actualStart: dataDate } as const;
  const planned = exampleProject({ A: {}, B: {}, L: effort }, ['A FS B', 'A SS L', 'L FF B']);
  open(planned);
  projectStore.setState({ inProjectLayout: true });
  // Each run works out anew how long the level of effort still takes. That must not pass for
  // something said about the work, or the plan before the date would be lost.
  for (const day of ['2026-03-23', '2026-03-16']) {
    moveDataDate(at(day), 'Data date');
    runSchedule();
  }
  recordProgressToDataDate(undefined, 'Mark on track');
  // The level of effort is left out, as its hours come from the runs.
  expect(progress().slice(0, 2)).toEqual([
    ['complete', 0],
    ['not-started', 40],
  ]);
});

test('the plan before a moved data date goes by the hours that the site has got since', async () => {
  moveOnAFortnight(false);
  // Five hours and three make eight a day as before, but the day now ends at 16:00. The plan has
  // to be worked out by these hours, and the fortnight still holds all the work.
  const { week } = exampleCalendar(Array(5).fill('7-12, 13-16'));
  commitRecord('calendars', standardCalendar(), (calendar) => ({ ...calendar, week }), 'Calendar week');
  projectStore.getState().setActivitySelection(new Set(['id-A', 'id-B', 'id-C']));
  await runCommand(estimateProgress);
  expect(progress()).toEqual(Array(3).fill(['complete', 0]));
});

const begun = { status: 'in-progress', actualStart: dataDate } as const;
/**
 * Four days of eight hours give 32 hours a week, so the 160 units take five weeks at one an hour.
 */
const crane = {
  calendars: [standardCalendar(), exampleCalendar(Array(4).fill('8-12, 13-17'), 'four')],
  resources: [exampleResource('crane', { calendarId: 'four' })],
  assignments: [exampleAssignment('A', 'crane', { budgetQty: 160, remainingQty: 160 })],
};
/**
 * Work stops after two days and goes on after a pause of 40 working hours, so the first week holds
 * 16 hours of work and 64 of the 80 are left.
 */
const pause = { hours: 80, splits: [{ at: 16, gap: 40 }] };

// The last number is the hours left of A after one week. Waiting or suspended work keeps all of
// its hours. Where the crane sets the pace, it does 32 of its 160 hours, a fifth, and a fifth off
// 192 leaves 153.6.
test.each<[what: string, project: Schedule, left: number]>([
  ['waits for other work', exampleProject({ A: { ...begun, hours: 32 }, B: { ...begun, hours: 160 } }, ['B FS A']), 32],
  ['is suspended', exampleProject({ A: { ...begun, suspendDate: dataDate, resumeDate: at('2026-04-06 08:00') } }), 40],
  ['is in a pause', exampleProject({ A: pause, B: {} }, ['A FS B']), 64],
  [
    'has a crane from Monday to Thursday',
    exampleProject({ A: { hours: 160, type: 'resource-dependent' } }, [], crane),
    128,
  ],
  [
    'goes by the pace of that crane',
    exampleProject({ A: { hours: 192, type: 'resource-dependent' } }, [], {
      ...crane,
      assignments: crane.assignments.map((one) => ({ ...one, remainingPerHour: 1, pacedDurationHours: 192 })),
    }),
    153.6,
  ],
])('a week as planned moves no finish: work that %s', (_, project, left) => {
  const { schedule: planned } = scheduledByLogic(project);
  projectStore.getState().setSchedule(planned);
  updateProgress(nextWeek, undefined, vi.fn());
  const after = projectStore.getState().schedule!.activities;
  expect(after[0].remainingDurationHours).toBe(left);
  // If the record took off more or less than the plan has for that week, the run after it would
  // move a finish.
  expect(after.map(({ finish }) => finish)).toEqual(planned.activities.map(({ finish }) => finish));
});

test('suspended work that nobody knows an end of stands still', () => {
  const halted = exampleProject({ A: { ...begun, suspendDate: dataDate } });
  open(halted);
  updateProgress(at('2026-04-20 08:00'), undefined, vi.fn());
  // Without a resume date no time counts as worked, so six weeks later all 40 hours are left.
  expect(progress()).toEqual([['in-progress', 40]]);
});

test('what is said to be left of suspended work waits for the day on which it goes on', () => {
  open(exampleProject({ A: { ...begun, suspendDate: dataDate, resumeDate: at('2026-03-23 08:00') } }));
  moveDataDate(nextWeek, 'Data date');
  // Twelve days are 96 hours, said on 16 March. Work goes on from 23 March, so one week of it is
  // done by the 30th and 56 hours are left.
  editCell('id-A', 'rd', 12);
  updateProgress(at('2026-03-30 08:00'), undefined, vi.fn());
  expect(progress()).toEqual([['in-progress', 56]]);
});

test('what is said to be left on a new data date stands, also where that is more than was planned', () => {
  const { setSchedule } = projectStore.getState();
  const half = { ...begun, hours: 80, percentComplete: 50, remainingDurationHours: 40 };
  // Remaining hours and a finish are said as of the new data date and stay: seven days are 56
  // hours, and 16 to 24 March has seven working days too. A duration of 96 hours is different:
  // less the 40 done before and the 40 of the past week, it leaves 16.
  const left = [
    [false, { ...begun, hours: 80 }, () => editCell('id-A', 'rd', 12)],
    [true, half, () => editTaskCell('id-A', 'remDuration', '7d')],
    [true, half, () => editTaskCell('id-A', 'finish', '24/3/26')],
    // Another duration says nothing of what has been done since.
    [true, half, () => editTaskCell('id-A', 'duration', '12d')],
  ] as const;
  const hours = left.map(([inProjectLayout, task, say]) => {
    setSchedule(scheduledByLogic(exampleProject({ A: task }, [], { dataDate })).schedule);
    projectStore.setState({ inProjectLayout });
    moveDataDate(nextWeek, 'Data date');
    if (inProjectLayout) runSchedule();
    say();
    recordProgressToDataDate(undefined, 'Mark on track');
    return projectStore.getState().schedule!.activities[0].remainingDurationHours;
  });
  expect(hours).toEqual([96, 56, 56, 16]);
  projectStore.setState({ inProjectLayout: false });
});

test('what is typed as done after the status date has moved on was done when it was planned, also in a reopened project', () => {
  for (const isReopened of [false, true]) {
    moveOnAFortnight(true);
    runSchedule();
    // The clone shares no object with the project before, so a plan that was remembered by object
    // identity would not be found for it.
    if (isReopened) projectStore.getState().setSchedule(structuredClone(projectStore.getState().schedule));
    editTaskCell('id-A', 'pct', '100');
    runSchedule();
    editTaskCell('id-B', 'pct', '100');
    const finishes = projectStore.getState().schedule!.activities.map(({ actualFinish }) => actualFinish);
    // Both finishes are the planned Fridays rather than the status date, though a run came before
    // each entry. Nothing was typed for C, and it stays open.
    expect(finishes).toEqual([at('2026-03-13 17:00'), at('2026-03-20 17:00'), null]);
  }
});

test.each(['50', '100'])('work has begun as planned once what comes before it is said to be %s% done', (percent) => {
  const finish = at('2026-03-18 17:00');
  const ahead = { status: 'complete', start: dataDate, actualStart: dataDate, finish, actualFinish: finish } as const;
  // Nothing waits for an actual date ahead in a project from P6, but for what was recorded since.
  const planned = exampleProject({ A: {}, B: {}, C: ahead, D: {} }, ['A FS B', 'C FS D'], { sourceFormat: 'xer' });
  open(planned);
  projectStore.setState({ inProjectLayout: true });
  moveDataDate(at('2026-03-23'), 'Status Date');
  // The order matters: A is entered before B, which follows it, and a run before each entry puts
  // off whatever has not begun.
  for (const id of ['id-A', 'id-B', 'id-D']) {
    runSchedule();
    editTaskCell(id, 'pct', percent);
  }
  const starts = projectStore.getState().schedule!.activities.map(({ actualStart }) => actualStart);
  // B has begun on 16 March whether A is half or wholly done, and D on the first day, not after
  // the finish of C on 18 March.
  expect(starts).toEqual([dataDate, nextWeek, dataDate, dataDate]);
});

test('before the next run, nothing is recorded beyond a data date that has moved on', () => {
  // A is planned until 3 April and B for the six weeks from 6 April, so on 8 April B is under way
  // and C lies wholly ahead.
  const long = exampleProject({ A: { hours: 160 }, B: { hours: 240 }, C: {} }, ['A FS B', 'B FS C']);
  open(long);
  moveDataDate(at('2026-04-08'), 'Data date');
  for (const id of ['id-B', 'id-C']) editCell(id, 'pct', 100);
  const dates = projectStore
    .getState()
    .schedule!.activities.map(({ actualStart, actualFinish }) => [actualStart, actualFinish]);
  // The last working moment before the data date, which caps both finishes. C keeps its five days
  // and so is counted back to 1 April, while B keeps its planned start.
  const last = at('2026-04-07 17:00');
  expect(dates).toEqual([
    [null, null],
    [at('2026-04-06 08:00'), last],
    [at('2026-04-01 08:00'), last],
  ]);
});

test('a levelled plan is gone by as it was levelled, whatever was edited since', () => {
  // Each needs the crane's full unit an hour for 40 hours, so levelling puts B in the week after
  // A.
  const lift = { budgetQty: 40, remainingQty: 40 };
  const levelled = exampleProject({ A: {}, B: {}, C: {} }, [], {
    resources: [exampleResource('crane', { maxUnitsPerHour: 1 })],
    assignments: ['A', 'B'].map((code) => exampleAssignment(code, 'crane', lift)),
  });
  open(levelled);
  levelProject();
  // The edit makes the dates stale. A new plan by logic alone would put B back beside A and record
  // it as done. C now has 64 hours, of which 24 are left.
  editCell('id-C', 'od', 8);
  updateProgress(nextWeek, undefined, vi.fn());
  expect(progress()).toEqual([
    ['complete', 0],
    ['not-started', 40],
    ['in-progress', 24],
  ]);
});

test('what has gone along with the duration goes on doing so, though a run has changed how long that is', () => {
  const work = (code: string) => exampleAssignment(code, 'crew', { budgetQty: 100, actualQty: 10, remainingQty: 90 });
  const tenth = { ...begun, percentComplete: 10 };
  const opened = exampleProject(
    {
      A: { hours: 120 },
      // As a file may have it: a tenth is done of what was to last ten days.
      Effort: { ...tenth, type: 'loe', hours: 80, remainingDurationHours: 72 },
      Expected: { ...tenth, hours: 80, remainingDurationHours: 72, expectedFinish: at('2026-03-27 17:00') },
    },
    ['A SS Effort', 'Effort FF A'],
    { scheduleOptions: { useExpectedFinish: true }, assignments: [work('Effort'), work('Expected')] },
  );
  // The project goes in as it was opened, without a run, because the run that follows is what
  // changes the durations.
  projectStore.getState().setSchedule(opened);
  runSchedule();
  const booked = () => projectStore.getState().schedule!.assignments.map(({ actualQty }) => actualQty);
  // A run gives both 120 hours to go, but it books nothing.
  expect(booked()).toEqual([10, 10]);
  updateProgress(nextWeek, undefined, vi.fn());
  // A level of effort needs more for the time that it has got.
  expect(booked()).toEqual([60, 40]);
});

test('a level of effort earns by the work that it spans now, though no run has gone by that yet', () => {
  const assignments = [exampleAssignment('Effort', 'crew', { budgetQty: 100, remainingQty: 100 })];
  const planned = exampleProject({ A: {}, Effort: { type: 'loe' } }, ['A SS Effort', 'Effort FF A'], { assignments });
  open(planned);
  // The work now takes 160 hours instead of 40, and the level of effort has to span them before
  // any run has said so.
  editCell('id-A', 'od', 20);
  const booked = ['2026-03-16', '2026-03-23', '2026-04-06'].map((day) => {
    updateProgress(at(`${day} 08:00`), undefined, vi.fn());
    return projectStore.getState().schedule!.assignments[0].actualQty;
  });
  // The pace stays at 100 units in 40 hours. Each week books 100 more, and the four weeks of A end
  // at 400, far beyond the first budget.
  expect(booked).toEqual([100, 200, 400]);
});

test('a level of effort that ends with its predecessor goes on as long as that does, also once the work has moved', () => {
  open(exampleProject({ Works: { hours: 40 }, Site: { type: 'loe' } }, ['Works SS Site', 'Works FF Site']));
  editCell('id-Works', 'od', 60);
  updateProgress(nextWeek, undefined, vi.fn());
  const { activities } = projectStore.getState().schedule!;
  // Sixty days from 9 March end on 29 May; one week is gone, so 55 days of eight hours are left
  // for both.
  const goesOn = { status: 'in-progress', finish: at('2026-05-29 17:00'), remainingDurationHours: 55 * 8 };
  expect(activities).toMatchObject([goesOn, goesOn]);
});

test('what is left of an activity is booked with it, though it had no time left', () => {
  const assignments = [exampleAssignment('A', 'crew', { budgetQty: 40, actualQty: 4, remainingQty: 36 })];
  // With no hours left there is no time over which the 36 units could be spread, so they have to
  // be booked at once.
  const late = exampleProject({ A: { ...begun, remainingDurationHours: 0, pctType: 'units' } }, [], { assignments });
  open(late);
  updateProgress(nextWeek, undefined, vi.fn());
  expect(projectStore.getState().schedule!.assignments).toMatchObject([{ actualQty: 40, remainingQty: 0 }]);
});

test('a physical percentage that nobody has measured goes along, week after week', () => {
  open(exampleProject({ A: { hours: 56, pctType: 'physical' } }));
  // Each step is one day of seven, or 14.29%. Were the first result taken for a measured value, it
  // would stand still at the second update.
  for (const [day, percentComplete] of [
    ['2026-03-10', 14.29],
    ['2026-03-11', 28.57],
  ] as const) {
    updateProgress(at(`${day} 08:00`), undefined, vi.fn());
    expect(projectStore.getState().schedule!.activities).toMatchObject([{ percentComplete }]);
  }
});

// Tied to the finish of G on 20 March, H runs from 16 March and has two of its five days left on
// the 19th. If it follows G, it has not begun.
test.each([
  ['FF', { status: 'in-progress', actualStart: nextWeek, remainingDurationHours: 16 }],
  ['FS', { status: 'not-started', remainingDurationHours: 40 }],
])('an update of one activity leaves it to the others what was said to be left of them: G %s H', (type, expected) => {
  open(exampleProject({ G: { ...begun, hours: 80 }, H: {} }, [`G ${type} H`]));
  // G was to be done on Friday, 20 March. It will be, but the update is for H alone.
  editCell('id-G', 'rd', 2);
  updateProgress(at('2026-03-19 08:00'), ['id-H'], vi.fn());
  // G keeps the finish that it was planned to have, because the two days said to be left count
  // from the new data date.
  expect(projectStore.getState().schedule!.activities).toMatchObject([{ finish: at('2026-03-20 17:00') }, expected]);
});

test('an update of one open project leaves it to the others to tell what went on until their data dates', () => {
  const members = ['P', 'Q'].map(
    (projectCode) =>
      scheduledByLogic(exampleProject({ [projectCode]: { hours: 80 } }, [], { projectCode, dataDate })).schedule,
  );
  projectStore.getState().setSchedule(mergeProjects(members.map((schedule) => ({ schedule, copies: [] }))));
  // Both projects move to the new data date before either has recorded anything, so each has a
  // week that still needs telling.
  moveDataDate(nextWeek, 'Data Date');
  const [p, q] = projectStore.getState().schedule!.activities;
  // The second update comes after the run of the first. Q must still have its plan for the past
  // week then, so that 40 of its 80 hours are recorded as well.
  for (const { id } of [p, q]) updateProgress(nextWeek, [id], vi.fn());
  expect(projectStore.getState().schedule!.activities.map(({ percentComplete }) => percentComplete)).toEqual([50, 50]);
});
