import type { Schedule } from '../../schedule/schedule';
import { seriesColor } from '../chart-colors';
import type { ColoredSeries, GroupBarRow } from '../chart-series';
import { type GroupProgressOptions, groupProgress } from '../progress/group-progress';
import { chosenValues, withChosenValues } from '../progress/slices';
import { rememberedFigures } from '../remembered-figures';
import type { Slice, Widget } from '../widget';
import { allHidden, noWeightedActivities } from './chart-texts';
import { widgetBasis } from './widget-basis';
import { hiddenSeries } from './widget-kinds';

export interface GroupBarsFigures {
  /** Shares of the whole, from 0 to 1. The last row is the total. */
  rows: readonly GroupBarRow[];
  series: readonly ColoredSeries[];
  /** Says what is missing, in place of the bars. */
  missing?: string;
}

/** Plan against actual for each group of the work, and for all of it. */
export function groupBarsFigures(schedule: Schedule, widget: Widget): GroupBarsFigures {
  const { dimension = 'wbs1', weightage, totalLabel } = widget;
  const hidden = hiddenSeries(widget);
  return figuresOf(schedule, { dimension, basis: widgetBasis(widget), weightage, totalLabel, hidden });
}

interface Options extends GroupProgressOptions {
  totalLabel: string | undefined;
  hidden: readonly string[];
}

const figuresOf = rememberedFigures((schedule, { totalLabel, hidden, ...options }: Options): GroupBarsFigures => {
  const { rows, total } = groupProgress(schedule, options);
  const series = allSeries.filter(({ id }) => !hidden.includes(id));
  return {
    ...(rows.length === 0 ? { missing: noWeightedActivities } : series.length === 0 && { missing: allHidden }),
    rows: [...rows, { ...total, label: totalLabel || total.label }].map(({ key, label, plan, actual, forecast }) => ({
      key,
      label,
      values: { plan, actual, forecast },
    })),
    series,
  };
});

const allSeries: readonly ColoredSeries[] = [
  { id: 'plan', label: 'Cum. BL plan %', color: seriesColor(0) },
  { id: 'actual', label: 'Cum. actual %', color: seriesColor(1) },
  { id: 'forecast', label: 'Forecast %', color: seriesColor(3) },
];

/** The slices after a click on a group: it alone is chosen, or nothing when it was among the chosen ones. */
export function slicesWithGroup(slices: readonly Slice[], dimension: string, key: string): Slice[] {
  return withChosenValues(slices, dimension, chosenValues(slices, dimension).includes(key) ? [] : [key]);
}
