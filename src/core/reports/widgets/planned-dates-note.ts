/*
 * Puts a note on cards that compare with a baseline, built from the text that
 * `datesWithoutBaseline` gives for the schedule. Whether a card compares follows from its kind
 * and, for some kinds, from its metric, rows, filter or columns.
 */
import { datesWithoutBaseline } from '../../schedule/assigned-baseline';
import type { Schedule } from '../../schedule/schedule';
import { isBaselineMetric } from '../metrics/baseline-metrics';
import type { Widget, WidgetKind } from '../widget';
import { shownTableColumns } from './tables/activity-table';

/** What a card says that compares with a baseline where none is assigned; null for all others. */
export function plannedDatesNote(widget: Widget, schedule: Schedule | null): string | null {
  // The schedule is asked only after the widget is known to compare. No schedule, no comparison
  // and no text from the schedule all end in null.
  const dates = schedule && comparesWithBaseline(widget) && datesWithoutBaseline(schedule);
  return dates ? `${dates} (no baseline)` : null;
}

/**
 * The default metric is the one that `kpiTileContent` uses, so a tile without a metric is judged
 * by the figure it shows.
 */
function comparesWithBaseline({ kind, metric = 'spi', rows, filter, columns }: Widget): boolean {
  switch (kind) {
    case 'kpi':
      return isBaselineMetric(metric);
    case 'gauge':
      return isBaselineMetric(metric) || plannedProgress.has(metric);
    case 'info':
    case 'cards':
      return rows?.some((row) => isBaselineMetric(row.metric)) ?? false;
    case 'table':
      // A table that names no columns is judged by the default ones, which include `blFinish` and
      // `variance`.
      return filter === 'late' || shownTableColumns(columns).some((id) => baselineColumns.has(id));
    default:
      return baselineKinds.has(kind);
  }
}

/** The metrics whose dial has a mark for what was planned. */
const plannedProgress: ReadonlySet<string> = new Set(['percentComplete', 'actualPct']);

const baselineColumns: ReadonlySet<string> = new Set(['blStart', 'blFinish', 'variance']);

const baselineKinds: ReadonlySet<WidgetKind> = new Set([
  'scurve',
  'pscurve',
  'phasecurves',
  'groupbars',
  'quantity',
  'combo',
  'milestones',
  'progress',
  'controltable',
]);
