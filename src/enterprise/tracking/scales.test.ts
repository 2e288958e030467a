/*
 * Pins the pixel geometry of the tracking charts: bars that share one zero, time marks as dense as
 * their text allows, and a time span that one stray date does not stretch.
 */
import { expect, test } from 'vitest';
import type { TrackingRow } from '../../core/company/tracking/summarize-project';
import { at } from '../../core/schedule/example-project.fixture';
import { timeMarks, timeScale } from './time-scale';
import { barOf, valueScale } from './value-scale';

// Expected bars are written as left and right edge. From -10 to 30 the range is 40, so 1 takes 520
// / 40 = 13 pixels and zero lies at 130; the value 0 still gets a bar of 1 pixel, and null gets
// none.
test.each([
  [[-10, 0, 30, null], ['0-130', '130-131', '130-520'], true],
  [[0, 50], ['0-1', '0-520'], false],
  [[-4, -2], ['0-520', '260-520'], true],
  [[null, 0], ['0-1'], false],
])('bars of %j begin at one zero', (values, expected, hasNegative) => {
  const scale = valueScale(values);
  const bars = values.filter((value) => value !== null).map((value) => barOf(scale, value));
  expect(bars.map(({ x, width }) => `${x}-${x + width}`)).toEqual(expected);
  expect(scale.hasNegative).toBe(hasNegative);
});

// The second span is about 34 months, so 40 of the 900 pixels stand for some 1.5 months and the
// step becomes 3.
test.each([
  ['2026-01-01', '2026-04-02', '2026 Feb Mar Apr'],
  ['2025-02-10', '2027-12-01', 'Apr Jul Oct 2026 Apr Jul Oct 2027 Apr Jul Oct'],
  ['2020-06-01', '2030-01-01', '2021 2022 2023 2024 2025 2026 2027 2028 2029 2030'],
  ['1970-01-01', '2031-01-01', '1970 1975 1980 1985 1990 1995 2000 2005 2010 2015 2020 2025 2030'],
])('the time from %s to %s is marked as closely as there is room', (from, to, expected) => {
  const marks = timeMarks({ from: at(from), span: at(to) - at(from) });
  expect(marks.map(({ text }) => text).join(' ')).toBe(expected);
});

test('a mistyped year in one project leaves room for the bars of all', () => {
  const dates = { start: at('2026-01-01'), finish: at('2026-04-02'), baselineFinish: null, dataDate: at('2026-02-01') };
  const projects = [dates, { ...dates, finish: at('4637-11-24') }] as TrackingRow[];
  expect(timeScale([{ projects }])).toEqual({
    from: dates.start,
    span: dates.finish - dates.start,
  });
});
