import { remembered } from '../../../basics/remembered';
import type { OutlineRow } from '../../schedule/outline';

/** A function that gives the outline number of the row at a place, such as "1.2.3". */
export const outlineNumbers = remembered((outline: readonly OutlineRow[]) => {
  /** For each row its number among those beside it, and the place of the row above them; -1 for none. */
  const numbers = new Int32Array(outline.length);
  const above = new Int32Array(outline.length);
  /** The last row so far at each depth. */
  const last: number[] = [];
  outline.forEach(({ depth }, place) => {
    last.length = Math.min(last.length, depth + 1);
    const before = last[depth];
    numbers[place] = before === undefined ? 1 : numbers[before] + 1;
    above[place] = depth === 0 ? -1 : last[depth - 1];
    last[depth] = place;
  });
  // Only the numbers that are looked at become texts.
  return (place: number): string => {
    const parts: number[] = [];
    for (let row = place; row >= 0; row = above[row]) parts.push(numbers[row]);
    return parts.reverse().join('.');
  };
});
