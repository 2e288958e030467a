import type { Time } from '../../src/basics/time';
import type { FinalQuestion } from '../content/records';
import { shuffled } from '../pieces/shuffled';
import type { CourseSave } from '../state/course-save';

/** How many questions an attempt asks, and how many right answers pass it. */
export const questionCount = 30;
export const passMark = 24;

/** The questions of an attempt, drawn from all of the bank. */
export function drawQuestions(bank: FinalQuestion[], random?: () => number): FinalQuestion[] {
  return shuffled(bank, random).slice(0, questionCount);
}

/** Records a finished attempt. A pass is never undone, and the best score stays. */
export function recordFinal(S: CourseSave, score: number, now: Time): CourseSave {
  const { master } = S;
  const isFirstPass = !master.done && score >= passMark;
  return {
    ...S,
    master: { ...master, best: Math.max(master.best, score), ...(isFirstPass && { done: true, passedAt: now }) },
  };
}
