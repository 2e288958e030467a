import { expect, test } from 'vitest';
import { exampleProject } from '../schedule/example-project.fixture';
import type { Resource, Role } from '../schedule/resources';
import { assignActivityCode, assignResource, assignRole } from './assigning';
import { codeType, codeTypeTexts } from './code-types.fixture';

test('a resource is assigned once to each activity, at its plain price', () => {
  const crew: Resource = { id: 'crew', code: 'CREW', name: '', type: 'labor', unit: 'h', pricePerUnit: 10 };
  const steel: Resource = { ...crew, id: 'steel', type: 'material', rates: [{ from: 0, pricePerUnit: 99 }] };
  const schedule = exampleProject({ A: { hours: 40 }, B: { originalDurationHours: null } }, [], {
    resources: [crew, steel],
  });
  const ids = ['id-A', 'id-B', 'gone'];
  const first = assignResource(schedule, ids.slice(0, 1), crew);
  const second = assignResource(assignResource(first.schedule, ids, steel).schedule, ids, crew);
  expect([first.added, second.added]).toEqual([1, 1]);
  const figures = second.schedule.assignments.map((one) => [one.activityId, one.budgetQty, one.remainingCost]);
  expect(figures).toEqual([
    ['id-A', 40, 400],
    ['id-A', 1, 10],
    ['id-B', 1, 10],
    ['id-B', 0, 0],
  ]);
  expect(assignResource(second.schedule, ids, crew).schedule).toBe(second.schedule);
});

test('a role is planned for the whole duration, except where it is waiting already', () => {
  const fitter: Role = { id: 'fitter', code: 'FITTER', name: '', pricePerUnit: 50 };
  const schedule = exampleProject({ A: { hours: 40 }, B: {}, M: { originalDurationHours: null } });
  const first = assignRole(schedule, ['id-A', 'id-M'], fitter);
  expect(first.added).toBe(2);
  expect(first.schedule.assignments).toMatchObject([
    { activityId: 'id-A', resourceId: '', roleId: 'fitter', budgetQty: 40, remainingQty: 40, budgetCost: 2000 },
    { activityId: 'id-M', budgetQty: 0, remainingCost: 0 },
  ]);
  const staffed = first.schedule.assignments.map((one) => ({ ...one, resourceId: 'ann' }));
  expect(assignRole({ ...first.schedule, assignments: staffed }, ['id-A'], fitter).added).toBe(1);
  expect(assignRole(first.schedule, ['id-A'], fitter)).toEqual({ schedule: first.schedule, added: 0 });
});

test('a code is given to activities, and a shared type comes with it', () => {
  const schedule = exampleProject({ A: { codes: { Area: 'A1' } }, B: {} });
  const offered = ['Area@global: A1 A2', 'Crew: C1'].map(codeType);
  const ids = ['id-A', 'id-B'];
  const coded = assignActivityCode(schedule, ids, 'Area', 'A2', offered);
  expect(coded.activities.map(({ codes }) => codes)).toEqual([{ Area: 'A2' }, { Area: 'A2' }]);
  expect(codeTypeTexts(coded.codeTypes!)).toEqual(['Area@global: A1 A2']);
  expect(assignActivityCode(coded, ids, 'Area', 'A2', offered)).toBe(coded);
  expect(assignActivityCode(schedule, ids, 'Crew', 'C2', offered)).not.toHaveProperty('codeTypes');
  expect(assignActivityCode(coded, ids, 'Area', '', offered).activities.map(({ codes }) => codes)).toEqual([{}, {}]);
});
