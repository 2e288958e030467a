/*
 * Checks that progress survives the way into a text and back, including fields the course does not
 * know, and that other versions, other shapes, damaged entries and plain text are refused with a
 * fitting reason.
 */
import { expect, it } from 'vitest';
import { blank } from '../state/course-save';
import { progressText, readProgressText } from './progress-file';

it('reads back what it has written, and whatever else stood there', () => {
  const S = { ...blank(), name: 'Zoë “Z” <b>', read: { L1: true as const }, route: 'settings', later: [1] };
  const text = progressText(S);
  expect(readProgressText(text)).toEqual(S);
  expect(text).toMatch(/^\{\n {2}"v": 1,\n {2}"xp": 0,\n/);
});

it.each([
  ['{"v":2}', 'not a Vantrel Learn progress file'],
  ['[]', 'not a Vantrel Learn progress file'],
  ['{"v":1,"drills":{"DR1":"<img src=x onerror=alert(1)>"}}', /damaged/],
  ['hello', /JSON/],
])('refuses %s', (text, reason) => {
  expect(() => readProgressText(text)).toThrow(reason);
});
