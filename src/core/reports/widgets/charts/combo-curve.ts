/*
 * Prepares a chart that sets what each period adds beside the running totals of plan, actual and
 * remaining progress. `progressCurve` gives one point per period end, and `groupProgress` gives
 * what is achieved at the data date itself; bars and lines both change from actual to forecast at
 * that value. Progress is handled as fractions and becomes per cent on the way out.
 */
import { dayMs, monthStart, type Time } from '../../../../basics/time';
import type { Schedule } from '../../../schedule/schedule';
import { reportDate } from '../../../schedule/span';
import { comboColors } from '../../chart-colors';
import type { ChartMarker, ChartPoint, ComboLine, ComboPeriod } from '../../chart-series';
import { groupProgress } from '../../progress/group-progress';
import { type ProgressCurveOptions, type ProgressPoint, progressCurve } from '../../progress/progress-by-period';
import { noWeightsText } from '../../progress/weights';
import { rememberedFigures } from '../../remembered-figures';
import { reportDay } from '../../texts';
import type { Widget } from '../../widget';
import { widgetBasis } from '../widget-basis';
import type { WidgetContent } from '../widget-content';
import { allSeriesHidden, dataDateColors, datedLabel } from './chart-parts';
import { hiddenSeries } from './hidden-series';

/** All values are in per cent of the whole. */
interface ComboCurveContent extends WidgetContent {
  periods: readonly ComboPeriod[];
  /**
   * Without the hidden ones.
   */
  lines: readonly ComboLine[];
  marker: ChartMarker;
  /**
   * `periods` stays filled when the bars are hidden, so whoever draws has to heed this.
   */
  showBars: boolean;
}

/** The weighted progress of a project: what each period adds, and the running totals. */
export function comboCurveContent(schedule: Schedule, widget: Widget): ComboCurveContent {
  const { step = 'month' } = widget;
  // Only settings that affect the result are passed on, so cards that differ in title or size can
  // share it.
  return contentOf(schedule, { basis: widgetBasis(widget), step, hidden: hiddenSeries(widget) });
}

interface Options extends ProgressCurveOptions {
  hidden: readonly string[];
}

const contentOf = rememberedFigures((schedule, { basis, step, hidden }: Options): ComboCurveContent => {
  const curve = progressCurve(schedule, { basis, step });
  const date = reportDate(schedule);
  // The groups are not used, just their total, which is measured at the data date and not at a
  // period's end.
  const achieved = groupProgress(schedule, { dimension: 'wbs1', basis }).total.actual;
  const lines = linesOf(curve, date, achieved).filter(({ id }) => !hidden.includes(id));
  const showBars = !hidden.includes('bars');
  // Bars alone still make a chart.
  const isEmpty = lines.length === 0 && !showBars;
  return {
    missing: curve.length === 0 ? noWeightsText : isEmpty ? allSeriesHidden : undefined,
    periods: curve.map((point, place) => periodOf(point, curve[place - 1], step, date, achieved)),
    lines,
    marker: {
      t: date,
      label: schedule.dataDate === null ? `Today ${reportDay(date)}` : datedLabel(date),
      color: dataDateColors.progress,
    },
    showBars,
  };
});

/** The period that holds the data date is divided there into what was achieved and what is still to come. */
function periodOf(
  point: ProgressPoint,
  before: ProgressPoint | undefined,
  step: 'week' | 'month',
  date: Time,
  achieved: number,
): ComboPeriod {
  const { t, periodPlan, periodActual, forecast } = point;
  // Used for the first period, which has none before it to follow.
  const first = step === 'week' ? t - 7 * dayMs : monthStart(t);
  const period = { t0: before ? before.t + 1 : first, t, bl: periodPlan * 100 };
  if (t <= date) return { ...period, act: (periodActual ?? 0) * 100, rem: 0 };
  // The period before reaches the data date already, so all of this one is to come: a forecast
  // going from 0.85 to 1 gives 15.
  if (before && before.t >= date) return { ...period, act: 0, rem: gain(before.forecast, forecast) };
  // The data date lies inside. With 0.125 achieved, nothing before and 0.85 forecast, `act` is
  // 12.5 and `rem` 72.5.
  return { ...period, act: gain(before?.actual ?? 0, achieved), rem: gain(achieved, forecast) };
}

/**
 * A fall counts as nothing, so no bar is negative: from 0.4 to 0.3 gives 0.
 */
function gain(from: number, to: number): number {
  return Math.max(0, to - from) * 100;
}

function linesOf(curve: readonly ProgressPoint[], date: Time, achieved: number): ComboLine[] {
  // Points without an actual value are left out, which is what the `actual!` below relies on.
  const past = curve.filter(({ t, actual }) => t <= date && actual !== null);
  const future = curve.filter(({ t }) => t > date);
  // Ends the actual line and begins the remaining one, so that the two meet at the data date.
  const now: ChartPoint = { t: date, v: achieved * 100 };
  return [
    {
      id: 'baseline',
      label: 'Baseline weight %',
      color: comboColors.bl,
      points: curve.map(({ t, plan }) => ({ t, v: plan * 100 })),
    },
    {
      id: 'actual',
      label: 'Actual weight %',
      color: comboColors.act,
      points: [...past.map(({ t, actual }) => ({ t, v: actual! * 100 })), now],
    },
    {
      id: 'remaining',
      label: 'Remaining weight %',
      color: comboColors.rem,
      points: [now, ...future.map(({ t, forecast }) => ({ t, v: forecast * 100 }))],
    },
  ];
}
