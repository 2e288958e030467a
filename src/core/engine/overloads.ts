import { roundTo } from '../../basics/numbers';
import { distinctResources, recordsOfResource } from '../merged-projects/same-resource';
import { assignmentsByResource, byId } from '../schedule/lookups';
import type { Resource } from '../schedule/resources';
import type { Schedule } from '../schedule/schedule';
import { rememberedByResource } from '../schedule/work-terms';
import { addWork, DayFigures, leveledResources, unitTolerance } from './resource-days';

export interface ResourceOverload {
  resourceId: string;
  /** The most that is asked for on one day, in units. */
  peak: number;
  /** The most that there is on a day with work. */
  capacity: number;
  /** The number of days on which more is asked for than there is. */
  days: number;
}

/** What the open activities ask of every resource that is levelled, each named once. */
export function summarizeOverloads(schedule: Schedule): ResourceOverload[] {
  const leveled = leveledResources(schedule);
  return distinctResources(schedule).flatMap((resource) => {
    const capacity = leveled.get(resource.id)?.capacity;
    if (!capacity) return [];
    const overload: ResourceOverload = { resourceId: resource.id, peak: 0, capacity: 0, days: 0 };
    for (const [day, demand] of demandOnAll(schedule, recordsOfResource(schedule, resource.id))) {
      if (demand === 0) continue;
      const limit = capacity.at(day);
      overload.peak = Math.max(overload.peak, roundTo(demand, 2));
      overload.capacity = Math.max(overload.capacity, roundTo(limit, 2));
      if (demand > limit + unitTolerance) overload.days++;
    }
    return overload;
  });
}

/** What is asked by day of all records that are one resource. */
function demandOnAll(schedule: Schedule, records: readonly Resource[]): Iterable<[day: number, demand: number]> {
  const demands = records.map(({ id }) => demandOn(schedule, id).entries());
  if (demands.length === 1) return demands[0];
  const all = new DayFigures(() => 0);
  for (const [day, units] of demands.flatMap((demand) => [...demand])) all.add(day, units);
  return all.entries();
}

/** What is asked of a resource by day. Limits play no part in it, so it outlasts every digit typed into one. */
const demandOn = rememberedByResource((schedule, resourceId) => {
  const activities = byId(schedule.activities);
  const booked = new DayFigures(() => 0);
  for (const assignment of assignmentsByResource(schedule.assignments).get(resourceId) ?? []) {
    const activity = activities.get(assignment.activityId);
    if (activity && !activity.inactive) addWork('left', booked, schedule, activity, assignment);
  }
  return booked;
});
