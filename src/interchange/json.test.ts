import { expect, test } from 'vitest';
import { writeJsonInSteps } from './json';

const many = <Item>(make: (index: number) => Item) => Array.from({ length: 1234 }, (_, index) => make(index));

test.each<[string, object]>([
  ['nothing long', { a: [], b: { c: undefined, d: 'x\ny' } }],
  ['a long list alone', many((index) => (index % 2 ? undefined : index))],
  ['long lists at several depths', { a: many((id) => ({ id, text: '"\n', list: [id] })), b: [{ c: many(String) }, 1] }],
  ['a long record', { dates: Object.fromEntries(many((i) => [i % 3 ? `A${i}` : i, i < 900 ? undefined : [i]])) }],
  ['a long record without values', { dates: Object.fromEntries(many((index) => [index, undefined])) }],
])('the parts of %s make the text of JSON.stringify, and the share done rises', (_name, value) => {
  const parts: string[] = [];
  const shares = [...writeJsonInSteps(value, (part) => parts.push(part))];
  expect(parts.join('')).toBe(JSON.stringify(value, null, 2));
  expect(shares).toEqual([...new Set(shares)].sort((a, b) => a - b));
  expect(shares.at(-1) ?? 1).toBe(1);
});
