/*
 * Pins down which of the two parts, below and beside, stay large enough to be useful, with sizes
 * given in pixels and results in shares of the area.
 */
import { expect, test } from 'vitest';
import { partsBetween } from './free-parts';

test('the free parts of a view lie below or beside what covers its upper left corner, if anything can be seen there', () => {
  const area = { width: 500, height: 1000 };
  const covered = { width: 0.5, height: 0.4 };
  const below = { left: 0, top: 0.1, width: 1, height: 0.9, covered };
  const beside = { left: 0.2, top: 0, width: 0.8, height: 1, covered };
  const panel = { width: 250, height: 400 };
  // Beside the corner only 1 - 450 / 500 = 0.1 of the width is left, less than the least share of
  // 0.2.
  expect(partsBetween(area, { width: 450, height: 100 }, panel)).toEqual([below]);
  expect(partsBetween(area, { width: 100, height: 100 }, panel)).toEqual([below, beside]);
  expect(partsBetween(area, { width: 450, height: 500 }, { width: 450, height: 450 })).toBeNull();
});
