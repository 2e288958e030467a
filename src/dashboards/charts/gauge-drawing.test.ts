/*
 * Checks how limits become bands along the dial, and where shares of the dial lie, from 0 at the
 * left to 1 at the right.
 */
import { expect, test } from 'vitest';
import { dialBands, dialShare, dialSpot } from './gauge-drawing';

test('the bands tell where a figure is good, whether more or less of it is better', () => {
  const bands = (min: number, max: number, good?: number, bad?: number) =>
    dialBands({ min, max }, { good, bad }).map(({ tone, from, to }) => `${tone} ${from.toFixed(1)} ${to.toFixed(1)}`);
  // On a dial from 0.5 to 1.5, the limit 0.9 lies at 0.4 and the limit 1 at 0.5.
  expect(bands(0.5, 1.5, 1, 0.9)).toEqual(['critical 0.0 0.4', 'warning 0.4 0.5', 'good 0.5 1.0']);
  expect(bands(0, 20, 5, 10)).toEqual(['good 0.0 0.3', 'warning 0.3 0.5', 'critical 0.5 1.0']);
  // Equal limits count as more being better, and bands without width are left out.
  expect(bands(0, 1, 0, 0)).toEqual(['good 0.0 1.0']);
  expect(bands(0, 1, 1)).toEqual([]);
});

test('a value beyond the dial stays at its end', () => {
  const range = { min: 0.5, max: 1.5 };
  expect([0.2, 1, 1.8].map((value) => dialShare(value, range))).toEqual([0, 0.5, 1]);
  // A range without width must not divide by zero.
  expect(dialShare(3, { min: 3, max: 3 })).toBe(0);
  const top = dialSpot(0.5, 80);
  expect(dialSpot(0, 80).x).toBeCloseTo(top.x - 80);
  expect(dialSpot(1, 80).y).toBeCloseTo(top.y + 80);
});
