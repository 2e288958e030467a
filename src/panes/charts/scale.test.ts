import { expect, test } from 'vitest';
import { dayMs } from '../../basics/time';
import { monthLabel, monthTicks, niceAxisMax } from './scale';

test.each([
  [-3, 1],
  [0.25, 0.25],
  [0.3, 0.5],
  [0.8, 1],
  [10, 10],
  [130, 200],
  [240, 250],
  [1001, 2000],
])('an axis for values up to %d ends at %d', (value, end) => {
  expect(niceAxisMax(value)).toBeCloseTo(end, 10);
});

test('months are marked more rarely the longer the time is', () => {
  const from = Date.UTC(2025, 0, 15);
  expect(monthTicks(from, Date.UTC(2025, 3, 10)).map(monthLabel)).toEqual(['Feb 25', 'Mar 25', 'Apr 25']);
  expect(monthTicks(from, from + 200 * dayMs)).toHaveLength(7);
  expect(monthTicks(from, from + 201 * dayMs).map(monthLabel)).toEqual(['Feb 25', 'Apr 25', 'Jun 25', 'Aug 25']);
});
