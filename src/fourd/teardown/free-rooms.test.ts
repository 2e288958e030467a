/*
 * Checks the rectangles that two covered corners leave free, given in pixels and returned as
 * shares of the area.
 */
import { expect, test } from 'vitest';
import { roomsBetween } from './free-rooms';

test('the free parts of a view lie between, beside or across what covers two of its corners, if there are any', () => {
  const area = { width: 500, height: 1000 };
  expect(roomsBetween(area, { width: 450, height: 100 }, { width: 250, height: 400 })).toEqual([
    { left: 0, top: 0.1, width: 1, height: 0.5 },
    { left: 0, top: 0.1, width: 0.5, height: 0.9 },
  ]);
  expect(roomsBetween(area, { width: 0, height: 0 }, { width: 100, height: 400 })).toContainEqual({
    left: 0,
    top: 0,
    width: 0.8,
    height: 1,
  });
  // Between the corners lie 1000 - 500 - 450 = 50 of 1000, beside them 50 of 500: both under 0.2.
  expect(roomsBetween(area, { width: 450, height: 500 }, { width: 450, height: 450 })).toBeNull();
});
