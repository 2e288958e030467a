/*
 * Builds the data tab from a table: `rows` joins a label, a condition on the widget and the
 * component that edits the setting. `DataTab` completes the settings once and renders, in table
 * order, the rows whose condition holds. Conditions look at the widget as stored, not at the
 * completed settings, so a change of kind, metric, filter or split alters which rows appear on the
 * next render. To offer another setting, add a row; its place in the table is its place on screen.
 */
import type { ComponentType } from 'react';
import { tableFilters } from '../../core/reports/lists/activity-list';
import { soonDays } from '../../core/reports/lists/activity-tests';
import type { Widget, WidgetKind } from '../../core/reports/widget';
import { completeSettings } from '../../core/reports/widgets/complete-settings';
import { TableColumnsEditor } from './columns-editor';
import {
  Affixes,
  CardImage,
  choice,
  Decimals,
  Dimension,
  FigureRows,
  KeptWeightage,
  Kind,
  LongText,
  Metric,
  Note,
  numbers,
  Project,
  QuantityKey,
  type SettingProps,
  text,
  tick,
  toneBound,
  wholeNumber,
} from './data-settings';
import type { WidgetTabProps } from './tab-props';
import { WeightageEditor } from './weightage-editor';

/** What a widget shows: its title, its kind, its project, and all that its kind can be told. */
export function DataTab(props: WidgetTabProps) {
  const { widget, schedule } = props;
  // Handed to the rows beside the stored widget, so that a field can show the value in force while
  // the widget itself leaves it unset.
  const settings = completeSettings(widget, schedule);
  // The label is also the key, so rows that can appear together need different labels. "Weightage
  // %" stands twice in the table, but its two conditions cover different kinds: progress and
  // groupbars in one, controltable, donut and gauge in the other.
  return rows.map(
    ([label, concerns, Setting]) =>
      concerns(widget) && <Setting key={label} label={label} settings={settings} {...props} />,
  );
}

/**
 * Receives the stored widget, whose optional fields may be missing; conditions that search a list
 * of metrics read a missing one as an empty string.
 */
type Condition = (widget: Widget) => boolean;

const every: Condition = () => true;
/**
 * Lists the kinds to leave out, so a newly added kind gets the project select unless it is named
 * here.
 */
const showsProject: Condition = ({ kind }) => !['text', 'portfolio', 'image', 'banner'].includes(kind);
/** Without a metric, it is one that is a number. */
const isNumber: Condition = ({ kind, metric = '' }) =>
  (kind === 'kpi' || kind === 'gauge') && !['finish', 'dataDate', 'finishVariance'].includes(metric);
/**
 * Goes by filter or metric alone and does not ask for the kind: a table filtered by
 * "starting-soon" passes, and so does a figure whose metric is "startingSoon".
 */
const looksAhead: Condition = ({ filter, metric }) =>
  filter === 'starting-soon' || filter === 'finishing-soon' || metric === 'startingSoon';
/**
 * Only this split works by groups and weights; a donut split by status, float or critical passes
 * none of the rows that use this condition.
 */
const isDonutOfWeights: Condition = ({ kind, split }) => kind === 'donut' && split === 'weight';

/**
 * Holds when the widget's kind is among those given: `of('kpi', 'gauge')` is true for a gauge and
 * false for a table.
 */
function of(...kinds: WidgetKind[]): Condition {
  return ({ kind }) => kinds.includes(kind);
}

/**
 * Both must fit, kind and metric. A gauge with no stored metric fails, as the empty string is not
 * among the names passed in.
 */
function gaugeOf(...metrics: string[]): Condition {
  return ({ kind, metric = '' }) => kind === 'gauge' && metrics.includes(metric);
}

/**
 * One condition that holds is enough. A donut split by weight gets "Group by" through
 * `isDonutOfWeights`, although "donut" is missing from the `of` list beside it.
 */
function either(...conditions: Condition[]): Condition {
  return (widget) => conditions.some((holds) => holds(widget));
}

/**
 * Used as the label of a `Note` row, which prints its label as a paragraph; as the label it is
 * that row's key as well.
 */
const limitsHint =
  'Green when the value reaches “Green at”, red past “Red at”, amber between. Put the smaller number in “Green at” when lower is better.';

/** The settings in their order: what each is called, the widgets that it concerns, and how it is made. */
const rows: readonly (readonly [label: string, concerns: Condition, Setting: ComponentType<SettingProps>])[] = [
  ['Title', every, text('title')],
  ['Type', every, Kind],
  ['Project', showsProject, Project],
  ['Measure', of('kpi', 'gauge'), Metric],
  [
    'Values in',
    of('kpi', 'scurve', 'gauge'),
    choice('measure', [
      ['cost', 'Cost'],
      ['hours', 'Labour hours'],
    ]),
  ],
  ['Decimals', isNumber, Decimals],
  ['Prefix / suffix', isNumber, Affixes],
  ['Green at', isNumber, toneBound('good', { percent: 'e.g. 45 (%)', number: 'e.g. 1.0' })],
  ['Red at', isNumber, toneBound('bad', { percent: 'e.g. 40 (%)', number: 'e.g. 0.9' })],
  [limitsHint, isNumber, Note],
  ['Show', of('table'), choice('filter', tableFilters)],
  ['Columns', of('table'), TableColumnsEditor],
  ['Max rows', of('table', 'milestones', 'lookahead'), wholeNumber('limit', { least: 1, most: 500, none: 'All' })],
  ['Window (days)', looksAhead, wholeNumber('days', { least: 1, most: 3650, otherwise: soonDays })],
  ['“At risk” under (days float)', of('milestones'), wholeNumber('days', { least: 0, most: 3650, otherwise: 0 })],
  ['Include achieved', of('milestones'), tick('showDone', true)],
  ['Weeks ahead', of('lookahead'), choice('weeks', numbers(1, 2, 3, 4, 6, 8, 12))],
  [
    'Split by',
    of('donut'),
    choice('split', [
      ['status', 'Progress status'],
      ['float', 'Total float bands'],
      ['critical', 'Critical vs not critical'],
      ['weight', 'Scope weightage by group'],
    ]),
  ],
  [
    'Look',
    of('slicer'),
    choice('slicerStyle', [
      ['buttons', 'Row of buttons'],
      ['list', 'Vertical list'],
    ]),
  ],
  [
    'Baseline plan measured',
    either(of('controltable'), gaugeOf('actualPct')),
    choice('cutoff', [
      ['datadate', 'At the data date'],
      ['monthstart', 'To the end of last month'],
      ['monthend', 'To the end of this month'],
    ]),
  ],
  ['Data labels', of('combo'), tick('showLabels', false)],
  ['Cards per row', of('cards'), choice('cardCols', numbers(1, 2, 3, 4, 5, 6, 8))],
  ['Rows', of('cards', 'info'), FigureRows],
  ['Quantity property', of('quantity'), QuantityKey],
  ['Group by', either(of('progress', 'slicer', 'groupbars', 'controltable'), isDonutOfWeights), Dimension],
  ['One curve per', of('phasecurves'), Dimension],
  [
    'Weight activities by',
    either(
      of('progress', 'pscurve', 'groupbars', 'phasecurves', 'controltable', 'combo', 'cards'),
      isDonutOfWeights,
      gaugeOf('percentComplete', 'actualPct'),
    ),
    choice('basis', [
      ['cost', 'Budget cost'],
      ['hours', 'Labour hours'],
      ['duration', 'Duration'],
      ['equal', 'Equal weights'],
    ]),
  ],
  [
    'Period',
    of('pscurve', 'phasecurves', 'combo'),
    choice('step', [
      ['month', 'Monthly'],
      ['week', 'Weekly'],
    ]),
  ],
  ['Total row label', of('progress', 'groupbars'), text('totalLabel', 'TOTAL')],
  ['Weightage %', of('progress', 'groupbars'), WeightageEditor],
  ['Weightage %', either(of('controltable'), isDonutOfWeights, gaugeOf('actualPct')), KeptWeightage],
  ['Text', of('text'), LongText],
  ['Placeholders: {project}, {datadate}', of('text'), Note],
  ['Image', of('image'), CardImage],
];
