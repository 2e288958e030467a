/*
 * Checks the figures behind three risk calculators by calling work directly, without rendering.
 * openingValues supplies the controls as they first stand, and a case overrides just what it is
 * about, so a change to the opening values can break these expectations too.
 */
import { expect, test } from 'vitest';
import { openingValues } from '../kit/calculator';
import { crash } from './crash';
import { dcma } from './dcma';
import { pert } from './pert';

// The second case sits on the limits and the third steps past three of them. With a path of 780
// days, a float of −39 gives 741 ÷ 780 = 0.95 and passes, while −40 fails test 13.
test.each([
  { change: {}, failing: [1, 2, 4, 6] },
  // Each exactly at its limit.
  { change: { openEnds: 107, leads: 0, finishToStart: 3492, highFloat: 107, pathFloat: -39 }, failing: [] },
  { change: { openEnds: 108, leads: 0, finishToStart: 3491, highFloat: 107, pathFloat: -40 }, failing: [1, 4, 13] },
  { change: { activities: 0, relationships: 0, pathLength: 0 }, failing: [1, 2, 3, 5, 6, 8] },
])('schedule tests $failing fail', ({ change, failing }) => {
  const { tests, fails } = dcma.work({ ...openingValues(dcma.controls), ...change });
  expect(tests.filter(({ isPassed }) => !isPassed).map(({ number }) => number)).toEqual(failing);
  expect(fails).toBe(failing.length);
});

// The SDs are 4, 2 and 5: their squares add up to 45, whose root is 6.708.
test('durations add along a path, and so do variances', () => {
  const worked = pert.work(openingValues(pert.controls));
  expect(worked).toMatchObject({ te1: 26, sd1: 4, variance: 45, addedSds: 11 });
  expect(worked.te).toBeCloseTo(74);
  expect(worked.sd).toBeCloseTo(6.708, 3);
});

test('estimates out of order count as the value before them', () => {
  const { estimates } = pert.work({ ...openingValues(pert.controls), o1: 40, m1: 24, p1: 30 });
  expect(estimates[0]).toEqual({ o: 40, m: 40, p: 40, te: 40, sd: 0, isClamped: true });
  expect(estimates[1].isClamped).toBe(false);
});

// The costs fit 22,000 a day for piling, 31,000 for steel and 9,000 for fencing. Eighteen days
// bought in the last case save only 15, and the third case saves the required 12 at too high a
// price.
test.each([
  { days: { piling: 8, steel: 4, fencing: 0 }, saved: 12, cost: 300_000, wasted: 0, isSolved: true },
  { days: { piling: 8, steel: 4, fencing: 1 }, saved: 12, cost: 309_000, wasted: 9_000, isSolved: true },
  { days: { piling: 2, steel: 10, fencing: 0 }, saved: 12, cost: 354_000, wasted: 0, isSolved: false },
  { days: { piling: 8, steel: 10, fencing: 0 }, saved: 15, cost: 486_000, wasted: 0, isSolved: false },
])('buying $days', ({ days, isSolved, ...expected }) => {
  const worked = crash.work(days);
  expect(worked).toMatchObject(expected);
  expect(crash.chal.test(worked)).toBe(isSolved);
});
