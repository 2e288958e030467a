import { spanOfDates } from '../../basics/date-span';
import { entryOf } from '../../basics/grouping';
import { dayMs, type Time, utcDayStart } from '../../basics/time';
import type { Activity } from '../schedule/activity';
import { actualUntil } from '../schedule/bar-dates';
import { countedActivities } from '../schedule/counted';
import { byId } from '../schedule/lookups';
import type { Assignment, Resource } from '../schedule/resources';
import type { Schedule } from '../schedule/schedule';
import { reportDate } from '../schedule/span';
import { withSoundBaseline } from '../schedule/stray-dates';
import { spentSpan } from './activity-costs';
import { plannedSpan } from './earned-value';

export interface HistogramBucket {
  /** When the bucket starts. */
  t: Time;
  /** Quantities by resource id. */
  byResource: ReadonlyMap<string, number>;
}

interface HistogramOptions {
  stepDays?: number | undefined;
  /** Absent: all resources, but no roles that nobody fills yet. */
  resourceIds?: readonly string[];
  /** The budget by the baseline instead of what was and will be used. */
  baseline?: boolean | undefined;
  /** When some bucket starts, in step with other histograms; absent: on the first day with work. */
  alignedTo?: Time | undefined;
}

interface Spread {
  resourceId: string;
  quantity: number;
  from: Time;
  to: Time;
}

/** How much of each resource is at work over time, spread evenly over the activities. */
export function resourceHistogram(
  schedule: Schedule,
  { stepDays = 7, resourceIds = schedule.resources.map(({ id }) => id), baseline, alignedTo }: HistogramOptions = {},
): { bars: HistogramBucket[]; resources: Resource[] } {
  const activities = byId(withSoundBaseline(countedActivities(schedule.activities)));
  const wanted = new Set(resourceIds);
  const used = new Set<string>();
  const spreads: Spread[] = [];
  for (const assignment of schedule.assignments) {
    const { activityId, resourceId } = assignment;
    const activity = activities.get(activityId);
    if (!activity || !wanted.has(resourceId)) continue;
    used.add(resourceId);
    if (baseline) addPlanned(spreads, activity, assignment);
    else addForecast(spreads, activity, assignment, actualUntil(schedule, activity) ?? reportDate(schedule));
  }
  return {
    bars: fillBuckets(spreads, stepDays * dayMs, alignedTo),
    resources: schedule.resources.filter(({ id }) => used.has(id)),
  };
}

function addPlanned(spreads: Spread[], activity: Activity, { resourceId, budgetQty: quantity }: Assignment): void {
  const { from, to } = plannedSpan(activity);
  if (from !== null && to !== null) spreads.push({ resourceId, quantity, from, to });
}

function addForecast(spreads: Spread[], activity: Activity, assignment: Assignment, dataDate: Time): void {
  const { status, start, finish } = activity;
  const { resourceId, actualQty, remainingQty } = assignment;
  const spread = (quantity: number, from: Time, to: Time) =>
    spreads.push({ resourceId, quantity, from, to: Math.max(from + 1, to) });
  const spent = spentSpan(activity, dataDate);
  if (actualQty > 0) spread(actualQty, spent.from, spent.to);
  if (status === 'complete' || remainingQty <= 0 || finish === null) return;
  const from = start ?? dataDate;
  spread(remainingQty, status === 'not-started' ? from : Math.max(from, dataDate), finish);
}

function fillBuckets(spreads: readonly Spread[], step: number, alignedTo?: Time): HistogramBucket[] {
  const range = spanOfDates((add) => {
    for (const { from, to } of spreads) {
      add(from);
      add(to);
    }
  });
  if (!range) return [];
  const firstDay = utcDayStart(range.start);
  const origin = alignedTo ?? firstDay;
  const start = origin + Math.floor((firstDay - origin) / step) * step;
  const buckets: { t: Time; byResource: Map<string, number> }[] = [];
  for (let t = start; t < range.finish; t += step) buckets.push({ t, byResource: new Map() });
  for (const { resourceId, quantity, from, to } of spreads) {
    for (let i = Math.max(0, Math.floor((from - start) / step)); i < buckets.length && buckets[i].t < to; i++) {
      const bucket = buckets[i];
      const overlap = Math.min(to, bucket.t + step) - Math.max(from, bucket.t);
      if (overlap <= 0) continue;
      const part = (quantity * overlap) / (to - from);
      bucket.byResource.set(resourceId, entryOf(bucket.byResource, resourceId, () => 0) + part);
    }
  }
  return buckets;
}
