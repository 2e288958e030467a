/*
 * Checks how stacked weekly bars are scaled, drawn as paths and put into words. The tests build
 * weeks from plain records, draw them, and read the rectangles back out of the path text, so they
 * depend on the exact form in which paths are written.
 */
import { expect, test } from 'vitest';
import { dayMs } from '../../basics/time';
import type { ChartBar, ColoredSeries } from '../../core/reports/chart-series';
import { barAt, drawStacks, largestParts, stackScale, stacksInWords } from './bar-drawing';
import { standardBox, yOf } from './scale';

/**
 * 5 January 2026, a Monday; each further row of `bars` starts a week later.
 */
const monday = Date.UTC(2026, 0, 5);
const week = 7 * dayMs;
const named = (id: string): ColoredSeries => ({ id, label: id, color: '#000' });
const bars = (...rows: Record<string, number | null>[]): ChartBar[] =>
  rows.map((row, place) => ({ t: monday + place * week, values: new Map(Object.entries(row)) }));

/** Where the rectangles of a path begin and how large they are: x, y, width and height. */
function blocksOf(path: string): number[][] {
  // A block with rounded corners starts after its first arc of radius 1. Moving x back by 1 and
  // adding 2 to width and height gives its full outline, so both kinds compare alike.
  return [...path.matchAll(/M([\d.]+),([\d.]+)h([\d.]+)(?:a1,1 0 0 1 1,1)?v([\d.]+)/g)].map(([text, ...numbers]) => {
    const [x, y, width, height] = numbers.map(Number);
    return text.includes('a') ? [x - 1, y, width + 2, height + 2] : [x, y, width, height];
  });
}

// On a plot 202 high with 100 at the top, 50 takes 101 and 25 takes 50.5. A gap of 2 leaves the 99
// and 48.5 expected here.
test('the parts of a week lie on each other, in one path for each series', () => {
  const weeks = bars({ a: 50, b: 50 }, { b: 25 });
  const list = [named('a'), named('b'), named('idle')];
  const scale = stackScale(weeks, list, standardBox);
  const drawn = drawStacks(weeks, list, scale).map(({ path }) => blocksOf(path));
  expect(drawn).toEqual([
    [[57, 114, 244, 99]],
    [
      [57, 13, 244, 99],
      [303, 164.5, 244, 48.5],
    ],
    [],
  ]);
  expect(blocksOf(drawStacks(weeks, list, scale, [1])[1].path)).toEqual(drawn[1].slice(1));
  // The last millisecond of a week still belongs to it.
  expect([monday, monday + week - 1, monday + week].map((time) => barAt(weeks, time))).toEqual([0, 0, 1]);
});

test('what was taken back hangs below zero, on an axis with even lines', () => {
  const weeks = bars({ a: 60, b: 30 }, { a: -20, b: 5 });
  const list = [named('a'), named('b')];
  const scale = stackScale(weeks, list, standardBox);
  expect(scale).toMatchObject({ min: -50, max: 100, lines: [-50, 0, 50, 100] });
  // The second block of the first series: the -20 of the second week.
  const [[, [, top, , height]]] = drawStacks(weeks, list, scale).map(({ path }) => blocksOf(path));
  // Bars leave a small gap between them.
  expect(Math.abs(top - yOf(scale, 0))).toBeLessThan(2);
  expect(Math.abs(top + height - yOf(scale, -20))).toBeLessThan(2);
  expect(largestParts(weeks[1], list).map(({ value }) => value)).toEqual([-20, 5]);
});

test('hundreds of small parts still make a bar, and are read out as the largest and the others', () => {
  const list = Array.from({ length: 300 }, (_, place) => named(`r${place}`));
  const weeks = bars(Object.fromEntries(list.map(({ id }, place) => [id, place])));
  const scale = stackScale(weeks, list, standardBox);
  expect(scale.to - scale.from).toBe(week);
  const heights = drawStacks(weeks, list, scale).flatMap(({ path }) => blocksOf(path).map(([, , , height]) => height));
  // The drawn heights against the height that the sum of 0 to 299, which is 44850, should fill.
  const filled = heights.reduce((total, height) => total + height, 0) / (202 * (44850 / scale.max));
  expect(filled).toBeCloseTo(1, 2);
  const parts = largestParts(weeks[0], list);
  // Eight are named, which leaves 292. The one with the value 0 is not counted, hence 291.
  expect(parts.map(({ label }) => label)).toEqual([...'98765432'].map((digit) => `r29${digit}`).concat('291 others'));
  expect(parts.reduce((total, { value }) => total + value, 0)).toBe(44850);
});

test('the words tell the busiest week and what each series comes to', () => {
  expect(stacksInWords(bars({ a: 5, b: 5 }, { a: 20 }), [named('a'), named('b')], 'h')).toBe(
    '05-Jan-26 to 12-Jan-26. Most: 20 h in the week of 12-Jan-26. a: 25 h. b: 5.0 h',
  );
});
