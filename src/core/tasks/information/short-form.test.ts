/*
 * Tests the form below the views by a round trip: a project with one task fills the form, some
 * fields are replaced, and the result is applied against the form as it was filled. Both copies
 * matter, since a field takes effect only where they differ. The cases cover what must stay
 * untouched, the order in which fields take effect, and how a typed duration is read.
 */
import { expect, test } from 'vitest';
import type { Activity } from '../../schedule/activity';
import { at, exampleAssignment, exampleProject, exampleResource } from '../../schedule/example-project.fixture';
import type { Schedule } from '../../schedule/schedule';
import { applyShortForm, type ShortTaskForm, shortFormOf } from './short-form';

/** A week of work for one mason. */
function planned(special: Partial<Activity> = {}): Schedule {
  const task = { start: at('2026-03-09 08:00'), finish: at('2026-03-13 17:00'), ...special };
  return exampleProject({ A: task }, [], {
    resources: [exampleResource('Mason')],
    assignments: [exampleAssignment('A', 'Mason', { units: 1, budgetQty: 40, remainingQty: 40 })],
  });
}

/** What OK makes of a project after some fields in the form of its task were changed. */
function saved(schedule: Schedule, fields: Partial<ShortTaskForm>): Schedule {
  // The filled form serves as the base of the edited one too, so fields that a test leaves out
  // compare as equal and are skipped.
  const filled = shortFormOf(schedule, schedule.activities[0]);
  return applyShortForm(schedule, 'id-A', filled, { ...filled, ...fields });
}

test('what was not touched stays, however little the form says of it', () => {
  const project = planned({
    durationType: 'fixed-duration-units-time',
    originalDurationHours: 1,
    estimated: true,
    percentComplete: 33.4,
  });
  // The form shows 33.4 percent as "33" and dates without their hours, so writing back unchanged
  // fields would lose detail. The very same object must come back.
  expect(saved(project, {})).toBe(project);
  expect(saved(project, { start: null, finish: null })).toBe(project);
  const [renamed] = saved(project, { name: 'Walls' }).activities;
  expect(renamed).toEqual({ ...project.activities[0], name: 'Walls' });
});

test('the other fields follow the new type and mode', () => {
  const longer = { duration: '10d' };
  // Ten days of 8 hours at 1 unit make 80 hours of work. With fixed work the 40 hours stay and
  // spread over those 80, which leaves 0.5 units; this needs the type to be set before the
  // duration.
  expect(saved(planned(), longer).assignments).toMatchObject([{ units: 1, budgetQty: 80 }]);
  const ofFixedWork = saved(planned(), { ...longer, taskType: 'fixed-work' });
  expect(ofFixedWork.assignments).toMatchObject([{ units: 0.5, budgetQty: 40 }]);

  const later = { start: at('2026-03-16') };
  const constraint = { type: 'start-on-or-after', date: at('2026-03-16 08:00') };
  expect(saved(planned(), later).activities).toMatchObject([{ constraint }]);
  // The mode must be applied before the start, or the new date would be typed into a task that is
  // still manual and leave no constraint.
  expect(saved(planned({ taskMode: 'manual' }), { ...later, mode: 'auto' }).activities).toMatchObject([{ constraint }]);
  expect(saved(planned(), { ...later, mode: 'manual' }).activities).toMatchObject([{ constraint: null }]);
});

test('a duration is read as in the sheet', () => {
  const isEstimate = planned({ estimated: true });
  expect(shortFormOf(isEstimate, isEstimate.activities[0]).duration).toBe('5 days?');
  expect(saved(isEstimate, { duration: '5 days' }).activities).toMatchObject([{ estimated: false }]);
  // A duration of zero turns the task into a milestone, and 3 days of 8 hours turn it back into a
  // task of 24 hours.
  const milestone = saved(planned(), { duration: '0' });
  expect(shortFormOf(milestone, milestone.activities[0]).duration).toBe('0 days');
  expect(saved(milestone, { duration: '3d' }).activities).toMatchObject([{ type: 'task', originalDurationHours: 24 }]);
});
