import { groupedBy } from '../../../basics/grouping';
import { sum } from '../../../basics/numbers';
import type { Time } from '../../../basics/time';
import { plannedBy } from '../../cost/earned-value';
import { plannedOverTime } from '../../cost/over-time';
import type { Activity } from '../../schedule/activity';
import type { Schedule } from '../../schedule/schedule';
import { ownReportDate } from '../../schedule/span';
import { rememberedFigures } from '../remembered-figures';
import { type Cutoff, cutoffDate } from './cutoff-date';
import { dimensionReader, dimensionValues } from './dimensions';
import { typedWeights } from './weightage';
import {
  activityWeights,
  type Grouping,
  totalWeight,
  type WeightedActivity,
  weightedGroups,
  weightedShare,
} from './weights';

export interface GroupProgressOptions extends Grouping {
  /** Per cent by group, as typed, in place of the groups' own weights. */
  weightage?: Readonly<Record<string, number>> | undefined;
  /** What stands beside the total. */
  totalLabel?: string | undefined;
  cutoff?: Cutoff;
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

interface GroupProgress {
  rows: ProgressRow[];
  total: ProgressRow;
}

export const totalKey = '__total';

/** Planned, actual and forecast progress of each group of the work, and of all. What is done is that of the data date. */
export const groupProgress = rememberedFigures((schedule, options: GroupProgressOptions): GroupProgress => {
  const { dimension, basis, totalLabel, cutoff } = options;
  const { weights: typed } = typedWeights(schedule, options);
  const groups = weighedGroups(schedule, { dimension, basis, cutoff, isApart: typed !== null });
  const weights = typed ?? new Map(groups.map(({ key, weight }) => [key, weight]));
  const whole = sum(weights.values()) || 1;
  const rows = groups.map(({ key, shares }) => rowOf(key, key, (weights.get(key) ?? 0) / whole, shares));
  const totalOf = (share: (row: ProgressRow) => number) => sum(rows.map((row) => row.weightage * share(row)));
  const total = {
    plan: totalOf(({ plan }) => plan),
    actual: totalOf(({ actual }) => actual),
    forecast: totalOf(({ forecast }) => forecast),
  };
  return {
    rows,
    total: rowOf(
      totalKey,
      totalLabel || 'TOTAL',
      totalOf(() => 1),
      total,
    ),
  };
});

interface Group {
  key: string;
  /** That of its activities. */
  weight: number;
  shares: ProgressShares;
}

interface GroupsOptions extends Grouping {
  cutoff: Cutoff;
  /** Their weights are typed, so that activities weigh only within their group: where none has a cost, say, by hours. */
  isApart: boolean;
}

/** The groups before any weights that are typed for them: a key typed there goes through no activities. */
const weighedGroups = rememberedFigures(
  (schedule, { dimension, basis, cutoff, isApart }: GroupsOptions): readonly Group[] => {
    const timeOf = (activity: Activity) => cutoffDate(ownReportDate(schedule, activity), cutoff);
    const itemsOf = (isApart ? weighedApart : weighedTogether)(schedule, { dimension, basis });
    return dimensionValues(schedule, dimension).flatMap((key) => {
      const items = itemsOf(key);
      return items ? [{ key, weight: totalWeight(items), shares: progressOf(schedule, items, timeOf) }] : [];
    });
  },
);

type ItemsOfGroup = (key: string) => readonly WeightedActivity[] | undefined;

function weighedTogether(schedule: Schedule, { dimension, basis }: Grouping): ItemsOfGroup {
  const read = dimensionReader(schedule, dimension);
  const groups = groupedBy(activityWeights(schedule, basis), ({ activity }) => read(activity));
  return (key) => groups.get(key);
}

function weighedApart(schedule: Schedule, grouping: Grouping): ItemsOfGroup {
  const groups = weightedGroups(schedule, grouping);
  return (key) => groups.get(key)?.items;
}

/** The progress of some activities together, each at a time of its own or else at the data date of its project. */
export function progressOf(
  schedule: Schedule,
  items: readonly WeightedActivity[],
  timeOf: (activity: Activity) => Time | undefined = () => undefined,
): ProgressShares {
  return {
    plan: weightedShare(items, (activity) => plannedBy(schedule, activity, 1, timeOf(activity))),
    actual: weightedShare(items, ({ percentComplete }) => percentComplete / 100),
    forecast: weightedShare(items, (activity) => forecastShare(schedule, activity, timeOf(activity))),
  };
}

/** The share of an activity that is done by a time if it goes as scheduled. */
function forecastShare(schedule: Schedule, activity: Activity, time?: Time): number {
  return activity.status === 'complete' ? 1 : scheduledBy(schedule, activity, time);
}

/** The share of an activity that lies before a time by its present dates: where none is chosen, before its data date. */
export function scheduledBy(
  schedule: Schedule,
  activity: Activity,
  time: Time = ownReportDate(schedule, activity),
): number {
  return plannedOverTime(schedule, activity, 1, { source: 'current' })?.by(time) ?? 0;
}

function rowOf(key: string, label: string, weightage: number, shares: ProgressShares): ProgressRow {
  return { key, label, weightage, ...shares, variance: shares.actual - shares.plan };
}
