/*
 * Shows planned and actual progress by group, with a total beneath. `groupProgress` works out both
 * from the dimension, basis and weightage of the widget; the columns then format the same fields
 * for groups and total alike.
 */
import type { Schedule } from '../../schedule/schedule';
import { fillPlaceholders } from '../dashboard-texts';
import { groupProgress, type ProgressRow, totalKey } from '../progress/group-progress';
import { formatPercent, formatPercentShort } from '../texts';
import type { Widget } from '../widget';
import type { ReportColumn, ReportTable } from './report-table';
import { widgetBasis } from './widget-basis';

/** What a table of the weighted progress shows. */
export function progressTable(schedule: Schedule, widget: Widget): ReportTable<ProgressRow> {
  const { dimension = 'wbs1', weightage, totalLabel, title } = widget;
  const { rows, total } = groupProgress(schedule, { dimension, basis: widgetBasis(widget), weightage });
  // The head and the label of the total fall back on empty texts as well as absent ones: a title
  // that is filled to nothing gives "Overall", an empty `totalLabel` gives "TOTAL".
  return {
    columns: [
      {
        id: 'group',
        head: fillPlaceholders(title, schedule) || 'Overall',
        holds: 'name',
        // This `weightage` is the share of the row, not the widget setting of the same name.
        // Groups show it in brackets after their label; the total, known by `totalKey`, shows its
        // label alone.
        cell: ({ key, label, weightage }) => ({
          text: key === totalKey ? label : `${label} (${formatPercentShort(weightage)})`,
        }),
      },
      ...shares,
    ],
    rows,
    total: { ...total, label: totalLabel || 'TOTAL' },
    empty: noGroups,
    keyOf: ({ key }) => key,
  };
}

/** What tables of groups say when there is none. */
export const noGroups = 'No weighted activities.';

const shares: readonly ReportColumn<ProgressRow>[] = [
  { id: 'plan', head: 'Cum. BL Plan %', holds: 'figure', cell: ({ plan }) => ({ text: formatPercent(plan, 2) }) },
  { id: 'actual', head: 'Cum. Actual %', holds: 'figure', cell: ({ actual }) => ({ text: formatPercent(actual, 2) }) },
  {
    id: 'variance',
    head: 'Variance wrt BL (%)',
    holds: 'figure',
    cell: ({ variance }) => ({ text: formatPercent(variance, 2) }),
  },
];
