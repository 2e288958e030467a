import { dayMs } from '../../../../basics/time';
import type { Schedule } from '../../../schedule/schedule';
import { reportDate } from '../../../schedule/span';
import { seriesColor } from '../../chart-colors';
import type { ChartBar, ChartMarker, ChartSeries, ColoredSeries } from '../../chart-series';
import { type ProgressCurveOptions, type ProgressPoint, progressCurve } from '../../progress/progress-by-period';
import { noWeightsText } from '../../progress/weights';
import { rememberedFigures } from '../../remembered-figures';
import { formatPercentShort, reportDay } from '../../texts';
import type { Widget } from '../../widget';
import { widgetBasis } from '../widget-basis';
import type { WidgetContent } from '../widget-content';
import { dataDateColors, dataDateMarkers, datedLabel } from './chart-parts';
import { hiddenSeries } from './hidden-series';

interface ProgressCurveContent extends WidgetContent {
  linesTitle: string;
  /** Shares of the whole that are done by the end of each period. */
  lines: readonly ChartSeries[];
  markers: readonly ChartMarker[];
  /** What the periods themselves add. */
  barsTitle: string;
  bars: readonly ChartBar[];
  barSeries: readonly ColoredSeries[];
  fmt: (share: number) => string;
}

/** The weighted progress of a project, as running totals and by period. */
export function progressCurveContent(schedule: Schedule, widget: Widget): ProgressCurveContent {
  const { step = 'month' } = widget;
  return contentOf(schedule, { basis: widgetBasis(widget), step, hidden: hiddenSeries(widget) });
}

interface Options extends ProgressCurveOptions {
  hidden: readonly string[];
}

const contentOf = rememberedFigures((schedule, { basis, step, hidden }: Options): ProgressCurveContent => {
  const curve = progressCurve(schedule, { basis, step });
  return {
    missing: curve.length === 0 ? noWeightsText : undefined,
    linesTitle: 'Cumulative progress',
    lines: progressLines(curve, reportDate(schedule), hidden, lineNames),
    markers: dataDateMarkers(schedule, dataDateColors.progress, datedLabel(schedule.dataDate)),
    barsTitle: step === 'week' ? 'Weekly progress' : 'Monthly progress',
    bars: curve.map(({ t, periodPlan, periodActual }) => ({
      t,
      values: new Map([
        ['plan', periodPlan],
        ['actual', periodActual],
      ]),
    })),
    barSeries,
    fmt: formatPercentShort,
  };
});

const barSeries: readonly ColoredSeries[] = [
  { id: 'plan', label: 'Planned in period', color: seriesColor(0) },
  { id: 'actual', label: 'Achieved in period', color: seriesColor(1) },
];

/** What the lines are called: in the legend and, shorter, at their ends. */
export type LineNames = Readonly<Record<'plan' | 'actual' | 'fc', { label: string; short?: string }>>;

const lineNames: LineNames = {
  plan: { label: 'Cum. BL Plan %', short: 'Plan' },
  actual: { label: 'Cum. Actual %', short: 'Actual' },
  fc: { label: 'Forecast %', short: 'Forecast' },
};

/** The lines through a progress curve. Up to the data date the forecast is what was done, so only its end is shown. */
export function progressLines(
  curve: readonly ProgressPoint[],
  date: number,
  hidden: readonly string[],
  names: LineNames,
): ChartSeries[] {
  const forecast = curve.filter(({ t }) => t >= date - 31 * dayMs);
  // What is done is drawn up to the last whole period, and may be far more by the data date.
  const lastWhole = curve.findLast(({ actual }) => actual !== null)?.t;
  const isBehind = lastWhole !== undefined && lastWhole < date - dayMs;
  const lines: ChartSeries[] = [
    { id: 'plan', ...names.plan, color: seriesColor(0), points: curve.map(({ t, plan }) => ({ t, v: plan })) },
    {
      id: 'actual',
      ...names.actual,
      endNote: isBehind ? `on ${reportDay(lastWhole)}` : undefined,
      color: seriesColor(1),
      points: curve.map(({ t, actual }) => ({ t, v: actual })),
    },
    {
      id: 'fc',
      ...names.fc,
      color: seriesColor(2),
      dashed: true,
      points: forecast.map((point) => ({ t: point.t, v: point.forecast })),
    },
  ];
  return lines.filter(({ id }) => !hidden.includes(id));
}
