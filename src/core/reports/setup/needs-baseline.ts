import { isBaselineMetric } from '../metrics/baseline-metrics';
import type { Widget, WidgetKind } from '../widget';
import { type ReadinessCheck, readinessMet, unmetChecks } from './readiness';

/** The kinds of widget that say nothing without a baseline. */
const baselineWidgetKinds: ReadonlySet<WidgetKind> = new Set(['scurve', 'progress', 'pscurve']);

/** Whether a widget has to wait for a baseline. Gauges and figure cards never do: they leave out what they lack. */
export function needsBaseline({ kind, metric, rows }: Pick<Widget, 'kind' | 'metric' | 'rows'>): boolean {
  if (kind === 'kpi') return isBaselineMetric(metric);
  return baselineWidgetKinds.has(kind) || (kind === 'info' && !!rows?.some((row) => isBaselineMetric(row.metric)));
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
