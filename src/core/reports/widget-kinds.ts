import { makeId } from '../../basics/ids';
import type { Settings } from '../../basics/unchanged';
import type { Widget, WidgetKind } from './widget';

type WidgetGroup = 'Numbers' | 'Charts' | 'Tables' | 'Layout';

/** What is offered as a card of a dashboard. PowerPoint has it only once `interchange/slides/` makes a chart or a table of it. */
export interface WidgetKindEntry {
  kind: WidgetKind;
  label: string;
  group: WidgetGroup;
  hint: string;
  /** What a new widget of the kind starts with. */
  defaults: Partial<Widget>;
}

export const widgetGroups: readonly WidgetGroup[] = ['Numbers', 'Charts', 'Tables', 'Layout'];

/** Stands in a new note until the planner types another. */
export const noteToReplace = 'Notes for this report.';

export const widgetKinds: readonly WidgetKindEntry[] = [
  {
    kind: 'kpi',
    label: 'KPI tile',
    group: 'Numbers',
    hint: 'One number: SPI, finish date, % complete…',
    defaults: { w: 3, h: 1, metric: 'spi' },
  },
  {
    kind: 'gauge',
    label: 'Gauge',
    group: 'Numbers',
    hint: 'Dial with red / amber / green bands',
    defaults: { w: 3, h: 1.5, metric: 'spi', good: 1, bad: 0.9 },
  },
  {
    kind: 'info',
    label: 'Key figures table',
    group: 'Numbers',
    hint: 'Label and value rows, computed or typed',
    defaults: {
      w: 6,
      h: 2,
      rows: [
        { label: 'Overall progress', metric: 'percentComplete', value: '' },
        { label: 'Remarks', metric: null, value: '' },
      ],
    },
  },
  {
    kind: 'donut',
    label: 'Status donut',
    group: 'Numbers',
    hint: 'Activity status, float bands or critical share',
    defaults: { w: 3, h: 2, split: 'status' },
  },
  {
    kind: 'scurve',
    label: 'Cost / hours S-curve',
    group: 'Charts',
    hint: 'Planned, earned, actual and forecast',
    defaults: { w: 6, h: 2, measure: 'cost' },
  },
  {
    kind: 'pscurve',
    label: 'Progress S-curve (%)',
    group: 'Charts',
    hint: 'Cumulative plan vs actual % with period bars',
    defaults: { w: 12, h: 3, basis: 'cost', step: 'month' },
  },
  {
    kind: 'phasecurves',
    label: 'S-curve per phase',
    group: 'Charts',
    hint: 'One small S-curve per discipline (E, P, C…)',
    defaults: { w: 12, h: 2, dimension: 'wbs1', basis: 'cost', step: 'month' },
  },
  {
    kind: 'groupbars',
    label: 'Plan vs actual by group',
    group: 'Charts',
    hint: 'Bars per discipline, WBS or activity code',
    defaults: { w: 6, h: 2, dimension: 'wbs1', basis: 'cost' },
  },
  {
    kind: 'histogram',
    label: 'Resource histogram',
    group: 'Charts',
    hint: 'Weekly labour and plant hours',
    defaults: { w: 6, h: 2 },
  },
  {
    kind: 'quantity',
    label: 'Quantity curve',
    group: 'Charts',
    hint: 'Installed quantity from the 3D model',
    defaults: { w: 6, h: 2 },
  },
  {
    kind: 'table',
    label: 'Activity table',
    group: 'Tables',
    hint: 'Pick the filter, columns and sort',
    defaults: { w: 12, h: 2, filter: 'critical', limit: 15 },
  },
  {
    kind: 'milestones',
    label: 'Milestone tracker',
    group: 'Tables',
    hint: 'Baseline vs forecast, days late, status',
    defaults: { w: 6, h: 2.5, limit: 12 },
  },
  {
    kind: 'lookahead',
    label: 'Look-ahead',
    group: 'Tables',
    hint: 'Work starting or running in the next weeks',
    defaults: { w: 6, h: 2.5, weeks: 3, limit: 30 },
  },
  {
    kind: 'progress',
    label: 'Progress table (BL plan vs actual)',
    group: 'Tables',
    hint: 'Weighted rows with a TOTAL line',
    defaults: { w: 12, h: 2, dimension: 'wbs1', basis: 'cost', totalLabel: 'TOTAL' },
  },
  {
    kind: 'portfolio',
    label: 'Portfolio table',
    group: 'Tables',
    hint: 'One row per project in the database',
    defaults: { w: 12, h: 2 },
  },
  {
    kind: 'banner',
    label: 'Section banner',
    group: 'Layout',
    hint: 'Coloured heading across the page',
    defaults: { w: 12, h: 0.5, title: 'Progress {datadate}' },
  },
  {
    kind: 'text',
    label: 'Text / note',
    group: 'Layout',
    hint: 'Commentary, with {project} and {datadate}',
    defaults: { w: 12, h: 1, text: noteToReplace },
  },
  {
    kind: 'image',
    label: 'Image / logo',
    group: 'Layout',
    hint: 'Logo, site photo or a drawing',
    defaults: { w: 3, h: 1.5, fit: 'contain' },
  },
  {
    kind: 'slicer',
    label: 'Filter buttons (slicer)',
    group: 'Layout',
    hint: 'Click to filter every widget',
    defaults: { w: 4, h: 1, dimension: 'wbs1' },
  },
  {
    kind: 'cards',
    label: 'Figure cards',
    group: 'Numbers',
    hint: 'Grid of dates, %s and durations, computed or typed',
    defaults: {
      w: 4,
      h: 1.5,
      cardCols: 3,
      rows: [
        { label: 'Baseline UTM', metric: 'blUtm', value: '' },
        { label: 'Estimated UTM', metric: 'estUtm', value: '' },
        { label: 'Actual to date', metric: 'actualPct', value: '' },
      ],
    },
  },
  {
    kind: 'controltable',
    label: 'Discipline control table',
    group: 'Tables',
    hint: 'Weight, BL plan, actual, variance, BL and estimated finish',
    defaults: { w: 12, h: 2.5, dimension: 'wbs1', basis: 'hours', cutoff: 'monthstart' },
  },
  {
    kind: 'combo',
    label: 'S-curve with histograms',
    group: 'Charts',
    hint: 'Cumulative weight % and monthly bars, labels, date slider',
    // Labels are shown unless it says otherwise.
    defaults: { w: 12, h: 4, basis: 'hours', step: 'month' },
  },
];

export function newWidget({ kind, label, defaults }: WidgetKindEntry): Widget {
  return { id: makeId('w'), kind, title: label, w: 6, h: 1, ...structuredClone(defaults) };
}

/**
 * What changes in a widget that becomes one of another kind. It gets what a new one starts with, but keeps its title, its
 * size and all else that it was told, should the change be taken back by another one.
 */
export function changeOfKind(widget: Widget, { kind, defaults }: WidgetKindEntry): Settings<Widget> {
  const { title: _title, w: _w, h: _h, ...settings } = structuredClone(defaults);
  const { dimension = 'wbs1' } = widget;
  const measured = settings.metric && changeOfMetric({ ...widget, kind }, settings.metric);
  const change: Settings<Widget> = { kind, ...measured, ...settings };
  // Weights are typed for the groups of one dimension: under another, nothing would have a weight.
  if ((settings.dimension ?? dimension) !== dimension) change.weightage = undefined;
  return change;
}

/**
 * What changes in a widget that shows another metric. What was set to tell and to judge the figure stays only where both
 * are alike: a date would get a currency, and eleven late activities would be on target.
 */
export function changeOfMetric({ kind, metric: old = 'spi' }: Widget, metric: string): Settings<Widget> {
  if ([indexMetrics, amountMetrics].some((alike) => alike.has(old) && alike.has(metric))) return { metric };
  // Those of a new widget are the limits of an index.
  const { good, bad } = indexMetrics.has(metric) ? widgetKinds.find((entry) => entry.kind === kind)!.defaults : {};
  return { metric, good, bad, prefix: undefined, suffix: undefined, days: undefined };
}

const indexMetrics: ReadonlySet<string> = new Set(['spi', 'cpi', 'spiT', 'bei', 'cpli', 'sai']);
const amountMetrics: ReadonlySet<string> = new Set(['bac', 'eac', 'vac', 'ev', 'ac']);
