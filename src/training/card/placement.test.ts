/*
 * Checks where placeCard puts a card of fixed size in a fixed window, from a free side through a
 * lowered card to the corner that covers least.
 */
import { expect, it } from 'vitest';
import { placeCard } from './placement';

const window = { width: 1280, height: 720 };
const card = { width: 380, height: 300 };

// In the last row, 720 - 8 - 450 - 14 leaves 248 below the target. That is above the least height
// of 190, so the card shrinks from 300 and covers nothing.
it.each([
  ['without a target: in the corner', null, [880, 400]],
  ['right of it', [100, 200, 300, 40], [414, 200]],
  ['left of what stands at the right edge', [1170, 600, 100, 40], [776, 412]],
  ['below what is as wide as the window', [0, 40, 1280, 60], [8, 114]],
  ['above what is as wide and lies at the bottom', [0, 690, 1280, 30], [8, 376]],
  ['away from what leaves no room, at its right', [200, 20, 1000, 680], [20, 400]],
  ['at the left of what leaves no room in the middle, as a dialog does', [100, 20, 1080, 680], [20, 400]],
  ['where it covers the least', [0, 200, 1000, 500], [880, 20]],
  ['lower than by itself where that is enough', [0, 0, 1280, 450], [8, 464, 248]],
])('the card stands %s', (_, target, [left, top, height = card.height]) => {
  const box = target && { left: target[0], top: target[1], width: target[2], height: target[3] };
  expect(placeCard(window, card, box)).toEqual({ left, top, width: card.width, height });
});
