import { expect, test } from 'vitest';
import type { Activity } from '../schedule/activity';
import { exampleAssignment, exampleProject, exampleResource } from '../schedule/example-project.fixture';
import { withPacedDurations } from './paced-durations';

const pace = { remainingPerHour: 1, pacedDurationHours: 47 };

/** The duration of an activity of 47 hours after the longer of its two assignments was given other units. */
function after(remainingQty: number, edit: Partial<Activity> = {}, special: Partial<Activity> = {}) {
  const before = exampleProject({ A: { type: 'resource-dependent', hours: 47, ...special } }, [], {
    resources: ['crew', 'crane'].map((id) => exampleResource(id, { calendarId: 'std' })),
    assignments: [
      exampleAssignment('A', 'crane', { remainingQty: 20, ...pace }),
      exampleAssignment('A', 'crew', { remainingQty: 40, ...pace }),
    ],
  });
  const [crane, crew] = before.assignments;
  const activities = [{ ...before.activities[0], ...edit }];
  const result = withPacedDurations(before, { ...before, activities, assignments: [crane, { ...crew, remainingQty }] });
  const { originalDurationHours, remainingDurationHours } = result.activities[0];
  return [originalDurationHours, remainingDurationHours, ...result.assignments.map((one) => one.pacedDurationHours)];
}

test('other units on a resource-dependent activity give it another duration, as far as they set its dates', () => {
  expect(after(80)).toEqual([94, 94, 94, 94]);
  expect(after(10)).toEqual([23.5, 23.5, 23.5, 23.5]);
  expect(after(80, {}, { status: 'in-progress' })).toEqual([47, 94, 94, 94]);
  expect(after(80, { remainingDurationHours: 50 })).toEqual([47, 50, 47, 47]);
  expect(after(80, {}, { remainingDurationHours: 30 })).toEqual([47, 30, 47, 47]);
  expect(after(80, {}, { type: 'task' })).toEqual([47, 47, 47, 47]);
});
