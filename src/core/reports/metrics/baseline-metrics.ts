import { executionMetricIds, executionMetrics } from './execution-metrics';

/** Whether the value of a metric compares with a baseline. */
export function isBaselineMetric(id: string | null | undefined): boolean {
  return baselineMetricIds.has(id ?? '');
}

const baselineMetricIds: ReadonlySet<string> = new Set([
  'blPlanPct',
  'blUtm',
  'gapFtm',
  'sai',
  'blStart',
  'blFinish',
  'blDuration',
  'overrun',
  'finishVariance',
  'spi',
  'late',
  ...executionMetricIds.filter((id) => executionMetrics[id].needsBaseline),
]);
