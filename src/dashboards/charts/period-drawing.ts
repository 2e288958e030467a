import type { ChartBar, ColoredSeries } from '../../core/reports/chart-series';
import { block, type DrawnBars } from '../../panes/charts/bar-drawing';
import { type ChartBox, niceAxisMax, yOf } from '../../panes/charts/scale';

/** Where the bars of a period stand, side by side. */
interface PeriodSlots {
  box: ChartBox;
  slot: number;
  /** The left edge and the width of the bar of each series within its slot. */
  bars: { x: number; width: number }[];
  max: number;
}

export function periodSlots(periods: readonly ChartBar[], list: readonly ColoredSeries[], box: ChartBox): PeriodSlots {
  let most = 0;
  for (const { values } of periods) for (const { id } of list) most = Math.max(most, values.get(id) ?? 0);
  const slot = Math.max(0, box.right - box.left) / periods.length;
  const width = Math.max(2, (slot - 4) / list.length - 2);
  const bars = list.map((_, place) =>
    // Too thin to be told apart side by side, they stand before each other.
    slot < 4 * list.length
      ? { x: (place * slot) / 5, width: slot * (1 - 0.4 * place) }
      : { x: 2 + place * (width + 2), width },
  );
  return { box, slot, bars, max: niceAxisMax(most) };
}

/** The bars of the periods at some places of the list. */
export function drawPeriods(
  periods: readonly ChartBar[],
  list: readonly ColoredSeries[],
  { box, slot, bars, max }: PeriodSlots,
  places: Iterable<number> = periods.keys(),
): DrawnBars[] {
  const shown = [...places];
  return list.map((series, index) => ({
    series,
    path: shown
      .map((place) => {
        const value = periods[place].values.get(series.id) ?? 0;
        if (value <= 0) return '';
        const y = yOf({ box, max }, value);
        const { x, width } = bars[index];
        return block(box.left + place * slot + x, y, width, box.bottom - y);
      })
      .join(''),
  }));
}
