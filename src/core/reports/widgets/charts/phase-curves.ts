/*
 * Prepares a set of small progress curves, one for each of the first groups of a schedule, with a
 * heading that tells how far the group is. phaseCurvesContent picks the options from the widget,
 * and the remembered contentOf turns what phaseProgress returns into lines by way of
 * progressLines, which the curve of the whole project uses too. A note counts the groups beyond
 * the limit.
 */
import { counted } from '../../../../basics/texts';
import type { Schedule } from '../../../schedule/schedule';
import { reportDate } from '../../../schedule/span';
import type { ChartMarker, ChartSeries } from '../../chart-series';
import { basisTexts, usedBasis } from '../../progress/basis';
import { dimensionValues } from '../../progress/dimensions';
import { type PhaseOptions, phaseProgress } from '../../progress/progress-by-period';
import { noWeightsText } from '../../progress/weights';
import { rememberedFigures } from '../../remembered-figures';
import { formatPercentShort } from '../../texts';
import type { Widget } from '../../widget';
import { widgetGrouping } from '../widget-basis';
import type { WidgetContent } from '../widget-content';
import { allSeriesHidden, dataDateColors, dataDateMarkers } from './chart-parts';
import { hiddenSeries } from './hidden-series';
import { type LineNames, progressLines } from './progress-curve';

interface PhaseContent {
  name: string;
  /** Where it stands at the data date, as the bars by group say it too. */
  now: string;
  lines: readonly ChartSeries[];
}

export interface PhaseCurvesContent extends WidgetContent {
  phases: readonly PhaseContent[];
  /** Says that there are more groups than those. */
  note: string | null;
  markers: readonly ChartMarker[];
  fmt: (share: number) => string;
}

const mostPhases = 8;

/** The weighted progress of each of the first groups of a project. */
export function phaseCurvesContent(schedule: Schedule, widget: Widget): PhaseCurvesContent {
  const { step = 'month' } = widget;
  const { dimension, basis } = widgetGrouping(widget);
  const hidden = hiddenSeries(widget);
  return contentOf(schedule, { dimension, basis, step, most: mostPhases, hidden });
}

interface Options extends PhaseOptions {
  hidden: readonly string[];
}

const contentOf = rememberedFigures((schedule, { hidden, ...options }: Options): PhaseCurvesContent => {
  const date = reportDate(schedule);
  // A phase can come back with another basis than the usual one of the project. Its heading then
  // names that basis, and says nothing of it where the two agree.
  const usual = usedBasis(schedule, options.basis);
  const phases = phaseProgress(schedule, options).map(({ key, now, curve, basis }) => ({
    name: key,
    now: [
      `Actual ${formatPercentShort(now.actual)}`,
      `Plan ${formatPercentShort(now.plan)}`,
      ...(basis === usual ? [] : [basisTexts[basis]]),
    ].join(' · '),
    lines: progressLines(curve, date, hidden, lineNames),
  }));
  // `every` is also true for an empty list, so `missing` has to ask for the number of phases
  // first. Otherwise a project without weights would be told that its series are hidden.
  const isEmpty = phases.every(({ lines }) => lines.length === 0);
  // With 11 groups and a limit of 8 this is 3, and the note appears. With 8 groups or fewer it is
  // zero or negative, and the note stays null.
  const others = dimensionValues(schedule, options.dimension).length - options.most;
  return {
    missing: phases.length === 0 ? noWeightsText : isEmpty ? allSeriesHidden : undefined,
    phases,
    note: others > 0 ? `${counted(others, 'more group is', 'more groups are')} not shown.` : null,
    markers: dataDateMarkers(schedule, dataDateColors.progress, 'DD'),
    fmt: formatPercentShort,
  };
});

const lineNames: LineNames = { plan: { label: 'Plan' }, actual: { label: 'Actual' }, fc: { label: 'Forecast' } };
