import type { Schedule } from '../../schedule/schedule';
import { reportDate } from '../../schedule/span';
import type { ChartMarker, ChartSeries } from '../chart-series';
import { dimensionValues } from '../progress/dimensions';
import { type PhaseOptions, phaseProgress } from '../progress/progress-curve';
import { rememberedFigures } from '../remembered-figures';
import { formatPercentShort } from '../texts';
import type { Widget } from '../widget';
import { allHidden, dataDateColors, dataDateMarkers, noWeightedActivities } from './chart-texts';
import { type LineNames, progressLines } from './progress-curve';
import { widgetBasis } from './widget-basis';
import { hiddenSeries } from './widget-kinds';

export interface PhaseFigures {
  name: string;
  /** Where it stands at the data date, as the bars by group say it too. */
  now: string;
  lines: readonly ChartSeries[];
}

export interface PhaseCurvesFigures {
  /** What to say in place of the charts. */
  missing?: string;
  phases: readonly PhaseFigures[];
  /** How many groups there are beyond those that are shown. */
  others: number;
  markers: readonly ChartMarker[];
}

const mostPhases = 8;

/** The weighted progress of each of the first groups of a project. */
export function phaseCurvesFigures(schedule: Schedule, widget: Widget): PhaseCurvesFigures {
  const { dimension = 'wbs1', step = 'month' } = widget;
  const hidden = hiddenSeries(widget);
  return figuresOf(schedule, { dimension, basis: widgetBasis(widget), step, most: mostPhases, hidden });
}

interface Options extends PhaseOptions {
  hidden: readonly string[];
}

const figuresOf = rememberedFigures((schedule, { hidden, ...options }: Options): PhaseCurvesFigures => {
  const date = reportDate(schedule);
  const phases = phaseProgress(schedule, options).map(({ key, now, curve }) => ({
    name: key,
    now: `Actual ${formatPercentShort(now.actual)} · Plan ${formatPercentShort(now.plan)}`,
    lines: progressLines(curve, date, hidden, lineNames),
  }));
  return {
    ...(phases.length === 0
      ? { missing: noWeightedActivities }
      : phases[0].lines.length === 0 && { missing: allHidden }),
    phases,
    others: Math.max(0, dimensionValues(schedule, options.dimension).length - mostPhases),
    markers: dataDateMarkers(schedule, dataDateColors.progress, 'DD'),
  };
});

const lineNames: LineNames = { plan: { label: 'Plan' }, actual: { label: 'Actual' }, fc: { label: 'Forecast' } };
