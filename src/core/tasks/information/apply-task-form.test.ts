/*
 * Checks what confirming the task form does to a project. The helper opens the form of the first
 * task, lays changed fields over it and passes both forms on, so that an edit can be told from a
 * value that was merely shown. The cases go from untouched data, which stays as stored, through
 * fields that affect each other to links, resources and their costs. The last ones are about input
 * that is refused with a sentence.
 */
import { describe, expect, test } from 'vitest';
import { hourMs } from '../../../basics/time';
import type { Activity } from '../../schedule/activity';
import {
  at,
  exampleAssignment,
  exampleProject,
  exampleResource,
  linkTexts,
} from '../../schedule/example-project.fixture';
import type { Schedule } from '../../schedule/schedule';
import { applyTaskForm } from './apply-task-form';
import { newPredecessorRow } from './predecessor-rows';
import { newResourceRow, withRowResource } from './resource-rows';
import { type TaskForm, taskFormOf } from './task-form';

const planned: Partial<Activity> = { start: at('2026-03-09 08:00'), finish: at('2026-03-13 17:00') };

/** What OK makes of a project after some fields in the form of task A were changed. */
function saved(schedule: Schedule, change: (form: TaskForm) => Partial<TaskForm>): Schedule {
  // The opened form is what edits are measured against, so it is taken before any change is made.
  const opened = taskFormOf(schedule, schedule.activities[0]);
  return applyTaskForm(schedule, 'id-A', opened, { ...opened, ...change(opened) });
}

function task(special: Partial<Activity>, fields: Partial<TaskForm>): Activity {
  return saved(exampleProject({ A: special }), () => fields).activities[0];
}

/** Much that a form does not show, or not exactly. */
const detailed = exampleProject(
  { A: { ...planned, hours: 120, durationType: 'fixed-duration-units-time' }, B: {} },
  ['B SS+1 A', 'B FF A', 'A FS B'],
  {
    resources: [exampleResource('Mason', { pricePerUnit: 10 }), exampleResource('Crane', { pricePerUnit: 50 })],
    assignments: [
      exampleAssignment('A', 'Mason', {
        units: 0.333,
        budgetQty: 40,
        remainingQty: 40,
        budgetCost: 7,
        remainingCost: 7,
      }),
      exampleAssignment('A', 'Mason', { id: 'second', budgetQty: 5, remainingQty: 3 }),
      exampleAssignment('A', '', { roleId: 'ELEC', budgetQty: 8, budgetCost: 900 }),
      exampleAssignment('B', 'Mason', { budgetQty: 9 }),
    ],
  },
);

describe('what was not touched stays as it is stored', () => {
  test('a rename changes nothing but the name, and no change at all gives the very same project', () => {
    // The first assignment stores a cost of 7, which does not follow from 40 hours at a price of
    // 10, so a rename that recalculated it would show here. Spaces around the name are dropped.
    const [first, ...others] = detailed.activities;
    expect(saved(detailed, () => ({ name: ' Walls ' }))).toEqual({
      ...detailed,
      activities: [{ ...first, name: 'Walls' }, ...others],
    });
    // Rows copied into new objects with equal content count as unchanged.
    expect(
      saved(detailed, ({ predecessors, resources }) => ({
        predecessors: predecessors.map((row) => ({ ...row })),
        resources: resources.map((row) => ({ ...row })),
      })),
    ).toBe(detailed);
  });

  test('a link that was made or removed while the form was open', () => {
    const opened = taskFormOf(detailed, detailed.activities[0]);
    const [removed, kept, ...others] = detailed.relationships;
    const added = { ...removed, id: 'added' };
    // The project loses one link and gains another after the form was opened. The rows still equal
    // the opened ones, so nothing was edited; comparing them with the current links instead would
    // bring back the removed link and delete the added one.
    const now = { ...detailed, relationships: [kept, ...others, added] };
    expect(applyTaskForm(now, 'id-A', opened, { ...opened, predecessors: [...opened.predecessors] })).toBe(now);
  });

  test('an estimate keeps its hours', () => {
    expect(task({ ...planned, originalDurationHours: 1 }, { estimated: true })).toMatchObject({
      originalDurationHours: 1,
      estimated: true,
    });
  });

  test('a new duration keeps the work that follows from it', () => {
    const longer = saved(detailed, () => ({ duration: '30d' }));
    // From 120 to 240 hours, the work of the task's three assignments doubles: 40 to 80, 5 to 10
    // and 8 to 16. The 9 belongs to B and stays.
    expect(longer.assignments.map(({ budgetQty }) => budgetQty)).toEqual([80, 10, 16, 9]);
  });

  test('other rows stay when a link or an assignment is changed', () => {
    const relinked = saved(detailed, ({ predecessors: [start, finish] }) => ({
      predecessors: [
        { ...start, type: 'FS' },
        { ...finish, lag: '-1w' },
      ],
    }));
    // The first link changes its type and keeps its lag of 1.
    expect(linkTexts(relinked)).toEqual(['B FS+1 A', 'B FF-40 A', 'A FS B']);
    const { assignments } = saved(detailed, ({ resources: [first, ...others] }) => ({
      resources: [{ ...first, units: '50' }, ...others],
    }));
    // Half of 120 hours is 60, which at a price of 10 costs 600 in place of the stored 7.
    expect(assignments[0]).toMatchObject({ units: 0.5, budgetQty: 60, remainingCost: 600 });
    expect(assignments.slice(1)).toEqual(detailed.assignments.slice(1));
  });
});

test('the milestone box and the duration go together', () => {
  const milestone: Partial<Activity> = { ...planned, type: 'finish-milestone', originalDurationHours: 0 };
  expect(task(planned, { isMilestone: true })).toMatchObject({ type: 'milestone', originalDurationHours: 0 });
  // A task that stops being a milestone does not keep zero hours: 0 days becomes one day of 8,
  // while longer durations are taken as typed.
  for (const [duration, hours] of [
    ['0 days', 8],
    ['0.5d', 4],
    ['3d', 24],
  ] as const) {
    expect(task(milestone, { isMilestone: false, duration }), duration).toMatchObject({
      type: 'task',
      originalDurationHours: hours,
    });
  }
});

test('a constraint is what was chosen, with the time of day that it means', () => {
  const held: Activity['constraint'] = { type: 'start-on', date: at('2026-03-09 10:00') };
  // Midnight stands for a day without an hour. It becomes 08:00, when work starts.
  const start = at('2026-03-16');
  // A typed start replaces the constraint, except in manual mode or with asap chosen beside it. A
  // typed constraint date keeps the type. A new type keeps the date: start-on-or-before also keeps
  // 10:00, while a finish type moves it to the end of that day, 17:00.
  const cases: [Partial<TaskForm>, Activity['constraint']][] = [
    [{ notes: 'x' }, held],
    [{ start }, { type: 'start-on-or-after', date: at('2026-03-16 08:00') }],
    [{ start, mode: 'manual' }, held],
    [{ start, constraintType: 'asap' }, null],
    [{ constraintType: 'as-late-as-possible' }, { type: 'as-late-as-possible', date: null }],
    [{ start: start + 13 * hourMs }, { type: 'start-on-or-after', date: at('2026-03-16 13:00') }],
    [{ constraintDate: start }, { type: 'start-on', date: at('2026-03-16 08:00') }],
    [{ constraintDate: start + 13 * hourMs }, { type: 'start-on', date: at('2026-03-16 13:00') }],
    // The very day on which it is held, typed over it with its hour.
    [{ constraintDate: at('2026-03-09') }, { type: 'start-on', date: at('2026-03-09 08:00') }],
    [{ constraintType: 'start-on-or-before' }, { ...held, type: 'start-on-or-before' }],
    [{ constraintType: 'finish-on-or-before' }, { type: 'finish-on-or-before', date: at('2026-03-09 17:00') }],
  ];
  for (const [fields, constraint] of cases) {
    expect(task({ ...planned, constraint: held }, fields).constraint, Object.keys(fields).join()).toEqual(constraint);
  }
});

test('lags are read in every unit, with or without a sign', () => {
  // A month comes to 160 hours, so 3mo is 480; m means minutes, and a number without a unit means
  // days, so 1.5 is 12 hours.
  const lags = { '-1w': -40, '+2 d': 16, '3mo': 480, '90m': 1.5, '4 hours': 4, '1.5': 12, '': 0, '0': 0 };
  for (const [lag, hours] of Object.entries(lags)) {
    // The new row takes the place of both old ones, so the link found into A is the one just
    // typed.
    const added = saved(detailed, () => ({ predecessors: [{ ...newPredecessorRow(), predecessorId: 'id-B', lag }] }));
    expect(added.relationships.find(({ successorId }) => successorId === 'id-A')?.lagHours, lag).toBe(hours);
  }
});

test('what is left of work goes to another resource at its price, and each resource is added once', () => {
  const project: Schedule = {
    ...detailed,
    resources: [...detailed.resources, exampleResource('Free')],
    assignments: [
      exampleAssignment('A', 'Mason', {
        budgetQty: 60,
        actualQty: 20,
        actualCost: 200,
        remainingQty: 45,
        budgetCost: 600,
      }),
    ],
  };
  const added = { ...newResourceRow(), resourceId: 'Crane', units: '50%' };
  // Both added rows name Crane. After a move to Crane it is there already and neither is taken;
  // after a move to Free, one of them is.
  const moved = (resourceId: string) =>
    saved(project, ({ resources: [row] }) => ({
      resources: [{ ...row, resourceId }, added, { ...added, id: 'again' }],
    }));
  // Work that was done stays with Mason at its cost, with nothing left to do.
  const recorded = { resourceId: 'Mason', actualQty: 20, actualCost: 200, remainingQty: 0, remainingCost: 0 };
  // The stored 45 hours move on, not 60 - 20 = 40. At Crane's price of 50 they cost 2250, at Free
  // nothing.
  const left = { actualQty: 0, actualCost: 0, remainingQty: 45 };
  expect(moved('Crane').assignments).toMatchObject([
    recorded,
    { ...left, resourceId: 'Crane', budgetCost: 2250, remainingCost: 2250 },
  ]);
  expect(moved('Free').assignments).toMatchObject([
    recorded,
    { ...left, resourceId: 'Free', budgetCost: 0, remainingCost: 0 },
    { resourceId: 'Crane', units: 0.5, budgetQty: 60, budgetCost: 3000 },
  ]);
  // Taking the row out of the form does not remove the work recorded on it.
  expect(saved(project, () => ({ resources: [] })).assignments).toMatchObject([recorded]);
});

test('hours of work become no quantity of a material that is chosen in their place', () => {
  const sand = exampleResource('Sand', { type: 'material', unit: 't' });
  const project = { ...detailed, resources: [...detailed.resources, sand, { ...sand, id: 'Gravel' }] };
  const given = (schedule: Schedule, resourceId: string) =>
    saved(schedule, ({ resources: [row] }) => ({ resources: [withRowResource(schedule, row, resourceId)] }));
  const withSand = given(project, 'Sand');
  // The quantity starts at 1 t instead of taking over Mason's hours.
  expect(withSand.assignments[0]).toMatchObject({ resourceId: 'Sand', budgetQty: 1 });
  const ordered = saved(withSand, ({ resources: [row] }) => ({ resources: [{ ...row, units: '80' }] }));
  // From one material to another the 80 stays. Back to Mason it is worked out anew, as 1 unit over
  // 120 hours.
  expect(given(ordered, 'Gravel').assignments[0]).toMatchObject({ resourceId: 'Gravel', budgetQty: 80 });
  expect(given(ordered, 'Mason').assignments[0]).toMatchObject({ resourceId: 'Mason', units: 1, budgetQty: 120 });
});

test('the first field that cannot be taken is told, and nothing is changed', () => {
  const link = { ...newPredecessorRow(), predecessorId: 'id-B' };
  // The first two entries each hold two bad fields and so fix the order of the checks: duration
  // before priority, and priority before the missing constraint date.
  const refused: [sentence: string, fields: Partial<TaskForm>][] = [
    ['"2x" is not a duration. Use e.g. 5d, 2w or 16h.', { duration: '2x', priority: '1001' }],
    ['Priority is a whole number from 0 to 1000.', { priority: '1001', constraintType: 'mandatory-start' }],
    [
      'Enter a date for the constraint.',
      { constraintType: 'mandatory-start', predecessors: [{ ...link, lag: '2ed' }] },
    ],
    ['A task cannot be its own predecessor.', { predecessors: [{ ...link, predecessorId: 'id-A' }] }],
    ['A predecessor is listed twice.', { predecessors: [link, { ...link, id: '2' }, { ...link, id: '3' }] }],
    ['"50%" is not a lag. Use e.g. 2d or -1w.', { predecessors: [{ ...link, lag: '50%' }] }],
    [
      '"half" is not a valid Units value.',
      { resources: [{ ...newResourceRow(), resourceId: 'Crane', units: 'half' }] },
    ],
  ];
  for (const [sentence, fields] of refused) expect(() => saved(detailed, () => fields)).toThrow(sentence);
});
