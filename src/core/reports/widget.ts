import type { EvBasis } from '../cost/earned-value';

export type WidgetKind =
  | 'kpi'
  | 'gauge'
  | 'info'
  | 'donut'
  | 'cards'
  | 'scurve'
  | 'pscurve'
  | 'phasecurves'
  | 'groupbars'
  | 'histogram'
  | 'quantity'
  | 'combo'
  | 'table'
  | 'milestones'
  | 'lookahead'
  | 'progress'
  | 'portfolio'
  | 'controltable'
  | 'banner'
  | 'text'
  | 'image'
  | 'slicer';

export type CardBorder = 'card' | 'line' | 'none';

/** Leaves in the activities that have one of the values under the dimension; without values it filters nothing. */
export interface Slice {
  dimension: string;
  values: string[];
}

/** By what activities weigh in the progress of the project: budget, hours of labour, duration, or all alike. */
export type WeightBasis = EvBasis | 'duration' | 'equal';

/** A card of a dashboard. */
export interface Widget extends WidgetSettings {
  id: string;
  kind: WidgetKind;
  title: string;
  /** Its width in twelfths of the page, read through `clampWidgetWidth`. */
  w: number;
  /** Its height in rows, in steps of a half, read through `widgetRows`. */
  h: number;
  /** The stored project that it shows, if not the dashboard's. */
  projectId?: string | null;
  style?: WidgetStyle;
  /** Its own filter, applied after the dashboard's slices. */
  where?: Slice[];
  ignoreSlicers?: true;
}

/**
 * What the kinds of widget can be told; each reads the few that concern it. A new one has its shape in `read-dashboard.ts`,
 * its default in `complete-settings.ts` and a row in `data-tab.tsx` of the inspector.
 */
export interface WidgetSettings {
  metric?: string;
  measure?: 'cost' | 'hours';
  basis?: WeightBasis;
  /** "wbs1", "wbs2", "code:" and an activity code, or "user:" and a user field. */
  dimension?: string;
  days?: number;
  decimals?: number;
  prefix?: string;
  suffix?: string;
  /** The bounds of a figure's tones; where `good` is below `bad`, lower is better. */
  good?: number;
  bad?: number;
  filter?: 'critical' | 'late' | 'in-progress' | 'starting-soon' | 'finishing-soon' | 'negative-float' | 'all';
  limit?: number;
  columns?: string[];
  sort?: { by: string; desc: boolean };
  split?: 'status' | 'float' | 'critical' | 'weight';
  /** Per cent by group, as entered, in place of the weights by `basis`. */
  weightage?: Record<string, number>;
  totalLabel?: string;
  step?: 'month' | 'week';
  /** Up to when the baseline plan is measured. */
  cutoff?: 'datadate' | 'monthstart' | 'monthend';
  weeks?: number;
  showDone?: true;
  rows?: FigureRow[];
  cardCols?: number;
  text?: string;
  /** A data address. */
  image?: string;
  fit?: 'contain' | 'cover';
  slicerStyle?: 'buttons' | 'list';
  /** The property of the model's elements that is summed. */
  quantityKey?: string;
  showLabels?: false;
  showLegend?: false;
  chart?: 'line' | 'area';
  hiddenSeries?: string[];
}

export interface WidgetStyle {
  hideTitle?: true;
  header?: 'underline' | 'filled';
  accent?: string;
  background?: string;
  /** White, on a dark background. */
  color?: '#ffffff';
  border?: CardBorder;
  fontScale?: number;
  align?: 'left' | 'center' | 'right';
}

/** A line of key figures: a metric, or without one the typed value. */
export interface FigureRow {
  label: string;
  metric: string | null;
  value: string;
}
