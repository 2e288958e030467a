/*
 * Checks how updating a project to a date changes progress, costs, actual dates, undo steps and
 * the status line. The tests run against the real project store, which is filled anew before each
 * of them, and read the schedule back from it after every update.
 */
import { beforeEach, expect, test } from 'vitest';
import { at, exampleAssignment, exampleProject, exampleResource } from '../../../core/schedule/example-project.fixture';
import { projectStore } from '../../../state/project-store';
import { runSchedule } from '../../run-schedule';
import { editTaskCell } from '../edit-cell';
import { updateProjectTo } from './update-project';

const state = projectStore.getState;
const schedule = () => state().schedule!;
const undoLabels = () => state().past.map(({ label }) => label);
const percents = () => schedule().activities.map(({ percentComplete }) => percentComplete);

const monday = at('2026-03-09 08:00');
const friday = at('2026-03-13 17:00');
const week = { start: monday, finish: friday };
const fortnight = { start: monday, finish: at('2026-03-20 17:00'), hours: 80 };
const begun = { ...fortnight, status: 'in-progress' as const, actualStart: monday, percentComplete: 20 };

beforeEach(() => {
  // The store is shared by the tests, so values set by one, such as inProjectLayout, have to be
  // put back for the next.
  projectStore.setState(projectStore.getInitialState());
  const tasks = { done: week, half: fortnight, begun, idle: { ...week, inactive: true } };
  const work = exampleAssignment('half', 'Mason', {
    budgetQty: 80,
    remainingQty: 80,
    budgetCost: 800,
    remainingCost: 800,
  });
  state().setSchedule(exampleProject(tasks, [], { resources: [exampleResource('Mason')], assignments: [work] }));
});

test('active tasks go as planned up to the date; with whole tasks only, those that would have begun stay behind', () => {
  runSchedule();
  const before = schedule();
  updateProjectTo(friday, 'project');
  // Friday ends 5 of the 10 working days of the fortnight, hence 50 for half and begun, and 400 of
  // the 800 in cost. The inactive task stays at 0.
  expect(percents()).toEqual([100, 50, 50, 0]);
  expect(schedule()).toMatchObject({ dataDate: friday, assignments: [{ actualCost: 400, remainingCost: 400 }] });
  expect(state().status).toBe('Updated to 13-Mar-26: 2 started, 1 completed, 2 in progress.');

  state().undo();
  updateProjectTo(friday, 'project', true);
  // Only half changes against the first run: it would be partly done, so it is not started at all.
  // The task begun before still goes on to 50.
  expect(percents()).toEqual([100, 0, 50, 0]);
  expect(schedule().activities[1]).toEqual(before.activities[1]);
  expect(state().status).toBe('Updated to 13-Mar-26: 1 started, 1 completed, 1 in progress.');
  // This kind of update leaves two undo steps, so it takes two undos to get back to the first
  // schedule.
  expect(undoLabels()).toEqual(['Update project', 'Update project (0/100)']);
  state().undo();
  state().undo();
  expect(schedule()).toEqual(before);
});

// 2 March is a Monday, so 8 working days end on the 11th and Next takes the 12th and 13th; 10 days
// end on the 13th and Next takes the 16th and 17th. In the last row the start is moved to the 11th
// after the first update, and 8 days from there end on the 20th.
test.each<[days: number, through: string[], dates: string[], edit?: () => void]>([
  [8, ['04', '11'], ['02 to 11', '- to -']],
  [8, ['04', '11', '13'], ['02 to 11', '12 to 13']],
  [10, ['06', '20'], ['02 to 13', '16 to 17']],
  [8, ['04', '06', '11'], ['02 to 11', '- to -']],
  [8, ['04', '20'], ['11 to 20', '- to -'], () => editTaskCell('id-Long', 'start', '11/03/26')],
])('a task of %i days is done as planned, however often only whole tasks are updated meanwhile: %j', (...row) => {
  const [days, [first, ...others], dates, edit] = row;
  projectStore.setState({ inProjectLayout: true });
  const begin = { dataDate: at('2026-03-02 08:00'), plannedStart: at('2026-03-02 08:00'), noStatusDate: true };
  state().setSchedule(exampleProject({ Long: { hours: days * 8 }, Next: { hours: 16 } }, ['Long FS Next'], begin));
  const update = (day: string) => {
    runSchedule();
    updateProjectTo(at(`2026-03-${day} 17:00`), 'project', true);
    runSchedule();
  };
  // The first date falls within Long in each row, so nothing may have progress yet.
  update(first);
  expect(percents()).toEqual([0, 0]);
  edit?.();
  others.forEach(update);
  const day = (time: number | null) => (time === null ? '-' : new Date(time).toISOString().slice(8, 10));
  expect(schedule().activities.map((task) => `${day(task.actualStart)} to ${day(task.actualFinish)}`)).toEqual(dates);
});

test('the selected tasks alone, as far as there are any; new work gets its dates first', () => {
  updateProjectTo(friday, 'selected');
  expect(undoLabels()).toEqual([]);
  // The finish given here equals the start and does not fit 80 hours. Only with dates worked out
  // from the hours does Friday come to 50; the other task would be complete by then, but is not
  // selected.
  state().setSchedule(exampleProject({ new: { ...fortnight, finish: monday }, other: week }));
  state().setActivitySelection(new Set(['id-new']));
  updateProjectTo(friday, 'selected');
  expect(percents()).toEqual([50, 0]);
});
