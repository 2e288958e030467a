import { expect, test } from 'vitest';
import { compareNatural } from './texts';

test('natural order is that of the collator, whichever way a pair is compared', () => {
  const collator = new Intl.Collator('en', { numeric: true });
  const pieces = ['A', 'a', 'b', 'B', 'é', '1', '2', '9', '10', '010', '-', '.', ' ', '_', 'Z'];
  let state = 7;
  const next = (count: number) => {
    state = (state * 48271) % 2147483647;
    return state % count;
  };
  const text = () => Array.from({ length: next(5) }, () => pieces[next(pieces.length)]).join('');
  const wrong: string[] = [];
  for (let i = 0; i < 20_000; i++) {
    const [a, b] = [text(), text()];
    if (Math.sign(compareNatural(a, b)) !== Math.sign(collator.compare(a, b))) wrong.push(`${a} | ${b}`);
  }
  expect(wrong).toEqual([]);
});
