/*
 * Checks which buttons and which label stepState gives for each kind of step and its marks, and
 * how lessonShare fills the bar. Each row names only the marks that hold; the others are passed as
 * false.
 */
import { expect, it } from 'vitest';
import { lessonShare, type StepMarks, stepState } from './step-state';

const reading = {};
/**
 * stepState looks only at whether these functions exist and does not call them.
 */
const task = { done: () => true, showMe: () => {} };
const question = { quiz: { q: '', options: ['', ''], answer: 1, explain: '' } };

it.each<[string, Parameters<typeof stepState>[0], (keyof StepMarks)[], string, string[]]>([
  ['that is only read', reading, [], 'Your turn', ['canGoOn']],
  ['that waits for the user', task, [], 'Your turn', ['canShowMe', 'canSkip']],
  ['that has just been done', task, ['isSeen'], 'Done', ['canGoOn', 'movesOn']],
  ['that was done before', task, ['isSeen', 'isSeenOnEntry'], 'Already done', ['canGoOn']],
  ['that was done before, and no longer is', task, ['isSeenOnEntry'], 'Your turn', ['canShowMe', 'canSkip', 'canGoOn']],
  ['that lacks something', task, ['isMissing'], 'Your turn', ['canSkip']],
  ['with a question', question, [], 'Your turn', []],
  ['with an answered question', question, ['isAnswered'], 'Your turn', ['canGoOn']],
])('a step %s', (_, step, marks, taskLabel, offered) => {
  const has = (mark: keyof StepMarks) => marks.includes(mark);
  const state = stepState(step, {
    isSeen: has('isSeen'),
    isSeenOnEntry: has('isSeenOnEntry'),
    isMissing: has('isMissing'),
    isAnswered: has('isAnswered'),
  });
  // The label is a string and would count as an offer that holds, so it is taken out first. The
  // rest is compared in the order in which stepState lists its properties.
  const { taskLabel: label, ...offers } = state;
  expect(label).toBe(taskLabel);
  expect(Object.entries(offers).flatMap(([name, holds]) => (holds ? [name] : []))).toEqual(offered);
});

it('fills the bar from the first step to the last', () => {
  // Eight steps have seven gaps between them, so doing the first task fills 1/7.
  expect([lessonShare(0, 8, false), lessonShare(0, 8, true), lessonShare(7, 8, false)]).toEqual([0, 1 / 7, 1]);
});
