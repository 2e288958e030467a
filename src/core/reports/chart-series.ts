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
