/*
 * Checks what a calculator's report changes in the saved progress: the first pass, the limits for
 * time and cost, and the best streak.
 */
import { expect, it } from 'vitest';
import { blank } from '../state/course-save';
import { afterReport } from './exercise-passes';

it('counts an exercise once, by its first pass', () => {
  const missed = afterReport(blank(), 'cpm', {}, false, 5);
  expect(missed).toEqual(blank());
  const passed = afterReport(missed, 'cpm', {}, true, 9);
  expect(passed).toMatchObject({ widgets: { cpm: true }, M: { pathRight: 1 } });
  // Compares by identity: a repeated pass must return the very same record, so pathRight cannot
  // rise to 2.
  expect(afterReport(passed, 'cpm', {}, true, 9)).toBe(passed);
});

it('tells a quick or a cheap solution from a later one', () => {
  const slow = afterReport(blank(), 'es', {}, true, 91);
  expect(slow).toMatchObject({ widgets: { es: true }, M: { esFast: false } });
  // The first pass fixed esFast at 91 seconds, and a later pass after 10 seconds does not alter
  // it.
  expect(afterReport(slow, 'es', {}, true, 10)).toBe(slow);
  expect(afterReport(blank(), 'es', {}, true, 89).M.esFast).toBe(true);
  // The limit itself is excluded: 350,000 is not below 350,000, but 349,999 is.
  expect(afterReport(blank(), 'crash', { cost: 350_000 }, true, 5).M.crashClean).toBe(false);
  expect(afterReport(blank(), 'crash', { cost: 349_999 }, true, 5).M.crashClean).toBe(true);
});

it('keeps the best run of recognised curves, also without a pass', () => {
  // The 5 replaces the 3, and the later 2 is ignored because it is not higher.
  const best = [3, 5, 2].reduce((S, streak) => afterReport(S, 'scurve', { streak }, false, 5), blank());
  expect(best).toMatchObject({ widgets: {}, M: { sCurveBest: 5 } });
  expect(afterReport(best, 'scurve', { streak: 8 }, true, 5)).toMatchObject({
    widgets: { scurve: true },
    M: { sCurveBest: 8 },
  });
});
