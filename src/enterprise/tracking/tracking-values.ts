import type { TrackingFormat } from '../../core/company/tracking/tracking-metrics';
import { formatMoney } from '../../core/fields/display';
import { formatDecimals } from '../../core/reports/texts';

/** A figure of a project in its format; a dash for a missing one. */
export function formatTrackingValue(value: number | null, format: TrackingFormat): string {
  return value === null ? '–' : formats[format](value);
}

/** "45.0%", of a value from 0 to 100; a dash without one, as `formatRatio`. */
export function formatPct(value: number | null): string {
  return formatDecimals(value, 1, '%');
}

export function formatRatio(value: number | null): string {
  return formatDecimals(value, 2);
}

const formats: Readonly<Record<TrackingFormat, (value: number) => string>> = {
  pct: formatPct,
  money: formatMoney,
  ratio: formatRatio,
  days: (value) => formatDecimals(value, 1, ' d'),
  count: String,
};
