import { spanOfDates } from '../../basics/date-span';
import { entryOf } from '../../basics/grouping';
import { dayMs, type Time, utcDayStart } from '../../basics/time';
import { firstRecordId } from '../merged-projects/same-resource';
import { countedActivities } from '../schedule/counted';
import { assigneeType, byId } from '../schedule/lookups';
import type { Resource } from '../schedule/resources';
import type { Schedule } from '../schedule/schedule';
import { withSoundBaseline } from '../schedule/stray-dates';
import { activityCosts } from './activity-costs';
import { agreedShareOfWork } from './earned-value';
import { overTime, plannedOverTime } from './over-time';
import { eachPart, type Use } from './uses';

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

/** How much of each resource is at work over time. Records that are one resource are told of as the first of them. */
export function resourceHistogram(
  schedule: Schedule,
  { stepDays = 7, resourceIds = schedule.resources.map(({ id }) => id), baseline, alignedTo }: HistogramOptions = {},
): { bars: HistogramBucket[]; resources: Resource[] } {
  const activities = byId(withSoundBaseline(countedActivities(schedule.activities)));
  const wanted = new Set(resourceIds.map((id) => firstRecordId(schedule, id)));
  const uses = new Map<string, Use[]>();
  const costs = activityCosts(schedule);
  for (const assignment of schedule.assignments) {
    const { activityId, resourceId } = assignment;
    const activity = activities.get(activityId);
    const first = firstRecordId(schedule, resourceId);
    if (!activity || !wanted.has(first)) continue;
    const own = entryOf(uses, first, () => []);
    if (baseline) {
      const type = assigneeType(schedule.resources, assignment)!;
      const agreed = assignment.budgetQty * agreedShareOfWork(activity, costs.get(activityId)!, type);
      const planned = plannedOverTime(schedule, activity, agreed, { assignment });
      if (planned) own.push(planned);
    } else {
      const { done, left } = overTime(schedule, activity, assignment, 'units');
      own.push(...done, ...left);
    }
  }
  return {
    bars: fillBuckets(uses, stepDays * dayMs, alignedTo),
    resources: schedule.resources.filter(({ id }) => uses.has(id)),
  };
}

function fillBuckets(uses: ReadonlyMap<string, readonly Use[]>, step: number, alignedTo?: Time): HistogramBucket[] {
  const range = spanOfDates((add) => {
    for (const { from, to } of [...uses.values()].flat()) {
      add(from);
      add(to);
    }
  });
  if (!range) return [];
  const firstDay = utcDayStart(range.start);
  const origin = alignedTo ?? firstDay;
  const bars: { start: Time; end: Time; byResource: Map<string, number> }[] = [];
  for (let start = origin + Math.floor((firstDay - origin) / step) * step; start < range.finish; start += step) {
    bars.push({ start, end: start + step, byResource: new Map() });
  }
  for (const [resourceId, own] of uses) {
    for (const use of own) {
      eachPart(use, bars, (place, part) => {
        const { byResource } = bars[place];
        if (part !== 0) byResource.set(resourceId, (byResource.get(resourceId) ?? 0) + part);
      });
    }
  }
  return bars.map(({ start, byResource }) => ({ t: start, byResource }));
}
