import { makeId } from '../../../basics/ids';
import { clamp } from '../../../basics/numbers';
import {
  aColor,
  aFlag,
  aText,
  isRecord,
  listOf,
  oneOf,
  orNull,
  recordOf,
  recordOver,
  type Shape,
  valuesOf,
} from '../../../basics/shapes';
import type { FigureRow, Slice, Widget, WidgetKind, WidgetStyle } from '../widget';
import { clampWidgetWidth, type Dashboard, type DashboardPage, longestLogo, widgetRows } from './dashboard';

/**
 * A dashboard from a file or a place that keeps dashboards, made fit to be drawn: what has another shape is left out,
 * numbers are brought within their range, and a picture is taken only with its content, as an address would be called by
 * every reader. Kinds, metrics and fields that a later version may know stay. Undefined when it is no dashboard.
 */
export const readDashboard: Shape<Dashboard> = (value) => {
  const { id, name = '', projectId = null, widgets, updatedAt = '', ...others } = fieldsIn(dashboardShapes, value);
  if (id === undefined || !widgets) return undefined;
  return { id, name, projectId, ...others, widgets: withOwnIds(widgets), updatedAt };
};

type FieldShapes<Fields> = { [Name in keyof Fields]-?: Shape<NonNullable<Fields[Name]> | Fields[Name]> };

const set = oneOf([true]);
const unset = oneOf([false]);
const aColorOrNone: Shape<string> = (value) => (value === '' ? '' : aColor(value));
const aPicture: Shape<string> = (value) => (/^data:image\//i.test(aText(value) ?? '') ? aText(value) : undefined);
const aLogo: Shape<string> = (value) => ((aText(value) ?? '').length <= longestLogo ? aPicture(value) : undefined);
const aNumber: Shape<number> = (value) => (typeof value === 'number' && Number.isFinite(value) ? value : undefined);
const aProject = orNull(aText);
const aBorder = oneOf(['card', 'line', 'none']);

/** A whole number; one outside the range becomes the nearest within. */
function aCount(least: number, most: number): Shape<number> {
  return (value) =>
    typeof value === 'number' && !Number.isNaN(value) ? clamp(Math.round(value), least, most) : undefined;
}

/** A number; one that is not offered becomes the nearest that is. */
function nearestOf(offered: readonly number[]): Shape<number> {
  return (value) => {
    if (typeof value !== 'number' || Number.isNaN(value)) return undefined;
    const wanted = clamp(value, offered[0], offered.at(-1)!);
    return offered.reduce((best, one) => (Math.abs(one - wanted) < Math.abs(best - wanted) ? one : best));
  };
}

/** More than anybody would read; thousands would take minutes to draw. */
const mostDrawn = 500;

/** A list each of whose items is drawn. */
function drawnListOf<Item>(shape: Shape<Item>): Shape<Item[]> {
  return (value) => listOf(shape)(Array.isArray(value) ? value.slice(0, mostDrawn) : value);
}

export const someSlices = listOf(recordOf<Slice>({ dimension: aText, values: listOf(aText) }, ['dimension', 'values']));
const aFigureRow = recordOver<FigureRow>(
  { label: '', metric: null, value: '' },
  { label: aText, metric: orNull(aText), value: aText },
);

const pageShapes: FieldShapes<DashboardPage> = {
  header: aText,
  subtitle: aText,
  accent: aColor,
  background: aColorOrNone,
  border: aBorder,
  gap: nearestOf([0, 2, 4, 6, 8, 10, 12, 14, 16, 18, 20, 22, 24, 26, 28]),
  showDataDate: aFlag,
  logo: aLogo,
  footer: aText,
  orientation: oneOf(['landscape', 'portrait']),
  dense: set,
};

const styleShapes: FieldShapes<WidgetStyle> = {
  hideTitle: set,
  header: oneOf(['underline', 'filled']),
  accent: aColor,
  background: aColorOrNone,
  color: oneOf(['#ffffff']),
  border: aBorder,
  fontScale: nearestOf([0.85, 1, 1.15, 1.3, 1.5]),
  align: oneOf(['left', 'center', 'right']),
};

const widgetShapes: FieldShapes<Widget> = {
  id: aText,
  kind: aText as Shape<WidgetKind>,
  title: aText,
  w: clampWidgetWidth,
  h: (value) => clamp(widgetRows(value) / 2, 0.5, 8),
  projectId: aProject,
  style: (value) => recordIn(styleShapes, value),
  where: someSlices,
  ignoreSlicers: set,

  metric: aText,
  measure: oneOf(['cost', 'hours']),
  basis: oneOf(['cost', 'hours', 'duration', 'equal']),
  dimension: aText,
  days: aCount(0, 3650),
  decimals: aCount(0, 3),
  prefix: aText,
  suffix: aText,
  good: aNumber,
  bad: aNumber,
  filter: oneOf(['critical', 'late', 'in-progress', 'starting-soon', 'finishing-soon', 'negative-float', 'all']),
  limit: aCount(0, 500),
  columns: drawnListOf(aText),
  sort: recordOf({ by: aText, desc: aFlag }, ['by', 'desc']),
  split: oneOf(['status', 'float', 'critical', 'weight']),
  weightage: valuesOf(aNumber),
  totalLabel: aText,
  step: oneOf(['month', 'week']),
  cutoff: oneOf(['datadate', 'monthstart', 'monthend']),
  weeks: nearestOf([1, 2, 3, 4, 6, 8, 12]),
  showDone: set,
  rows: drawnListOf(aFigureRow),
  cardCols: nearestOf([1, 2, 3, 4, 5, 6, 8]),
  text: aText,
  image: aPicture,
  fit: oneOf(['contain', 'cover']),
  slicerStyle: oneOf(['buttons', 'list']),
  quantityKey: aText,
  showLabels: unset,
  showLegend: unset,
  chart: oneOf(['line', 'area']),
  hiddenSeries: listOf(aText),
};

const dashboardShapes: FieldShapes<Dashboard> = {
  id: aText,
  name: aText,
  projectId: aProject,
  baselineId: aProject,
  theme: oneOf(['classic', 'report', 'executive']),
  page: (value) => recordIn(pageShapes, value),
  slices: someSlices,
  widgets: drawnListOf(aWidget),
  updatedAt: aText,
  isTemplate: set,
};

function aWidget(value: unknown): Widget | undefined {
  const {
    id = '',
    kind,
    title = '',
    w = clampWidgetWidth(undefined),
    h = 1,
    ...others
  } = fieldsIn(widgetShapes, value);
  return kind === undefined ? undefined : { id, kind, title, w, h, ...others };
}

/** The widgets, each with an id that no other has. */
function withOwnIds(widgets: Widget[]): Widget[] {
  const taken = new Set(['']);
  return widgets.map((widget) => {
    const own = taken.has(widget.id) ? { ...widget, id: makeId('w') } : widget;
    taken.add(own.id);
    return own;
  });
}

function recordIn<Fields>(shapes: FieldShapes<Fields>, value: unknown): Partial<Fields> | undefined {
  return isRecord(value) ? fieldsIn(shapes, value) : undefined;
}

/** The fields of a record, without those that are known but have another shape. */
function fieldsIn<Fields>(shapes: FieldShapes<Fields>, value: unknown): Partial<Fields> {
  if (!isRecord(value)) return {};
  const fields = Object.entries(value).map(([name, field]) => {
    const shape = Object.hasOwn(shapes, name) ? shapes[name as keyof Fields] : null;
    return [name, shape ? shape(field) : field];
  });
  return Object.fromEntries(fields.filter(([, field]) => field !== undefined));
}
