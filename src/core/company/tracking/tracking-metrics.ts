/*
 * Holds the list of figures that projects can be compared by, and the sentences that explain them.
 * The key type is derived from the list, so a figure added there becomes a valid key at once, and
 * the compiler checks that it is a field of a tracking row. The first entry doubles as the
 * fallback.
 */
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

/**
 * The literal keys survive only through "as const"; without it this would be any key of a tracking
 * row.
 */
export type TrackingMetricKey = (typeof trackingMetrics)[number]['key'];

/**
 * Sentences are joined in this order. A figure may stand under several, and one that stands under
 * none has no rule to show.
 */
const rules: readonly [sentence: string, of: readonly TrackingMetricKey[]][] = [
  ['Percentages, SPI and CPI go by cost.', ['earnedPct', 'plannedPct', 'spi', 'cpi']],
  ['Without a baseline, planned percentages and SPI go by planned or current dates.', ['plannedPct', 'spi']],
  ['EAC is actual + remaining cost.', ['eac']],
  ['Finish variance: minus is late.', ['finishVarianceDays']],
  ['Levels of effort count as activities.', ['critical']],
];

/** By which rules the figures go, or one of them, as other places tell some by others. */
export function trackingRules(metric?: TrackingMetricKey): string {
  // Without a metric every sentence is taken. With "spi" it is the first two, and with "bac" the
  // result is an empty text.
  return rules.flatMap(([sentence, of]) => (!metric || of.includes(metric) ? sentence : [])).join(' ');
}

/**
 * A key that is not in the list at run time yields the first metric, so callers need not handle
 * undefined.
 */
export function trackingMetric(key: TrackingMetricKey) {
  return trackingMetrics.find((metric) => metric.key === key) ?? trackingMetrics[0];
}
