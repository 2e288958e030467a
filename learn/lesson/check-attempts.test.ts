/*
 * Checks how answers to a lesson's question change the saved attempt and the skill counters. The
 * helper after replays a string of answers on a record, from left to right, through the same
 * functions that the lesson uses.
 */
import { expect, it } from 'vitest';
import { LESSONS } from '../content/lessons';
import { blank } from '../state/course-save';
import { attemptAt, isAnswered, recordAnswer, recordReveal } from './check-attempts';

const lessonOf = (id: string) => LESSONS.find((lesson) => lesson.id === id)!;

/** The progress after some answers to the check of a lesson: right, wrong or shown. */
const after = (id: string, answers: string, S = blank()) =>
  answers
    .split(' ')
    .reduce(
      (saved, answer) =>
        answer === 'shown' ? recordReveal(saved, lessonOf(id)) : recordAnswer(saved, lessonOf(id), answer === 'right'),
      S,
    );

// In "right wrong shown" the first answer settles the check, so the other two change nothing and
// tries stays 1. A reveal without an answer counts as one try, while after two misses tries stays
// 2.
it.each([
  ['right', { tries: 1, ok: true, revealed: false }, true],
  ['wrong', { tries: 1, ok: false, revealed: false }, false],
  ['wrong wrong', { tries: 2, ok: false, revealed: false }, false],
  ['wrong wrong right', { tries: 3, ok: true, revealed: false }, true],
  ['shown', { tries: 1, ok: false, revealed: true }, true],
  ['right wrong shown', { tries: 1, ok: true, revealed: false }, true],
  ['wrong wrong shown', { tries: 2, ok: false, revealed: true }, true],
])('keeps what came of %s', (answers, attempt, counts) => {
  const S = after('L2', answers);
  expect(S.ans).toEqual({ L2: attempt });
  expect(isAnswered(attemptAt(S, lessonOf('L2')))).toBe(counts);
});

// A first miss leaves the counters alone. So three misses on L5 give floatWrong 2, and a right
// second answer there still adds to floatWrong.
it.each([
  ['L5', 'right', { floatRight: 1 }],
  ['L5', 'wrong', {}],
  ['L5', 'wrong right', { floatWrong: 1 }],
  ['L5', 'wrong wrong wrong', { floatWrong: 2 }],
  ['L4', 'right', { relRight: 1 }],
  ['L6', 'wrong right', {}],
  ['L12', 'wrong right', { evmRun: 1, evmBest: 1 }],
  ['L12', 'shown', { revealsByLevel: { 3: 1 } }],
])('counts the skills that the check of %s shows by %s', (id, answers, counters) => {
  expect(after(id, answers).M).toEqual({ ...blank().M, ...counters });
});

it('begins a new run of right answers after two misses, and keeps the best', () => {
  // The innermost call runs first: L12 and L13 bring the run to 2, then the second miss on L14
  // sets it to 0.
  const S = after('L14', 'wrong wrong', after('L13', 'right', after('L12', 'right')));
  expect(S.M).toMatchObject({ evmRun: 0, evmBest: 2 });
});
