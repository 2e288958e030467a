import type { Schedule } from '../../../schedule/schedule';
import { metricTone, metricValue } from '../../metrics/metric-value';
import { toneOf } from '../../tones';
import type { Widget } from '../../widget';
import type { WidgetContent } from '../widget-content';
import { figureText, type ShownFigure, toldNumber } from './figure-texts';
import { figureHint } from './missing-figures';

interface KpiTileContent extends WidgetContent, ShownFigure {}

/** The one figure of a KPI tile. Limits of the widget tell its tone in place of those of the metric. */
export function kpiTileContent(schedule: Schedule, widget: Widget): KpiTileContent {
  const { metric = 'spi', measure, days, good, bad } = widget;
  const figure = metricValue(schedule, metric, { measure, days });
  const { raw, tone, form } = figure;
  const hasLimits = good !== undefined && bad !== undefined;
  return {
    text: figureText(figure, widget),
    hint: figureHint(metric, figure),
    tone:
      raw !== null && form && hasLimits
        ? metricTone(schedule, metric, toneOf(toldNumber(raw, form), { good, bad }))
        : tone,
  };
}
