import type { Time } from '../../basics/time';
import type { SortKey } from './activity-order';

/** An arrangement of the Activities window: its columns, bands, filters, bars and panes. */
export interface P6Layout {
  name: string;
  columns: LayoutColumn[];
  /** "wbs", "none" or the id of a column. */
  groupBy: string;
  groupTotals: boolean;
  groupOptions?: GroupOptions;
  sort: SortKey[];
  /** The ids of built-in or custom filters; unknown ones are passed over. */
  filters: string[];
  filterMatch: 'all' | 'any';
  filterMode: 'replace' | 'highlight';
  bars: BarOptions;
  timescale: TimescaleSetting;
  zoom: number;
  showTable: boolean;
  showGantt: boolean;
  /** The view of the bottom pane, or "none". */
  lower: string;
  lowerTab: string;
  lowerHeight: number;
  tableWidth: number;
  /** The upper pane shows the activity network. */
  network: boolean;
  /** The upper pane shows the timescaled logic diagram. */
  tsld?: boolean;
  wbsPathLabels?: boolean;
  rowHeight: number;
}

export interface LayoutColumn {
  id: string;
  /** Absent: the width and the label that the column has by itself. */
  width?: number;
  title?: string;
}

export interface GroupOptions {
  thenBy: string[];
  /** The deepest WBS level with bands of its own; 0 for all. */
  wbsToLevel: number;
  grandTotal: boolean;
  summariesOnly: boolean;
  hideEmpty: boolean;
  sortBandsAlpha: boolean;
  indent: boolean;
  label: { title: boolean; code: boolean; name: boolean };
  /** By depth, the last one for all deeper bands; null leaves it to the user's look. */
  bandStyles: readonly BandStyle[] | null;
}

export interface BandStyle {
  bg: string;
  fg: string;
  /** Of the font, in pixels. */
  size: number;
}

export const timescaleSettings = ['auto', 'day', 'week', 'month', 'quarter', 'year'] as const;
export type TimescaleSetting = (typeof timescaleSettings)[number];

export const smallestZoom = 0.1;
export const largestZoom = 80;
export const narrowestColumn = 24;

export interface BarOptions {
  actual: boolean;
  remaining: boolean;
  critical: boolean;
  baseline: boolean;
  float: boolean;
  relationships: boolean;
  /** The id of a column; empty for no label. */
  rightLabel: string;
  insideLabel: string;
  dataDateLine: boolean;
  summaryBars: boolean;
  progressLine?: boolean;
  legend?: boolean;
  custom?: CustomBar[];
  curtains?: Curtain[];
  texts?: TextAttachment[];
}

export const customBarSpans = ['current', 'remaining', 'actual', 'baseline', 'bl2', 'bl3', 'late', 'float'] as const;

export interface CustomBar {
  id: string;
  name: string;
  show: boolean;
  /** Which dates it spans. */
  timescale: (typeof customBarSpans)[number];
  /** The id of a filter; empty for all activities. */
  filter: string;
  color: string;
  row: 'top' | 'middle' | 'bottom';
}

/** A shaded range of days. */
export interface Curtain {
  id: string;
  start: Time;
  /** The start of the day after the last one. */
  finish: Time;
  color: string;
  label: string;
  show: boolean;
}

/** A note pinned to a date. */
export interface TextAttachment {
  id: string;
  date: Time;
  /** The activity whose row carries it; null for the first row. */
  activityId: string | null;
  /** Layouts serve all projects, but a note belongs to the one that it was written in. Absent: it shows in all. */
  projectId?: string;
  text: string;
  color: string;
  show: boolean;
}

export const defaultGroupOptions: GroupOptions = {
  thenBy: [],
  wbsToLevel: 0,
  grandTotal: false,
  summariesOnly: false,
  hideEmpty: false,
  sortBandsAlpha: false,
  indent: true,
  label: { title: false, code: true, name: true },
  bandStyles: null,
};
