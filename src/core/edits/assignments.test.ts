import { expect, test } from 'vitest';
import { exampleAssignment, exampleProject } from '../schedule/example-project.fixture';
import type { Assignment, Resource } from '../schedule/resources';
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
  expect(reassignResource(schedule, 'lump', 'r').assignments).toEqual([{ ...lump, resourceId: 'r' }, work]);
  expect(reassignResource(schedule, 'work', 'r').assignments[1]).toMatchObject({ budgetCost: 40, remainingCost: 0 });
  expect(reassignResource(schedule, 'work', 'gone')).toBe(schedule);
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
  expect(left.assignments).toMatchObject([{ id: ann.id, actualQty: 30, remainingQty: 0, actualCost: 300 }]);
  expect(removeAssignment(left, left.assignments[0]).assignments).toEqual([]);
});
