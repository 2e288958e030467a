/*
 * Checks how tracks are shared out among sheets: where a new sheet begins and how far charts grow.
 */
import { expect, test } from 'vitest';
import { type CardPlace, fillPages } from './page-filling';

/**
 * With the slack of 8, the first sheet has room for 1000 - 100 - 8 = 892, each later one for 992.
 */
const paper = { gap: 10, sheet: 1000, head: 100 };

/** Cards below each other by their heights; charts are negative. */
function pagesOf(...heights: number[]) {
  const cards = heights.map(
    (height, place): CardPlace => ({ first: place, last: place, growth: height < 0 ? 0.5 : 0 }),
  );
  const { tracks, starts } = fillPages(heights.map(Math.abs), cards, paper);
  return [tracks.map(Math.round), [...starts]];
}

// In the third row, 500 + 10 + 300 = 810 leaves 82 of 892. The chart could grow by 150, so it
// takes all 82 and becomes 382.
test.each([
  ['a sheet that is full stays as it is', [300, 580], [300, 580], []],
  ['a chart takes what the sheet leaves, up to where it looks stretched', [100, -200], [100, 300], []],
  ['what has no room begins a new sheet', [500, -300, 500], [500, 382, 500], [2]],
  [
    'a last sheet with little on it gets more, if a chart can fill the one before',
    [-600, 200, -100],
    [892, 200, 150],
    [1],
  ],
  ['but not where that would leave a gap', [300, 500, 200], [300, 500, 200], [2]],
  ['nothing moves a card that is cut because it is longer than a sheet', [-300, 1500, -50], [300, 1500, 72], []],
])('%s', (_, heights, tracks, starts) => {
  expect(pagesOf(...heights)).toEqual([tracks, starts]);
});

// Both cards cover track 1, which joins tracks 0 to 2 into one band.
test('cards side by side are never parted', () => {
  const side = { first: 0, last: 1, growth: 0 };
  const below = { first: 1, last: 2, growth: 0 };
  const { starts } = fillPages([100, 400, 390, 100], [side, below, { first: 3, last: 3, growth: 0 }], paper);
  expect([...starts]).toEqual([3]);
});
