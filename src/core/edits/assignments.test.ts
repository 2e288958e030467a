/*
 * Checks how cost and hours move when an assignment changes hands or is dropped. Each test builds
 * a small project, runs the edits on it and compares the assignments that come back. The edits
 * return a new schedule, so later steps must use the returned schedule and its records, while the
 * first one stays available for comparison.
 */
import { expect, test } from 'vitest';
import { sum } from '../../basics/numbers';
import { exampleAssignment, exampleProject, exampleResource } from '../schedule/example-project.fixture';
import type { Assignment, Resource } from '../schedule/resources';
import type { Schedule } from '../schedule/schedule';
import { assignResource } from './assigning';
import { reassignResource, removeAssignment } from './assignments';

test('work is charged at the price of the resource that takes it over; a lump sum stays', () => {
  const quantities = { budgetQty: 0, actualQty: 0, remainingQty: 0 };
  const costs = { budgetCost: 50_000, actualCost: 0, remainingCost: 50_000 };
  const lump: Assignment = {
    id: 'lump',
    activityId: 'id-A',
    resourceId: '',
    roleId: 'welder',
    ...quantities,
    ...costs,
  };
  const work = { ...lump, id: 'work', budgetQty: 4 };
  const crew: Resource = { id: 'r', code: 'R', name: '', type: 'labor', unit: 'h', pricePerUnit: 10 };
  const schedule = exampleProject({ A: {} }, [], { resources: [crew], assignments: [lump, work] });
  // With all quantities at zero there is nothing to price, so the 50,000 stays and only the
  // resource changes.
  expect(reassignResource(schedule, 'lump', 'r').assignments).toEqual([{ ...lump, resourceId: 'r' }, work]);
  // Four units at the crew's price of 10 make 40. No units remain, so the remaining 50,000 drops
  // to 0.
  expect(reassignResource(schedule, 'work', 'r').assignments[1]).toMatchObject({ budgetCost: 40, remainingCost: 0 });
  // An unknown resource gives back the very same schedule object, hence toBe.
  expect(reassignResource(schedule, 'work', 'gone')).toBe(schedule);
  // Files charge a role that waits for somebody at its own price.
  const role = { id: 'welder', code: '', name: '', pricePerUnit: 7 };
  const waiting = { ...schedule, roles: [role], assignments: [{ ...work, rateSource: 'role' as const }] };
  // The taker's price replaces the role's: 4 × 10 = 40, not 4 × 7 = 28.
  expect(reassignResource(waiting, 'work', 'r').assignments[0]).toMatchObject({ budgetCost: 40 });
});

test('whoever is removed from an activity keeps the hours that he has recorded there, until he is removed again', () => {
  const schedule = exampleProject({ A: { status: 'in-progress' } }, [], {
    assignments: [
      exampleAssignment('A', 'Ann', { budgetQty: 40, actualQty: 30, remainingQty: 10, actualCost: 300 }),
      exampleAssignment('A', 'Ben', { budgetQty: 40, remainingQty: 40 }),
    ],
  });
  const [ann, ben] = schedule.assignments;
  const left = removeAssignment(removeAssignment(schedule, ben), ann);
  // Ben has recorded nothing and disappears entirely; Ann's 30 hours and their cost stay, with
  // nothing remaining.
  expect(left.assignments).toMatchObject([{ id: ann.id, actualQty: 30, remainingQty: 0, actualCost: 300 }]);
  // This needs the record from the new schedule, because whether somebody has already left is read
  // from the assignment passed in.
  expect(removeAssignment(left, left.assignments[0]).assignments).toEqual([]);
});

test('the budget of work that has begun outlasts a change of crew, and whoever comes back has his price', () => {
  const [ann, ben] = ['Ann', 'Ben'].map((id) => exampleResource(id, { pricePerUnit: 50, prices: [50, 0] }));
  const units = { budgetQty: 100, actualQty: 80, remainingQty: 60 };
  // The remaining cost is 60 × 75, Ann's second price, while budget and actual cost are at 50.
  const begun = exampleAssignment('A', 'Ann', {
    ...units,
    ...{ budgetCost: 5000, actualCost: 4000, remainingCost: 4500 },
    rateType: 2,
  });
  const schedule = exampleProject({ A: { status: 'in-progress', hours: 100, remainingDurationHours: 60 } }, [], {
    resources: [{ ...ann, prices: [50, 75] }, ben],
    assignments: [begun],
  });
  // Totals over all assignments, so that it doesn't matter how the budget is divided among them.
  const budgets = ({ assignments }: Schedule) =>
    (['budgetQty', 'budgetCost', 'remainingCost'] as const).map((part) => sum(assignments.map((one) => one[part])));

  const handed = reassignResource(schedule, begun.id, 'Ben');
  // Ben's second price is 0, yet the remaining 60 units cost 60 × 50 = 3000.
  expect(budgets(handed)).toEqual([100, 5000, 3000]);
  const { id } = handed.assignments.find(({ resourceId }) => resourceId === 'Ben')!;
  expect(budgets(reassignResource(handed, id, 'Ann'))).toEqual(budgets(schedule));
  const left = removeAssignment(schedule, begun);
  // Assigning Ann anew after her removal must also restore the 4500 at her price of 75.
  expect(budgets(assignResource(left, ['id-A'], schedule.resources[0]).schedule)).toEqual(budgets(schedule));
});
