import { executionMetricIds, executionMetrics } from '../metrics/execution-metrics';
import type { Widget, WidgetKind } from '../widget';
import { type ReadinessCheck, readinessMet, unmetChecks } from './readiness';

/** The metrics whose value compares with a baseline. */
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

/** The kinds of widget that say nothing without a baseline. */
const baselineWidgetKinds: ReadonlySet<WidgetKind> = new Set(['scurve', 'progress', 'pscurve']);

/** Whether a widget has to wait for a baseline. Gauges and figure cards never do: they leave out what they lack. */
export function needsBaseline({ kind, metric, rows }: Pick<Widget, 'kind' | 'metric' | 'rows'>): boolean {
  const compares = (id: string | null | undefined) => baselineMetricIds.has(id ?? '');
  if (kind === 'kpi') return compares(metric);
  return baselineWidgetKinds.has(kind) || (kind === 'info' && !!rows?.some((row) => compares(row.metric)));
}

/**
 * The labels of what the dashboard's project lacks for a widget; null when it can be shown. One with a project of its own
 * is not judged by the dashboard's.
 */
export function missingFor(widget: Widget, checks: readonly ReadinessCheck[]): string | null {
  if (widget.projectId || readinessMet(checks) || !needsBaseline(widget)) return null;
  return unmetChecks(checks)
    .map(({ label }) => label)
    .join(', ');
}
