/*
 * Prepares a bar chart that sets plan, actual and forecast side by side for groups of weighted
 * work. The widget is first reduced to its grouping, decimals and hidden series; contentOf,
 * wrapped by rememberedFigures, then works from those and the schedule. Groups come from
 * groupProgress and are followed by their total.
 */
import type { Schedule } from '../../../schedule/schedule';
import { seriesColor } from '../../chart-colors';
import type { ColoredSeries, GroupBarRow } from '../../chart-series';
import { type GroupProgressOptions, groupProgress } from '../../progress/group-progress';
import { noWeightsText } from '../../progress/weights';
import { rememberedFigures } from '../../remembered-figures';
import { formatPercent } from '../../texts';
import type { Widget } from '../../widget';
import { widgetGrouping } from '../widget-basis';
import type { WidgetContent } from '../widget-content';
import { allSeriesHidden } from './chart-parts';
import { hiddenSeries } from './hidden-series';

interface GroupBarsContent extends WidgetContent {
  /** Shares of the whole, from 0 to 1. The last row is the total. */
  rows: readonly GroupBarRow[];
  series: readonly ColoredSeries[];
  /** Says why there is nothing but the total. */
  note: string | null;
  fmt: (share: number) => string;
}

/** Plan against actual for each group of the work, and for all of it. */
export function groupBarsContent(schedule: Schedule, widget: Widget): GroupBarsContent {
  const { decimals = 1 } = widget;
  return contentOf(schedule, { ...widgetGrouping(widget), decimals, hidden: hiddenSeries(widget) });
}

interface Options extends GroupProgressOptions {
  /**
   * Part of the remembered options because `fmt` closes over it: the same schedule at 0 and at 2
   * decimals needs two contents.
   */
  decimals: number;
  hidden: readonly string[];
}

const contentOf = rememberedFigures((schedule, { decimals, hidden, ...options }: Options): GroupBarsContent => {
  const { rows, total } = groupProgress(schedule, options);
  // Filtering keeps the order of allSeries. The rows still carry the values of a hidden series.
  const series = allSeries.filter(({ id }) => !hidden.includes(id));
  return {
    missing: series.length === 0 ? allSeriesHidden : undefined,
    note: rows.length === 0 ? noWeightsText : null,
    rows: (rows.length > 0 ? [...rows, total] : []).map(({ key, label, plan, actual, forecast }) => ({
      key,
      label,
      values: { plan, actual, forecast },
    })),
    series,
    fmt: (share) => formatPercent(share, decimals),
  };
});

/**
 * These ids must match the keys of `values` in the rows and the ids that hiddenSeries lists.
 */
const allSeries: readonly ColoredSeries[] = [
  { id: 'plan', label: 'Cum. BL plan %', color: seriesColor(0) },
  { id: 'actual', label: 'Cum. actual %', color: seriesColor(1) },
  { id: 'forecast', label: 'Forecast %', color: seriesColor(3) },
];
