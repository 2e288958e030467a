/*
 * Turns the id of a project metric into a labelled figure, with a tone and a rule where there are
 * any. The id and the options go as one key through a remembering wrapper, which takes the bare
 * figure from judgedValue, then settles its tone and looks up its rule. Execution metrics have
 * their own source; the others come from a table of makers, many of them built by earned or
 * control, which first fetch the measures they read. Spread order matters throughout, since a
 * later property replaces an earlier one.
 */
import { counted } from '../../../basics/texts';
import type { EvMetrics } from '../../cost/earned-value';
import { baselineWord } from '../../schedule/assigned-baseline';
import type { Schedule } from '../../schedule/schedule';
import { latestBaselineFinish, latestFinish } from '../../schedule/span';
import { countPassing, soonDays } from '../lists/activity-tests';
import { rememberedFigures } from '../remembered-figures';
import { formatPercent, reportDay } from '../texts';
import { balanceTone, indexLimits, type Tone, toneByBaseline } from '../tones';
import type { WeightBasis } from '../widget';
import { isBaselineMetric } from './baseline-metrics';
import { isExecutionMetric } from './execution-metrics';
import { executionMetricValue } from './execution-values';
import {
  amountFigure,
  countFigure,
  dateFigure,
  decimalFigure,
  type Figure,
  faultFigure,
  indexFigure,
  type MetricValue,
  noFigure,
} from './figures';
import type { PlanMetricId } from './metric-labels';
import { metricRule } from './metric-rules';
import { type EppmMeasures, eppmMeasures } from './project-control';
import { finishVarianceDays, projectEarnedValue, projectMeasure, projectProgress } from './project-figures';

export interface MetricOptions {
  measure?: 'cost' | 'hours' | undefined;
  basis?: WeightBasis | undefined;
  /** The window of the metrics that look some days back or ahead. */
  days?: number | undefined;
}

/** A figure of a project by the id of its metric; without a value for an id that there is not. */
export function metricValue(schedule: Schedule, id: string, options: MetricOptions = {}): MetricValue {
  return rememberedValue(schedule, { id, ...options });
}

const rememberedValue = rememberedFigures(
  (schedule, { id, ...options }: MetricOptions & { id: string }): MetricValue => {
    // The tone is taken out of the figure here, so that one which metricTone withholds cannot slip
    // back in through the spread below.
    const { tone: judged, ...figure } = judgedValue(schedule, id, options);
    const tone = metricTone(schedule, id, judged);
    // The rule is looked up by the raw number, not by the formatted text.
    const rule = metricRule(schedule, id, figure.raw);
    // An undefined tone or rule spreads nothing, so the key is absent instead of being present
    // without a value.
    return { ...figure, ...(tone && { tone }), ...(rule && { rule }) };
  },
  200,
);

/** The tone in which a metric is told, from how its figure stands. */
export function metricTone(schedule: Schedule, id: string, tone: Tone | undefined): Tone | undefined {
  return isBaselineMetric(id) ? toneByBaseline(schedule, tone) : tone;
}

function judgedValue(schedule: Schedule, id: string, options: MetricOptions): MetricValue {
  if (isExecutionMetric(id)) return executionMetricValue(schedule, id, options);
  // Object.hasOwn keeps inherited names such as "toString" from passing as metrics, which is what
  // makes the cast below sound. An unknown id comes back as its own label, without a figure.
  if (!Object.hasOwn(figures, id)) return { label: id, ...noFigure };
  // The maker is spread last, so its own label wins: "spi" becomes "SPI", while "blUtm", whose
  // maker gives none, keeps its id.
  return { label: id, ...figures[id as PlanMetricId](schedule, options) };
}

/** A figure with its name, unless that is the id of the metric. */
type NamedFigure = Figure & { label?: string };

type FigureMaker = (schedule: Schedule, options: MetricOptions) => NamedFigure;

/**
 * Typed as a Record over PlanMetricId, so the compiler demands a maker for each new id.
 */
const figures: Readonly<Record<PlanMetricId, FigureMaker>> = {
  finish: ({ activities }) => ({ label: 'Forecast finish', ...dateFigure(latestFinish(activities)) }),
  finishVariance: (schedule) => ({ label: 'Finish variance', ...finishVariance(schedule) }),
  dataDate: ({ dataDate }) => ({ label: 'Data date', ...dateFigure(dataDate) }),
  percentComplete: (schedule, { measure }) => {
    // This raw value is a share from 0 to 1, a quarter being 0.25, whereas that of elapsedPct is
    // already multiplied by 100.
    const raw = projectProgress(schedule, projectMeasure(schedule, measure));
    const form = { kind: 'share', decimals: 1, unit: '%' } as const;
    return { label: '% complete', value: formatPercent(raw, 1), raw, form };
  },
  spi: earned(({ spi }) => ({ label: 'SPI', ...indexFigure(spi, indexLimits) })),
  cpi: earned(({ cpi }) => ({ label: 'CPI', ...indexFigure(cpi, indexLimits) })),
  bac: earnedAmount('bac'),
  eac: earnedAmount('eac'),
  vac: earnedAmount('vac', balanceTone),
  ev: earnedAmount('ev'),
  ac: earnedAmount('ac'),
  activities: (schedule) => ({ label: 'Activities', ...countFigure(countPassing(schedule, 'all')) }),
  critical: (schedule) => ({ label: 'Critical (open)', ...countFigure(countPassing(schedule, 'critical')) }),
  // Without any baseline finish a count of 0 would read as a good result, so no figure is given
  // instead.
  late: (schedule) => ({
    label: 'Late vs baseline',
    ...(latestBaselineFinish(schedule.activities) === null ? noFigure : faultFigure(countPassing(schedule, 'late'))),
  }),
  // The default applies only when days is undefined; a 0 is kept. Label and count use the same
  // window.
  startingSoon: (schedule, { days = soonDays }) => ({
    label: `Starting in ${counted(days, 'day')}`,
    ...countFigure(countPassing(schedule, 'startingSoon', days)),
  }),
  actualPct: control(({ actualPct }) => decimalFigure(actualPct, 1)),
  blPlanPct: control(({ blPlanPct }) => decimalFigure(blPlanPct, 1)),
  estPlanPct: control(({ estPlanPct }) => decimalFigure(estPlanPct, 1)),
  sai: control(({ sai }) => ({
    label: 'SAI',
    ...indexFigure(sai, { good: 0.95, bad: 0.85 }),
    hint: 'Actual to date ÷ baseline plan to the end of this month (baseline UTM)',
  })),
  blUtm: control(({ blUtm }) => decimalFigure(blUtm, 1)),
  estUtm: control(({ estUtm }) => decimalFigure(estUtm, 1)),
  estFtm: control(({ estFtm }) => decimalFigure(estFtm, 1)),
  actFtm: control(({ actFtm }) => decimalFigure(actFtm, 1)),
  gapFtm: control(({ estFtm, actFtm }) => ({
    label: 'Shortfall FTM',
    ...excess(estFtm === null || actFtm === null ? null : estFtm - actFtm),
  })),
  start: control(({ start }) => dateFigure(start)),
  blStart: control(({ blStart }) => dateFigure(blStart)),
  blFinish: control(({ blFinish }) => dateFigure(blFinish)),
  blDuration: control(({ blDuration }) => decimalFigure(blDuration, 1, 'm')),
  estDuration: control(({ estDuration }) => decimalFigure(estDuration, 1, 'm')),
  elapsed: control(({ elapsed }) => decimalFigure(elapsed, 1, 'm')),
  elapsedPct: control(({ elapsed, estDuration }) => {
    // The negation catches a null and a zero duration alike, so nothing is divided by 0. 3 of 12
    // months give 25, and 15 of 12 give 125, as the result is not capped.
    const raw = elapsed === null || !estDuration ? null : (elapsed / estDuration) * 100;
    return { label: 'Elapsed %', ...decimalFigure(raw, 1, '%') };
  }),
  remainingDuration: control(({ remaining }) => ({ label: 'Remaining', ...decimalFigure(remaining, 1, 'm') })),
  overrun: control(({ overrun }) => excess(overrun, 'm')),
};

function earned(figureOf: (metrics: EvMetrics, unit: string) => NamedFigure): FigureMaker {
  return (schedule, { measure: asked }) => {
    // Resolved once for both the figures and the unit: if cost is asked for and only hours are
    // budgeted, the amounts are in hours and marked "h". Money gets no unit.
    const measure = projectMeasure(schedule, asked);
    return figureOf(projectEarnedValue(schedule, measure), measure === 'hours' ? 'h' : '');
  };
}

/** An amount of the earned value; none where nothing has a budget or a cost, as a balance of nothing is not good. */
function earnedAmount(id: 'bac' | 'eac' | 'vac' | 'ev' | 'ac', toneOf?: (amount: number) => Tone): FigureMaker {
  return earned((metrics, unit) => {
    const label = id.toUpperCase();
    if (metrics.bac === 0 && metrics.eac === 0) return { label, ...noFigure };
    const amount = metrics[id];
    // Only vac passes a toneOf; the other amounts carry no tone.
    return { label, ...amountFigure(amount, unit), ...(toneOf && { tone: toneOf(amount) }) };
  });
}

function control(figureOf: (measures: EppmMeasures) => NamedFigure): FigureMaker {
  // An undefined basis falls back to the default of eppmMeasures, which is cost.
  return (schedule, { basis }) => figureOf(eppmMeasures(schedule, basis));
}

/** What should not be above zero. */
function excess(raw: number | null, unit = ''): Figure {
  // Null must leave first, since it would compare as not above the limit and be judged good. The
  // limit suits the one decimal shown: 0.04 is still good, 0.06 is bad.
  if (raw === null) return noFigure;
  // Differences can be off in their last digits.
  return { ...decimalFigure(raw, 1, unit), tone: raw > 0.05 + 1e-9 ? 'bad' : 'good' };
}

function finishVariance(schedule: Schedule): Figure {
  const days = finishVarianceDays(schedule);
  if (days === null) return { ...noFigure, hint: 'No baseline' };
  const word = baselineWord(schedule);
  // Only positive days need a sign added: 2 is passed on as "+2", while -2 brings its own. Zero
  // reads "On time" only against a real baseline; under another word it stays a count.
  return {
    value: days === 0 && word === 'Baseline' ? 'On time' : counted(`${days > 0 ? '+' : ''}${days}`, 'day'),
    raw: days,
    form: { kind: 'count', decimals: 0, unit: ' days' },
    tone: days > 0 ? 'bad' : 'good',
    hint: `${word} ${reportDay(latestBaselineFinish(schedule.activities))}`,
  };
}
