import { clamp, firstIndex } from '../../basics/numbers';
import { dayMs, type Time } from '../../basics/time';
import { comboColors } from '../../core/reports/chart-colors';
import type { ChartMarker, ComboLine, ComboPeriod } from '../../core/reports/chart-series';
import { block } from '../../panes/charts/bar-drawing';
import { linePath } from '../../panes/charts/line-drawing';
import { markAt } from '../../panes/charts/marks';
import {
  type AxisLabel,
  type ChartBox,
  type ChartScale,
  markerName,
  monthLabel,
  monthsOfPeriods,
  textWidth,
  xOf,
  yOf,
} from '../../panes/charts/scale';

/** The scale of the periods that are shown, in per cent. */
export function comboScale(shown: readonly ComboPeriod[], box: ChartBox): ChartScale {
  return { box, from: shown[0].t0, to: shown[shown.length - 1].t, max: 100 };
}

/** "Mar 26", by the second day: the first instant of a month may be told as the end of the one before. */
export function periodName({ t0 }: ComboPeriod): string {
  return monthLabel(t0 + dayMs);
}

export function periodLabels(shown: readonly ComboPeriod[], scale: ChartScale): AxisLabel[] {
  const names = shown.map((period) => ({ x: middleOf(period, scale), text: periodName(period) }));
  return monthsOfPeriods(names, scale.box);
}

export function middleOf({ t0, t }: ComboPeriod, scale: ChartScale): number {
  return xOf(scale, (t0 + t) / 2);
}

function barWidth(shown: readonly ComboPeriod[], { box }: ChartScale): number {
  return Math.max(2, ((box.right - box.left) / shown.length) * 0.36);
}

/** The bars of the periods at some places, one path for each kind: what is still to come lies on what is achieved. */
export function drawComboBars(
  shown: readonly ComboPeriod[],
  scale: ChartScale,
  places: Iterable<number> = shown.keys(),
): Record<keyof typeof comboColors, string> {
  const width = barWidth(shown, scale);
  const paths = { bl: '', act: '', rem: '' };
  for (const place of places) {
    const { bl, act, rem } = shown[place];
    const middle = middleOf(shown[place], scale);
    const bar = (x: number, from: number, to: number) => {
      const top = heightOf(scale, to);
      return to > from ? block(x, top, width, heightOf(scale, from) - top) : '';
    };
    paths.bl += bar(middle - width - 1, 0, bl);
    paths.act += bar(middle + 1, 0, act);
    paths.rem += bar(middle + 1, Math.max(0, act), Math.max(0, act) + rem);
  }
  return paths;
}

function heightOf(scale: ChartScale, percent: number): number {
  return yOf(scale, clamp(percent, 0, 100));
}

interface Spot {
  x: number;
  y: number;
  value: number;
  /** Stands out, by its mark and, if there is room, by its value. */
  isMarked: boolean;
}

interface DrawnComboLine {
  line: ComboLine;
  path: string;
  marks: string;
  spots: readonly Spot[];
}

/** The lines within the time that is shown. */
export function drawComboLines(lines: readonly ComboLine[], count: number, scale: ChartScale): DrawnComboLine[] {
  const step = Math.ceil(count / Math.max(1, Math.floor(scale.box.width / 60)));
  const hasDots = count <= scale.box.width / 10;
  return lines.map((line, place) => {
    const points = line.points.filter(
      (point): point is { t: Time; v: number } =>
        point.v !== null && point.t >= scale.from - 1 && point.t <= scale.to + 1,
    );
    const spots = points.map(({ t, v }, i) => ({
      x: xOf(scale, t),
      y: heightOf(scale, v),
      value: v,
      isMarked: i % step === 0 || i === points.length - 1,
    }));
    return {
      line,
      spots,
      path: linePath(spots),
      marks: spots.map(({ x, y, isMarked }) => (isMarked ? markAt(place, x, y) : hasDots ? dotAt(x, y) : '')).join(''),
    };
  });
}

function dotAt(x: number, y: number): string {
  return `M${x.toFixed(1)},${y.toFixed(1)}m-2,0a2,2 0 1 0 4,0a2,2 0 1 0 -4,0z`;
}

/** A value at its place in the chart. */
export interface ValueLabel {
  x: number;
  /** The line that the text stands on. */
  y: number;
  text: string;
  color: string;
}

/** The values beside the lines and over the bars, as far as none collides with another, a line or the marker's text. */
export function valueLabels(
  drawn: readonly DrawnComboLine[],
  /** The periods whose bars are drawn. */
  bars: readonly ComboPeriod[],
  marker: ChartMarker,
  scale: ChartScale,
): ValueLabel[] {
  const placed: ValueLabel[] = [markerRoom(marker, scale)];
  const markedX = xOf(scale, marker.t);
  const isCrossed = (label: ValueLabel) =>
    Math.abs(label.x - markedX) <= textWidth(label.text) / 2 || drawn.some(({ spots }) => crosses(spots, label));
  // The ends of the lines tell most.
  const ofLines = drawn.flatMap(lineLabels).sort((a, b) => Number(b.isEnd) - Number(a.isEnd));
  for (const { isEnd, ...point } of ofLines) {
    // Lines that meet have the same value there.
    if (placed.some((other) => other.text === point.text && overlaps(other, point))) continue;
    const free = besidePoint
      .map(([right, down]) => ({ ...point, x: point.x + right, y: point.y + down }))
      .filter((label) => label.y < scale.box.bottom && isFree(label, placed));
    const clear = free.find((label) => !isCrossed(label) && !isOnBar(label, bars, scale));
    if (clear) placed.push(clear);
    else if (isEnd && free.length > 0) placed.push(free[0]);
  }
  for (const label of barLabels(bars, scale)) if (isFree(label, placed) && !isCrossed(label)) placed.push(label);
  return placed.slice(1);
}

function markerRoom(marker: ChartMarker, scale: ChartScale): ValueLabel {
  const { x, y, isAtEnd } = markerName(marker, scale);
  const half = textWidth(marker.label) / 2;
  return { x: isAtEnd ? x - half : x + half, y, text: marker.label, color: '' };
}

/** The values that a line tells, each at its point. */
function lineLabels({ line, spots }: DrawnComboLine): (ValueLabel & { isEnd: boolean })[] {
  const firstFull = spots.findIndex(({ value }) => value >= full);
  return spots.flatMap(({ x, y, value, isMarked }, place) => {
    const isShown = value >= full ? place === firstFull : isMarked;
    const isEnd = place === spots.length - 1 || place === firstFull;
    return isShown ? [{ x, y, text: percentText(value), color: line.color, isEnd }] : [];
  });
}

const full = 99.95;

function barLabels(shown: readonly ComboPeriod[], scale: ChartScale): ValueLabel[] {
  const width = barWidth(shown, scale);
  if (width < 9) return [];
  return shown.flatMap((period, place) => {
    if (shown.length > 24 && place % 2 === 1) return [];
    const { bl, act, rem } = period;
    const middle = middleOf(period, scale);
    const label = (x: number, value: number, color: string): ValueLabel[] =>
      value < 0.95 ? [] : [{ x, y: heightOf(scale, value) - 3, text: percentText(value), color }];
    return [
      ...label(middle - 1 - width / 2, bl, comboColors.bl),
      ...label(middle + 1 + width / 2, act + rem, rem > act ? comboColors.rem : comboColors.act),
    ];
  });
}

/** "53.1", and "100" for what is all but that. */
function percentText(value: number): string {
  return value >= full ? '100' : value.toFixed(1);
}

const labelHeight = 11;
/** Where the value of a point can stand. Lines rise, so there is room above before it, and below after it. */
const besidePoint = [
  [-6, -7],
  [6, 14],
  [-15, -5],
  [15, 12],
  [-6, 14],
];

/** Whether a line runs through a label: within its width, the line comes to some height of the text. */
function crosses(spots: readonly Spot[], { x, y, text }: ValueLabel): boolean {
  const half = textWidth(text) / 2;
  const [first, end] = [x - half, x + half].map((edge) => firstIndex(spots, (spot) => spot.x >= edge));
  const heights = spots.slice(first, end).map((spot) => spot.y);
  for (const [edge, next] of [
    [x - half, first],
    [x + half, end],
  ]) {
    if (next === 0 || next === spots.length) continue;
    const [a, b] = [spots[next - 1], spots[next]];
    heights.push(a.y + ((b.y - a.y) * (edge - a.x)) / (b.x - a.x));
  }
  return heights.some((height) => height < y + 2) && heights.some((height) => height > y - labelHeight);
}

/** Whether a label would stand on a bar, whose colour it is not made for. */
function isOnBar({ x, y, text }: ValueLabel, shown: readonly ComboPeriod[], scale: ChartScale): boolean {
  const reach = textWidth(text) / 2 + barWidth(shown, scale);
  return shown.some((period) => {
    const { bl, act, rem } = period;
    return Math.abs(middleOf(period, scale) - x) < reach && heightOf(scale, Math.max(bl, act + rem)) < y;
  });
}

function isFree(label: ValueLabel, placed: readonly ValueLabel[]): boolean {
  return !placed.some((other) => overlaps(other, label));
}

function overlaps(a: ValueLabel, b: ValueLabel): boolean {
  const room = (textWidth(a.text) + textWidth(b.text)) / 2 + 5;
  return Math.abs(a.x - b.x) < room && Math.abs(a.y - b.y) < labelHeight;
}
