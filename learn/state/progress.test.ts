/*
 * Checks the share of the course done and the test for finished reviews against a blank save and
 * one in which everything is done.
 */
import { expect, it } from 'vitest';
import { LESSONS } from '../content/lessons';
import { BOSSES } from '../content/reviews';
import { blank, type CourseSave } from './course-save';
import { allBossesDone, progressOf } from './progress';

const forAll = <Entry>(list: { id: string }[], entry: Entry) => Object.fromEntries(list.map(({ id }) => [id, entry]));

const all: CourseSave = {
  ...blank(),
  read: forAll(LESSONS, true as const),
  ans: forAll(LESSONS, { tries: 1, ok: false, revealed: true }),
  bosses: forAll(BOSSES, { done: true, hearts: 3, secs: 60 }),
  master: { done: true, best: 24 },
};

it('weighs what has been done', () => {
  expect(progressOf(blank()).percent).toBe(0);
  // L99 is no lesson and adds nothing. The whole is 2 × 21 + 3 × 4 + 4 = 58 points, so one lesson
  // read is 1.7 percent, rounded to 2.
  expect(progressOf({ ...blank(), read: { L1: true, L99: true } })).toMatchObject({ read: 1, percent: 2 });
  // Two misses are no answer.
  const missed = { ...blank(), ans: { L1: { tries: 2, ok: false, revealed: false } } };
  expect(progressOf(missed)).toMatchObject({ answered: 0, percent: 0 });
  // The final assessment alone is 4 of 58 points, or 6.9 percent.
  expect(progressOf({ ...blank(), master: all.master }).percent).toBe(7);
  expect(progressOf(all)).toEqual({ read: 21, answered: 21, reviews: 4, percent: 100 });
});

it('knows when all reviews are done', () => {
  expect(allBossesDone(all)).toBe(true);
  expect(allBossesDone({ ...all, bosses: { B1: all.bosses.B1 } })).toBe(false);
});
