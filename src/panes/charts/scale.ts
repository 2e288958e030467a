import { dayMs, monthAbbrev, monthStartPlus, shortYear, type Time } from '../../basics/time';
import type { ChartMarker } from '../../core/reports/chart-series';

/** The room of a chart in its own units; it is scaled to its place. */
export const chartWidth = 640;
export const chartHeight = 240;
/** What lies around the plot: values at the left, the last value of each series at the right, months below. */
const chartPadding = { left: 56, right: 92, top: 12, bottom: 26 } as const;

/** The room of a chart and the edges of its plot, in units of its own: drawings are scaled to their place. */
export interface ChartBox {
  width: number;
  height: number;
  left: number;
  right: number;
  top: number;
  bottom: number;
  /** How many months can be named side by side. */
  mostMonths: number;
}

export const standardBox = boxOf(chartWidth, chartHeight, chartPadding, 12);
const compactPadding = { left: 40, right: 10, top: 10, bottom: 24 };
/** For narrow places, where the texts of the standard box would be too small to read. */
export const compactBox = boxOf(340, 190, compactPadding, 5);
/** For places that are low too. */
export const lowBoxes = { narrow: lowBox(320), medium: lowBox(440), wide: lowBox(620) };

function lowBox(width: number): ChartBox {
  return boxOf(width, 160, compactPadding, width / 55);
}

/** A box for a place of some size, with room over the plot for the name of a marker. */
export function fittedBox(width: number, height: number, hasEndLabels: boolean): ChartBox {
  const right = hasEndLabels && width >= 400 ? chartPadding.right : 14;
  const padding = { left: 44, right, top: markerRoom + 4, bottom: 26 };
  return boxOf(width, height, padding, Math.max(1, Math.floor((width - right - padding.left) / 55)));
}

/** The height over a plot in which the name of a marker stands clear of it. */
const markerRoom = 18;

/** Whether the last values of lines have room beside the plot. */
export function hasEndRoom({ width, right }: ChartBox): boolean {
  return width - right >= chartPadding.right;
}

export function boxOf(
  width: number,
  height: number,
  padding: Record<keyof typeof chartPadding, number>,
  mostMonths: number,
): ChartBox {
  const { left, right, top, bottom } = padding;
  return { width, height, left, right: width - right, top, bottom: height - bottom, mostMonths };
}

/** Where times and values stand in a box. */
export interface ChartScale {
  box: ChartBox;
  from: Time;
  to: Time;
  /** The value at the top of the plot. */
  max: number;
  /** Where something is less than zero, the value at its bottom, and those of the lines behind it. */
  min?: number;
  lines?: readonly number[];
}

/** The end of a value axis: the first of 1, 2, 2.5, 5 and 10 times a power of ten that holds the value. */
export function niceAxisMax(value: number): number {
  if (value <= 0) return 1;
  const power = 10 ** Math.floor(Math.log10(value));
  return ([1, 2, 2.5, 5].find((step) => step * power >= value) ?? 10) * power;
}

/** The value axis of bars, some of which may hang below zero. */
export function barAxis(lowest: number, highest: number): Pick<ChartScale, 'min' | 'max' | 'lines'> {
  const most = niceAxisMax(highest - lowest);
  // Less than that is a rounding error.
  if (lowest > -most / 1e6) return { max: most };
  const [, step] = gridValues(most);
  const [first, last] = [Math.floor(lowest / step), Math.ceil(highest / step)];
  const lines = Array.from({ length: last - first + 1 }, (_, place) => (first + place) * step);
  return { min: first * step, max: last * step, lines };
}

/** The values of the lines behind a plot, which they divide into some parts. */
export function gridValues(max: number, parts = 4): number[] {
  const part = max / parts;
  // A quarter of 5000 would be named "1.3k", and the lines seem to lie unevenly. A fifth is always round.
  const count = Number(part.toPrecision(2)) === part ? parts : 5;
  return Array.from({ length: count + 1 }, (_, place) => (place * max) / count);
}

export function xOf({ box, from, to }: ChartScale, time: Time): number {
  return box.left + ((time - from) / Math.max(1, to - from)) * (box.right - box.left);
}

export function yOf({ box, min = 0, max }: Pick<ChartScale, 'box' | 'min' | 'max'>, value: number): number {
  return box.bottom - ((value - min) / (max - min)) * (box.bottom - box.top);
}

/** The time at a place of the plot; null beside it. */
export function timeAtX({ box, from, to }: ChartScale, x: number): Time | null {
  if (x < box.left || x > box.right) return null;
  return from + ((x - box.left) / (box.right - box.left)) * (to - from);
}

/** Where the name of a marker begins or ends: over the plot if there is room, and on the side where it fits. */
export function markerName({ t, label }: ChartMarker, scale: ChartScale) {
  const { top, right } = scale.box;
  const x = xOf(scale, t);
  const isAtEnd = x + textWidth(label) > right;
  // In a narrow place it rather crosses its line than stands on the next card.
  return { x: isAtEnd ? Math.max(x - 3, textWidth(label)) : x + 3, y: top >= markerRoom ? top - 7 : top + 9, isAtEnd };
}

/** The starts of months to be marked on a time axis, fewer the longer it is; never that of the first month. */
export function monthTicks(from: Time, to: Time): Time[] {
  const days = (to - from) / dayMs;
  const step = days > 900 ? 6 : days > 400 ? 3 : days > 200 ? 2 : 1;
  const ticks: Time[] = [];
  for (let tick = monthStartPlus(from, 1); tick <= to; tick = monthStartPlus(tick, step)) ticks.push(tick);
  return ticks;
}

/** "Mar 26". */
export function monthLabel(time: Time): string {
  const date = new Date(time);
  return `${monthAbbrev(date)} ${shortYear(date)}`;
}

export interface AxisLabel {
  x: number;
  text: string;
}

/** The names of the months under a plot. */
export function monthLabels(scale: ChartScale): AxisLabel[] {
  const { width, mostMonths } = scale.box;
  return sparse(monthTicks(scale.from, scale.to), mostMonths).map((time) => ({
    // In a compact chart the last one could reach over the edge.
    x: Math.min(xOf(scale, time), width - halfMonthName),
    text: monthLabel(time),
  }));
}

const halfMonthName = 18;

/** The names of months under periods of time, each at the first one of its month. */
export function monthsOfPeriods(periods: readonly AxisLabel[], { mostMonths }: ChartBox): AxisLabel[] {
  const months = sparse(
    periods.filter(({ text }, place) => text !== periods[place - 1]?.text),
    mostMonths,
  );
  // A plot can begin with the last week of a month.
  const isCrowded = months.length > 1 && months[1].x - months[0].x < 2.5 * halfMonthName;
  return isCrowded ? months.slice(1) : months;
}

/** About how wide a text in a chart is. */
export function textWidth(text: string): number {
  return text.length * 6.2;
}

/** Every so many items of a list, from the first on, so that no more than a number of them stay. */
function sparse<Item>(list: readonly Item[], most: number): Item[] {
  const step = Math.ceil(list.length / most);
  return list.filter((_, place) => place % step === 0);
}
