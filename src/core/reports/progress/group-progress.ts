import { entryOf } from '../../../basics/grouping';
import { sum } from '../../../basics/numbers';
import type { Time } from '../../../basics/time';
import { linearFraction, plannedSpan } from '../../cost/earned-value';
import type { Activity } from '../../schedule/activity';
import { reportDate } from '../../schedule/span';
import { rememberedFigures } from '../remembered-figures';
import { dimensionReader, dimensionValues } from './dimensions';
import { type WeightBasis, type WeightedActivity, weightedActivities } from './weights';

export interface GroupProgressOptions {
  dimension: string;
  basis: WeightBasis;
  /** Per cent by group, as typed, in place of the groups' own weights. */
  weightage?: Readonly<Record<string, number>> | undefined;
  /** Absent: the data date. */
  at?: Time | undefined;
}

/** Shares of the whole, from 0 to 1. */
export interface ProgressShares {
  plan: number;
  actual: number;
  forecast: number;
}

export interface ProgressRow extends ProgressShares {
  /** The value under the dimension, and `totalKey` for the total. */
  key: string;
  label: string;
  weightage: number;
  /** How far the actual progress is before the plan. */
  variance: number;
}

export interface GroupProgress {
  at: Time;
  basis: WeightBasis;
  rows: ProgressRow[];
  total: ProgressRow;
}

export const totalKey = '__total';

/** Planned, actual and forecast progress of each group of the work, and of all. What is done is that of the data date. */
export const groupProgress = rememberedFigures((schedule, options: GroupProgressOptions): GroupProgress => {
  const { dimension, basis, weightage, at = reportDate(schedule) } = options;
  const read = dimensionReader(schedule, dimension);
  const sums = new Map<string, ProgressSums>();
  for (const item of weightedActivities(schedule, basis)) {
    addProgress(
      entryOf(sums, read(item.activity), () => noProgress()),
      item,
      at,
    );
  }
  const whole = sum([...sums.values()].map(({ weight }) => weight)) || 1;
  const typed = weightage && Object.keys(weightage).length > 0 ? weightage : null;
  const typedWhole = (typed && sum(Object.values(typed))) || 1;
  const rows = dimensionValues(schedule, dimension).flatMap((key): ProgressRow[] => {
    const own = sums.get(key);
    if (!own) return [];
    const typedWeight = typed && Object.hasOwn(typed, key) ? typed[key] : 0;
    return [rowOf(key, key, typed ? typedWeight / typedWhole : own.weight / whole, sharesOf(own))];
  });
  const totalOf = (share: (row: ProgressRow) => number) => sum(rows.map((row) => row.weightage * share(row)));
  const total = {
    plan: totalOf(({ plan }) => plan),
    actual: totalOf(({ actual }) => actual),
    forecast: totalOf(({ forecast }) => forecast),
  };
  const weight = sum(rows.map((row) => row.weightage));
  return { at, basis, rows, total: rowOf(totalKey, 'TOTAL', weight, total) };
});

/** The progress of some activities together. */
export function progressOf(items: readonly WeightedActivity[], at: Time): ProgressShares {
  const sums = noProgress();
  for (const item of items) addProgress(sums, item, at);
  return sharesOf(sums);
}

/** The share of an activity that the baseline, or without one the plan, has done by a time. */
export function baselinePlannedFraction(activity: Activity, time: Time): number {
  const { from, to } = plannedSpan(activity);
  return linearFraction(time, from, to);
}

/** The share of an activity that is done by a time if it goes as scheduled. */
export function forecastFraction({ status, start, finish }: Activity, time: Time): number {
  return status === 'complete' ? 1 : linearFraction(time, start, finish);
}

interface ProgressSums extends ProgressShares {
  weight: number;
}

function noProgress(): ProgressSums {
  return { weight: 0, plan: 0, actual: 0, forecast: 0 };
}

function addProgress(sums: ProgressSums, { activity, weight }: WeightedActivity, at: Time): void {
  sums.weight += weight;
  sums.plan += weight * baselinePlannedFraction(activity, at);
  sums.actual += (weight * activity.percentComplete) / 100;
  sums.forecast += weight * forecastFraction(activity, at);
}

function sharesOf({ weight, plan, actual, forecast }: ProgressSums): ProgressShares {
  const whole = weight || 1;
  return { plan: plan / whole, actual: actual / whole, forecast: forecast / whole };
}

function rowOf(key: string, label: string, weightage: number, shares: ProgressShares): ProgressRow {
  return { key, label, weightage, ...shares, variance: shares.actual - shares.plan };
}
