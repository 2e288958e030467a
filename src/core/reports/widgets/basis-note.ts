import { groupedBy } from '../../../basics/grouping';
import { fewOf } from '../../../basics/texts';
import type { Schedule } from '../../schedule/schedule';
import { metricBasis, weightedMetrics } from '../metrics/metric-basis';
import { activitiesApart } from '../progress/basis';
import { typedWeights } from '../progress/weightage';
import { weightsText } from '../progress/weights';
import type { Widget, WidgetKind } from '../widget';
import { progressBasis } from './figures/gauge';
import { isWeightedPercentage, widgetBasis, widgetGrouping } from './widget-basis';

/** By what the percentages of a card are weighed: "By cost", or what its numbers leave out. Empty where it has neither. */
export function basisNote(widget: Widget, schedule: Schedule | null): string {
  const { kind, split, metric = 'spi', measure, rows = [] } = widget;
  if (!schedule) return '';
  if (kind === 'kpi' || kind === 'gauge') return figureBasis(widget, schedule, metric);
  // Its lines are what the index compares.
  if (kind === 'scurve') return metricBasis(schedule, 'spi', { measure });
  if (kind === 'cards' || kind === 'info') {
    const labels = groupedBy(rows, (row) => figureBasis(widget, schedule, row.metric ?? ''));
    labels.delete('');
    if (labels.size === 1) return [...labels.keys()][0];
    return [...labels].map(([basis, own]) => `${basis}: ${own.map(({ label }) => label).join(', ')}`).join(' · ');
  }
  if (kind === 'donut' && split !== 'weight') {
    const apart = activitiesApart(schedule.activities);
    return apart && `Without ${apart}`;
  }
  if (kind !== 'donut' && !weightedKinds.has(kind)) return '';
  const basis = weightsText(schedule, widgetBasis(widget));
  return typedKinds.has(kind) ? typedWeightsNote(schedule, widget, basis, 'Weights as typed') : basis;
}

/** What a card says whose groups can have typed weights: also which of these belong to no group. */
function typedWeightsNote(schedule: Schedule, widget: Widget, basis: string, typed: string): string {
  const { weights, strangers } = typedWeights(schedule, widgetGrouping(widget));
  const others = strangers.length > 0 && `Typed but without work in this project: ${fewOf(strangers)}`;
  return [weights ? typed : basis, others].filter(Boolean).join(' · ');
}

/** The same of one figure of a card. */
export function figureBasis(widget: Widget, schedule: Schedule, metric: string): string {
  const { kind, measure } = widget;
  if (kind !== 'gauge') {
    const basis = metricBasis(schedule, metric, kind === 'info' ? {} : { measure, basis: widgetBasis(widget) });
    // A tile says below its figure why there is none; rows have no other place for it.
    const isWeighed = weightedMetrics.has(metric) || metric === 'percentComplete';
    return basis || (kind !== 'kpi' && isWeighed ? 'No weighted activities' : '');
  }
  if (isWeightedPercentage(metric)) {
    const basis = metricBasis(schedule, metric, { basis: widgetBasis(widget) });
    // Only this one stands beside a plan, which goes by weights that were typed before the card became a dial.
    return metric === 'actualPct'
      ? typedWeightsNote(schedule, widget, basis, `${basis} · Plan: weights as typed`)
      : basis;
  }
  const basis = metricBasis(schedule, metric, { measure });
  if (metric !== 'percentComplete') return basis;
  const plan = weightsText(schedule, progressBasis(schedule, widget));
  return plan === basis || !plan ? basis : `${basis} · Plan: ${plan.toLowerCase()}`;
}

const typedKinds: ReadonlySet<WidgetKind> = new Set(['progress', 'groupbars', 'controltable', 'donut']);

const weightedKinds: ReadonlySet<WidgetKind> = new Set([
  'progress',
  'pscurve',
  'phasecurves',
  'groupbars',
  'combo',
  'controltable',
]);
