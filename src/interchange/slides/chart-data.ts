import { groupedBy } from '../../basics/grouping';
import { roundTo, sum } from '../../basics/numbers';
import { counted, plainText } from '../../basics/texts';
import { dayInFilesAndReports, type Time } from '../../basics/time';
import { sCurveSeries } from '../../core/cost/s-curve';
import { comboColors } from '../../core/reports/chart-colors';
import type { DonutSlice } from '../../core/reports/chart-series';
import { fillPlaceholders } from '../../core/reports/dashboard/dashboard-texts';
import { projectMeasure } from '../../core/reports/metrics/project-figures';
import { basisTexts, usedBasis } from '../../core/reports/progress/basis';
import { dimensionValues } from '../../core/reports/progress/dimensions';
import { groupProgress } from '../../core/reports/progress/group-progress';
import { phaseProgress, progressCurve } from '../../core/reports/progress/progress-by-period';
import type { WeightBasis, Widget, WidgetKind } from '../../core/reports/widget';
import { comboCurveContent } from '../../core/reports/widgets/charts/combo-curve';
import { donutContent } from '../../core/reports/widgets/charts/donut';
import { groupBarsContent } from '../../core/reports/widgets/charts/group-bars';
import { hiddenSeries } from '../../core/reports/widgets/charts/hidden-series';
import { histogramContent } from '../../core/reports/widgets/charts/histogram';
import { phaseCurvesContent } from '../../core/reports/widgets/charts/phase-curves';
import { progressCurveContent } from '../../core/reports/widgets/charts/progress-curve';
import { sCurveContent } from '../../core/reports/widgets/charts/s-curve';
import { widgetBasis, widgetGrouping } from '../../core/reports/widgets/widget-basis';
import type { WidgetContent } from '../../core/reports/widgets/widget-content';
import type { Schedule } from '../../core/schedule/schedule';
import { deckColor, deckPalette } from './deck-look';

interface DeckSeries {
  name: string;
  /** A value for each category; null where there is none. */
  values: readonly (number | null)[];
}

/** Series that are drawn alike. */
export interface ChartLayer {
  type: 'line' | 'area' | 'columns' | 'stack' | 'ring';
  /** Of the series; in a ring, of its parts. */
  colors: readonly string[];
  series: readonly DeckSeries[];
}

/** A chart as its data sheet has it, with what is special about its look. */
export interface DeckChart extends WidgetContent {
  categories: readonly string[];
  layers: readonly ChartLayer[];
  /** Categories are names, of which none may be left out below the chart. */
  hasNames?: boolean;
  /** Values are in per cent, on an axis up to 100. */
  isPercent?: boolean;
  /** Of other values: "h". */
  unit?: string;
  hasValueLabels?: boolean;
  /** Stands in the middle of a ring. */
  total?: { value: string; caption: string };
  /** Stands below the title of the slide. */
  about?: string;
  /** Says that there is more than the chart shows. */
  note?: string | undefined;
}

/**
 * Lines that often lie upon others, by their names as the deck has them: dashed, they show what is below. Of the two lines
 * of a group, that is its plan.
 */
export const dashedLines = /^(Actual \(AC\)|Forecast|Cum\. forecast %|(?!Cum\. ).* plan %)$/s;

/** The chart of a widget, with the figures of its card in fewer steps; undefined for a kind that has none. */
export function deckChart(widget: Widget, schedule: Schedule): DeckChart | undefined {
  return chartBuilders.get(widget.kind)?.(schedule, widget);
}

type ChartBuilder = (schedule: Schedule, widget: Widget) => DeckChart;

const chartBuilders: ReadonlyMap<WidgetKind, ChartBuilder> = new Map<WidgetKind, ChartBuilder>([
  ['scurve', sCurveChart],
  ['pscurve', progressChart],
  ['combo', progressChart],
  ['phasecurves', phaseChart],
  ['histogram', histogramChart],
  ['groupbars', groupChart],
  ['donut', donutChart],
]);

const stepDays = 30;

function sCurveChart(schedule: Schedule, widget: Widget): DeckChart {
  // Points of a deck stand equally far apart, whatever lies between them.
  const points = sCurveSeries(schedule, projectMeasure(schedule, widget.measure), stepDays, []);
  const { missing, unit } = sCurveContent(schedule, widget);
  const hidden = hiddenSeries(widget);
  const isArea = widget.chart === 'area';
  const actual = points.map(({ ac }) => whole(ac));
  const forecast = points.map((point) => whole(point.forecast));
  const lines = [
    { id: 'pv', name: 'Planned (PV)', values: points.map(({ pv }) => whole(pv)) },
    { id: 'ev', name: 'Earned (EV)', values: points.map(({ ev }) => whole(ev)) },
    { id: 'ac', name: 'Actual (AC)', values: actual },
    // An area has to begin at the axis, and covers nothing as others show through.
    { id: 'fc', name: 'Forecast', values: isArea ? forecast : fromLastKnown(actual, forecast) },
  ]
    .map((line, place) => ({ ...line, color: deckPalette[place] }))
    .filter(({ id }) => !hidden.includes(id));
  return {
    missing,
    categories: monthLabels(points),
    layers: [{ type: isArea ? 'area' : 'line', colors: lines.map(({ color }) => color), series: lines }],
    unit,
  };
}

function progressChart(schedule: Schedule, widget: Widget): DeckChart {
  const { step = 'month', kind } = widget;
  const { missing } = (kind === 'combo' ? comboCurveContent : progressCurveContent)(schedule, widget);
  const colors = kind === 'combo' ? Object.values(comboColors).map(deckColor) : deckPalette.slice(0, 3);
  const curve = progressCurve(schedule, { basis: widgetBasis(widget), step });
  const actual = curve.map((point) => percent(point.actual));
  const forecast = curve.map((point) => percent(point.forecast));
  return {
    missing,
    categories: curve.map(({ t }) => (step === 'week' ? dayInFilesAndReports(t) : monthLabel(t))),
    layers: [
      {
        type: 'columns',
        colors: colors.slice(0, 2).map(paler),
        series: [
          { name: 'Period plan %', values: curve.map(({ periodPlan }) => percent(periodPlan)) },
          { name: 'Period actual %', values: curve.map(({ periodActual }) => percent(periodActual)) },
        ],
      },
      {
        type: 'line',
        colors,
        series: [
          { name: 'Cum. plan %', values: curve.map(({ plan }) => percent(plan)) },
          { name: 'Cum. actual %', values: actual },
          { name: 'Cum. forecast %', values: fromLastKnown(actual, forecast) },
        ],
      },
    ],
    isPercent: true,
  };
}

const mostPhases = 6;

function phaseChart(schedule: Schedule, widget: Widget): DeckChart {
  const { dimension, basis } = widgetGrouping(widget);
  const phases = phaseProgress(schedule, { dimension, basis, step: 'month', most: mostPhases });
  const times = [...new Set(phases.flatMap(({ curve }) => curve.map(({ t }) => t)))].sort((a, b) => a - b);
  const series = phases.flatMap(({ key, curve }) => {
    const points = new Map(curve.map((point) => [point.t, point]));
    const name = shortName(key);
    const valuesOf = (part: 'plan' | 'actual') => times.map((t) => percent(points.get(t)?.[part] ?? null));
    return [
      { name: `${name} plan %`, values: valuesOf('plan') },
      { name: `${name} actual %`, values: valuesOf('actual') },
    ];
  });
  return {
    missing: phaseCurvesContent(schedule, widget).missing,
    categories: times.map(monthLabel),
    // The two lines of a group share their colour, as twelve could not be told apart. Those of a single one need not.
    layers: [
      {
        type: 'line',
        colors: phases.length > 1 ? deckPalette.flatMap((color) => [color, color]) : deckPalette,
        series,
      },
    ],
    isPercent: true,
    note: notShown(dimensionValues(schedule, dimension).length - mostPhases),
    about: otherBases(schedule, basis, phases),
  };
}

/** The groups that are weighed by something else than all of the work: those without a cost, say. */
function otherBases(schedule: Schedule, asked: WeightBasis, phases: ReturnType<typeof phaseProgress>): string {
  const bases = groupedBy(phases, ({ basis }) => basis);
  bases.delete(usedBasis(schedule, asked));
  return [...bases]
    .map(([basis, groups]) => `${basisTexts[basis]}: ${groups.map(({ key }) => shortName(key)).join(', ')}`)
    .join(' · ');
}

function histogramChart(schedule: Schedule): DeckChart {
  const { missing, bars, series, unit } = histogramContent(schedule, stepDays);
  return {
    missing,
    categories: monthLabels(bars),
    layers: [
      {
        type: 'stack',
        colors: series.map(({ color }) => deckColor(color)),
        series: series.map(({ id, label }) => ({
          name: shortName(label),
          values: bars.map(({ values }) => whole(values.get(id) ?? 0)),
        })),
      },
    ],
    unit,
    about: `Hours in ${stepDays} days`,
  };
}

/** As many groups as have room for their names, and as many as have room for figures on their columns. */
const mostGroups = 24;
const mostLabelled = 16;

function groupChart(schedule: Schedule, widget: Widget): DeckChart {
  const { rows } = groupProgress(schedule, widgetGrouping(widget));
  const { missing, note } = groupBarsContent(schedule, widget);
  const shown = rows.slice(0, mostGroups);
  return {
    missing: missing ?? note ?? undefined,
    categories: shown.map(({ label }) => shortName(label)),
    hasNames: true,
    layers: [
      {
        type: 'columns',
        colors: deckPalette,
        series: [
          { name: 'Plan %', values: shown.map(({ plan }) => percent(plan)) },
          { name: 'Actual %', values: shown.map(({ actual }) => percent(actual)) },
        ],
      },
    ],
    isPercent: true,
    hasValueLabels: widget.showLabels !== false && shown.length <= mostLabelled,
    note: notShown(rows.length - mostGroups),
  };
}

function donutChart(schedule: Schedule, widget: Widget): DeckChart {
  const { missing, slices, caption, total } = donutContent(schedule, widget);
  const parts = withOthersAsOne(slices);
  const values = parts.map(({ value }) => (widget.split === 'weight' ? percent(value) : value));
  return {
    missing,
    categories: parts.map(({ label }) => shortName(label)),
    layers: [
      {
        type: 'ring',
        // States have their own, groups as many as there are.
        colors: widget.split === 'weight' ? manyColors : slices.map(({ color }) => deckColor(color)),
        series: [{ name: shortName(fillPlaceholders(widget.title, schedule)), values }],
      },
    ],
    isPercent: widget.split === 'weight',
    total: { value: total ?? String(sum(parts.map(({ value }) => value))), caption },
  };
}

type RingPart = Pick<DonutSlice, 'label' | 'value'>;

/** As many parts as there are colours: of more, the largest, and one for what is left. */
function withOthersAsOne(parts: readonly RingPart[]): readonly RingPart[] {
  if (parts.length <= manyColors.length) return parts;
  const largestFirst = parts.toSorted((a, b) => b.value - a.value);
  const others = largestFirst.splice(manyColors.length - 1);
  return [...largestFirst, { label: `${others.length} others`, value: sum(others.map(({ value }) => value)) }];
}

const manyColors: readonly string[] = [...deckPalette, ...deckPalette.map(paler)];
/** A colour halfway to white. */
function paler(color: string): string {
  return color.replace(/../g, (part) => ((Number.parseInt(part, 16) + 255) >> 1).toString(16)).toUpperCase();
}

/** The months of points that are thirty days apart. Where two are in one month, all tell their days: "31-Jan-26". */
function monthLabels(points: readonly { t: Time }[]): string[] {
  const months = points.map(({ t }) => monthLabel(t));
  return new Set(months).size === months.length ? months : points.map(({ t }) => dayInFilesAndReports(t));
}

/** "Mar-26". */
function monthLabel(time: Time): string {
  return dayInFilesAndReports(time).slice(3);
}

/** A forecast from the last known value on. Up to there both are the same, and one line would cover the other. */
function fromLastKnown(known: DeckSeries['values'], forecast: DeckSeries['values']): DeckSeries['values'] {
  const last = known.findLastIndex((value) => value !== null);
  return forecast.map((value, place) => (place < last ? null : value));
}

/** A name from a file, as one line that leaves room for the chart. */
function shortName(text: string): string {
  const letters = [...plainText(text).replace(/\s+/g, ' ').trim()];
  if (letters.length > longestName) return `${letters.slice(0, longestName).join('').trimEnd()}…`;
  // The library loses its place in the data sheet over an empty name.
  return letters.join('') || '–';
}

const longestName = 60;

function notShown(groups: number): string | undefined {
  return groups > 0 ? `${counted(groups, 'more group is', 'more groups are')} not shown.` : undefined;
}

function whole(value: number | null): number | null {
  return value === null ? null : roundTo(value, 0);
}

function percent(share: number | null): number | null {
  return share === null ? null : roundTo(share * 100, 1);
}
