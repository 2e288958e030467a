/*
 * Checks that taking progress back makes activities and their assignments look as if no work had
 * been done. One test goes through a whole schedule; the other looks at a single assignment and at
 * what becomes of its plan by period.
 */
import { expect, test } from 'vitest';
import { exampleAssignment, exampleProject } from '../schedule/example-project.fixture';
import { removeProgress, withoutActuals } from './removed-progress';

test('of activities that are taken back, all is still to be done, by those who are on them now', () => {
  const underWay = { status: 'in-progress', percentComplete: 50, remainingDurationHours: 20 } as const;
  const assignments = [
    exampleAssignment('A', 'painter', { budgetQty: 40, actualQty: 10, remainingQty: 30 }),
    exampleAssignment('A', 'roofer', { budgetQty: 20, actualQty: 20, takenOff: true }),
  ];
  const project = exampleProject({ A: underWay, B: {}, C: underWay }, [], { assignments });
  const { schedule, changed } = removeProgress(project, ['id-A', 'id-B']);
  // B was selected too but has no progress, so only A counts; C has progress but was not selected
  // and keeps its 20 hours.
  expect(changed).toBe(1);
  expect(schedule.activities.map(({ remainingDurationHours }) => remainingDurationHours)).toEqual([40, 40, 20]);
  // The roofer was taken off and goes entirely, while the painter's 10 hours done return to what
  // remains.
  expect(schedule.assignments).toMatchObject([{ resourceId: 'painter', actualQty: 0, remainingQty: 40 }]);
});

test('work that is taken back remains to be done, and is no longer planned by period', () => {
  const [A] = exampleProject({ A: {} }).activities;
  const names = { id: 'w', activityId: 'id-A', resourceId: 'r' };
  const planned = { ...names, budgetQty: 80, budgetCost: 800, actualQty: 0, actualCost: 0 };
  const buckets = [{ start: 0, finish: 1, qty: 50 }];
  const begun = { ...planned, actualQty: 30, actualCost: 300, remainingQty: 50, remainingCost: 500, buckets };
  const fresh = { ...planned, remainingQty: 80, remainingCost: 800 };
  // The buckets spread 50 hours and cannot stand for 80, so they go. toStrictEqual would also
  // notice a key left behind as undefined.
  expect(withoutActuals(A, begun)).toStrictEqual(fresh);
  const whole = { ...fresh, buckets: [{ start: 0, finish: 1, qty: 80 }] };
  // Only a cost was recorded and the full 80 hours still remain, so the buckets hold.
  expect(withoutActuals(A, { ...whole, actualCost: 5 })).toEqual(whole);
});
