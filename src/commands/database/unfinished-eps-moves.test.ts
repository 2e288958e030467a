/*
 * A move is begun in one instance of the module and looked up in a second, with one stubbed
 * storage behind both, so the second can know of it only from the stored text.
 */
import { expect, test, vi } from 'vitest';

/** The module as a page has it that is opened now. */
async function newPage() {
  vi.resetModules();
  return import('./unfinished-eps-moves');
}

test('the halves of a node are known in the next page, and wherever they are moved, until they are one again', async () => {
  let kept: string | null = null;
  vi.stubGlobal('localStorage', { getItem: () => kept, setItem: (_: string, text: string) => (kept = text) });
  const move = (from: string, to: string) => ({ place: 'office', from: from.split('/'), to: to.split('/') });
  (await newPage()).beginMove(move('A', 'X/A'));

  const { isUnfinished, endMove } = await newPage();
  const known = () =>
    ['A X/A', 'X/A A', 'A Y/A', 'B X/A'].map((keys) => isUnfinished(move(...(keys.split(' ') as [string, string]))));
  expect(known()).toEqual([true, true, false, false]);
  expect(isUnfinished({ ...move('A', 'X/A'), place: 'site' })).toBe(false);
  // Moving X to Y carries the half at X/A to Y/A, so the pair is now A and Y/A.
  endMove(move('X', 'Y'));
  expect(known()).toEqual([false, false, true, false]);
  endMove(move('A', 'Y/A'));
  expect([known(), kept]).toEqual([[false, false, false, false], '[]']);
});
