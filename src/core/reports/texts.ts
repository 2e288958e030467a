import { roundTo } from '../../basics/numbers';
import { dayInFilesAndReports, type Time } from '../../basics/time';
import type { ActivityStatus } from '../schedule/activity';

/** "05-Mar-24"; a dash for a missing date. */
export function reportDay(time: Time | null | undefined): string {
  return time == null || Number.isNaN(new Date(time).getTime()) ? '–' : dayInFilesAndReports(time);
}

export const statusTexts: Readonly<Record<ActivityStatus, string>> = {
  complete: 'Complete',
  'in-progress': 'In progress',
  'not-started': 'Not started',
};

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

/** A number with a fixed number of decimals, such as "4.5m"; a dash when there is none. */
export function formatDecimals(value: number | null, decimals: number, unit = ''): string {
  if (value === null || !Number.isFinite(value)) return '–';
  return withoutEmptySign(value.toFixed(decimals)) + unit;
}

/** A share in per cent with a fixed number of decimals, such as "47.50%". */
export function formatPercent(fraction: number | null, decimals: number): string {
  return formatDecimals(fraction === null ? null : fraction * 100, decimals, '%');
}

/** "-0.0" as "0.0". */
function withoutEmptySign(text: string): string {
  return Number(text) === 0 ? text.replace('-', '') : text;
}
