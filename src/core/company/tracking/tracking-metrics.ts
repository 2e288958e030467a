import type { TrackingRow } from './summarize-project';

export type TrackingFormat = 'pct' | 'money' | 'ratio' | 'days' | 'count';

/** The figures that projects can be compared by. */
export const trackingMetrics = [
  { key: 'earnedPct', label: 'Performance % Complete', format: 'pct' },
  { key: 'plannedPct', label: 'Planned % Complete', format: 'pct' },
  { key: 'bac', label: 'Budget at Completion', format: 'money' },
  { key: 'ac', label: 'Actual Cost', format: 'money' },
  { key: 'eac', label: 'Estimate at Completion', format: 'money' },
  { key: 'spi', label: 'Schedule Performance Index', format: 'ratio' },
  { key: 'cpi', label: 'Cost Performance Index', format: 'ratio' },
  { key: 'finishVarianceDays', label: 'Finish Variance (days)', format: 'days' },
  { key: 'minFloatDays', label: 'Lowest Total Float (days)', format: 'days' },
  { key: 'critical', label: 'Critical Activities (open)', format: 'count' },
] as const satisfies readonly { key: keyof TrackingRow; label: string; format: TrackingFormat }[];

/** By which rules the figures go, as other places tell some of them by others. */
export const trackingRules =
  'Percentages, SPI and CPI go by cost. EAC is actual + remaining cost. Finish variance: minus is late. Levels of effort count as activities.';

export type TrackingMetricKey = (typeof trackingMetrics)[number]['key'];

export function trackingMetric(key: TrackingMetricKey) {
  return trackingMetrics.find((metric) => metric.key === key) ?? trackingMetrics[0];
}
