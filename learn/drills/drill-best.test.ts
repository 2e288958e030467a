/*
 * Checks that the record of a drill can rise but not fall, by putting the results of several runs
 * through recordRun.
 */
import { expect, it } from 'vitest';
import { DRILLS } from '../content/drills';
import { blank } from '../state/course-save';
import { recordRun } from './drill-best';

it('keeps the best run, and none without a right answer', () => {
  // Each run receives the save that the run before it returned. A first run of 0 does not beat the
  // default of 0, so no entry is made.
  const after = (...runs: number[]) => runs.reduce((S, right) => recordRun(S, DRILLS[0], right), blank()).drills;
  expect(after(0)).toEqual({});
  expect(after(7, 6)).toEqual({ DR1: 7 });
  expect(after(7, 10)).toEqual({ DR1: 10 });
});
