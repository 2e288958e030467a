/*
 * Checks `datesOf` on six activities in which paths both split and join, so that each pass has to
 * choose between several neighbours.
 */
import { expect, test } from 'vitest';
import { datesOf } from './network';

test('the latest predecessor decides the early dates, the most urgent successor the late ones', () => {
  const dates = datesOf([
    { id: 'A', name: '', days: 5, after: [] },
    { id: 'B', name: '', days: 8, after: ['A'] },
    { id: 'C', name: '', days: 4, after: ['A'] },
    { id: 'D', name: '', days: 3, after: ['B', 'C'] },
    { id: 'E', name: '', days: 9, after: ['B'] },
    { id: 'F', name: '', days: 2, after: ['D', 'E'] },
  ]);
  const rows = Object.entries(dates).map(([id, each]) => [
    id,
    ...[each.earlyStart, each.earlyFinish, each.lateStart, each.lateFinish, each.totalFloat, each.freeFloat],
  ]);
  // Sorting puts the rows in id order, since the dates are filled from the last activity
  // backwards. C shows both floats apart: 19 − 9 = 10 total, 13 − 9 = 4 free.
  expect(rows.sort()).toEqual([
    ['A', 0, 5, 0, 5, 0, 0],
    ['B', 5, 13, 5, 13, 0, 0],
    ['C', 5, 9, 15, 19, 10, 4],
    ['D', 13, 16, 19, 22, 6, 6],
    ['E', 13, 22, 13, 22, 0, 0],
    ['F', 22, 24, 22, 24, 0, 0],
  ]);
});
