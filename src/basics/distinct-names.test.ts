/*
 * Checks that records end up with names that differ: by their own name, by the path of names above
 * them, or by a number behind it. Short texts are turned into records, and the results are
 * compared in the order of those records.
 */
import { expect, test } from 'vitest';
import { distinctNames } from './distinct-names';

/** A record from a text such as "b<a:1": b, below a, called 1. */
function record(text: string) {
  const [place, name] = text.split(':');
  const [id, parentId = null] = place.split('<');
  return { id, parentId, name };
}

test.each([
  ['names that are unique stay', 'a:1, b<a:2, c<b:3', '1, 2, 3'],
  ['others become paths', 'a:1, b:2, c<a:1, d<b:1, e<d:1, f<b:3', '1, 2, 1.1, 2.1, 2.1.1, 3'],
  ['a name that reads like the path of another one keeps it', 'a:1, b<a:2, c:1.2, d:2', '1, 1.2 (2), 1.2, 2'],
  ['those that share a path are numbered', 'a:x, b:x, c:x, d:x (2)', 'x, x (3), x (4), x (2)'],
  ['a loop of parents does no harm', 'a<b:1, b<a:1', '1, 1 (2)'],
])('%s', (_, records, names) => {
  // In the third case b becomes "1.2", which c already has as its own name, so b is numbered.
  expect([...distinctNames(records.split(', ').map(record)).values()].join(', ')).toBe(names);
});

test('names stay short, however deep their records lie', () => {
  // Joined in full, the deepest path would hold 3000 names of 84 characters, more than 252,000 in
  // all.
  const chain = Array.from({ length: 3000 }, (_, id) => ({ id: `${id}`, parentId: `${id - 1}`, name: 'x'.repeat(84) }));
  const names = new Set(distinctNames(chain).values());
  expect(names.size).toBe(chain.length);
  expect(Math.max(...[...names].map(({ length }) => length))).toBeLessThan(2100);
});
