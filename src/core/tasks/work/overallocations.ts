import { remembered } from '../../../basics/remembered';
import { dayMs, type Time } from '../../../basics/time';
import { limitingRecord, supplyAtWork } from '../../engine/resource-days';
import { assignmentsOfResource, distinctResources, recordsOfResource } from '../../merged-projects/same-resource';
import { assignmentsByResource } from '../../schedule/lookups';
import type { Resource } from '../../schedule/resources';
import type { Schedule } from '../../schedule/schedule';
import { dailyLoadingOf, resourceDailyLoading } from './daily-loading';

/** The days on which a resource has more to do than it can give. Of a material there is never too much. */
export function overallocatedDaysOf(schedule: Schedule, resource: Resource): readonly Time[] {
  if (resource.type === 'material') return [];
  const { days, shares: loads } = resourceDailyLoading(schedule, resource.id);
  const supply = supplyAtWork(schedule, limitingRecord(schedule, resource));
  return days.filter((day, place) => loads[place] - supply(day, day + dayMs) > 0.01);
}

/** The same for all resources that have such days, by the id of each of their records. */
export const overallocatedDays = remembered((schedule: Schedule): ReadonlyMap<string, readonly Time[]> => {
  const all = distinctResources(schedule).flatMap((resource) => {
    const days = overallocatedDaysOf(schedule, resource);
    return days.length === 0 ? [] : recordsOfResource(schedule, resource.id).map(({ id }) => [id, days] as const);
  });
  return new Map(all);
});

/**
 * The first day, at least a whole one after a time, on which a resource has too much to do, with the first task that has it
 * at work then; without a time, of all days.
 */
export function overallocationAfter(schedule: Schedule, after: Time | null) {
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
  const cause = assignmentsOfResource(schedule, resourceId).find((assignment) => {
    const { days, shares } = dailyLoadingOf(schedule, [assignment]);
    return shares[days.indexOf(day)] > 0;
  });
  return { resourceId, day, taskId: cause!.activityId };
}
