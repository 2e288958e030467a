import { roundTo } from '../../basics/numbers';
import { dayMs, monthAbbrev, monthStartPlus, shortYear, type Time } from '../../basics/time';

/** The room of a chart in its own units; it is scaled to the width of the page. */
export const chartWidth = 640;
export const chartHeight = 240;
/** What lies around the plot: values at the left, the last value of each series at the right, months below. */
export const chartPadding = { left: 56, right: 92, top: 12, bottom: 26 } as const;

const seriesColors = ['#2a78d6', '#eb6834', '#1baf7a', '#eda100', '#e87ba4', '#008300', '#6250d6', '#e34948'] as const;
export const chartPalette: readonly string[] = seriesColors;
/** For every series beyond the palette: a repeated colour would stand for two things. */
export const overflowSeriesColor = '#8a8f98';

export const toneColors = {
  good: '#0ca30c',
  warning: '#fab219',
  serious: '#ec835a',
  critical: '#d03b3b',
  neutral: '#8a8f98',
  info: '#2a78d6',
} as const;

/** On rings grey is a slice like the others, not a mere mark. */
export const donutToneColors = { ...toneColors, neutral: '#b9bec6' } as const;

export const comboColors = { bl: '#4b4fc4', act: '#1fbf5f', rem: '#f08c5a' } as const;

/** The colour of the series at a place of the list. */
export function seriesColor(place: number): string {
  return seriesColors[place] ?? overflowSeriesColor;
}

/** The end of a value axis: the first of 1, 2, 2.5, 5 and 10 times a power of ten that holds the value. */
export function niceAxisMax(value: number): number {
  if (value <= 0) return 1;
  const power = 10 ** Math.floor(Math.log10(value));
  return ([1, 2, 2.5, 5].find((step) => step * power >= value) ?? 10) * power;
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

/** A number in few signs: 1234567 as "1.23M", 12345 as "12k", 1234 as "1.2k", 12.4 as "12", 9.5 as "9.5". */
export function formatCompact(value: number, unit = ''): string {
  const text = compactText(value);
  return unit === '' ? text : `${text} ${unit}`;
}

function compactText(value: number): string {
  const size = Math.abs(value);
  if (size >= 1_000_000) return `${(value / 1_000_000).toFixed(2)}M`;
  if (size >= 10_000) return `${roundTo(value / 1000, 0)}k`;
  if (size >= 1000) return `${(value / 1000).toFixed(1)}k`;
  return size >= 10 ? String(roundTo(value, 0)) : withoutEmptySign(value.toFixed(1));
}

/** A share in whole percent, with one decimal while it is below ten: "13%", "9.5%". */
export function formatPercentShort(fraction: number): string {
  const percent = fraction * 100;
  if (fraction === 0 || percent >= 10) return `${roundTo(percent, 0)}%`;
  return `${withoutEmptySign(percent.toFixed(1))}%`;
}

/** An index such as SPI: "0.96"; a dash when there is none. */
export function formatTwoDecimals(value: number | null): string {
  return formatDecimals(value, 2);
}

/** A figure with a fixed number of decimals, such as "4.5m"; a dash when there is none. */
export function formatDecimals(value: number | null, decimals: number, unit = ''): string {
  if (value === null || !Number.isFinite(value)) return '–';
  return withoutEmptySign(value.toFixed(decimals)) + unit;
}

export function formatPercent2(fraction: number): string {
  return `${withoutEmptySign((fraction * 100).toFixed(2))}%`;
}

/** "-0.0" as "0.0". */
function withoutEmptySign(text: string): string {
  return Number(text) === 0 ? text.replace('-', '') : text;
}
