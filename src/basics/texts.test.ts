/*
 * Checks the shortcuts of compareNatural against a numeric collator on generated pairs, and the
 * wording of counted on fixed examples.
 */
import { expect, test } from 'vitest';
import { compareNatural, counted } from './texts';

test('natural order is that of the collator, whichever way a pair is compared', () => {
  const collator = new Intl.Collator('en', { numeric: true });
  const pieces = ['A', 'a', 'b', 'B', 'é', '1', '2', '9', '10', '010', '-', '.', ' ', '_', 'Z'];
  let state = 7;
  const next = (count: number) => {
    // The product stays below 2^53 and so is exact; with the fixed start, every run tests the same
    // pairs.
    state = (state * 48271) % 2147483647;
    return state % count;
  };
  // Zero to four pieces, so empty texts occur too.
  const text = () => Array.from({ length: next(5) }, () => pieces[next(pieces.length)]).join('');
  const wrong: string[] = [];
  for (let i = 0; i < 20_000; i++) {
    const [a, b] = [text(), text()];
    // Only the signs must agree, as compareNatural may return a difference of lengths or codes,
    // such as -3.
    if (Math.sign(compareNatural(a, b)) !== Math.sign(collator.compare(a, b))) wrong.push(`${a} | ${b}`);
  }
  expect(wrong).toEqual([]);
});

test.each([
  [counted(1, 'activity'), '1 activity'],
  [counted(0, 'critical activity'), '0 critical activities'],
  [counted('1,250', 'day'), '1,250 days'],
  [counted('+1', 'day'), '+1 day'],
  [counted(1.5, 'day'), '1.5 days'],
  [counted(2, 'activity moves', 'activities move'), '2 activities move'],
])('a count agrees with its noun: %s', (text, expected) => expect(text).toBe(expected));
