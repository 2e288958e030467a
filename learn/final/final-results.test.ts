import { expect, it } from 'vitest';
import type { FinalQuestion } from '../content/records';
import { blank, type CourseSave } from '../state/course-save';
import { drawQuestions, recordFinal } from './final-results';

it('an attempt asks thirty questions of the bank, none of them twice', () => {
  const bank = Array.from({ length: 34 }, (_, place): FinalQuestion => ({ type: 'calc', q: `${place}`, a: place }));
  const drawn = drawQuestions(bank, () => 0.5);
  expect(new Set(drawn).size).toBe(30);
  // The last ones have a chance too.
  expect(drawn.some((question) => bank.indexOf(question) >= 30)).toBe(true);
});

it.each([
  [[20], { done: false, best: 20 }],
  [[23], { done: false, best: 23 }],
  [[24], { done: true, best: 24 }],
  [[26, 22], { done: true, best: 26 }],
])('after scores of %j it stands at %j', (scores, master) => {
  const after = scores.reduce<CourseSave>(recordFinal, blank());
  expect(after.master).toEqual(master);
});
