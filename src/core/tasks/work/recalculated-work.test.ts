/*
 * Checks both directions between the duration of a task and the work of its resources: first the
 * work or units are recalculated from a new duration, then the duration from the work. The cases
 * start from a task that already has its new 80 hours, so the earlier 40 have to be passed along
 * separately. A material is assigned beside the mason to show that it takes no part in either.
 */
import { expect, it } from 'vitest';
import type { Activity } from '../../schedule/activity';
import { at, exampleAssignment, exampleProject, exampleResource } from '../../schedule/example-project.fixture';
import type { Assignment } from '../../schedule/resources';
import { durationFromWork, recalculateAssignmentWork } from './recalculated-work';

const resources = [
  exampleResource('mason', { pricePerUnit: 10 }),
  exampleResource('sand', { type: 'material', pricePerUnit: 5 }),
];

/** A task whose duration has just become 80 hours, with a mason who had 40 to do. */
function lengthened(task: Partial<Activity>, amounts: Partial<Assignment> = {}) {
  // The amounts of a case come last and override these. Without units in them, the mason's units
  // have to be told from 40 hours of work over the previous duration.
  const mason = exampleAssignment('A', 'mason', { budgetQty: 40, remainingQty: 40, ...amounts });
  const sand = exampleAssignment('A', 'sand', { budgetQty: 3, units: 3 });
  const special = { hours: 80, start: at('2026-03-09 08:00'), ...task };
  return exampleProject({ A: special }, [], { resources, assignments: [mason, sand] });
}

// With 1 unit, 80 hours make 80 of work, at 10 each 800. Of these 80, 30 done leave 50, which cost
// 500. A crew of 120 hours over 40 counts as 3, so it gets 240. Half a unit could do 20 in 40
// hours but had 10; over 80 hours it could do 40 and gets 20. Fixed work of 40 over 80 hours gives
// 0.5 units.
it.each<[string, Partial<Activity>, Partial<Assignment>, Partial<Assignment>]>([
  ['the work follows the units', {}, { units: 1 }, { budgetQty: 80, budgetCost: 800, units: 1 }],
  ['the units follow fixed work', { durationType: 'fixed-units' }, {}, { budgetQty: 40, units: 0.5 }],
  [
    'what is done stays done',
    {},
    { actualQty: 30, actualCost: 350 },
    { remainingQty: 50, remainingCost: 500, actualCost: 350 },
  ],
  ['a crew without units stays as large', {}, { budgetQty: 120 }, { budgetQty: 240 }],
  [
    'work for a part of the time stays as large a part',
    {},
    { units: 0.5, budgetQty: 10 },
    { budgetQty: 20, units: 0.5 },
  ],
  ['complete work stays', { status: 'complete' }, {}, { budgetQty: 40 }],
])('after a new duration, %s', (_, task, before, after) => {
  const { assignments } = recalculateAssignmentWork(lengthened(task, before), 'id-A', 40);
  expect(assignments[0]).toMatchObject(after);
  expect(assignments[1]).toMatchObject({ budgetQty: 3, units: 3 });
});

// The period holds 40, which no longer adds up to the 80 that the mason gets, so the property has
// to be gone altogether.
it('forgets a plan by period of work that is no longer the same', () => {
  const buckets = [{ start: 0, finish: 1, qty: 40 }];
  const [mason] = recalculateAssignmentWork(lengthened({}, { buckets }), 'id-A', 40).assignments;
  expect(mason).not.toHaveProperty('buckets');
});

// Before the start the whole budget of 40 counts, although 20 is entered as remaining. Under way,
// 80 less 40 remaining hours are done; the 20 left at 1 unit make 60 in all. Twenty hours from the
// 9th at 08:00 take two days of eight hours and four hours of the third.
it.each<[string, Partial<Activity>, number, number, string]>([
  ['not started', {}, 40, 40, '2026-03-13 17:00'],
  // Half of the task was done, and what its mason still has to do takes half as long as the other half.
  [
    'under way',
    { status: 'in-progress', actualStart: at('2026-03-02 08:00'), remainingDurationHours: 40 },
    60,
    20,
    '2026-03-11 12:00',
  ],
])('a task that is %s lasts as long as its work', (_, task, hours, remaining, finish) => {
  const before = lengthened(task, { units: 1, remainingQty: 20 });
  const [activity] = durationFromWork(before, before.activities[0], before.assignments).activities;
  expect(activity).toMatchObject({
    originalDurationHours: hours,
    remainingDurationHours: remaining,
    finish: at(finish),
  });
});

// The very same schedule must come back, not an equal copy.
it.each([{ status: 'complete' as const }, { type: 'milestone' as const }])('leaves the duration of %o', (task) => {
  const before = lengthened(task, { units: 1 });
  expect(durationFromWork(before, before.activities[0], before.assignments)).toBe(before);
});
