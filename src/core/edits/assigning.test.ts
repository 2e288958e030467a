import { expect, test } from 'vitest';
import { exampleProject } from '../schedule/example-project.fixture';
import type { Resource } from '../schedule/resources';
import { assignActivityCode, assignResource } from './assigning';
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
