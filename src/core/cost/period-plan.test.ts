/*
 * Tests how units planned by period change an assignment. Each case builds a one-activity
 * schedule, passes buckets to setAssignmentBuckets and checks the returned quantities, costs and
 * buckets. Prices come from the existing costs and units, or else from the resource.
 */
import { expect, test } from 'vitest';
import { at, exampleAssignment, exampleProject, exampleResource } from '../schedule/example-project.fixture';
import type { Assignment } from '../schedule/resources';
import { setAssignmentBuckets } from './period-plan';

test('remaining units planned by period set the quantities and costs', () => {
  const assignment = exampleAssignment('A', 'crew', {
    budgetQty: 10,
    actualQty: 4,
    remainingQty: 6,
    budgetCost: 100,
    remainingCost: 60,
  });
  const schedule = exampleProject({ A: {} }, [], { assignments: [assignment] });
  const bucket = (qty: number) => ({ start: 0, finish: 1, qty });
  // The empty bucket is dropped and 5 + 3 = 8 units remain. With the 4 done that budgets 12, at
  // the old 100 / 10 = 10 each.
  const planned = setAssignmentBuckets(schedule, assignment.id, [bucket(5), bucket(0), bucket(3)]);
  expect(planned.assignments[0]).toMatchObject({
    buckets: [bucket(5), bucket(3)],
    remainingQty: 8,
    budgetQty: 12,
    budgetCost: 120,
  });
  expect(setAssignmentBuckets(planned, assignment.id, []).assignments[0]).not.toHaveProperty('buckets');
  // Clearing a plan that is not there must return the same object, not an equal copy.
  expect(setAssignmentBuckets(schedule, assignment.id, [])).toBe(schedule);
});

test.each<[string, Partial<Assignment>, Partial<Assignment>]>([
  ['nothing yet, at the price in force', {}, { remainingCost: 400, budgetCost: 400 }],
  ['a lump sum without a price', { resourceId: 'free', budgetCost: 5000 }, { remainingCost: 0, budgetCost: 5000 }],
])('units are planned by period for %s', (_what, special, costs) => {
  // The dated rate replaces the plain 10, so 20 units cost 400, not 200.
  const rates = [{ from: at('2026-01-01'), pricePerUnit: 20 }];
  const resources = [exampleResource('crew', { pricePerUnit: 10, rates }), exampleResource('free')];
  const assignment = exampleAssignment('A', 'crew', special);
  const schedule = exampleProject({ A: {} }, [], { resources, assignments: [assignment] });
  const { assignments } = setAssignmentBuckets(schedule, assignment.id, [{ start: 0, finish: 1, qty: 20 }]);
  expect(assignments).toMatchObject([{ remainingQty: 20, budgetQty: 20, ...costs }]);
});
