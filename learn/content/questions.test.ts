/*
 * Checks the course content for mistakes that the types cannot catch, such as an answer pointing
 * at no option or a text used twice. Questions from five sources are first brought into one list
 * of label and question, and the helpers at the end turn each question into a list of fault
 * messages. The tests mostly compare such lists with an empty one, so a failure prints what is
 * wrong and where.
 */
import { expect, test } from 'vitest';
import { DECISIONS } from './decisions';
import { DEFECTS } from './defect-boards';
import { DRILLS } from './drills';
import { MASTER } from './final-bank';
import { LESSONS } from './lessons';
import type { ReviewStage } from './records';
import { BOSSES } from './reviews';
import { SEQUENCES } from './sequences';

/**
 * `Omit` on a union keeps only the keys that all members share, which would lose `opts`, `parts`
 * and `items`. Inferring `Stage` and testing it against `unknown` applies `Omit` to one member at
 * a time, so `type` still tells them apart.
 */
type Question = ReviewStage extends infer Stage ? (Stage extends unknown ? Omit<Stage, 'why'> : never) : never;

/** All questions of the course, by where they stand. */
const questions = [
  ...LESSONS.map(({ id, check }) => [id, check]),
  ...BOSSES.flatMap(({ id, stages }) => stages.map((stage, place) => [`${id} stage ${place + 1}`, stage])),
  ...MASTER.map((question, place) => [`final ${place + 1}`, question]),
  ...SEQUENCES.map(({ id, intro, items }) => [id, { type: 'order', q: intro, items }]),
  ...DRILLS.flatMap(({ id, qs }) => qs.map(({ q, o, a }, place) => [`${id} ${place + 1}`, choice(q, o, a)])),
] as [string, Question][];

test('every question can be answered, and in one way only', () => {
  expect(questions.flatMap(([where, question]) => faultsOf(question).map((fault) => `${where}: ${fault}`))).toEqual([]);
  const texts = questions.map(([, { q }]) => q);
  // `indexOf` finds the first copy, so only later copies of a question text are listed.
  expect(texts.filter((text, place) => texts.indexOf(text) !== place)).toEqual([]);
});

test('guessing one letter throughout gets nobody far', () => {
  const rights = questions.flatMap(([, question]) => choicesIn(question).map(({ a }) => a));
  for (const place of [0, 1, 2, 3]) {
    // An even spread over four places would be 0.25 each. The limits leave room on both sides, yet
    // adding many questions with the same right letter can fail this test.
    const share = rights.filter((right) => right === place).length / rights.length;
    expect(share, 'ABCD'[place]).toBeGreaterThan(0.17);
    expect(share, 'ABCD'[place]).toBeLessThan(0.33);
  }
});

test('the stages of a review tell their number, and all ids differ', () => {
  for (const { id, stages } of BOSSES) {
    stages.forEach(({ q }, place) => {
      // The backslashes are doubled because the pattern is built from a template string. Text must
      // follow the number after one space.
      expect(q, id).toMatch(new RegExp(`^<b>Stage ${place + 1} of ${stages.length}\\.</b> \\S`));
    });
  }
  const ids = [...LESSONS, ...BOSSES, ...SEQUENCES, ...DRILLS].map(({ id }) => id);
  expect(new Set(ids).size).toBe(ids.length);
});

test('each scenario has one strong option among four, and the rows of a board fit its columns', () => {
  for (const { id, opts } of DECISIONS) {
    expect([opts.length, opts.filter(({ v }) => v === 'strong').length], id).toEqual([4, 1]);
  }
  // The first two cells of a row must be filled and differ from each other; the second must also
  // be unique within its board.
  for (const { id, cols, rows } of DEFECTS) {
    expect(
      rows.filter(({ c }) => c.length !== cols.length || repeated(c.slice(0, 2)).length > 0),
      id,
    ).toEqual([]);
    expect(repeated(rows.map(({ c: [, name] }) => name)), id).toEqual([]);
  }
});

/**
 * A function declaration, because the list of questions above already calls it while the module
 * loads.
 */
function choice(q: string, opts: string[], a: number): Question {
  return { type: 'mcq', q, opts, a };
}

/** The choices of one among several that a question asks for. */
function choicesIn(question: Question): { opts: string[]; a: number }[] {
  if (question.type === 'mcq') return [question];
  return question.type === 'mcqs' ? question.parts : [];
}

function faultsOf(question: Question): string[] {
  const faults = choicesIn(question).flatMap(({ opts, a }) => [...repeated(opts), ...outOf(opts, [a])]);
  switch (question.type) {
    case 'calc':
      // The 1 only lets a missing tolerance pass; it is not the tolerance used for marking. A
      // given one must be above zero.
      return Number.isFinite(question.a) && (question.tol ?? 1) > 0 ? [] : ['no number answers it'];
    case 'calcs':
      return [
        ...repeated(question.parts.map(({ l }) => l)),
        ...question.parts.filter(({ a }) => !Number.isFinite(a)).map(({ l }) => `no number answers ${l}`),
      ];
    case 'mcqs':
      return [...faults, ...repeated(question.parts.map(({ q }) => q))];
    case 'multi': {
      const { opts, pick, a } = question;
      // Comparing both set size and length with `pick` catches repeated places: [0, 0, 3] with a
      // pick of 3 has only two distinct ones. At least one option must remain wrong.
      const isCounted = new Set(a).size === pick && a.length === pick && pick < opts.length;
      return [...repeated(opts), ...outOf(opts, a), ...(isCounted ? [] : [`${pick} are to be picked of ${a}`])];
    }
    // Two equal items would allow two right orders.
    case 'order':
      return repeated(question.items);
    default:
      return faults;
  }
}

/**
 * An empty text is reported even when it occurs once.
 */
function repeated(texts: string[]): string[] {
  return texts
    .filter((text, place) => !text || texts.indexOf(text) !== place)
    .map((text) => `twice or empty: "${text}"`);
}

/**
 * Places count from zero, so with four options 4 is reported, and so is -1.
 */
function outOf(opts: string[], places: number[]): string[] {
  return places.filter((place) => opts[place] === undefined).map((place) => `no option at ${place}`);
}
