/*
 * Checks the `work` functions of four calculators as plain calculations, without rendering
 * anything. Each case starts from the opening values of the controls and overrides just what it
 * names, so changing an opening value can break cases that never mention it.
 */
import { expect, test } from 'vitest';
import { openingValues } from '../kit/calculator';
import { cal } from './cal';
import { cpm } from './cpm';
import { rel } from './rel';
import { wbs } from './wbs';

// Shares of exactly 2 and 0.5 count as inside the band: 5 × 10 and 5 × 40 packages sit right on
// its limits.
test.each([
  { branches: 4, packages: 8, share: 3.125, inBand: false },
  { branches: 5, packages: 10, share: 2, inBand: true },
  { branches: 5, packages: 40, share: 0.5, inBand: true },
  { branches: 6, packages: 40, share: 100 / 240, inBand: false },
])('$branches branches of $packages packages', ({ branches, packages, ...expected }) => {
  expect(wbs.work({ ...openingValues(wbs.controls), branches, packages })).toMatchObject(expected);
});

// Rows without a successor use the opening duration of 18. In the last row 30 days from day 3 end
// on 33, later than the 23 that FF asks for.
test.each([
  { type: 'FS', lag: 3, start: 23, finish: 41, overlap: 0 },
  { type: 'SS', lag: -2, start: -2, finish: 16, overlap: 16 },
  { type: 'FF', lag: 3, start: 5, finish: 23, overlap: 15 },
  { type: 'SF', lag: 3, start: -15, finish: 3, overlap: 3 },
  { type: 'SF', lag: -2, start: -20, finish: -2, overlap: 0 },
  { type: 'SS+FF', lag: 3, start: 3, finish: 23, overlap: 17 },
  { type: 'SS+FF', lag: 3, successor: 30, start: 3, finish: 33, overlap: 17 },
] as const)('$type with a lag of $lag', ({ start, finish, overlap, ...values }) => {
  expect(rel.work({ ...openingValues(rel.controls), ...values })).toMatchObject({ start, finish, overlap });
});

test('both passes through the network', () => {
  const { activities, criticalPaths } = cpm.work(openingValues(cpm.controls));
  expect(activities.map(({ id, es, ef, ls, lf, tf, ff }) => [id, es, ef, ls, lf, tf, ff])).toEqual([
    ['A', 0, 5, 0, 5, 0, 0],
    ['B', 5, 13, 5, 13, 0, 0],
    ['C', 5, 11, 7, 13, 2, 2],
    ['D', 13, 19, 13, 19, 0, 0],
  ]);
  expect(criticalPaths).toEqual(['A → B → D']);
});

// B stays at 8 days, so 8 is the tie that makes both chains critical, and 9 leaves C alone.
test.each([
  { c: 8, tfC: 0, criticalPaths: ['A → B → D', 'A → C → D'] },
  { c: 9, tfC: 0, criticalPaths: ['A → C → D'] },
])('the critical path when C takes $c days', ({ c, ...expected }) => {
  expect(cpm.work({ ...openingValues(cpm.controls), c })).toMatchObject(expected);
});

// The figures taken out by name are expectations; whatever else a row holds goes in as a control
// value.
test.each([
  { gross: 10, net: 9, isConsistent: false },
  { admin: 9, gross: 10, net: 9, isConsistent: true },
  { start: 10, finish: 12, lunch: 120, gross: 2, net: 0, isConsistent: false },
])('a working day of $gross hours, $net of them worked', ({ gross, net, isConsistent, ...values }) => {
  expect(cal.work({ ...openingValues(cal.controls), ...values })).toMatchObject({ gross, net, isConsistent });
});
