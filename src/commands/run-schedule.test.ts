/*
 * Checks what a run of the schedule leaves in the project store: dates, costs, floats, the report
 * with its warnings and log, and the status text. Each test puts in a small example project, runs
 * it through runSchedule or a command near it, and reads the store again, since a state read
 * earlier does not follow later changes. Wording depends on the layout mode in the config store,
 * which outlasts a test. The example tasks begin on Monday 9 March 2026 and take 40 hours unless
 * told otherwise.
 */
import { expect, test } from 'vitest';
import { standardCalendar } from '../core/calendar/calendar';
import { at, exampleProject } from '../core/schedule/example-project.fixture';
import type { Schedule } from '../core/schedule/schedule';
import { configStore } from '../state/config-store';
import { projectStore } from '../state/project-store';
import { runCommand } from './command';
import { levelProject } from './level-project';
import { runSchedule, scheduleInDisplayWindow } from './run-schedule';
import { toggleSelectedInactive } from './tasks/task-modes';

test('a run levels resources when the project asks for it, and in the main window prices work anew', () => {
  const crew = {
    id: 'r',
    code: 'R',
    name: 'Crew',
    type: 'labor',
    unit: 'h',
    pricePerUnit: 10,
    maxUnitsPerHour: 1,
  } as const;
  const work = {
    resourceId: 'r',
    budgetQty: 40,
    actualQty: 0,
    remainingQty: 40,
    budgetCost: 0,
    actualCost: 0,
    remainingCost: 0,
  };
  const assignments = ['A', 'B', 'C'].map((code) => ({ id: code, activityId: `id-${code}`, ...work }));
  // The map gave each assignment an object of its own, so this changes C alone. It now asks for 80
  // hours of work in 40 hours, two units at a time where the crew has one, which no delay can
  // solve.
  assignments[2].remainingQty = 80;
  const project = exampleProject({ A: {}, B: {}, C: {} }, [], {
    resources: [crew],
    assignments,
    scheduleOptions: { levelWhenScheduling: true, recalcCosts: true },
  });
  projectStore.getState().setSchedule(project);
  runSchedule();
  const { schedule, scheduleReport, status } = projectStore.getState();
  // A and B want the same crew, so B waits for the week after A.
  expect(schedule!.activities[1].start).toBe(at('2026-03-16 08:00'));
  // 40 hours at a price of 10; the cost was 0 before the run.
  expect(schedule!.assignments[0].budgetCost).toBe(400);
  expect(scheduleReport).toMatchObject({ projectFinish: at('2026-03-20 17:00') });
  expect(scheduleReport!.warnings.at(-1)).toMatch(/^1 task stays overloaded: C/);
  expect(scheduleReport!.log!.sections).toContainEqual({
    title: 'Overloaded after levelling (1)',
    lines: [{ activity: 'C', text: 'C Activity C: asks for more than there is' }],
  });
  expect(status).toMatch(/^Scheduled: finish 20-Mar-26,/);

  // A display window levels too, but prices nothing and keeps to itself what levelling could not solve.
  projectStore.getState().setSchedule(project);
  scheduleInDisplayWindow();
  const there = projectStore.getState();
  expect(there.schedule!.activities[1].start).toBe(at('2026-03-16 08:00'));
  expect(there.schedule!.assignments[0].budgetCost).toBe(0);
  // The template joins the warnings into one text, so this also holds when there are none.
  expect(`${there.scheduleReport!.warnings}`).not.toContain('overloaded');
  expect(there.status).toBe(`Scheduled: finish 20-Mar-26, ${there.scheduleReport!.criticalCount} critical tasks.`);
});

test('a logic loop is told in the words of the layout, and listed in the log', () => {
  // C follows the loop without being part of it, so neither the status nor the log may name it.
  const project = exampleProject({ A: { name: 'Dig' }, B: { name: 'Pour' }, C: {} }, ['A FS B', 'B FS A', 'B FS C']);
  projectStore.getState().setSchedule(project);
  runSchedule();
  const { scheduleReport, status } = projectStore.getState();
  expect(status).toBe('Logic loop between: A, B');
  expect(scheduleReport!.log!.sections).toEqual([
    {
      title: 'Logic loop (2)',
      lines: [
        { activity: 'A', text: 'A Dig: predecessor of B' },
        { activity: 'B', text: 'B Pour: predecessor of A' },
      ],
    },
  ]);

  // This layout tells tasks by row number and name, where the other one uses the code.
  configStore.getState().update({ mode: 'msp' });
  runSchedule();
  expect(projectStore.getState().status).toBe('Logic loop between: 1 Dig, 2 Pour');
  // With the status emptied, the message that follows can only come from levelProject.
  projectStore.setState({ status: '', scheduleDirty: true });
  levelProject();
  expect(projectStore.getState().status).toBe('Logic loop between: 1 Dig, 2 Pour');

  // That layout has no place that lists the warnings, so it does not count them.
  projectStore.getState().setSchedule(exampleProject({ A: {} }));
  runSchedule();
  expect(projectStore.getState().status).toBe('Scheduled: finish 13-Mar-26, 1 critical task.');
});

test('a mistyped duration or lag is told with what it belongs to, in days as they were typed', () => {
  const calendars = [standardCalendar(), { ...standardCalendar('ten'), hoursPerDay: 10 }];
  // The hours are chosen to give 50127 days in either layout: ten hours make a day by this
  // calendar in the P6 layout, while the Project layout counts eight, whatever the calendar says.
  const dig = (dayHours: number) =>
    exampleProject({ A: { name: 'Dig', hours: 50127 * dayHours, calendarId: 'ten' } }, [], { calendars });
  const lag = exampleProject({ A: { name: 'Dig' }, B: { name: 'Pour' } }, [`A SS+${50127 * 8} B`]);
  // A week without days leaves no time in which work could ever be placed.
  const idle = exampleProject({ A: {} }, [], { calendars: [{ ...standardCalendar(), name: 'Idle', week: [] }] });
  const statusOf = (project: Schedule, mode: 'p6' | 'msp' = 'p6') => {
    configStore.getState().update({ mode });
    projectStore.getState().setSchedule(project);
    runSchedule();
    // The same object, not an equal one: a failed run puts no new schedule in the store.
    expect(projectStore.getState().schedule).toBe(project);
    return projectStore.getState().status;
  };
  const tooLong = 'Dig takes more than 60 years; correct its duration of 50127 days, or its calendar';
  expect(statusOf(dig(10))).toBe(`Scheduling failed: A ${tooLong}`);
  expect(statusOf(dig(8), 'msp')).toBe(`Scheduling failed: 1 ${tooLong}`);
  expect(statusOf(lag)).toContain('The lag from A Dig to B Pour takes more than 60 years');
  expect(statusOf(idle)).toContain('Calendar "Idle" has no working time');
});

test('what is inactive has no float, and no run compares its finish with that of an inactive task', async () => {
  const links = ['A FS B', 'B FS D', 'B FS E'];
  const { setSchedule, selectActivity, updateActivity } = projectStore.getState();
  // A ends on 20 March and B on the 27th. D then takes fifty working days, to 5 June, and E five,
  // to 3 April.
  setSchedule(exampleProject({ A: { hours: 80 }, B: {}, D: { hours: 400 }, E: {} }, links));
  const taskD = () => projectStore.getState().schedule!.activities[2];
  const unmarked = {
    critical: false,
    longestPath: false,
    totalFloatHours: null,
    freeFloatHours: null,
    lateFinish: null,
  };
  runSchedule();
  expect(taskD()).toMatchObject({ critical: true, finish: at('2026-06-05 17:00') });

  selectActivity('id-D');
  await runCommand(toggleSelectedInactive);
  // Making D inactive clears its float and marks at once, without a run, and leaves the schedule
  // marked as due for one.
  expect(projectStore.getState().scheduleDirty).toBe(true);
  expect(taskD()).toMatchObject({ inactive: true, ...unmarked });
  updateActivity('id-A', { remainingDurationHours: 160 });
  runSchedule();
  // Ten more days for A move E from 3 to 17 April, which gives the 14 days. Measured against the 5
  // June of D, the finish would seem to come earlier.
  expect(projectStore.getState().status).toMatch(/^Scheduled: finish 17-Apr-26 \(\+14d\), 3 critical/);
  expect(taskD()).toMatchObject(unmarked);

  // One undo for the duration and one for the inactive mark; the run between them needs none of
  // its own.
  projectStore.getState().undo();
  projectStore.getState().undo();
  expect(taskD()).toMatchObject({ critical: true, totalFloatHours: 0 });
});
