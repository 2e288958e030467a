/*
 * Checks that hours and costs follow the duration of an activity, whichever way that duration is
 * changed. The tests put an example project into the shared store, change it through commands and
 * read the outcome back from the store. The first compares the activity table, the monthly usage
 * and the earned value after each run; the second tells a duration and a percentage together in
 * four ways. Each sets a project of its own first, because the store is shared between them.
 */
import { expect, test, vi } from 'vitest';
import { sum } from '../basics/numbers';
import { standardCalendar } from '../core/calendar/calendar';
import { projectEvMetrics } from '../core/cost/earned-value';
import { usageByPeriod } from '../core/cost/usage';
import { columnContext } from '../core/fields/column-context';
import { columnsFor } from '../core/fields/columns';
import {
  at,
  exampleAssignment,
  exampleCalendar,
  exampleProject,
  exampleResource,
} from '../core/schedule/example-project.fixture';
import { applyTaskForm } from '../core/tasks/information/apply-task-form';
import { shortFormOf } from '../core/tasks/information/short-form';
import { taskFormOf } from '../core/tasks/information/task-form';
import { columnByKey } from '../core/tasks/sheet/columns';
import { projectStore } from '../state/project-store';
import { editCell } from './activities/cells';
import { copyActivities, pasteActivities } from './activities/clipboard';
import { resizeBar } from './activities/drag-bars';
import { pasteCells } from './activities/paste-cells';
import { runCommand } from './command';
import { commitSchedule } from './commit-schedule';
import { runSchedule } from './run-schedule';
import { pasteTaskCells, saveShortForm } from './tasks/edit-cell';

// Vitest lifts this call above the imports, so modules that import the clipboard get the mock.
vi.mock('../platform/clipboard');
vi.stubGlobal('document', { hidden: true });

/**
 * Kept as a function, because commands change the state in the store and a snapshot taken once
 * would go stale.
 */
const project = projectStore.getState;

/** The hours and the money of the open project after a run, as each window tells them. */
function figures() {
  // The site gets its length from its links to the works, so its hours are right only after a run.
  runSchedule();
  const schedule = project().schedule!;
  const context = columnContext(schedule);
  const column = (id: string) => {
    const { get } = columnsFor(schedule).find((one) => one.id === id)!;
    return sum(schedule.activities.map((activity) => Number(get(activity, context))));
  };
  // Spreading over months can leave fractions, which rounding removes before the comparison with
  // whole numbers.
  const used = (measure: 'units' | 'cost') =>
    Math.round(sum(usageByPeriod(schedule, { by: 'resource', step: 'month', measure }).totals));
  const [bac, eac] = [projectEvMetrics(schedule).bac, projectEvMetrics(schedule).eac];
  return {
    table: [column('budgetUnits'), column('budgetCost')],
    usage: [used('units'), used('cost')],
    earned: [bac, eac],
  };
}

/** The same where some works, which a crew and a rigger do for a fee while others manage the site, take some days. */
function figuresOf(days: number) {
  // A day holds 8 hours of the crew on the works, 4 of the rigger and 8 of the crew on the site,
  // which makes 20. At 120, 50 and 120 an hour that is 960 + 200 + 960 = 2120. The fee of 5000
  // does not grow with the days.
  const [hours, cost] = [20 * days, 2120 * days + 5000];
  return { table: [hours, cost], usage: [hours, cost], earned: [cost, cost] };
}

/**
 * Takes the first activity instead of a fixed id, so that it also reaches the pasted works.
 */
const lengthened = (days: number) => editCell(project().schedule!.activities[0].id, 'od', days);

test('work needs and costs as much as it lasts, typed, dragged or by a run, and also once it is copied into an empty project', async () => {
  const work = (price: number, hours: number) => ({
    ...{ budgetQty: hours, remainingQty: hours },
    ...{ budgetCost: hours * price, remainingCost: hours * price },
  });
  const fee = { 'Budgeted Cost': '5000', 'Actual Cost': '0', 'Remaining Cost': '5000' };
  // The crew costs 120 from February on, so its base price of 100 must not show up in any figure.
  // The rigger is a role without a resource.
  project().setSchedule(
    exampleProject(
      { Works: { hours: 80, calendarId: 'six' }, Site: { hours: 80, type: 'loe', calendarId: 'six' } },
      ['Works SS Site', 'Site FF Works'],
      {
        calendars: [standardCalendar(), exampleCalendar(Array<string>(6).fill('8-12, 13-17'), 'six')],
        resources: [
          exampleResource('crew', { pricePerUnit: 100, rates: [{ from: at('2026-02-01'), pricePerUnit: 120 }] }),
        ],
        roles: [{ id: 'rigger', code: 'RIG', name: 'Rigger', pricePerUnit: 50 }],
        assignments: [
          exampleAssignment('Works', 'crew', work(120, 80)),
          exampleAssignment('Works', '', { ...work(50, 40), roleId: 'rigger' }),
          exampleAssignment('Site', 'crew', work(120, 80)),
        ],
        registers: { expenses: [{ id: 'fee', activityId: 'id-Works', values: fee }] },
      },
    ),
  );
  expect(figures()).toEqual(figuresOf(10));
  lengthened(20);
  expect(figures()).toEqual(figuresOf(20));
  // Seven calendar days hold six days of work on the six-day calendar, so 20 days become 26.
  resizeBar('id-Works', 7);
  expect(figures()).toEqual(figuresOf(26));

  project().setActivitySelection(new Set(['id-Works', 'id-Site']), 'id-Works');
  await runCommand(copyActivities);
  // Nothing of the old project is left here, so the fee and the prices have to arrive with the
  // copied activities.
  project().setSchedule(exampleProject({}));
  await runCommand(pasteActivities);
  expect(figures()).toEqual(figuresOf(26));
  lengthened(10);
  expect(figures()).toEqual(figuresOf(10));
});

type Tell = (days: number, percent: number) => void;

test.each<[by: string, isInProjectLayout: boolean, tell: Tell]>([
  [
    'Task Information',
    true,
    (days, percent) => {
      const opened = taskFormOf(project().schedule!, project().schedule!.activities[0]);
      const edited = { ...opened, duration: `${days}d`, percent: `${percent}` };
      commitSchedule((schedule) => applyTaskForm(schedule, 'id-Works', opened, edited), 'Task Information');
    },
  ],
  [
    'the Task Form',
    true,
    (days, percent) => {
      const filled = shortFormOf(project().schedule!, project().schedule!.activities[0]);
      saveShortForm('id-Works', filled, { ...filled, duration: `${days}d`, percent: `${percent}` });
    },
  ],
  [
    'cells pasted into the task sheet',
    true,
    (days, percent) => {
      // The percentage stands before the duration, in the same order as the texts of the row.
      const columns = ['pct', 'duration'].map((key) => columnByKey(key)!);
      pasteTaskCells([{ texts: [`${percent}%`, `${days}d`], into: { kind: 'activity', id: 'id-Works' } }], columns);
    },
  ],
  [
    'cells pasted into the activity table',
    false,
    (days, percent) =>
      void pasteCells(`Activity ID\tActivity % Complete\tOriginal Duration\nWorks\t${percent}\t${days}`),
  ],
])(
  'a duration and a percentage that are told at once by %s book a part of the new work, and a duration alone books nothing',
  (_by, inProjectLayout, tell) => {
    projectStore.setState({ inProjectLayout });
    const work = { budgetQty: 16, remainingQty: 16, budgetCost: 800, remainingCost: 800 };
    project().setSchedule(
      exampleProject({ Works: { hours: 16 } }, [], {
        resources: [exampleResource('crew', { pricePerUnit: 50 }), exampleResource('concrete', { type: 'material' })],
        assignments: [
          exampleAssignment('Works', 'crew', work),
          exampleAssignment('Works', 'concrete', { budgetQty: 30, remainingQty: 30 }),
        ],
      }),
    );
    runSchedule();
    tell(12, 50);
    // Both values make one step in the history, so a single undo takes them back together.
    expect(project().past).toHaveLength(1);
    // Twelve days are 96 hours, half of which at 50 an hour cost 2400. Material does not grow with
    // the duration: 30 stays 30, and half of it is booked.
    expect(project().schedule!.assignments).toMatchObject([
      { budgetQty: 96, actualQty: 48, remainingQty: 48, actualCost: 2400, remainingCost: 2400 },
      { actualQty: 15, remainingQty: 15 },
    ]);
    // The percentage is still 50, so only the duration is new. Half of 16 days would be 64 hours,
    // yet the booked 48 stay.
    tell(16, 50);
    projectStore.setState({ inProjectLayout: false });
    expect(project().schedule!.assignments).toMatchObject([{ actualQty: 48 }, { actualQty: 15, remainingQty: 15 }]);
  },
);
