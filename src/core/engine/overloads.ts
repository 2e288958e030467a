import { entryOf } from '../../basics/grouping';
import { roundTo } from '../../basics/numbers';
import { remembered, rememberedLast } from '../../basics/remembered';
import { dayMs, hourMs, type Time, utcDayStart } from '../../basics/time';
import { type WorkClock, workBefore, workBetween, workClock } from '../calendar/work-clock';
import { type DatedActivity, hasDates } from '../schedule/bar-dates';
import { drivingCalendar } from '../schedule/driving-work';
import { activityCalendar, assignmentsByResource, byId } from '../schedule/lookups';
import type { Assignment } from '../schedule/resources';
import { assignmentHours, engineDuration, remainingStart } from '../schedule/rest';
import type { Schedule } from '../schedule/schedule';
import { DayFigures, limitedResources, unitTolerance } from './resource-days';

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
  return [...limitedResources(schedule)].map(([resourceId, { capacity }]) => {
    const overload: ResourceOverload = { resourceId, peak: 0, capacity: 0, days: 0 };
    for (const [day, demand] of demandOn(schedule, resourceId).entries()) {
      if (demand === 0) continue;
      const limit = capacity.at(day);
      overload.peak = Math.max(overload.peak, roundTo(demand, 2));
      overload.capacity = Math.max(overload.capacity, roundTo(limit, 2));
      if (demand > limit + unitTolerance) overload.days++;
    }
    return overload;
  });
}

/** What is asked of a resource by day. Limits play no part in it, so it outlasts every digit typed into one. */
function demandOn(schedule: Schedule, resourceId: string): DayFigures {
  const { activities, assignments, calendars, defaultCalendarId, dataDate, noStatusDate } = schedule;
  const known = knownDemands(assignments)(activities, calendars, defaultCalendarId, dataDate, noStatusDate);
  const { calendarId } = byId(schedule.resources).get(resourceId)!;
  return entryOf(known, `${resourceId} ${calendarId}`, () =>
    bookedDays(schedule, assignmentsByResource(assignments).get(resourceId) ?? []),
  );
}

const knownDemands = remembered((_assignments: readonly Assignment[]) =>
  rememberedLast((..._whatDemandDependsOn: unknown[]) => new Map<string, DayFigures>()),
);

function bookedDays(schedule: Schedule, assignments: readonly Assignment[]): DayFigures {
  const activities = byId(schedule.activities);
  const booked = new DayFigures(() => 0);
  for (const assignment of assignments) {
    const { activityId, remainingQty } = assignment;
    const activity = activities.get(activityId);
    if (!activity || activity.inactive || activity.status === 'complete' || !hasDates(activity)) continue;
    const { finish } = activity;
    const clock = workClock(drivingCalendar(schedule, activity, assignment) ?? activityCalendar(schedule, activity));
    const from = restart(schedule, activity, assignment, clock);
    const rate = remainingQty / Math.max(0.000001, workBetween(clock, from, finish) / hourMs);
    for (let day: Time = utcDayStart(from); day < finish; day += dayMs) {
      const work = workBetween(clock, Math.max(from, day), Math.min(finish, day + dayMs));
      if (work > 0) booked.add(day / dayMs, (rate * work) / hourMs);
    }
  }
  return booked;
}

/** When the work that is left of an assignment begins. Under way, it may have to wait for other work, and needs nobody until then. */
function restart(schedule: Schedule, activity: DatedActivity, assignment: Assignment, clock: WorkClock): Time {
  const from = remainingStart(schedule, activity);
  if (activity.status !== 'in-progress' || !clock.hasWork) return from;
  const hours = drivingCalendar(schedule, activity, assignment)
    ? assignmentHours(schedule, activity, assignment)
    : engineDuration(activity, activityCalendar(schedule, activity), from);
  return Math.max(from, workBefore(clock, activity.finish, hours * hourMs));
}
