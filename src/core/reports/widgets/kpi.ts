import type { Schedule } from '../../schedule/schedule';
import { metricValue } from '../metrics/metric-value';
import { asShown, toneOf } from '../tones';
import type { Widget } from '../widget';
import { decimalsOf, figureText, isDateMetric, type ShownFigure, toldNumber } from './metric-figures';
import { figureHint } from './missing-figures';

/** The one figure of a KPI tile. Limits of the widget tell its tone in place of those of the metric. */
export function kpiFigure(schedule: Schedule, widget: Widget): ShownFigure {
  const { metric = 'spi', measure, days, decimals, good, bad } = widget;
  const figure = metricValue(schedule, metric, { measure, days });
  const { raw, value, tone } = figure;
  const shown = { text: figureText(metric, figure, widget), hint: figureHint(metric, figure) };
  if (raw === null || good === undefined || bad === undefined || isDateMetric(metric)) return { ...shown, tone };
  const told = asShown(toldNumber(metric, raw), decimals ?? decimalsOf(value));
  return { ...shown, tone: toneOf(told, { good, bad }) };
}
