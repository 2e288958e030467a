/*
 * Holds the stepwise JSON writer and reader to the built-in ones: the same text, the same values
 * and the same refusals. Lists and records of 1234 entries stand at various depths, beside short
 * values.
 */
import { expect, test } from 'vitest';
import { resultOf } from '../basics/steps';
import { readJsonInSteps } from './read-json';
import { writeJsonInSteps } from './write-json';

const many = <Item>(make: (index: number) => Item) => Array.from({ length: 1234 }, (_, index) => make(index));

test.each<[string, object]>([
  ['nothing long', { a: [], b: { c: undefined, d: 'x\ny' } }],
  ['a long list alone', many((index) => (index % 2 ? undefined : index))],
  ['long lists at several depths', { a: many((id) => ({ id, text: '"\n', list: [id] })), b: [{ c: many(String) }, 1] }],
  ['a long record', { dates: Object.fromEntries(many((i) => [i % 3 ? `A${i}` : i, i < 900 ? undefined : [i]])) }],
  ['a long record without values', { dates: Object.fromEntries(many((index) => [index, undefined])) }],
])('the parts of %s make the text of JSON.stringify, and the share done rises', (_name, value) => {
  const parts: string[] = [];
  // Spreading runs the generator to its end and gathers the shares it yields, while the parts
  // arrive through the callback.
  const shares = [...writeJsonInSteps(value, (part) => parts.push(part))];
  expect(parts.join('')).toBe(JSON.stringify(value, null, 2));
  // Sorted and without repeats, the shares must be what they were, so each is greater than the one
  // before.
  expect(shares).toEqual([...new Set(shares)].sort((a, b) => a - b));
  // A value written without any yield has no last share, and passes.
  expect(shares.at(-1) ?? 1).toBe(1);

  const compact: string[] = [];
  resultOf(writeJsonInSteps(value, (part) => compact.push(part), { compact: true }));
  expect(compact.join('')).toBe(JSON.stringify(value));
});

const read = (text: string) => resultOf(readJsonInSteps(new TextEncoder().encode(text)));
/**
 * The text is full of brackets, quotation marks and backslashes, which must not count as structure
 * inside a string. The Ω takes two bytes, so places in bytes and in characters differ.
 */
const rows = many((id) => ({ id, list: [[id], {}], text: '"],{Ω\\'.repeat(150) }));

test.each<[string, unknown]>([
  ['nothing long', { a: [1], b: null }],
  ['long lists at several depths', { a: 1, '[,"': rows, b: [[], { c: rows }, rows, 2], ['__proto__']: rows }],
  ['a long record', Object.fromEntries(rows.map((row) => [`A${row.id}`, row]))],
  ['a long text', ['[x,'.repeat(300_000), 1]],
])('%s is read as by JSON.parse, in any layout', (_name, value) => {
  const text = JSON.stringify(value);
  for (const layout of [text, `\ufeff ${JSON.stringify(value, null, 2)}\r\n`]) {
    // Comparing to a boolean keeps a failure from printing both huge texts.
    expect(JSON.stringify(read(layout)) === text).toBe(true);
  }
});

test.each(['{"a":*', '{"a":*]', '{"a":*}}', '{"a"*}', '{"a":* 1}', '[* *]', '[1*]', '[*,]', '[*,,*]', 'x*'])(
  '%s with a long list for each star is refused',
  (form) => {
    expect(() => read(form.split('*').join(JSON.stringify(rows)))).toThrow(SyntaxError);
  },
);
