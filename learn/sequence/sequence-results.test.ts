/*
 * Pins down the two rules of sequence results: an item counts only at its exact place, and a
 * perfect attempt is neither lost nor counted again by later ones.
 */
import { describe, expect, it } from 'vitest';
import { blank, type CourseSave } from '../state/course-save';
import { countInPlace, recordSequence } from './sequence-results';

describe('a sequence', () => {
  it('is judged by places alone', () => {
    const items = ['a', 'b', 'c', 'd'];
    expect(countInPlace(items, items)).toBe(4);
    expect(countInPlace(['b', 'a', 'c', 'd'], items)).toBe(2);
    // The run a, b, c is intact but shifted by one, so nothing counts.
    expect(countInPlace(['d', 'a', 'b', 'c'], items)).toBe(0);
  });

  it('stays perfect once it has been, and counts once', () => {
    // Feeds each record into the next attempt, beginning with a blank one.
    const savedAfter = (...attempts: boolean[]) =>
      attempts.reduce<CourseSave>((S, isPerfect) => recordSequence(S, 'SQ1', isPerfect), blank());
    expect(savedAfter(false)).toMatchObject({ seqs: { SQ1: { done: true, perfect: false } }, M: { seqPerfect: 0 } });
    expect(savedAfter(false, true, true, false)).toMatchObject({
      seqs: { SQ1: { perfect: true } },
      M: { seqPerfect: 1 },
    });
  });
});
