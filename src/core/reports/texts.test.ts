/*
 * Pins how short number and percent texts round where their form changes.
 */
import { expect, test } from 'vitest';
import { formatCompact, formatPercentShort } from './texts';

// The form is picked before rounding: 999.96 is below 1000, so it reads "1000" and not "1.0k".
test.each([
  [1_234_567, '1.23M'],
  [-12_345, '-12k'],
  [1234, '1.2k'],
  [999.96, '1000'],
  [12.4, '12'],
  [9.5, '9.5'],
  [-0.04, '0.0'],
])('%d is written as %s', (value, text) => {
  expect(formatCompact(value)).toBe(text);
  expect(formatCompact(value, 'h')).toBe(`${text} h`);
});

// Negative shares stay below ten percent, so they keep a decimal.
test.each([
  [0, '0%'],
  [0.095, '9.5%'],
  [0.0999, '10.0%'],
  [0.125, '13%'],
  [-0.25, '-25.0%'],
])('the share %d is written as %s', (fraction, text) => {
  expect(formatPercentShort(fraction)).toBe(text);
});
