/*
 * Checks the sums behind the scale of a chart and the labels in the two rows of its head. The
 * tests build a scale, through chartScale or straight from timescaleOver, and then read its
 * numbers or the cells cut from it. Most expected values sit right at a threshold, so a small
 * change to a constant in the timescale shows up here.
 */
import { expect, test } from 'vitest';
import { dayMs } from '../../basics/time';
import type { TimescaleSetting } from '../../core/layouts/layout';
import { at } from '../../core/schedule/example-project.fixture';
import { cellCount, tierCells } from '../../panes/gantt/tiers';
import { offsetOf, timescaleOver } from '../../panes/gantt/timescale';
import { chartScale, p6Timescale } from './p6-timescale';

test('a chart begins with the month of the week before its range, and goes on for 45 days after it', () => {
  // A week before 5 March is 26 February, hence the origin. From there to the finish is 54.7 days,
  // rounded up to 55, and 45 more make 100. The pane less 8 pixels is 1000 wide, so a day gets 10.
  const range = { start: at('2026-03-05 08:00'), finish: at('2026-03-27 17:00') };
  expect(chartScale(range, 'auto', 1, 1008)).toEqual({
    origin: at('2026-02-01'),
    days: 100,
    pxPerDay: 10,
    width: 1008,
  });
  expect(chartScale(range, 'auto', 2, 1008)).toMatchObject({ pxPerDay: 20, width: 2000 });
  // Here 20 pixels over 100 days give 0.2, and the zoom makes that 0.02. The least width of a day
  // is applied before the zoom, so the result may fall below it.
  expect(chartScale(range, 'auto', 0.1, 28).pxPerDay).toBeCloseTo(0.02);
  expect(chartScale(range, 'week', 3, 1008)).toMatchObject({ pxPerDay: 15, width: 1500 });
});

test('the label behind the last bar of a long project has 200 pixels', () => {
  // The range spans 1000 days from the origin. Less 200 for the label, 800 pixels remain, or 0.8 a
  // day, which is tighter than 1000 pixels over all 1045 days.
  const range = { start: at('2026-02-08'), finish: at('2026-02-01') + 1000 * dayMs };
  expect(chartScale(range, 'auto', 1, 1008, true)).toMatchObject({ pxPerDay: 0.8, width: 1008 });
});

test.each<[TimescaleSetting, number, string, string]>([
  ['auto', 18, 'Feb 2026, Mar 2026', '1, 2, 3'],
  ['auto', 16, 'Feb 2026, Mar 2026', ', , '],
  ['auto', 15.9, 'Feb 2026, Mar 2026', '26, 02, 09'],
  ['auto', 4.3, 'Feb 2026, Mar 2026', '26, 02, 09'],
  ['auto', 4.2, '2026, 2027', 'Feb, Mar, Apr'],
  ['auto', 0.74, '2026, 2027', 'F, M, A'],
  ['auto', 0.73, '2026, 2027', 'Q1, Q2, Q3'],
  ['auto', 0.29, '2026, 2027', 'Q1, Q2, Q3'],
  ['auto', 0.28, '2026, 2027', 'H1, H2, H1'],
  ['quarter', 20, '2026, 2027', 'Q1, Q2, Q3'],
  ['week', 1.9, '2026, 2027', '26, 02, 09'],
  ['auto', 0.07, '2026, 2028', '2026, 2027, 2028'],
  ['year', 0.01, '2020, 2030', '2026, 2028, 2030'],
  ['quarter', 0.01, '2020, 2030', 'Q1, Q2, Q3'],
])('the timescale %s at %d pixels a day has %s over %s', (setting, pxPerDay, top, bottom) => {
  const scale = timescaleOver(at('2026-02-01'), 8000, pxPerDay, 0);
  const tiers = p6Timescale(setting, pxPerDay);
  const labels = (tier: keyof typeof tiers, count: number) =>
    tierCells(tiers[tier], scale, { left: 0, width: scale.width })
      .slice(0, count)
      .map(({ names }) => names[0])
      .join(', ');
  expect([labels('top', 2), labels('bottom', 3)]).toEqual([top, bottom]);
});

test('cells lie edge to edge, and the first and the last are cut at the edges of the chart', () => {
  // The ten days start on a Sunday, so the weeks hold 1, 7 and 2 of them. A cut cell keeps its
  // true start.
  const scale = timescaleOver(at('2026-02-01'), 10, 5, 0);
  expect(tierCells(p6Timescale('week', 5).bottom, scale, { left: 0, width: 900 })).toEqual([
    { start: at('2026-01-26'), left: 0, width: 5, names: ['26'] },
    { start: at('2026-02-02'), left: 5, width: 35, names: ['02'] },
    { start: at('2026-02-09'), left: 40, width: 10, names: ['09'] },
  ]);
});

test('a date in the year 26 makes a chart that a browser can lay out, with only the cells in view', () => {
  // Uncapped, 22 pixels times a zoom of 80 over some 730,000 days would be nearly 1.3 billion
  // pixels.
  const scale = chartScale({ start: at('0026-03-20'), finish: at('2026-03-27') }, 'day', 80, 1000);
  const { top, bottom } = p6Timescale('day', scale.pxPerDay);
  expect(scale.origin).toBe(at('0026-03-01'));
  expect(scale.width).toBeLessThan(10_000_000);
  expect(tierCells(top, scale, { left: 0, width: 10 })[0].names[0]).toBe('Mar 0026');

  const inView = { left: offsetOf(scale, at('2026-03-02')), width: 1000 };
  expect(tierCells(top, scale, inView)[0].names[0]).toBe('Mar 2026');
  expect(tierCells(bottom, scale, inView).length).toBeLessThan(100);
  expect(cellCount(bottom, scale)).toBe(scale.days);
});
