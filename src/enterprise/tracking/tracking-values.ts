import type { TrackingFormat } from '../../core/company/tracking/tracking-metrics';
import { formatMoney } from '../../core/fields/display';

/** A figure of a project in its format; the empty text for a missing one. */
export function formatTrackingValue(value: number | null, format: TrackingFormat): string {
  return value === null ? '' : formats[format](value);
}

/** "45.0%", of a value from 0 to 100. */
export function formatPct(value: number): string {
  return `${value.toFixed(1)}%`;
}

export function formatRatio(value: number): string {
  return value.toFixed(2);
}

const formats: Readonly<Record<TrackingFormat, (value: number) => string>> = {
  pct: formatPct,
  money: formatMoney,
  ratio: formatRatio,
  days: (value) => `${value.toFixed(1)} d`,
  count: String,
};
