/*
 * Checks the slots of two series in two periods, and the paths drawn in them.
 */
import { expect, test } from 'vitest';
import type { ChartBar } from '../../core/reports/chart-series';
import { standardBox } from '../../panes/charts/scale';
import { drawPeriods, periodSlots } from './period-drawing';

test('the values of a period stand side by side; none and zero draw nothing', () => {
  const period = (a: number | null, b: number): ChartBar => ({ t: 0, values: new Map(Object.entries({ a, b })) });
  const periods = [period(1, 0.5), period(null, 0)];
  const list = ['a', 'b'].map((id) => ({ id, label: id, color: '' }));
  // A slot is 246 wide here: (246 - 4) / 2 - 2 leaves 119 for a bar, and the second starts at 2 +
  // 119 + 2 = 123.
  const slots = periodSlots(periods, list, standardBox);
  expect(slots.bars).toEqual([
    { x: 2, width: 119 },
    { x: 123, width: 119 },
  ]);
  const drawn = (places?: number[]) => drawPeriods(periods, list, slots, places).map(({ path }) => path);
  // The second is half as high, and with its neighbour all that there is to draw.
  expect(drawn()).toEqual([
    expect.stringMatching(/^M59.00,12.00h.*v200.00/),
    expect.stringMatching(/^M180.00,113.00h.*v99.00/),
  ]);
  // Each series keeps its entry even when its path is empty.
  expect(drawn([1])).toEqual(['', '']);
});
