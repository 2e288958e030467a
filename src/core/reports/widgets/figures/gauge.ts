import { datesWithoutBaseline } from '../../../schedule/assigned-baseline';
import type { Schedule } from '../../../schedule/schedule';
import { toneColors } from '../../chart-colors';
import type { GaugeMarker } from '../../chart-series';
import { isBaselineMetric } from '../../metrics/baseline-metrics';
import type { NumberForm } from '../../metrics/figures';
import { metricValue } from '../../metrics/metric-value';
import { projectMeasure } from '../../metrics/project-figures';
import { groupProgress } from '../../progress/group-progress';
import { noWeightsText } from '../../progress/weights';
import { formatDecimals, formatPercent } from '../../texts';
import { type ToneLimits, toneByBaseline, toneOf } from '../../tones';
import type { WeightBasis, Widget } from '../../widget';
import { baselinePlanAtCutoff, cutoffLabel } from '../cut-off';
import { isWeightedPercentage, widgetBasis } from '../widget-basis';
import type { WidgetContent } from '../widget-content';
import { numberFormat, toldNumber } from './figure-texts';
import { figureHint } from './missing-figures';

interface GaugeContent extends WidgetContent, Dial, ToneLimits {
  /** The colour of the value where no limits tell one. */
  accent?: string;
  marker?: GaugeMarker;
  /** Stands below the dial. */
  hint?: string | undefined;
}

interface Dial {
  value: number | null;
  min: number;
  max: number;
  text: string;
  /** What stands at both ends; null for a figure that no dial can show, such as a date. */
  ends: readonly [string, string] | null;
}

/** One figure on a dial. */
export function gaugeContent(schedule: Schedule, widget: Widget): GaugeContent {
  const { metric = 'spi', measure, days, good, bad } = widget;
  if (isWeightedPercentage(metric)) return weightedPercentage(schedule, widget, metric);
  const figure = metricValue(schedule, metric, { measure, days });
  const { raw, value, form } = figure;
  // There is no room below a dial for more than what it must say.
  const hint = raw === null ? figureHint(metric, figure) : figure.rule;
  if (!form) return { value: null, min: 0, max: 1, text: value, ends: null, hint };
  if (metric === 'percentComplete') return progressDial(schedule, widget, raw);
  const told = raw === null ? null : toldNumber(raw, form);
  const range = metric === 'spi' || metric === 'cpi' ? { min: 0.5, max: 1.5 } : dialRange(told, widget, form);
  const limits = isBaselineMetric(metric) ? limitsByBaseline(schedule, told, { good, bad }) : { good, bad };
  return { ...dialOf(told, range, numberFormat(form, widget)), ...limits, hint };
}

/** By what the progress of a project and its plan are weighed on a dial. */
export function progressBasis(schedule: Schedule, { basis, measure }: Pick<Widget, 'basis' | 'measure'>): WeightBasis {
  // Where there are no costs, what is done is told in hours, and so must be the plan that it is held against.
  return basis ?? projectMeasure(schedule, measure);
}

function dialOf(value: number | null, { min, max }: Pick<Dial, 'min' | 'max'>, fmt: (value: number) => string): Dial {
  return { value, min, max, text: value === null ? '–' : fmt(value), ends: [fmt(min), fmt(max)] };
}

/** To well beyond the limits, or without them the figure; and as far below zero where any of them lies there. */
function dialRange(value: number | null, { good, bad }: ToneLimits, { kind, unit }: NumberForm) {
  const isShare = unit === '%';
  const marks = good === undefined ? [isShare ? 100 : (value ?? 1)] : [good, bad ?? good];
  const reach = Math.max(1, ...marks.map((mark) => 1.5 * Math.abs(mark)));
  const end = kind === 'count' ? Math.ceil(reach) : reach;
  const max = isShare ? Math.min(end, Math.max(100, value ?? 0)) : end;
  return { min: Math.min(value ?? 0, ...marks) < 0 ? -max : 0, max };
}

function weightedPercentage(schedule: Schedule, widget: Widget, metric: string): GaugeContent {
  const { decimals = 1 } = widget;
  const figure = metricValue(schedule, metric, { basis: widgetBasis(widget) });
  const range = { min: 0, max: 100 };
  const dial = { ...dialOf(figure.raw, range, (value) => formatDecimals(value, decimals)), accent: toneColors.good };
  if (figure.raw === null) return { ...dial, hint: figureHint(metric, figure) };
  if (metric !== 'actualPct') return dial;
  const plan = baselinePlanAtCutoff(schedule, widget);
  const label = formatDecimals(plan, 1);
  return {
    ...dial,
    marker: { value: plan, label },
    hint: `${planWords(schedule)} ${label} (${cutoffLabel(schedule, widget)})`,
  };
}

/** The dial for the progress of a project, which is good from the plan on. */
function progressDial(schedule: Schedule, widget: Widget, done: number | null): GaugeContent {
  const { decimals = 0, good, bad } = widget;
  const basis = progressBasis(schedule, widget);
  const { rows, total } = groupProgress(schedule, { dimension: 'wbs1', basis });
  const dial = dialOf(done, { min: 0, max: 1 }, (share) => formatPercent(share, decimals));
  // Beside a plan of nothing, whatever is done would be on target.
  if (rows.length === 0) return { ...dial, hint: done === null ? noWeightsText : 'No plan: no weighted activities.' };
  const { plan } = total;
  const limits = progressLimits(plan, good, bad);
  const isByPlan = good === undefined && bad === undefined;
  return {
    ...dial,
    ...(isByPlan ? limitsByBaseline(schedule, done, limits) : limits),
    hint: `${planWords(schedule)} ${formatPercent(plan, 1)}`,
  };
}

/** The limits of a comparison with the baseline; none where they would call good what nobody can tell. */
function limitsByBaseline(schedule: Schedule, value: number | null, limits: ToneLimits): ToneLimits {
  const tone = toneOf(value, limits);
  return toneByBaseline(schedule, tone) === tone ? limits : {};
}

function planWords(schedule: Schedule): string {
  return datesWithoutBaseline(schedule) ? 'Planned' : 'Baseline plan';
}

/** The limits of a share whose plan is known, from those in per cent. One that is not set never crosses the one that is. */
function progressLimits(plan: number, good: number | undefined, bad: number | undefined): ToneLimits {
  const nearPlan = Math.max(0, plan - 0.05);
  if (good !== undefined)
    return { good: good / 100, bad: bad === undefined ? Math.min(nearPlan, good / 100) : bad / 100 };
  return bad === undefined ? { good: plan, bad: nearPlan } : { good: Math.max(plan, bad / 100), bad: bad / 100 };
}
