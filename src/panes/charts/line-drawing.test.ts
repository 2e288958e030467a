/*
 * Checks paths, labels and wording of line charts on tiny series whose points lie one day apart
 * from a fixed UTC start. The helpers build a series, its scale and its paths together, so
 * expected coordinates follow from the box: the standard plot runs from x 56 to 548, and from y
 * 214 at zero up to 12 at the axis end.
 */
import { expect, test } from 'vitest';
import { formatDay } from '../../basics/dates';
import { dayMs } from '../../basics/time';
import type { ChartSeries } from '../../core/reports/chart-series';
import { formatCompact } from '../../core/reports/texts';
import { drawLines, endLabels, lineScale, linesInWords, pointAt } from './line-drawing';
import { compactBox, monthLabels, standardBox, timeAtX } from './scale';

const start = Date.UTC(2026, 0, 1);
const day = (days: number) => start + days * dayMs;

/** A value for each day, or null. */
function series(id: string, values: readonly (number | null)[], rest: Partial<ChartSeries> = {}): ChartSeries {
  return { id, label: id, color: '#000', points: values.map((v, place) => ({ t: day(place), v })), ...rest };
}

/**
 * The list needs at least one point, or the scale is null.
 */
const draw = (...list: ChartSeries[]) => drawLines(list, lineScale(list, standardBox)!);

test('lines go through the points that have a value, in the room between the axes', () => {
  const [plan, done, nothing] = draw(
    series('plan', [0, 5, 10], { dashed: true }),
    series('done', [0, null, 5]),
    series('nothing', [null, null]),
  );
  expect(plan).toMatchObject({ line: 'M56.0,214.0L302.0,113.0L548.0,12.0', area: '' });
  // The null is skipped, so one straight line joins day 0 to day 2.
  expect(done).toMatchObject({ line: 'M56.0,214.0L548.0,113.0', area: 'M56.0,214.0L548.0,113.0V214.0H56.0Z' });
  expect(nothing).toMatchObject({ line: '', area: '', marks: '' });
});

test('a single instant and values of zero still have a scale, and no points have none', () => {
  expect(draw(series('one', [0]))[0].line).toBe('M56.0,214.0');
  // With nothing above zero the axis still ends at 1, which avoids dividing by zero.
  expect(lineScale([series('one', [0])], standardBox)?.max).toBe(1);
  expect(lineScale([series('none', [])], standardBox)).toBeNull();
});

test('end labels keep apart and stay within the drawing', () => {
  const labelsOf = (...list: ChartSeries[]) =>
    endLabels(list, lineScale(list, standardBox)!, formatCompact).map(({ text, y }) => [text, y]);
  expect(
    labelsOf(series('low', [1]), series('b', [10]), series('c', [10], { short: 'short', endNote: 'then' })),
  ).toEqual([
    ['b 10', 12],
    ['short 10', 25],
    ['then', 38],
    ['low 1.0', 193.8],
  ]);
  // All four start at 214; spacing by 13 pushes the last to 253, then the pass from the end stacks
  // them upwards from 214.
  const atBottom = labelsOf(...['a', 'b', 'A long name', 'd'].map((id) => series(id, [0])));
  expect(atBottom.map(([, y]) => y)).toEqual([175, 188, 201, 214]);
  // The value and a space take 4 of 14 characters, leaving 10: nine, then the ellipsis.
  expect(atBottom[2][0]).toBe('A long na… 0.0');
});

test('what holds at a time is read from the point before it', () => {
  const line = series('line', [1, null, 3]);
  // From day 1 the null holds; the older 1 is not carried on.
  expect([-1, 0, 0.9, 1.5, 2, 9].map((time) => pointAt(line, day(time))?.v)).toEqual([undefined, 1, 1, null, 3, 3]);
  const scale = lineScale([line], standardBox)!;
  expect([55, 56, 302, 548, 549].map((x) => timeAtX(scale, x))).toEqual([null, day(0), day(1), day(2), null]);
});

test('a compact chart names five months at most', () => {
  const scale = { box: compactBox, from: start, to: Date.UTC(2028, 0, 1), max: 1 };
  expect(monthLabels(scale).map(({ text }) => text)).toEqual(['Feb 26', 'Aug 26', 'Feb 27', 'Aug 27']);
});

test('the words tell what the lines come to', () => {
  // The null ending Done is passed over, so its last value is from day 0.
  const list = [series('Plan', [0, 8]), series('Done', [3, null]), series('Cost', [null])];
  const markers = [{ t: day(0), label: 'Data date', color: '' }];
  expect(linesInWords(list, lineScale(list, standardBox)!, markers, formatCompact)).toBe(
    `${formatDay(start)} to 02-Jan-26. Plan: 8.0 on 02-Jan-26. Done: 3.0 on 01-Jan-26. Cost: no values. Data date: 01-Jan-26`,
  );
});
