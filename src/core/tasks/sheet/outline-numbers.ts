import { remembered } from '../../../basics/remembered';
import type { OutlineRow } from '../../schedule/outline';

/** The outline number of each row, such as "1.2.3", in the order of the rows. */
export const outlineNumbers = remembered((outline: readonly OutlineRow[]): readonly string[] => {
  const counters: number[] = [];
  return outline.map(({ depth }) => {
    counters.length = Math.min(counters.length, depth + 1);
    while (counters.length < depth) counters.push(1);
    counters[depth] = (counters[depth] ?? 0) + 1;
    return counters.join('.');
  });
});
