/*
 * Checks commands that act on the selected tasks or on the whole project: moving, percentages,
 * Mark on Track, task modes and baselines. The project store is reset before a test, which then
 * opens example tasks, selects them and runs a command. Results are read from the store as task
 * fields, status text and undo labels. The labels matter as much as the values, since a command
 * that changes nothing must leave no undo step.
 */
import { beforeEach, describe, expect, test } from 'vitest';
import { counted } from '../../basics/texts';
import { mergeProjects } from '../../core/merged-projects/merge';
import type { Activity } from '../../core/schedule/activity';
import { at, exampleProject } from '../../core/schedule/example-project.fixture';
import type { Schedule } from '../../core/schedule/schedule';
import { projectStore } from '../../state/project-store';
import { runCommand } from '../command';
import { moveDataDate } from '../move-data-date';
import { moveSelectedTasks } from './move-tasks';
import { markOnTrack, setSelectedPercent } from './progress';
import { clearBaselinePlan, setBaselinePlan } from './project/baseline-plans';
import { moveProject } from './project/move-project';
import { autoSchedule, manuallySchedule, respectLinks, toggleSelectedInactive } from './task-modes';

const state = projectStore.getState;
const schedule = () => state().schedule!;
const undoLabels = () => state().past.map(({ label }) => label);
/**
 * Gives one value per task in the order of the schedule, and undefined where a task lacks the
 * field.
 */
const fieldOf = <Field extends keyof Activity>(field: Field) => schedule().activities.map((task) => task[field]);

/** Opens tasks A, B, … with what is special about them, and selects them all. */
function open(special: Partial<Activity>[], rest: Partial<Schedule> = {}): void {
  // Code 65 is "A", so the first task is A with the id "id-A" and the 21st is U.
  const tasks = special.map((fields, place) => [String.fromCharCode(65 + place), fields]);
  state().setSchedule(exampleProject(Object.fromEntries(tasks), [], rest));
  state().setActivitySelection(new Set(schedule().activities.map(({ id }) => id)));
}

beforeEach(() => projectStore.setState(projectStore.getInitialState()));

describe('Move', () => {
  // The days are calendar days, and a target on a weekend slides on in the direction of the move.
  // One day after Friday 13 March is a Saturday, so the task starts on Monday at 08:00; one day
  // before Monday the 16th gives Friday. Finish milestones stay at the end of the day, 17:00.
  test.each<[string, number, string, Partial<Activity>]>([
    ['2026-03-13 13:00', 1, '2026-03-16 08:00', {}],
    ['2026-03-16 08:00', -1, '2026-03-13 08:00', {}],
    ['2026-03-18 08:00', -1, '2026-03-17 08:00', {}],
    ['2026-03-16 08:00', -7, '2026-03-09 08:00', {}],
    ['2026-03-13 17:00', 1, '2026-03-16 17:00', { type: 'finish-milestone' }],
    ['2026-03-16 17:00', -1, '2026-03-13 17:00', { type: 'finish-milestone' }],
  ])('from %s by %i days to %s', async (from, days, to, special) => {
    open([{ start: at(from), ...special }]);
    await runCommand(moveSelectedTasks(days, ''));
    const date = at(to);
    // The new start is also written as a constraint with the same date, which keeps the task from
    // being scheduled earlier.
    expect(schedule().activities[0]).toMatchObject({ start: date, constraint: { type: 'start-on-or-after', date } });
    expect(undoLabels()).toEqual([`Move ${days < 0 ? 'back' : 'forward'} ${counted(Math.abs(days), 'day')}`]);
  });

  test('what has begun stays, and what takes its dates from others', async () => {
    const start = at('2026-03-02 08:00');
    open([{ start, actualStart: start, status: 'in-progress' }, {}, { start, type: 'loe' }]);
    await runCommand(moveSelectedTasks(-7, ''));
    expect(undoLabels()).toEqual([]);
  });
});

// Three tasks get an undo step each, while 21 are changed in a single one. Setting the same
// percentage again adds none in either case.
test.each([
  [3, 3],
  [21, 1],
])('a percentage for %i tasks takes %i undo steps', async (count, steps) => {
  open(Array.from({ length: count }, () => ({ start: at('2026-03-02 08:00') })));
  await runCommand(setSelectedPercent(50));
  expect(state().status).toBe(`${count} tasks set to 50% complete.`);
  expect(undoLabels()).toEqual(Array(steps).fill('Edit pct'));
  expect(new Set(fieldOf('percentComplete'))).toEqual(new Set([50]));
  await runCommand(setSelectedPercent(50));
  expect(undoLabels()).toHaveLength(steps);
});

test('Mark on Track needs a status date', async () => {
  const week = { start: at('2026-03-02 08:00'), finish: at('2026-03-06 17:00') };
  // By 9 March the first task is over and the second, which runs until the 13th, has only begun.
  // The third counts as started and finished, which makes 3 and 2.
  open([week, { ...week, finish: at('2026-03-13 17:00'), originalDurationHours: 80, remainingDurationHours: 80 }, {}], {
    dataDate: null,
  });
  await runCommand(markOnTrack);
  expect([state().status, undoLabels()]).toEqual(['Set the status date first (Project › Status Date).', []]);
  moveDataDate(at('2026-03-09'), 'Status Date');
  await runCommand(markOnTrack);
  expect(state().status).toBe('Marked on track to 09-Mar-26: 3 started, 2 finished.');
});

test("Mark on Track goes by the status dates of the tasks' own projects", async () => {
  const week = { start: at('2026-03-02 08:00'), finish: at('2026-03-06 17:00') };
  // The same week of 2 to 6 March is seen from three status dates: P is in the middle of it, Q is
  // past it, and R has no date.
  const dates = { P: at('2026-03-04 08:00'), Q: at('2026-03-09 08:00'), R: null };
  const projects = Object.entries(dates).map(([projectCode, dataDate]) =>
    exampleProject({ [projectCode]: week }, [], { projectCode, dataDate, noStatusDate: dataDate === null }),
  );
  // R alone is refused, but beside P it is merely passed over. P and Q have different dates, so
  // the message names no single one.
  for (const [selected, status] of [
    ['R', 'Set the status date first (Project › Status Date).'],
    ['PR', 'Marked on track to 04-Mar-26: 1 started, 0 finished.'],
    ['PQ', "Marked on track to their projects' status dates: 2 started, 1 finished."],
  ]) {
    // The projects are opened afresh in each round, so marks from the round before cannot count.
    // The ids are then read from the merged schedule.
    state().setSchedule(mergeProjects(projects.map((schedule) => ({ schedule, copies: [] }))));
    const chosen = schedule().activities.filter(({ code }) => selected.includes(code));
    state().setActivitySelection(new Set(chosen.map(({ id }) => id)));
    await runCommand(markOnTrack);
    expect(state().status).toBe(status);
  }
});

test('modes are set for all selected tasks, and one that they have changes nothing', async () => {
  open([{}, { inactive: true }]);
  // Both tasks are scheduled automatically already, so this leaves no label in the list at the
  // end.
  await runCommand(autoSchedule);
  await runCommand(manuallySchedule);
  expect(fieldOf('taskMode')).toEqual(['manual', 'manual']);
  await runCommand(toggleSelectedInactive);
  // In a mixed selection the first toggle makes all tasks inactive instead of swapping them; only
  // when all are inactive does it bring them back.
  expect(fieldOf('inactive')).toEqual([true, true]);
  await runCommand(toggleSelectedInactive);
  expect(fieldOf('inactive')).toEqual([undefined, undefined]);
  expect(undoLabels()).toEqual(['Manually schedule', 'Inactivate', 'Activate']);
});

test('Respect Links takes away what holds a task against its links', async () => {
  const date = at('2026-03-16');
  open([
    { taskMode: 'manual', constraint: { type: 'start-on', date } },
    { constraint: { type: 'start-on-or-after', date } },
    { constraint: { type: 'finish-on-or-before', date } },
  ]);
  await runCommand(respectLinks);
  // Both constraints on the start go, while the one on the finish stays.
  expect(fieldOf('constraint').map((constraint) => constraint?.type)).toEqual([
    undefined,
    undefined,
    'finish-on-or-before',
  ]);
  expect(fieldOf('taskMode')[0]).toBe('auto');
});

test('projects that are open together are not moved as one', () => {
  const project = exampleProject({ A: { start: at('2026-03-09') } });
  state().setSchedule(mergeProjects([project, project].map((one) => ({ schedule: one }))));
  expect(moveProject(at('2026-03-16'), false)).toBe(false);
  expect(state().status).toMatch(/^This belongs to a single project/);
});

describe('baselines', () => {
  const [first, second] = [at('2026-03-09 08:00'), at('2026-03-16 08:00')];
  // Moves all starts a week on as an undo step of its own, so dates saved before and after it can
  // be told apart.
  const delayAll = () =>
    state().commit(
      { ...schedule(), activities: schedule().activities.map((task) => ({ ...task, start: second })) },
      'Delay',
    );
  const startsIn = (name: string) => {
    const plan = schedule().baselines!.filter((baseline) => baseline.name === name);
    // Saving a plan again must change the one that exists and not add a second with the same name.
    expect(plan).toHaveLength(1);
    return Object.fromEntries(Object.entries(plan[0].dates).map(([code, [start]]) => [code, start]));
  };

  // Runs after the outer reset, so the three tasks and their selection are not wiped again.
  beforeEach(() => open([{ start: first }, { start: first }, { start: first }]));

  test('the project has its own, for all tasks or some', () => {
    setBaselinePlan(0, 'project');
    expect(state().status).toBe('Baseline set for the entire project.');
    delayAll();
    state().selectActivity('id-B');
    setBaselinePlan(0, 'selected');
    // Number 0 is the project's own baseline, kept in fields of the tasks. Only B was selected
    // after the delay, so only B takes the later start.
    expect(fieldOf('baselineStart')).toEqual([first, second, first]);
    clearBaselinePlan(0, 'selected');
    expect(fieldOf('baselineStart')).toEqual([first, null, first]);
    expect(schedule().baselineInfo).toMatchObject({ name: 'Baseline', matched: 2, missing: 1 });
    clearBaselinePlan(0, 'project');
    expect(schedule()).not.toHaveProperty('baselineInfo');
    expect(undoLabels()).toEqual(['Set baseline', 'Delay', 'Set baseline', 'Clear baseline', 'Clear baseline']);
  });

  test('stored ones take new dates for the tasks that are meant, and keep those of the others', () => {
    setBaselinePlan(1, 'project');
    delayAll();
    state().setActivitySelection(new Set(['id-A', 'id-B']));
    setBaselinePlan(1, 'selected');
    expect(startsIn('Baseline 1')).toEqual({ A: second, B: second, C: first });
    setBaselinePlan(3, 'selected', true);
    expect(state().status).toBe('Interim plan 3 saved for 2 selected tasks.');
    // A new plan for selected tasks holds just those, so C has no entry. In Baseline 1, which
    // covered all three, C kept its first date.
    expect(startsIn('Interim plan 3')).toEqual({ A: second, B: second });
    state().selectActivity('id-A');
    clearBaselinePlan(1, 'selected');
    expect(startsIn('Baseline 1')).toEqual({ B: second, C: first });
    clearBaselinePlan(1, 'project');
    // The one that is left is the interim plan: clearing Baseline 1 does not touch it.
    expect(schedule().baselines).toHaveLength(1);
    clearBaselinePlan(2, 'project');
    expect(state().status).toBe('Baseline 2 has not been saved.');
  });

  test('without a selected task there is nothing to do', () => {
    state().selectActivity(null);
    setBaselinePlan(0, 'selected');
    expect(state().status).toBe('Select the tasks to baseline.');
    clearBaselinePlan(0, 'selected');
    expect(undoLabels()).toEqual([]);
  });
});
