import type { Time } from '../../basics/time';

/** A value at a time; null where there is none. */
export interface ChartPoint {
  t: Time;
  v: number | null;
}

export interface ChartSeries {
  id: string;
  label: string;
  /** A shorter text for the end of the line. */
  short?: string;
  /** Stands below that text. */
  endNote?: string | undefined;
  color: string;
  dashed?: boolean;
  /** In the order of time. */
  points: readonly ChartPoint[];
}

/** A vertical line at a time, such as the data date. */
export interface ChartMarker {
  t: Time;
  label: string;
  color: string;
}

export type ChartFormat = (value: number, unit?: string) => string;

/** What is drawn in bars: a part of each of them. */
export interface ColoredSeries {
  id: string;
  label: string;
  color: string;
}

/** The values of one period, by the ids of the series. */
export interface ChartBar {
  t: Time;
  values: ReadonlyMap<string, number | null>;
}

/** A value that is marked on a dial, such as the plan beside what is achieved. */
export interface GaugeMarker {
  value: number;
  label: string;
}

export interface DonutSlice extends ColoredSeries {
  /** A count or a share. */
  value: number;
}

/** The values of one group, by the ids of the series. The total has `totalKey`. */
export interface GroupBarRow {
  key: string;
  label: string;
  values: Readonly<Record<string, number>>;
}

/** What a period adds to the progress of a project, in per cent of the whole. */
export interface ComboPeriod {
  /** Its first and its last instant. */
  t0: Time;
  t: Time;
  /** By the baseline, achieved, and still to come. */
  bl: number;
  act: number;
  rem: number;
}

/** Values from 0 to 100. */
export interface ComboLine extends ColoredSeries {
  points: readonly ChartPoint[];
}
