/*
 * Checks how the work of assignments reacts when the duration of their activity changes, by
 * comparing a project with a copy that lasts longer or shorter. Whether work follows depends on
 * the duration type, on whether the activity has begun, and on whether the edit replaced the
 * assignment itself. The copies therefore share their assignment objects with the project before,
 * unless a case is about changed ones.
 */
import { expect, test } from 'vitest';
import type { Activity } from '../schedule/activity';
import { exampleAssignment, exampleProject, exampleResource } from '../schedule/example-project.fixture';
import type { Schedule } from '../schedule/schedule';
import { mapActivities } from './change-activities';
import { withWorkOverDuration } from './work-over-duration';

const lasting = (project: Schedule, hours: number) =>
  mapActivities(project, (one) => ({ ...one, originalDurationHours: hours, remainingDurationHours: hours }));

function project(activity: Partial<Activity>): Schedule {
  // 48 units at 45.5 cost 2184, and over 48 hours they make one unit per hour. All three
  // assignments start alike, so that only their kind can tell them apart.
  const work = { budgetQty: 48, remainingQty: 48, budgetCost: 2184, remainingCost: 2184 };
  return exampleProject({ A: { hours: 48, ...activity } }, [], {
    resources: [
      exampleResource('mason', { pricePerUnit: 45.5 }),
      exampleResource('sand', { type: 'material', pricePerUnit: 45.5 }),
    ],
    roles: [{ id: 'fitter', code: '', name: '', pricePerUnit: 45.5 }],
    assignments: [
      exampleAssignment('A', 'mason', work),
      exampleAssignment('A', 'sand', work),
      exampleAssignment('A', '', { ...work, roleId: 'fitter' }),
    ],
  });
}

// Sand is a material and stays at 48 in each case. Labour and the role go from 48 to 96 only where
// units per time are kept.
test.each<[string, Partial<Activity>, number[]]>([
  ['the units per time of a fixed duration', { durationType: 'fixed-duration-units-time' }, [96, 48, 96]],
  ['those of work at fixed units per time', { durationType: 'fixed-units-time' }, [96, 48, 96]],
  ['the units', { durationType: 'fixed-units' }, [48, 48, 48]],
  ['the units of a fixed duration', { durationType: 'fixed-duration-units' }, [48, 48, 48]],
  ['those of work without a type', {}, [96, 48, 96]],
  [
    'the units once work has begun',
    { durationType: 'fixed-units-time', status: 'in-progress', remainingDurationHours: 40 },
    [48, 48, 48],
  ],
])('twice the duration keeps %s', (_what, activity, units) => {
  const before = project(activity);
  const { assignments } = withWorkOverDuration(before, lasting(before, 96));
  expect(assignments.map(({ budgetQty }) => budgetQty)).toEqual(units);
  expect(assignments.map(({ remainingCost }) => remainingCost)).toEqual(units.map((own) => own * 45.5));
});

test('a duration that is typed key by key, through none, changes the work by the last of it only', () => {
  const begun = project({ durationType: 'fixed-units-time' });
  // At no hours the work is 0, and the share of 48 / 48 = 1 is kept in the units, or the next key
  // would have nothing to start from.
  const none = withWorkOverDuration(begun, lasting(begun, 0));
  expect(none.assignments[0]).toMatchObject({ budgetQty: 0, units: 1 });
  // Given the project from before the first key, 48 hours are measured against the original 48,
  // and the assignments come back without the units noted in between.
  expect(withWorkOverDuration(none, lasting(none, 48), begun).assignments).toEqual(begun.assignments);
  expect(withWorkOverDuration(none, lasting(none, 96)).assignments[0].budgetQty).toBe(96);
});

test('work that the same edit tells holds', () => {
  const before = project({ durationType: 'fixed-units-time' });
  const told = before.assignments.map((one) => ({ ...one, budgetQty: 60, remainingQty: 60 }));
  // The told assignments are other objects than before, which marks them as edited, so 60 is not
  // doubled.
  expect(withWorkOverDuration(before, { ...lasting(before, 96), assignments: told }).assignments).toEqual(told);
});

test('as many people and machines in other time cost no more by being used', () => {
  const before = project({ durationType: 'fixed-units-time' });
  const resources = before.resources.map((one) => ({ ...one, pricePerUnit: 0, costPerUse: 100 }));
  const assignments = before.assignments.map((one) => ({ ...one, budgetCost: 100, remainingCost: 100 }));
  const shorter = lasting({ ...before, resources, assignments }, 24);
  const [mason] = withWorkOverDuration({ ...before, assignments }, shorter).assignments;
  // Half the hours halve the work to 24, but the charge of 100 per use falls due once and is not
  // scaled to 50.
  expect(mason).toEqual({ ...assignments[0], budgetQty: 24, remainingQty: 24 });
});
