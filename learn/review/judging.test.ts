/*
 * Checks the judging functions without any controls, each with a small stage of its kind. The
 * cases keep three results apart: right, wrong, and a text for an answer that is not complete
 * enough to judge.
 */
import { expect, it } from 'vitest';
import { judgeChoices, judgeNumber, judgeNumbers, judgeSelection, type StageOf, toggled } from './judging';

const text = { q: '', why: '' };

it('takes a number up to its tolerance, and no empty box', () => {
  const stage: StageOf<'calc'> = { ...text, type: 'calc', a: 0.92, tol: 0.006 };
  // The first answer is off by the whole tolerance of 0.006 and still passes; the second is off by
  // 0.0061.
  expect([0.926, 0.9261, null].map((answer) => judgeNumber(stage, answer))).toEqual([true, false, 'Enter a number.']);
});

it('takes several numbers only when all are right, and judges a box left empty beside filled ones', () => {
  const stage: StageOf<'calcs'> = {
    ...text,
    type: 'calcs',
    parts: [
      { l: 'SV', a: 0 },
      { l: 'CV', a: -4 },
    ],
  };
  expect(judgeNumbers(stage, [0, -4])).toBe(true);
  expect(judgeNumbers(stage, [0, 4])).toBe(false);
  // The right number here is 0, so a null that was reckoned with as 0 would pass.
  expect(judgeNumbers(stage, [null, -4])).toBe(false);
  expect(judgeNumbers(stage, [null, null])).toBe('Fill in every box.');
});

it('takes several choices once each part has one', () => {
  const opts = ['Employer', 'Contractor'];
  const parts = [
    { q: 'Access', opts, a: 0 },
    { q: 'Panels', opts, a: 1 },
  ];
  const stage: StageOf<'mcqs'> = { ...text, type: 'mcqs', parts };
  expect(judgeChoices(stage, [0, 1])).toBe(true);
  expect(judgeChoices(stage, [0, 0])).toBe(false);
  expect(judgeChoices(stage, [0, null])).toBe('Answer every part.');
});

it('takes a selection of the right size, in any order, and lets no more be selected', () => {
  const stage: StageOf<'multi'> = { ...text, type: 'multi', opts: ['A', 'B', 'C', 'D'], pick: 2, a: [0, 2] };
  expect(judgeSelection(stage, [2, 0])).toBe(true);
  expect(judgeSelection(stage, [0, 1])).toBe(false);
  expect(judgeSelection(stage, [0])).toBe('Select exactly 2.');
  // Two are selected already, so a third click changes nothing, while a click on a selected one
  // takes it out.
  expect(toggled(stage, [0, 1], 2)).toEqual([0, 1]);
  expect(toggled(stage, [0, 1], 1)).toEqual([0]);
  expect(toggled(stage, [0], 2)).toEqual([0, 2]);
});
