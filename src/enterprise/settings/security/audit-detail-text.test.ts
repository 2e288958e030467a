/*
 * Checks that the fingerprint is left out, objects and null read as JSON, and the line ends at 160
 * characters.
 */
import { expect, it } from 'vitest';
import { auditDetailText } from './audit-detail-text';

it.each([
  [{}, ''],
  [
    { version: 3, sha256: 'ab12', to: ['a@b.c'], id: null, ok: true },
    'version: 3 · to: ["a@b.c"] · id: null · ok: true',
  ],
  [{ note: 'x'.repeat(200) }, `note: ${'x'.repeat(154)}`],
])('the details %j read "%s"', (detail, text) => {
  expect(auditDetailText(detail)).toBe(text);
});
