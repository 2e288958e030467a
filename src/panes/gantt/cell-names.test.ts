/*
 * Checks which of a month's three names is picked as the part of its cell in sight shrinks.
 */
import { expect, test } from 'vitest';
import { nameInSight } from './cell-names';

test.each([
  ['all of it', { left: 0, width: 500 }, 'Mar 2026'],
  ['its end', { left: 135, width: 500 }, 'Mar'],
  ['its beginning', { left: 0, width: 130 }, 'Mar'],
  ['less', { left: 145, width: 500 }, 'M'],
  ['next to nothing', { left: 155, width: 500 }, undefined],
  ['nothing', { left: 300, width: 500 }, undefined],
])('a month of which %s is in sight has the longest name that can be read whole', (_, inSight, name) => {
  // At 6 pixels a letter the names need 48, 18 and 6; a view from 135 leaves 25, enough for "Mar".
  const march = { left: 100, width: 60, names: ['Mar 2026', 'Mar', 'M'] };
  expect(nameInSight(march, inSight, ({ length }) => 6 * length)).toBe(name);
});
