/*
 * Pins how a typed list is sorted into valid and invalid parts, each in typed order, while blank
 * parts vanish from both.
 */
import { expect, it } from 'vitest';
import { splitAddresses } from './addresses';

// "bob@site" fails only for want of a dot after the @; `isAddress` alone accepts it.
it.each([
  ['ann@site.example; ; bob@site.example,', ['ann@site.example', 'bob@site.example'], []],
  ['bob@site\nann@site.example\r\n@b.c', ['ann@site.example'], ['bob@site', '@b.c']],
  ['Ann <ann@site.example>', [], ['Ann <ann@site.example>']],
  [
    'ann@site.example; <bob@site.example>; mailto:bob@site.example; "bob@site.example"',
    ['ann@site.example'],
    ['<bob@site.example>', 'mailto:bob@site.example', '"bob@site.example"'],
  ],
  ['“ann@site.example”', [], ['“ann@site.example”']],
  [' ', [], []],
])('finds the addresses in %j', (text, valid, invalid) => {
  expect(splitAddresses(text)).toEqual({ valid, invalid });
});
