/*
 * Replaces chance with fixed numbers, so that each shuffle has one known result.
 */
import { expect, it } from 'vitest';
import { shuffled } from './shuffled';

it('never gives back the order that it was given', () => {
  const list = ['a', 'b', 'c'];
  // Each item changes places with itself.
  expect(shuffled(list, () => 0.999)).toEqual(['c', 'b', 'a']);
  // First c and a change places, then b and c.
  expect(shuffled(list, () => 0)).toEqual(['b', 'c', 'a']);
  expect(list).toEqual(['a', 'b', 'c']);
  // At 0.5 the shuffle changes nothing, and the final swap does.
  for (const random of [0, 0.5, 0.999]) expect(shuffled([1, 2], () => random)).toEqual([2, 1]);
  expect(shuffled(['only'])).toEqual(['only']);
});
