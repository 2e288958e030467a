/*
 * Checks that buckets made all at once equal those a scale makes by their places, and that they
 * join without gaps.
 */
import { expect, it } from 'vitest';
import { at } from '../../schedule/example-project.fixture';
import { usageBuckets, usageScale } from './usage-buckets';

// The end is exclusive: midnight of 2 March opens no third day, and Monday 9 March no third week.
it.each([
  ['day', '2026-02-28 00:00', '2026-03-02 00:00', ['S 28', 'S 1']],
  ['week', '2026-03-01 00:00', '2026-03-09 00:00', ["23 Feb '26", "02 Mar '26"]],
  ['month', '2026-12-31 00:00', '2027-01-02 00:00', ["Dec '26", "Jan '27"]],
] as const)('covers a stretch of time by the %s', (unit, from, to, labels) => {
  const buckets = usageBuckets(at(from), at(to), unit);
  expect(buckets.map(({ label }) => label)).toEqual(labels);
  for (const [place, { end }] of buckets.slice(0, -1).entries()) expect(end).toBe(buckets[place + 1].start);

  const scale = usageScale(at(from), at(to), unit);
  expect(scale.buckets(0, scale.count)).toEqual(buckets);
  // An end already belongs to the next bucket, so the last millisecond before it is looked up.
  expect(buckets.map(({ end }) => scale.placeOf(end - 1))).toEqual([0, 1]);
});
