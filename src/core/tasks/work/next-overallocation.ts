import { dayMs, type Time } from '../../../basics/time';
import { assignmentsByResource } from '../../schedule/lookups';
import type { Schedule } from '../../schedule/schedule';
import { assignmentDailyLoading, overallocatedDays } from './daily-loading';

interface Overallocation {
  resourceId: string;
  day: Time;
  /** The first task that has the resource at work on that day. */
  taskId: string;
}

/** The first day, at least a whole one after a time, on which a resource has too much to do; without a time, of all days. */
export function overallocationAfter(schedule: Schedule, after: Time | null): Overallocation | null {
  const from = after === null ? Number.NEGATIVE_INFINITY : after + dayMs;
  const overallocated = overallocatedDays(schedule);
  let next: { resourceId: string; day: Time } | null = null;
  const byResource = assignmentsByResource(schedule.assignments);
  for (const resourceId of byResource.keys()) {
    const day = overallocated.get(resourceId)?.find((one) => one >= from);
    if (day !== undefined && (!next || day < next.day)) next = { resourceId, day };
  }
  if (!next) return null;
  const { resourceId, day } = next;
  const cause = byResource.get(resourceId)!.find((assignment) => {
    const { quantity, days, shares } = assignmentDailyLoading(schedule, assignment);
    return quantity * shares[days.indexOf(day)] > 0;
  });
  return { resourceId, day, taskId: cause!.activityId };
}
