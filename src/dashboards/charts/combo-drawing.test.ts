/*
 * Checks the drawing of the combo chart as plain data, without rendering: path strings, label
 * texts and positions. The helpers build months and lines whose points fall on the ends of those
 * months, so that bars, points and marker share the same instants.
 */
import { expect, test } from 'vitest';
import { monthStartPlus } from '../../basics/time';
import type { ComboLine, ComboPeriod } from '../../core/reports/chart-series';
import { fittedBox, textWidth, xOf } from '../../panes/charts/scale';
import { comboScale, drawComboBars, drawComboLines, periodLabels, type ValueLabel, valueLabels } from './combo-drawing';

const box = (width: number) => fittedBox(width, 380, false);
const start = Date.UTC(2026, 0, 1);

function period(place: number, bl: number, act = 0, rem = 0): ComboPeriod {
  // Ends one millisecond before the next month starts, so that neighbours touch but never overlap.
  return { t0: monthStartPlus(start, place), t: monthStartPlus(start, place + 1) - 1, bl, act, rem };
}

/** A line through the ends of the months. */
function line(id: string, ...values: number[]): ComboLine {
  return {
    id,
    label: id,
    color: id,
    points: values.map((v, place) => ({ t: monthStartPlus(start, place + 1) - 1, v })),
  };
}

test('what is to come lies on what is achieved, beside the baseline', () => {
  const shown = [period(0, 40, 30, 20), period(1, 60, 0, 50)];
  const scale = comboScale(shown, box(960));
  const { bl, act, rem } = drawComboBars(shown, scale);
  // Each bar starts with one M, so counting them counts bars. The second period has an actual of
  // 0, which draws none.
  const blocks = [bl, act, rem].map((path) => path.match(/M/g)?.length);
  expect(blocks).toEqual([2, 1, 2]);
  const [, x, top] = /^M([\d.]+),([\d.]+)/.exec(act)!;
  expect(rem.startsWith(`M${x},`)).toBe(true);
  // Heights grow downwards: the remaining bar reaches from 30 to 50 per cent, so its top has the
  // smaller number.
  expect(Number(/,([\d.]+)/.exec(rem)![1])).toBeLessThan(Number(top));
  expect(drawComboBars(shown, scale, [1]).act).toBe('');
});

test('labels tell ends first and never collide, however many and close the values are', () => {
  const count = 40;
  const shown = Array.from({ length: count }, (_, place) => period(place, 2.5, place < 20 ? 2 : 0, place < 20 ? 0 : 3));
  // Rises by 2.7 a period and is cut at 100, which it reaches 38 periods after its lag. Two of the
  // curves below have the same lag, so their values coincide everywhere.
  const curve = (id: string, lag: number) =>
    line(id, ...shown.map((_, place) => Math.min(100, Math.max(0, 2.7 * (place - lag)))));
  const marker = { t: shown[20].t, label: 'Data date 30-Sep-27', color: '' };
  for (const pixels of [320, 960, 1900]) {
    const scale = comboScale(shown, box(pixels));
    const drawn = drawComboLines([curve('a', 0), curve('b', 1), curve('c', 1)], count, scale);
    const labels = valueLabels(drawn, shown, marker, scale);
    // Slightly milder than the rule in valueLabels, which also keeps a gap of 5 between texts and
    // a height of 11.
    const collide = (a: ValueLabel, b: ValueLabel) =>
      Math.abs(a.x - b.x) < textWidth(a.text + b.text) / 2 && Math.abs(a.y - b.y) < 10;
    const collisions = labels.filter((label, place) => labels.slice(place + 1).some((other) => collide(label, other)));
    expect(collisions).toEqual([]);
    const onMarker = labels.filter(({ x, text }) => Math.abs(x - xOf(scale, marker.t)) < textWidth(text) / 2);
    expect(onMarker).toEqual([]);
    expect(labels.filter(({ text }) => text === '100').length).toBeGreaterThan(0);
    // Guards against avoiding collisions by simply dropping nearly all labels.
    expect(labels.length).toBeGreaterThan(5);
  }
});

test('a bar of less than one per cent is not labelled, and one full value of a line is enough', () => {
  const shown = [period(0, 0.9), period(1, 1.5), period(2, 60.5)];
  const scale = comboScale(shown, box(960));
  const drawn = drawComboLines([line('plan', 50, 99.96, 100)], 3, scale);
  const labels = valueLabels(drawn, shown, { t: shown[2].t, label: '', color: '' }, scale);
  // Line ends come first: 99.96 counts as full and reads "100", and the later 100 is not repeated.
  // Then come the other points, then the bars, where 0.9 falls below the limit of 0.95.
  expect(labels.map(({ text }) => text)).toEqual(['100', '50.0', '1.5', '60.5']);
});

test('a month is named once under its weeks', () => {
  const week = 7 * 86_400_000;
  const names = (first: number, count: number) => {
    const shown = Array.from({ length: count }, (_, place) => {
      const t0 = start + (first + place) * week;
      return { ...period(0, 0), t0, t: t0 + week - 1 };
    });
    return periodLabels(shown, comboScale(shown, box(960))).map(({ text }) => text);
  };
  // Five of these weeks start in January and four in February, yet each month gives one name.
  expect(names(0, 9)).toEqual(['Jan 26', 'Feb 26']);
  // There is no room for the name of January, of which one week is left.
  expect(names(4, 36).slice(0, 2)).toEqual(['Feb 26', 'Mar 26']);
});
