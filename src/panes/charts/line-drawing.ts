import { commonDateForm, formatDay } from '../../basics/dates';
import { firstIndex } from '../../basics/numbers';
import type { Time } from '../../basics/time';
import type { ChartFormat, ChartMarker, ChartPoint, ChartSeries } from '../../core/reports/chart-series';
import { markAt } from './marks';
import { type ChartBox, type ChartScale, niceAxisMax, xOf, yOf } from './scale';

interface DrawnLine {
  series: ChartSeries;
  /** The paths of the line, of the area under it and of its marks; empty without a value. */
  line: string;
  area: string;
  marks: string;
}

interface EndLabel {
  id: string;
  color: string;
  text: string;
  y: number;
}

/** The scale that holds all points; null when there is none. */
export function lineScale(list: readonly ChartSeries[], box: ChartBox, yMax?: number): ChartScale | null {
  let from = Number.POSITIVE_INFINITY;
  let to = Number.NEGATIVE_INFINITY;
  let most = 0;
  for (const { points } of list) {
    for (const { t, v } of points) {
      from = Math.min(from, t);
      to = Math.max(to, t);
      most = Math.max(most, v ?? 0);
    }
  }
  return Number.isFinite(from) ? { box, from, to, max: yMax ?? niceAxisMax(most) } : null;
}

export function drawLines(list: readonly ChartSeries[], scale: ChartScale): DrawnLine[] {
  return list.map((series, place) => {
    const spots = series.points.flatMap(({ t, v }) => (v === null ? [] : [{ x: xOf(scale, t), y: yOf(scale, v) }]));
    const line = linePath(spots);
    const ground = `V${yOf(scale, 0).toFixed(1)}H${spots[0]?.x.toFixed(1)}Z`;
    const hasArea = !series.dashed && spots.length > 1;
    return { series, line, area: hasArea ? line + ground : '', marks: marksAlong(spots, place, list.length) };
  });
}

export function linePath(spots: readonly { x: number; y: number }[]): string {
  return spots.map(({ x, y }, i) => `${i === 0 ? 'M' : 'L'}${x.toFixed(1)},${y.toFixed(1)}`).join('');
}

const markDistance = 80;

/** Marks at some distance from each other and at the end; those of lines that lie on each other take turns. */
function marksAlong(spots: readonly { x: number; y: number }[], place: number, count: number): string {
  let next = (spots[0]?.x ?? 0) + (markDistance * (place + 0.5)) / count;
  const marked = spots.filter(({ x }, i) => {
    if (x < next && i < spots.length - 1) return false;
    next = Math.max(next, x) + markDistance;
    return true;
  });
  return marked.map(({ x, y }) => markAt(place, x, y)).join('');
}

/** What stands behind the ends of the lines, moved apart where they end close to each other. */
export function endLabels(list: readonly ChartSeries[], scale: ChartScale, format: ChartFormat): EndLabel[] {
  const labels = list.flatMap((series): EndLabel[] => {
    const last = lastValue(series);
    if (!last) return [];
    const value = format(last.v);
    const name = shortened(series.short ?? series.label, endRoom - value.length - 1);
    const { id, color, endNote } = series;
    const label = { id, color, text: `${name} ${value}`, y: yOf(scale, last.v) };
    return endNote ? [label, { ...label, id: `${id} note`, text: endNote }] : [label];
  });
  labels.sort((a, b) => a.y - b.y);
  for (let i = 1; i < labels.length; i++) labels[i].y = Math.max(labels[i].y, labels[i - 1].y + labelDistance);
  // Lines that all end at the bottom would push their labels over the names of the months.
  let lowest = scale.box.bottom;
  for (let i = labels.length - 1; i >= 0 && labels[i].y > lowest; i--, lowest -= labelDistance) labels[i].y = lowest;
  return labels;
}

const labelDistance = 13;
/** The characters that the room beside the plot holds. */
const endRoom = 14;

function shortened(text: string, most: number): string {
  return text.length <= most ? text : `${text.slice(0, Math.max(1, most - 1)).trimEnd()}…`;
}

function lastValue({ points }: ChartSeries): { t: Time; v: number } | undefined {
  return points.findLast((point): point is { t: Time; v: number } => point.v !== null);
}

/** The point of a series that holds at a time: the latest one up to it. */
export function pointAt({ points }: ChartSeries, time: Time): ChartPoint | undefined {
  return points[firstIndex(points, ({ t }) => t > time + 1) - 1];
}

/** Says what the lines show to those who cannot see them. */
export function linesInWords(
  list: readonly ChartSeries[],
  { from, to }: ChartScale,
  markers: readonly ChartMarker[],
  format: (value: number) => string,
  dateForm = commonDateForm,
): string {
  const day = (time: Time) => formatDay(time, dateForm);
  const ends = list.map((series) => {
    const last = lastValue(series);
    return `${series.label}: ${last ? `${format(last.v)} on ${day(last.t)}` : 'no values'}`;
  });
  const named = markers.filter(({ label }) => label !== '').map(({ label, t }) => `${label}: ${day(t)}`);
  return [`${day(from)} to ${day(to)}`, ...ends, ...named].join('. ');
}
