/*
 * Pins the arithmetic of the progress calculators by calling their work functions directly,
 * without rendering anything. Each case starts from the opening values of the controls and
 * overrides a few, so a changed default can break these numbers too. The curve shapes are checked
 * through their earned functions and through periodic.
 */
import { expect, test } from 'vitest';
import { openingValues } from '../kit/calculator';
import { dollar } from './dollar';
import { hist } from './hist';
import { pct } from './pct';
import { periodic, shapes } from './shapes';

test.each([
  { limit: 200, over: 11, spill: 961, push: 144, isOver: true },
  { limit: 220, over: 10, spill: 755, push: 103, isOver: true },
  { limit: 220, peak: 220, over: 0, spill: 0, push: 0, isOver: false },
  // Less than half a person too many is still too many.
  { limit: 360, peak: 370, position: 25, spread: 9, over: 2, spill: 0, push: 0, isOver: true },
])('a limit of $limit leaves $spill person-periods in $over periods', ({ over, spill, push, isOver, ...values }) => {
  // The expected figures are split off first, so that what remains in values are inputs.
  // toMatchObject ignores the fields not named, such as demand.
  expect(hist.work({ ...openingValues(hist.controls), ...values })).toMatchObject({ over, spill, push, isOver });
});

test.each([
  { elapsed: 36, physical: 25, dur: 60, linear: 24, judged: 108 },
  // The rate counts all the days that were spent, also those beyond the original duration.
  { elapsed: 120, physical: 50, dur: 100, linear: 0, judged: 120 },
  { elapsed: 36, physical: 0, dur: 60, linear: 24, judged: Number.POSITIVE_INFINITY },
  { elapsed: 0, physical: 25, dur: 0, linear: 60, judged: Number.POSITIVE_INFINITY },
])('$physical% done after $elapsed days leaves $judged days', ({ elapsed, physical, ...expected }) => {
  // An endless judged is compared like a number, so both ways to a rate of zero, no work and no
  // days, are covered.
  expect(pct.work({ ...openingValues(pct.controls), elapsed, physical })).toMatchObject(expected);
});

test('what the shapes have earned halfway, and where they peak', () => {
  expect(shapes.map(({ name, earned }) => [name, Math.round(earned(0.5) * 100)])).toEqual([
    ['Normal', 50],
    ['Front-loaded', 83],
    ['Back-loaded', 14],
    ['Linear', 50],
  ]);
  // The slice takes the front-loaded and the back-loaded shape, so the order of the list matters.
  // Their peaks fall in periods 7 and 16: 7.5 / 24 rounds to 31% and 16.5 / 24 to 69%.
  expect(shapes.slice(1, 3).map(({ earned }) => periodic(earned).peakAt)).toEqual([31, 69]);
});

test('progress by units and by cost', () => {
  const values = openingValues(dollar.controls);
  const atFirst = dollar.work(values);
  expect([atFirst.wPct, atFirst.cPct, atFirst.divergence]).toEqual([43, 34.5, 8.5]);
  // A higher supply nearly closes the gap, from 8.5 points to 0.1. These results are compared to
  // two decimals, since they need not be exact in floating point.
  const later = dollar.work({ ...values, supply: 48 });
  expect(later.wPct).toBeCloseTo(46.6);
  expect(later.cPct).toBeCloseTo(46.5);
});
