import { expect, test } from 'vitest';
import type { DrillSet } from '../content/drills';
import { blank } from '../state/course-save';
import { bestOf, recordRun } from './drill-best';

const set: DrillSet = { id: 'DR1', lvl: 1, title: '', qs: Array(10).fill({ q: '', o: [], a: 0 }) };

test.each([
  { stored: undefined, right: 0, kept: undefined, best: 0 },
  { stored: undefined, right: 1, kept: 1, best: 1 },
  { stored: 7, right: 6, kept: 7, best: 7 },
  { stored: 7, right: 10, kept: 10, best: 10 },
  // Numbers that no run can give come from a progress file and count as none.
  { stored: 99, right: 4, kept: 4, best: 4 },
  { stored: 2.5, right: 0, kept: 2.5, best: 0 },
])('after a best of $stored, $right right answers leave $kept', ({ stored, right, kept, best }) => {
  const before = { ...blank(), drills: stored === undefined ? {} : { DR1: stored } };
  const after = recordRun(before, set, right);
  expect(after.drills).toEqual(kept === undefined ? {} : { DR1: kept });
  expect(bestOf(after, set)).toBe(best);
});
