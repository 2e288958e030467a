/*
 * Checks how an attempt is drawn and how a series of scores changes the saved result.
 */
import { expect, it } from 'vitest';
import type { FinalQuestion } from '../content/records';
import { blank, type CourseSave } from '../state/course-save';
import { drawQuestions, recordFinal } from './final-results';

it('an attempt asks thirty questions of the bank, none of them twice', () => {
  const bank = Array.from({ length: 34 }, (_, place): FinalQuestion => ({ type: 'calc', q: `${place}`, a: place }));
  // A constant in place of chance makes the draw repeatable. Of 34 questions four are left out,
  // and the Set would shrink if one came twice.
  const drawn = drawQuestions(bank, () => 0.5);
  expect(new Set(drawn).size).toBe(30);
  // The last ones have a chance too.
  expect(drawn.some((question) => bank.indexOf(question) >= 30)).toBe(true);
});

const passedEarly = { done: true, best: 25 };

it.each([
  [blank().master, [20], { done: false, best: 20 }],
  [blank().master, [23], { done: false, best: 23 }],
  [blank().master, [20, 24, 30], { done: true, best: 30, passedAt: 1 }],
  [blank().master, [26, 22], { done: true, best: 26, passedAt: 0 }],
  // Nobody knows when that was.
  [passedEarly, [28], { done: true, best: 28 }],
])('from %j, scores of %j lead to %j', (master, scores, expected) => {
  // reduce passes the index as third argument, which recordFinal takes as the time: in 20, 24, 30
  // the first pass has index 1, hence `passedAt: 1`.
  const after = scores.reduce<CourseSave>(recordFinal, { ...blank(), master });
  expect(after.master).toEqual(expected);
});
