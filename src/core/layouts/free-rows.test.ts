/*
 * Checks the tree search of `FreeRows` against a plain list of end times that is scanned from the
 * top for each bar.
 */
import { expect, test } from 'vitest';
import { randomNumbers } from '../../basics/random-numbers.fixture';
import { FreeRows } from './free-rows';

test('the first free row is the one that a look at every row finds', () => {
  const random = randomNumbers(7);
  // With 1 the root is the only row; 37 and 500 are rounded up to widths of 64 and 512.
  for (const count of [1, 2, 37, 500]) {
    const rows = new FreeRows(count);
    const taken: number[] = [];
    for (let bar = 0; bar < count; bar++) {
      const start = bar + Math.floor(random() * 20);
      const free = taken.findIndex((until) => until <= start);
      const first = free < 0 ? taken.length : free;
      expect(rows.firstFree(start)).toBe(first);
      // Now and then another free row is taken, as the one of a predecessor is.
      const row = random() < 0.3 && free >= 0 ? taken.findLastIndex((until) => until <= start) : first;
      taken[row] = start + Math.floor(random() * 60);
      rows.take(row, taken[row]);
    }
    expect(rows.taken).toBe(taken.length);
  }
});
