/*
 * Compares `digestOfPair` with the SHA-256 that Node makes of the expected text.
 */
import { createHash } from 'node:crypto';
import { expect, test } from 'vitest';
import { digestOfPair } from './digest';

// Blanks, an empty name, a colon and letters beyond ASCII are covered.
test.each([
  ['demo', 'secret', 'demo:secret'],
  ['  demo\t', 'secret', 'demo:secret'],
  ['demo', ' secret ', 'demo: secret '],
  ['   ', 'secret', ':secret'],
  ['Zoë', 'пароль:🔑', 'Zoë:пароль:🔑'],
])('"%s" with "%s" has the digest that Node makes of "%s"', async (user, password, text) => {
  expect(await digestOfPair(user, password)).toBe(createHash('sha256').update(text).digest('hex'));
});
