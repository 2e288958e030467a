/*
 * Checks what happens when work is handed to another resource: an assignment is split into what
 * was done and what is left, while a task without one gets a new assignment for its full hours.
 * The tests share one project, which works because each call returns its result and leaves its
 * input as it was.
 */
import { expect, test } from 'vitest';
import { exampleAssignment, exampleProject, exampleResource } from '../../schedule/example-project.fixture';
import { handWorkTo } from './handed-work';

const work = exampleAssignment('A', 'Mason', {
  units: 0.5,
  budgetQty: 20,
  actualQty: 5,
  remainingQty: 15,
  budgetCost: 400,
  actualCost: 100,
  remainingCost: 300,
});
const project = exampleProject({ A: {}, B: {}, Handover: { type: 'milestone' } }, [], {
  resources: [exampleResource('Mason', { pricePerUnit: 20 }), exampleResource('Crane', { pricePerUnit: 50 })],
  assignments: [work],
});
const held = (code: string, assignmentId: string | null = null) => ({ taskId: `id-${code}`, assignmentId });

test('what is left goes into other hands at their price, and what was done stays as it was paid', () => {
  // The 15 hours left move at 50 instead of 20 an hour, so they cost 750. The half share goes
  // along, and the mason keeps his 5 hours for 100.
  expect(handWorkTo(project, held('A', work.id), 'Crane').assignments).toMatchObject([
    { ...work, budgetQty: 5, remainingQty: 0, budgetCost: 100, remainingCost: 0 },
    { resourceId: 'Crane', units: 0.5, budgetQty: 15, actualQty: 0, remainingQty: 15, budgetCost: 750, actualCost: 0 },
  ]);
});

test('a task without anybody is given for all of its hours', () => {
  const [, assigned] = handWorkTo(project, held('B'), 'Crane').assignments;
  const amounts = { units: 1, budgetQty: 40, actualQty: 0, remainingQty: 40 };
  const costs = { budgetCost: 2000, actualCost: 0, remainingCost: 2000 };
  // The id is copied from the result because it is made during the call; everything else must
  // match exactly, without extra fields.
  expect(assigned).toEqual({ id: assigned.id, activityId: 'id-B', resourceId: 'Crane', ...amounts, ...costs });
  expect(handWorkTo(project, held('Handover'), 'Crane').assignments[1]).toMatchObject({ budgetQty: 0, budgetCost: 0 });
});

test('nothing changes for who has the work already, and for records that are gone', () => {
  // Identity shows that no new schedule is made.
  expect(handWorkTo(project, held('A', work.id), 'Mason')).toBe(project);
  expect(handWorkTo(project, held('A', 'gone'), 'Crane')).toBe(project);
  expect(handWorkTo(project, held('Gone'), 'Crane')).toBe(project);
  expect(handWorkTo(project, held('B'), 'gone')).toBe(project);
});
