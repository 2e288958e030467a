/*
 * Checks the rounding and limits of start hours, the naming of new shifts, and what deleting a
 * shift leaves on its resources.
 */
import { expect, test } from 'vitest';
import { exampleProject } from '../schedule/example-project.fixture';
import type { Resource, WorkShift } from '../schedule/resources';
import { deleteShift, newShift, startHour, withNextPeriod } from './shifts';

test('periods start at a whole hour of the day, the next one four hours after the last entered', () => {
  // Rounding comes before the limits: 6.5 becomes 7, while -2 and 99 end at 0 and 23.
  expect([-2, 6.5, 99].map(startHour)).toEqual([0, 7, 23]);
  const starts = (...hours: number[]) =>
    withNextPeriod(hours.map((start) => ({ start, maxUnits: 2 }))).map(({ start }) => start);
  // Entry order counts, not the latest hour: 7 + 4 gives 11, though 19 is there.
  expect(starts(19, 7)).toEqual([19, 7, 11]);
  expect(starts(21)).toEqual([21, 23]);
});

test('a new shift has a name of its own, and a deleted one leaves its resources without', () => {
  const first = newShift();
  const second: WorkShift = { ...newShift([first]), id: 'second' };
  // The third starts from 2, one shift plus one, finds that taken and moves on.
  expect([first.name, second.name, newShift([second]).name]).toEqual(['Shift 1', 'Shift 2', 'Shift 3']);
  const resources = [{ id: 'a', shiftId: 'second' } as Resource, { id: 'b', shiftId: first.id } as Resource];
  const left = deleteShift(exampleProject({}, [], { shifts: [first, second], resources }), 'second');
  expect([left.shifts, left.resources.map(({ shiftId }) => shiftId)]).toEqual([[first], [null, first.id]]);
});
