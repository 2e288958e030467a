import { commonDateForm, formatDay } from '../../basics/dates';
import { clamp, firstIndex, sum } from '../../basics/numbers';
import { dayMs, type Time } from '../../basics/time';
import { overflowSeriesColor } from '../../core/reports/chart-colors';
import type { ChartBar, ColoredSeries } from '../../core/reports/chart-series';
import { formatCompact } from '../../core/reports/texts';
import { barAxis, type ChartBox, type ChartScale, xOf, yOf } from './scale';

/** All bars of a series as one path, so that even hundreds of series are drawn quickly. */
export interface DrawnBars {
  series: ColoredSeries;
  path: string;
}

/** The scale of stacks that follow each other in time, each as long as the first. */
export function stackScale(bars: readonly ChartBar[], list: readonly ColoredSeries[], box: ChartBox): ChartScale {
  const from = bars[0].t;
  const length = bars.length > 1 ? bars[1].t - from : 7 * dayMs;
  const ends = bars.map(({ values }) => {
    const parts = list.map(({ id }) => values.get(id) ?? 0);
    return [sum(parts.filter((part) => part < 0)), sum(parts.filter((part) => part > 0))];
  });
  const lowest = ends.reduce((least, [below]) => Math.min(least, below), 0);
  const highest = ends.reduce((most, [, above]) => Math.max(most, above), 0);
  return { box, from, to: bars[bars.length - 1].t + length, ...barAxis(lowest, highest) };
}

export function barTotal({ values }: ChartBar, list: readonly ColoredSeries[]): number {
  return sum(list.map(({ id }) => values.get(id) ?? 0));
}

/** A series with its value at one time. */
interface BarPart extends ColoredSeries {
  value: number;
}

/** What a bar is made of; of many parts only the largest, with the sum of the others. */
export function largestParts({ values }: ChartBar, list: readonly ColoredSeries[]): BarPart[] {
  const parts = list
    .map((series) => ({ ...series, value: values.get(series.id) ?? 0 }))
    .filter(({ value }) => Math.abs(value) > 1e-6);
  if (parts.length <= mostParts) return parts;
  const largest = parts.toSorted((a, b) => Math.abs(b.value) - Math.abs(a.value));
  const others = largest.splice(mostParts - 1);
  const value = sum(others.map((part) => part.value));
  return [...largest, { id: '', label: `${others.length} others`, color: overflowSeriesColor, value }];
}

const mostParts = 9;

/** Says what the stacks show to those who cannot see them. */
export function stacksInWords(
  bars: readonly ChartBar[],
  list: readonly ColoredSeries[],
  unit?: string,
  dateForm = commonDateForm,
): string {
  const day = (time: Time) => formatDay(time, dateForm);
  const totals = new Map<string, number>();
  let highest = { t: 0, total: -1 };
  for (const bar of bars) {
    for (const { id } of list) totals.set(id, (totals.get(id) ?? 0) + (bar.values.get(id) ?? 0));
    const total = barTotal(bar, list);
    if (total > highest.total) highest = { t: bar.t, total };
  }
  const parts = largestParts({ t: 0, values: totals }, list);
  return [
    `${day(bars[0].t)} to ${day(bars[bars.length - 1].t)}`,
    `Most: ${formatCompact(highest.total, unit)} in the week of ${day(highest.t)}`,
    ...parts.map(({ label, value }) => `${label}: ${formatCompact(value, unit)}`),
  ].join('. ');
}

/** The place of the bar at a time. */
export function barAt(bars: readonly ChartBar[], time: Time): number {
  return firstIndex(bars, ({ t }) => t > time) - 1;
}

/** The stacks at some places of the list; each series lies on those before it. What is less than nothing hangs below. */
export function drawStacks(
  bars: readonly ChartBar[],
  list: readonly ColoredSeries[],
  scale: ChartScale,
  places: Iterable<number> = bars.keys(),
): DrawnBars[] {
  const slot = (scale.box.right - scale.box.left) / bars.length;
  // Of narrow bars, the gap to the next one must not take the half.
  const width = Math.max(2, slot - Math.min(2, slot / 5));
  const blocks = list.map((): string[] => []);
  for (const place of places) {
    const { t, values } = bars[place];
    const x = xOf(scale, t) + (slot - width) / 2;
    let [above, below] = [0, 0];
    for (const [index, { id }] of list.entries()) {
      const value = values.get(id) ?? 0;
      if (value === 0) continue;
      const bottom = yOf(scale, value > 0 ? above : below + value);
      if (value > 0) above += value;
      else below += value;
      const height = bottom - yOf(scale, value > 0 ? above : below - value);
      // The gap to the next part is left out where it would leave next to nothing.
      const gap = clamp(height - 2, 0, 2);
      blocks[index].push(block(x, bottom - height + gap / 2, width, height - gap));
    }
  }
  return list.map((series, index) => ({ series, path: blocks[index].join('') }));
}

/** A rectangle whose corners are rounded where it is large enough for that to be seen. */
export function block(x: number, y: number, width: number, height: number): string {
  const [w, h] = [width.toFixed(2), height.toFixed(2)];
  if (width < 4 || height < 4) return `M${x.toFixed(2)},${y.toFixed(2)}h${w}v${h}h-${w}z`;
  const [across, down] = [(width - 2).toFixed(2), (height - 2).toFixed(2)];
  const corner = (dx: number, dy: number) => `a1,1 0 0 1 ${dx},${dy}`;
  return `M${(x + 1).toFixed(2)},${y.toFixed(2)}h${across}${corner(1, 1)}v${down}${corner(-1, 1)}h-${across}${corner(-1, -1)}v-${down}${corner(1, -1)}z`;
}
