import { sum } from '../../../basics/numbers';
import { remembered, rememberedLast, rememberedTogether } from '../../../basics/remembered';
import { dayMs, type Time, utcDayStart } from '../../../basics/time';
import type { WorkCalendar } from '../../calendar/calendar';
import { workHoursBetween } from '../../calendar/work-time';
import type { Activity } from '../../schedule/activity';
import {
  activityCalendar,
  assignmentsByResource,
  defaultCalendar,
  findActivity,
  projectHoursPerDay,
  type ScheduleCalendars,
} from '../../schedule/lookups';
import type { Assignment } from '../../schedule/resources';
import type { Schedule } from '../../schedule/schedule';

/** The days on which a task is worked on, each at 00:00, and the working hours of each. */
export interface DailyHours {
  days: readonly Time[];
  hours: readonly number[];
}

/** What an assignment asks of its resource day by day. All assignments of a task share the days and their shares. */
export interface DailyLoading {
  quantity: number;
  days: readonly Time[];
  /** The part of the quantity that falls on each day; together they are 1. */
  shares: readonly number[];
}

/** More days are a mistyped year. */
const mostDays = 3700;

/** The working hours of a task by day. One that takes no working time has the day of its start. */
export function dailyWorkingHours({ start, finish }: Activity, calendar: WorkCalendar): DailyHours {
  if (start === null || finish === null) return { days: [], hours: [] };
  const first = utcDayStart(start);
  if (workHoursBetween(calendar, start, finish) <= 0) return { days: [first], hours: [0] };
  const days: Time[] = [];
  const hours: number[] = [];
  for (let day = first; day <= finish && days.length < mostDays; day += dayMs) {
    const worked = workHoursBetween(calendar, Math.max(day, start), Math.min(day + dayMs, finish));
    if (worked <= 0) continue;
    days.push(day);
    hours.push(worked);
  }
  return { days, hours };
}

/** Only a task or a calendar that has changed is gone through again. */
const daySharesOf = remembered((task: Activity) =>
  rememberedLast((calendar: WorkCalendar): Omit<DailyLoading, 'quantity'> => {
    const { days, hours } = dailyWorkingHours(task, calendar);
    const total = sum(hours);
    return { days, shares: hours.map((worked) => (total > 0 ? worked / total : 1)) };
  }),
);

/**
 * What an assignment asks of its resource on each day: what was and will be done, or else what was planned. Nothing for an
 * inactive task.
 */
export function assignmentDailyLoading(
  schedule: ScheduleCalendars & Pick<Schedule, 'activities'>,
  assignment: Assignment,
): DailyLoading {
  const task = findActivity(schedule.activities, assignment.activityId);
  if (!task || task.inactive) return idle;
  const quantity = assignment.actualQty + assignment.remainingQty || assignment.budgetQty;
  const { days, shares } = daySharesOf(task)(activityCalendar(schedule, task));
  return { quantity, days, shares };
}

const idle: DailyLoading = { quantity: 0, days: [], shares: [] };

/**
 * Gives the days on which a resource with these assignments has more to do than some hours. They are added up anew only
 * when something of this has changed, and not for another name of the resource.
 */
const daysAbove = rememberedTogether(
  (assignments: readonly Assignment[], activities: Activity[], calendars: WorkCalendar[], usual: WorkCalendar) => {
    const schedule = { activities, calendars, defaultCalendarId: usual.id };
    const loads = new Map<Time, number>();
    for (const assignment of assignments) {
      const { quantity, days, shares } = assignmentDailyLoading(schedule, assignment);
      for (const [place, day] of days.entries()) loads.set(day, (loads.get(day) ?? 0) + quantity * shares[place]);
    }
    return rememberedLast((hours: number): readonly Time[] =>
      [...loads.keys()].filter((day) => loads.get(day)! - hours > 0.01).sort((a, b) => a - b),
    );
  },
);

/** The days on which people and machines have more to do than a day of the project holds, by the id of the resource. */
export const overallocatedDays = remembered((schedule: Schedule): ReadonlyMap<string, readonly Time[]> => {
  const { resources, assignments, activities, calendars } = schedule;
  const overallocated = new Map<string, readonly Time[]>();
  const hpd = projectHoursPerDay(schedule);
  for (const { id, type, maxUnitsPerHour = 1 } of resources) {
    const own = assignmentsByResource(assignments).get(id);
    if (!own || type === 'material') continue;
    const days = daysAbove(own, activities, calendars, defaultCalendar(schedule))(maxUnitsPerHour * hpd);
    if (days.length > 0) overallocated.set(id, days);
  }
  return overallocated;
});
