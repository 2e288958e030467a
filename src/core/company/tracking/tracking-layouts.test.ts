/*
 * Reads a mixed list of stored layouts, then puts a layout in place of another of its name.
 */
import { expect, test } from 'vitest';
import { type TrackingLayout, trackingLayoutsOf, withTrackingLayout } from './tracking-layouts';

test('stored layouts are read as far as they are some, and one takes the place of those of its name', () => {
  const mine: TrackingLayout = { name: 'Mine', view: 'bars', group: 'pcode:Region', metric: 'spi', portfolio: 'p' };
  const plain = { name: 'Plain', view: 'table', group: 'none', metric: 'earnedPct', portfolio: '' };
  const stored = [
    null,
    [],
    { view: 'table' },
    { name: 'X', view: 'pie' },
    { ...plain, group: 7, metric: 'gone' },
    mine,
  ];
  const layouts = trackingLayoutsOf(stored);
  // A layout without a name or with an unknown view is dropped, while an unknown group or metric
  // only falls back to its default, which makes the fifth entry equal to "plain".
  expect(layouts).toEqual([plain, mine]);
  expect([null, {}, 'x'].flatMap(trackingLayoutsOf)).toEqual([]);
  const changed = { ...mine, name: 'Plain' };
  // The replaced layout does not keep its place: the new one goes to the end.
  expect(withTrackingLayout(layouts, changed)).toEqual([mine, changed]);
});
