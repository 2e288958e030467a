/*
 * Pins down how axis ends, grid lines and month ticks are rounded to values that read well, using
 * tables of cases and ranges just at and past a limit.
 */
import { expect, test } from 'vitest';
import { dayMs } from '../../basics/time';
import { gridValues, monthLabel, monthTicks, niceAxisMax } from './scale';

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

test.each([
  [200, undefined, [0, 50, 100, 150, 200]],
  [500, undefined, [0, 100, 200, 300, 400, 500]],
  [0.1, 2, [0, 0.05, 0.1]],
  [0.25, 2, [0, 0.05, 0.1, 0.15, 0.2, 0.25]],
])('the lines behind a plot up to %d in %s parts have short names', (max, parts, values) => {
  // The parts are only a wish: 0.25 in 2 gets five steps of 0.05.
  expect(gridValues(max, parts)).toEqual(values.map((value) => expect.closeTo(value)));
});

test('months are marked more rarely the longer the time is', () => {
  const from = Date.UTC(2025, 0, 15);
  expect(monthTicks(from, Date.UTC(2025, 3, 10)).map(monthLabel)).toEqual(['Feb 25', 'Mar 25', 'Apr 25']);
  expect(monthTicks(from, from + 200 * dayMs)).toHaveLength(7);
  // One day more than 200 switches from every month to every second one, so seven ticks become
  // four.
  expect(monthTicks(from, from + 201 * dayMs).map(monthLabel)).toEqual(['Feb 25', 'Apr 25', 'Jun 25', 'Aug 25']);
});
