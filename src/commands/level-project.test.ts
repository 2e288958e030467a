/*
 * Tests levelling through the project store: a small project is loaded, levelled and read back as
 * dates, undo steps, status line and report. The tasks have no links apart from the loop in the
 * last test, so where one waits for another, only the limit of the crew can be the reason. The
 * stores are shared, so the order of loading, scheduling and levelling matters in each test.
 */
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { dayMs, hourMs } from '../basics/time';
import { withResourceLimit } from '../core/edits/schedule-settings';
import { at, exampleAssignment, exampleProject, exampleResource } from '../core/schedule/example-project.fixture';
import { defaultLevelingOptions } from '../core/schedule/options';
import { configStore } from '../state/config-store';
import { projectStore } from '../state/project-store';
import { commitSchedule } from './commit-schedule';
import { levelProject } from './level-project';
import { moveStatusDate } from './move-data-date';
import { runSchedule } from './run-schedule';
import { editTaskCell } from './tasks/edit-cell';
import { levelAllTasks } from './tasks/project/leveling';

const crew = { id: 'r', code: 'R', name: 'Crew', type: 'labor', unit: 'h', pricePerUnit: 0 } as const;
const quantities = { budgetQty: 40, actualQty: 0, remainingQty: 40, budgetCost: 0, actualCost: 0, remainingCost: 0 };
/** A and B each need the one worker for a week. */
const project = exampleProject({ A: {}, B: {} }, [], {
  resources: [crew],
  assignments: ['A', 'B'].map((code) => ({ id: code, activityId: `id-${code}`, resourceId: 'r', ...quantities })),
});
/**
 * With a single priority, turning desc around swaps which of the two tasks goes first.
 */
const byActivityId = (desc: boolean) => ({ ...defaultLevelingOptions, priorities: [{ field: 'activity-id', desc }] });
const starts = () => projectStore.getState().schedule!.activities.map(({ start }) => start);
const [firstWeek, secondWeek] = [at('2026-03-09 08:00'), at('2026-03-16 08:00')];

// Some tests switch to the Project layout, and the mode would otherwise stay for the next one.
beforeEach(() => configStore.getState().update({ mode: 'p6' }));

test('levelling leaves no run due that would undo it, and can be repeated by other priorities', () => {
  projectStore.getState().setSchedule(project);
  runSchedule();
  // Each task needs 40 hours of the crew in a week of 40, which is one unit. Side by side they
  // need two, so a limit of one delays one of them by a week.
  commitSchedule((schedule) => withResourceLimit(schedule, 'r', 1), 'Resource limit');

  expect(levelProject(byActivityId(false))).toBe(true);
  expect(starts()).toEqual([firstWeek, secondWeek]);
  // scheduleDirty must be false although the schedule has just changed: a run by logic alone would
  // put both tasks back on 9 March.
  expect(projectStore.getState()).toMatchObject({
    scheduleDirty: false,
    status: 'Levelled: 1 activity delayed. Finish 20-Mar-26.',
    schedule: { levelingOptions: byActivityId(false) },
  });

  levelProject(byActivityId(true));
  // A now waits for B. This works because levelling starts again from the dates of logic; from the
  // levelled dates there would be no overload left to solve.
  expect(starts()).toEqual([secondWeek, firstWeek]);
  // Each levelling is one step, and the run before them added none.
  expect(projectStore.getState().past.map(({ label }) => label)).toEqual([
    'Resource limit',
    'Level resources',
    'Level resources',
  ]);

  projectStore.getState().undo();
  projectStore.getState().redo();
  // Redo brings back the levelled dates and must not leave a run due either.
  expect([...starts(), projectStore.getState().scheduleDirty]).toEqual([secondWeek, firstWeek, false]);
});

test('work under way that overloads a crew is named in the status line, and in the log of the last run', () => {
  const underWay = { status: 'in-progress', actualStart: at('2026-03-02 08:00') } as const;
  const { activities } = exampleProject({ A: underWay, B: underWay });
  // Both tasks began on 2 March, so neither can be delayed to free the crew. Together they need
  // two units where one is allowed, and B is reported as what stays overloaded.
  projectStore.getState().setSchedule({ ...project, activities, resources: [{ ...crew, maxUnitsPerHour: 1 }] });
  runSchedule();
  levelProject();
  const { status, scheduleReport } = projectStore.getState();
  expect(status).toMatch(/^Levelled: 0 activities delayed, 1 still overloaded\..* 1 activity stays overloaded: B\./);
  // Four days and nine hours after Monday at 8:00 is Friday, 13 March, at 17:00. Both tasks end
  // then, so both are critical.
  expect(scheduleReport).toMatchObject({ projectFinish: firstWeek + 4 * dayMs + 9 * hourMs, criticalCount: 2 });
  expect(scheduleReport!.log!.sections.map(({ title }) => title)).toContain('Overloaded after levelling (1)');
});

test('in the Project layout, what stays overloaded is told in its words and by the rows of the sheet', async () => {
  const [hall, yard] = project.activities;
  const resources = [{ ...crew, maxUnitsPerHour: 0.5 }];
  // Half a unit is too little for even one task, so both stay overloaded. Yard is put first to
  // tell row numbers from IDs: the warning must call it 1 and Activity A 2.
  projectStore.getState().setSchedule({ ...project, resources, activities: [{ ...yard, name: 'Yard', seq: 0 }, hall] });
  runSchedule();
  vi.stubGlobal('document', { hidden: true });
  configStore.getState().update({ mode: 'msp' });
  await levelAllTasks.run();
  expect(projectStore.getState().status).toMatch(/2 tasks stay overloaded: 2 Activity A, 1 Yard\b/);
});

// The dates are days of March, with "-" where nothing is recorded. In the last case each task
// takes two days, so the third runs from Friday the 6th to Monday the 9th, although the status
// date is weeks later.
test.each<[name: string, days: number, statusDate: string | null, percents: Record<string, number>, dates: string[]]>([
  ['one by one', 5, null, { Dig: 100, Pave: 100, Plant: 100 }, ['02 to 06', '09 to 13', '16 to 20']],
  ['up to a week', 5, '2026-03-06', { Dig: 100, Pave: 50 }, ['02 to 06', '09 to -', '- to -']],
  ['long after', 2, '2026-04-24', { Dig: 100, Pave: 100, Plant: 100 }, ['02 to 03', '04 to 05', '06 to 09']],
])(
  'work of a levelled plan is recorded on the days on which its crew was free: %s',
  (...[, days, date, told, dates]) => {
    configStore.getState().update({ mode: 'msp' });
    projectStore.setState({ inProjectLayout: true });
    // beforeEach resets only the mode, so this flag has to be put back here, also when an
    // expectation fails.
    onTestFinished(() => projectStore.setState({ inProjectLayout: false }));
    const hours = days * 8;
    // Without links, all three would start on 2 March. The quantity equals the hours, so each task
    // takes the whole crew and levelling puts them in a row, which the recorded dates have to
    // follow.
    const tasks = exampleProject({ Dig: { hours }, Pave: { hours }, Plant: { hours } }, [], {
      dataDate: at('2026-03-02 08:00'),
      noStatusDate: true,
      resources: [exampleResource('crew', { maxUnitsPerHour: 1 })],
      assignments: ['Dig', 'Pave', 'Plant'].map((code) =>
        exampleAssignment(code, 'crew', { budgetQty: hours, remainingQty: hours }),
      ),
    });
    projectStore.getState().setSchedule(tasks);
    runSchedule();
    levelProject();
    if (date) moveStatusDate(at(date));
    runSchedule();
    for (const [code, percent] of Object.entries(told)) {
      expect(editTaskCell(`id-${code}`, 'pct', String(percent))).toBeNull();
      runSchedule();
    }
    const day = (time: number | null) => (time === null ? '-' : new Date(time).toISOString().slice(8, 10));
    const { activities } = projectStore.getState().schedule!;
    expect(activities.map(({ actualStart, actualFinish }) => `${day(actualStart)} to ${day(actualFinish)}`)).toEqual(
      dates,
    );
  },
);

test('a project that cannot be scheduled is left as it is, with the reason', () => {
  const loop = exampleProject({ A: {}, B: {} }, ['A FS B', 'B FS A'], { resources: [crew] });
  projectStore.getState().setSchedule(loop);
  // A levelling that succeeds sets this to false. It starts as true so that the test can see that
  // the refused one left it alone.
  projectStore.setState({ scheduleDirty: true });
  expect(levelProject(defaultLevelingOptions)).toBe(false);
  const { schedule, past, scheduleDirty, status } = projectStore.getState();
  // The empty past shows that a refused levelling leaves no undo step behind.
  expect([schedule, past, scheduleDirty]).toEqual([loop, [], true]);
  expect(status).toContain('loop');
});
