/*
 * Tests how withPacedDurations turns changed remaining units into a new duration. One helper
 * builds a project with two assignments, changes the longer one and returns the durations, so that
 * each expectation is a single line. The resources and the activity have different calendars, so
 * hours of work and hours of duration differ.
 */
import { expect, test } from 'vitest';
import { standardCalendar, type WorkCalendar } from '../calendar/calendar';
import type { Activity } from '../schedule/activity';
import { at, exampleAssignment, exampleProject, exampleResource } from '../schedule/example-project.fixture';
import { withPacedDurations } from './paced-durations';

const pace = { remainingPerHour: 1, pacedDurationHours: 47 };

/** Monday to Friday, 08:00 to 18:00. */
const longDays: WorkCalendar = {
  ...standardCalendar('long'),
  week: standardCalendar().week.map((spans) => (spans.length > 0 ? [[8, 18]] : [])),
};

/** The duration of an activity of 47 hours after the longer of its two assignments was given other units. */
function after(remainingQty: number, edit: Partial<Activity> = {}, special: Partial<Activity> = {}, isMoved = false) {
  // Monday to Friday: four days of 10 hours and 7 more make the 47.
  const [start, finish] = [at('2026-03-09 08:00'), at('2026-03-13 15:00')];
  const usual = { type: 'resource-dependent', calendarId: 'long', hours: 47, start, finish } as const;
  const before = exampleProject({ A: { ...usual, ...special } }, [], {
    calendars: [standardCalendar(), longDays],
    resources: ['crew', 'crane'].map((id) => exampleResource(id, { calendarId: 'std' })),
    assignments: [
      exampleAssignment('A', 'crane', { remainingQty: 20, ...pace }),
      exampleAssignment('A', 'crew', { remainingQty: 40, ...pace }),
    ],
  });
  const [crane, crew] = before.assignments;
  const activities = [{ ...before.activities[0], ...edit }];
  // Only this assignment becomes a new object; crane stays the very same and is passed over as
  // unchanged.
  const changed = { ...crew, remainingQty };
  const assignments = isMoved ? [changed, crane] : [crane, changed];
  const result = withPacedDurations(before, { ...before, activities, assignments });
  const { originalDurationHours, remainingDurationHours } = result.activities[0];
  // Original duration, remaining duration, then the paced duration of each assignment in list
  // order.
  return [originalDurationHours, remainingDurationHours, ...result.assignments.map((one) => one.pacedDurationHours)];
}

test('other units on a resource-dependent activity give it another duration, as far as they set its dates', () => {
  // Ten resource days end on the second Friday at 17:00, which is 9 × 10 + 9 = 99 hours on the
  // activity's calendar.
  expect(after(80)).toEqual([99, 99, 99, 99]);
  // Now crane's 20 hours are the longer: they end on Wednesday at noon, after 10 + 10 + 4 hours.
  expect(after(10)).toEqual([24, 24, 24, 24]);
  expect(after(80, {}, {}, true)).toEqual([99, 99, 99, 99]);
  // Once work has begun, only the remaining duration follows.
  expect(after(80, {}, { status: 'in-progress' })).toEqual([47, 99, 99, 99]);
  expect(after(80, { remainingDurationHours: 50 })).toEqual([47, 50, 47, 47]);
  // The remaining 30 hours no longer match the 47 kept with the pace, so the units do not set the
  // duration.
  expect(after(80, {}, { remainingDurationHours: 30 })).toEqual([47, 30, 47, 47]);
  expect(after(80, {}, { type: 'task' })).toEqual([47, 47, 47, 47]);
});
