/*
 * Bounds how often `placeFinder` reads keys when two versions of a list alternate.
 */
import { expect, test } from 'vitest';
import { placeFinder } from './lookups';

test('places are found in the lists before and after an edit in turn, without going through either again and again', () => {
  let read = 0;
  const placeOf = placeFinder<{ id: string }>(({ id }) => {
    read++;
    return id;
  });
  const before = Array.from({ length: 1000 }, (_, i) => ({ id: `${i}` }));
  const after = before.slice(1);
  for (const [place, { id }] of before.entries()) {
    expect(placeOf(before, id)).toBe(place);
    expect(placeOf(after, id)).toBe(place === 0 ? undefined : place - 1);
  }
  // One map per list plus a check per call makes about 4,000 reads; mapping at each miss would
  // take two million.
  expect(read).toBeLessThan(10 * before.length);
});
