import type { GroupProgressOptions } from '../progress/group-progress';
import type { WeightBasis, Widget } from '../widget';

/** By what a widget weighs activities; where it does not say, each kind has a way of its own. */
export function widgetBasis({ kind, metric, basis }: Pick<Widget, 'kind' | 'metric' | 'basis'>): WeightBasis {
  if (kind === 'kpi' || kind === 'info') return 'cost';
  return basis ?? (byHours.has(kind) || (kind === 'gauge' && isWeightedPercentage(metric)) ? 'hours' : 'cost');
}

/** By what a widget groups the work, what each group weighs, and what all of them are called. */
export function widgetGrouping(widget: Widget): GroupProgressOptions {
  const { dimension = 'wbs1', weightage, totalLabel } = widget;
  return { dimension, basis: widgetBasis(widget), weightage, totalLabel };
}

const byHours: ReadonlySet<string> = new Set(['controltable', 'combo', 'cards', 'donut']);

/** Whether a metric is a share of the weighted work, in per cent. */
export function isWeightedPercentage(metric: string | undefined): boolean {
  return metric === 'actualPct' || metric === 'blPlanPct' || metric === 'estPlanPct';
}
