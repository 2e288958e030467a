/*
 * Shows plan, actual progress and variance for each group of the work, with a total below. The
 * widget decides the grouping and weights, `groupProgress` does the sums, and the title of the
 * widget becomes the head of the first column.
 */
import type { Schedule } from '../../../schedule/schedule';
import { fillPlaceholders } from '../../dashboard/dashboard-texts';
import { groupProgress, type ProgressRow, totalKey } from '../../progress/group-progress';
import { noWeightsText } from '../../progress/weights';
import { formatPercent, formatPercentShort } from '../../texts';
import type { Widget } from '../../widget';
import { widgetGrouping } from '../widget-basis';
import type { ReportColumn, ReportTable } from './report-table';
import { figureColumn, reportNameColumn } from './table-columns';

/** What a table of the weighted progress shows. */
export function progressTableContent(schedule: Schedule, widget: Widget): ReportTable<ProgressRow> {
  const grouping = widgetGrouping(widget);
  const { rows, total } = groupProgress(schedule, grouping);
  // Placeholders are filled before the fallback is tried: "Works to {datadate}" becomes "Works to
  // 10-Mar-26", and only a title that ends up empty gives "Overall".
  return {
    missing: rows.length === 0 ? noWeightsText : undefined,
    columns: [reportNameColumn('group', fillPlaceholders(widget.title, schedule) || 'Overall', groupName), ...shares],
    rows,
    total,
    keyOf: ({ key }) => key,
  };
}

function groupName({ key, label, weightage }: ProgressRow): string {
  // A group carries its share of the weight, as in "Civil (75%)"; the total goes without.
  return key === totalKey ? label : `${label} (${formatPercentShort(weightage)})`;
}

const shares: readonly ReportColumn<ProgressRow>[] = [
  figureColumn('plan', 'Cum. BL Plan %', ({ plan }) => formatPercent(plan, 2)),
  figureColumn('actual', 'Cum. Actual %', ({ actual }) => formatPercent(actual, 2)),
  figureColumn('variance', 'Variance wrt BL (%)', ({ variance }) => formatPercent(variance, 2)),
];
