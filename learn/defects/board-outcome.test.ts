/*
 * Checks scoring and recording on one six-row board whose defects lie at places 0 and 2. The table
 * test gives lists of flagged places to outcomeOf; the other test passes a save through
 * recordBoard twice, first with a perfect result and then with a weaker one.
 */
import { expect, test } from 'vitest';
import type { DefectBoard } from '../content/defect-boards';
import { blank } from '../state/course-save';
import { outcomeOf, recordBoard } from './board-outcome';

/**
 * The cells can stay empty because scoring reads only bad, and a row without it counts as clean.
 */
const [bad, clean] = [{ c: [], bad: 'Why' }, { c: [] }];
const board: DefectBoard = {
  id: 'DF1',
  lvl: 1,
  title: '',
  intro: '',
  cols: [],
  rows: [bad, clean, bad, clean, clean, clean],
};

test.each([
  { flagged: [], found: 0, falsePositives: 0, score: 0, perfect: false },
  { flagged: [2], found: 1, falsePositives: 0, score: 1, perfect: false },
  { flagged: [2, 0], found: 2, falsePositives: 0, score: 2, perfect: true },
  { flagged: [0, 1, 2], found: 2, falsePositives: 1, score: 1, perfect: false },
  { flagged: [0, 1, 3, 4], found: 1, falsePositives: 3, score: 0, perfect: false },
])('rows $flagged score $score', ({ flagged, ...outcome }) => {
  // Flagging 0, 1, 3 and 4 finds one defect and hits three clean rows; 1 − 3 would be −2, so the
  // score stops at 0.
  expect(outcomeOf(board, flagged)).toEqual(outcome);
});

test('a board keeps its latest result; a perfect one is remembered', () => {
  const perfect = recordBoard(blank(), board, outcomeOf(board, [0, 2]));
  expect(perfect.defects).toEqual({ DF1: { score: 2, perfect: true } });
  const weaker = recordBoard(perfect, board, outcomeOf(board, [0]));
  expect(weaker.defects).toEqual({ DF1: { score: 1, perfect: false } });
  expect(weaker.M.defectPerfect).toBe(true);
});
