/*
 * Pins the limits at which axis ends, short numbers, percentages and month marks change their
 * form.
 */
import { expect, test } from 'vitest';
import { dayMs } from '../../basics/time';
import { formatCompact, formatPercentShort, monthLabel, monthTicks, niceAxisMax } from './charts';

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
  // For 240 the power is 100, and 2.5 is the first step that holds it.
  expect(niceAxisMax(value)).toBeCloseTo(end, 10);
});

test.each([
  [1_234_567, '1.23M'],
  [-12_345, '-12k'],
  [1234, '1.2k'],
  [999.96, '1000'],
  [12.4, '12'],
  [9.5, '9.5'],
  [-0.04, '0.0'],
])('%d is written as %s', (value, text) => {
  // The unit is chosen before rounding, so 999.96 becomes "1000" and not "1.0k".
  expect(formatCompact(value)).toBe(text);
  expect(formatCompact(value, 'h')).toBe(`${text} h`);
});

test.each([
  [0, '0%'],
  [0.095, '9.5%'],
  [0.0999, '10.0%'],
  [0.125, '13%'],
  [-0.25, '-25.0%'],
])('the share %d is written as %s', (fraction, text) => {
  // Likewise 9.99 percent keeps its decimal and reads "10.0%".
  expect(formatPercentShort(fraction)).toBe(text);
});

test('months are marked more rarely the longer the time is', () => {
  const from = Date.UTC(2025, 0, 15);
  expect(monthTicks(from, Date.UTC(2025, 3, 10)).map(monthLabel)).toEqual(['Feb 25', 'Mar 25', 'Apr 25']);
  // At exactly 200 days each month is still marked; one day more doubles the step.
  expect(monthTicks(from, from + 200 * dayMs)).toHaveLength(7);
  expect(monthTicks(from, from + 201 * dayMs).map(monthLabel)).toEqual(['Feb 25', 'Apr 25', 'Jun 25', 'Aug 25']);
});
