import { roundTo } from '../../basics/numbers';
import { dayMs, hourMs, type Time, utcDayStart } from '../../basics/time';
import { workBetween, workClock } from '../calendar/work-clock';
import { activityCalendar, byId } from '../schedule/lookups';
import type { Schedule } from '../schedule/schedule';
import { limitedResources, unitTolerance } from './resource-days';

export interface ResourceOverload {
  resourceId: string;
  /** The most that is asked for on one day, in units. */
  peak: number;
  /** The most that there is on a day with work. */
  capacity: number;
  /** The number of days on which more is asked for than there is. */
  days: number;
}

/** What the open activities ask of every resource that has a limit. */
export function summarizeOverloads(schedule: Schedule): ResourceOverload[] {
  const { activities, assignments, dataDate } = schedule;
  const resources = limitedResources(schedule);
  const activitiesById = byId(activities);
  for (const { activityId, resourceId, remainingQty } of assignments) {
    const days = resources.get(resourceId);
    const activity = activitiesById.get(activityId);
    if (!days || !activity || activity.status === 'complete' || activity.start === null || activity.finish === null)
      continue;
    const { start, finish, status } = activity;
    const from = status === 'in-progress' ? Math.max(dataDate ?? start, start) : start;
    const clock = workClock(activityCalendar(schedule, activity));
    const rate = remainingQty / Math.max(0.000001, workBetween(clock, from, finish) / hourMs);
    for (let day: Time = utcDayStart(from); day < finish; day += dayMs) {
      const work = workBetween(clock, Math.max(from, day), Math.min(finish, day + dayMs));
      if (work > 0) days.booked.add(day / dayMs, (rate * work) / hourMs);
    }
  }
  return [...resources].map(([resourceId, { booked, capacity }]) => {
    const overload: ResourceOverload = { resourceId, peak: 0, capacity: 0, days: 0 };
    for (const [day, demand] of booked.entries()) {
      if (demand === 0) continue;
      const limit = capacity.at(day);
      overload.peak = Math.max(overload.peak, roundTo(demand, 2));
      overload.capacity = Math.max(overload.capacity, roundTo(limit, 2));
      if (demand > limit + unitTolerance) overload.days++;
    }
    return overload;
  });
}
