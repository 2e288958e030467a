/*
 * Checks the ring's path strings letter by letter, and the cases in which slices drop out or close
 * to a whole ring.
 */
import { expect, test } from 'vitest';
import { drawRing, sliceShare } from './donut-drawing';

const slices = (...values: number[]) => values.map((value, id) => ({ id: `${id}`, label: '', color: '', value }));

test('slices share the turn from the top, clockwise', () => {
  // The slice of 0 gets no path, so `others` is empty; 3 of 4 is 270 degrees, which sets the
  // large-arc flag to 1.
  const [large, small, ...others] = drawRing(slices(3, 0, 1));
  expect(others).toEqual([]);
  // From just after the top, the long way round, to just before nine o'clock.
  expect(large.path).toMatch(/^M61\.04,8\.01A52,52 0 1 1 8\.01,61\.04L/);
  expect(small.path).toMatch(/^M8\.01,58\.96A52,52 0 0 1 58\.96,8\.01L/);
  expect(sliceShare(large.slice, slices(3, 0, 1))).toBe('75%');
});

test('a slice that is all is a whole ring; none draw nothing', () => {
  expect(drawRing(slices(0, 7)).map(({ path }) => path.match(/M/g)?.length)).toEqual([2]);
  expect(drawRing(slices(0, 0))).toEqual([]);
});
