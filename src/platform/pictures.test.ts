/*
 * Checks that `fittedSize` shrinks to 600, leaves smaller pictures alone and, at scale 0.2, keeps
 * one pixel.
 */
import { expect, test } from 'vitest';
import { fittedSize } from './pictures';

test.each([
  [2000, 1000, 600, 300],
  [400, 500, 400, 500],
  [3000, 1, 600, 1],
])('a picture of %i × %i becomes one of %i × %i', (width, height, newWidth, newHeight) => {
  expect(fittedSize({ width, height }, 600)).toEqual({ width: newWidth, height: newHeight });
});
