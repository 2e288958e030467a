/*
 * Checks how labels and bars share the room along a line: worked examples with exact figures, and
 * random points for the rule that no two labels on one side overlap.
 */
import { expect, test } from 'vitest';
import { randomNumbers } from '../../basics/random-numbers.fixture';
import { labelPlaces, stackedRows } from './places';

const width = 1000;

test('labels stand below and above in turn, and grow as far as the next one', () => {
  expect(labelPlaces([0, 100, 300, 900], width)).toEqual([
    { isAbove: false, isBefore: false, room: 292 },
    // It shares the way to the last label, which grows towards it.
    { isAbove: true, isBefore: false, room: 396 },
    { isAbove: false, isBefore: false, room: 700 },
    { isAbove: true, isBefore: true, room: 396 },
  ]);
});

test('labels go to the other side or give way before they lie on each other or on what is taken', () => {
  const [first, second, third] = labelPlaces([500, 505, 510], width, { from: 490, to: 552 });
  expect([first.isAbove, first.room > 0, second.room, third.room]).toEqual([true, true, 0, 0]);

  const random = randomNumbers(7);
  for (let round = 0; round < 50; round++) {
    const points = Array.from({ length: 40 }, () => random() * width).sort((a, b) => a - b);
    const taken = { from: 300, to: 362 };
    // The taken stretch counts as an end below the line, so a label that runs into it fails like
    // one that runs into another label.
    const ends = { above: [] as number[][], below: [[taken.from, taken.to]] };
    labelPlaces(points, width, taken).forEach(({ isAbove, isBefore, room }, place) => {
      const from = isBefore ? points[place] - room : points[place];
      // A label without room is not drawn and takes no place.
      if (room > 0) ends[isAbove ? 'above' : 'below'].push([from, from + room]);
    });
    for (const side of Object.values(ends)) {
      side.sort((a, b) => a[0] - b[0]);
      // Without this, a result with hardly any labels would pass.
      expect(side.length).toBeGreaterThan(5);
      expect(side.every(([, to], i) => to <= (side[i + 1]?.[0] ?? width))).toBe(true);
    }
  }
});

test('bars share a row as long as they do not meet, and then that of the bar that began first', () => {
  const bars = [
    { at: 0, width: 60 },
    { at: 5, width: 10 },
    { at: 10, width: 10 },
    { at: 50, width: 10 },
  ];
  // With two rows, the third bar finds both taken at 10 and goes over the one that began at 0.
  // That row then ends at 20, so the bar at 50 fits there.
  expect(stackedRows(bars, 2)).toEqual([0, 1, 0, 0]);
  expect(stackedRows(bars, 3)).toEqual([0, 1, 2, 1]);
});
