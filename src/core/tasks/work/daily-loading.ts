import { clamp, sum } from '../../../basics/numbers';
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
  type ScheduleCalendars,
} from '../../schedule/lookups';
import type { Assignment } from '../../schedule/resources';
import type { Schedule } from '../../schedule/schedule';

/** The days on which a task is worked on, each at 00:00, and the working hours of each. */
interface DailyHours {
  days: readonly Time[];
  hours: readonly number[];
}

/** A quantity day by day. All assignments of a task share the days and their shares. */
export interface DailyLoading {
  quantity: number;
  /** In their order. */
  days: readonly Time[];
  /** The part of the quantity that falls on each day. */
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

/** How much is done in an assignment: what was and will be, or else what was planned. */
export function assignmentQuantity({ actualQty, remainingQty, budgetQty }: Assignment): number {
  return actualQty + remainingQty || budgetQty;
}

/** A quantity spread over the days of a task by their hours; over none when the task is inactive. */
export function taskDailyLoading(schedule: ScheduleCalendars, task: Activity, quantity: number): DailyLoading {
  if (task.inactive) return idle;
  const { days, shares } = daySharesOf(task)(activityCalendar(schedule, task));
  return { quantity, days, shares };
}

/** What an assignment asks of its resource on each day. */
export function assignmentDailyLoading(
  schedule: ScheduleCalendars & Pick<Schedule, 'activities'>,
  assignment: Assignment,
): DailyLoading {
  const task = findActivity(schedule.activities, assignment.activityId);
  return task ? ownDailyLoading(schedule, task, assignment) : idle;
}

/** What all work on a task comes to on each day. */
export function workDailyLoading(
  schedule: ScheduleCalendars,
  task: Activity,
  work: readonly Assignment[],
): DailyLoading {
  if (work.some(({ doneBefore }) => doneBefore)) {
    return summedLoading(work.map((assignment) => ownDailyLoading(schedule, task, assignment)));
  }
  return taskDailyLoading(schedule, task, sum(work.map(assignmentQuantity)));
}

/** Whoever left a task midway has his hours before that, and whoever joined it, after. */
function ownDailyLoading(schedule: ScheduleCalendars, task: Activity, assignment: Assignment): DailyLoading {
  const { doneBefore } = assignment;
  const loading = taskDailyLoading(schedule, task, assignmentQuantity(assignment));
  const turn = (doneBefore?.hours ?? 0) / (task.originalDurationHours || 1);
  if (!doneBefore || turn <= 0 || turn >= 1 || loading.quantity === 0) return loading;
  const part = clamp(doneBefore.qty / loading.quantity, 0, 1);
  let reached = 0;
  const shares = loading.shares.map((share) => {
    const before = clamp(turn - reached, 0, share);
    reached += share;
    return (part * before) / turn + ((1 - part) * (share - before)) / (1 - turn);
  });
  return { ...loading, shares };
}

const idle: DailyLoading = { quantity: 0, days: [], shares: [] };

/** Several loadings as one. Its quantity is 1, so that its shares are the amounts themselves. */
export function summedLoading(parts: readonly DailyLoading[]): DailyLoading {
  const loads = new Map<Time, number>();
  for (const { quantity, days, shares } of parts) {
    for (const [place, day] of days.entries()) loads.set(day, (loads.get(day) ?? 0) + quantity * shares[place]);
  }
  const days = [...loads.keys()].sort((a, b) => a - b);
  return { quantity: 1, days, shares: days.map((day) => loads.get(day)!) };
}

/** What all assignments of a resource ask of it on each day. */
export function resourceDailyLoading(schedule: Schedule, resourceId: string): DailyLoading {
  const { assignments, activities, calendars } = schedule;
  const own = assignmentsByResource(assignments).get(resourceId);
  return own ? loadingOf(own, activities, calendars, defaultCalendar(schedule)) : idle;
}

/** Added up anew only when something of this has changed, and not for another name or price of a resource. */
const loadingOf = rememberedTogether(
  (assignments: readonly Assignment[], activities: Activity[], calendars: WorkCalendar[], usual: WorkCalendar) => {
    const schedule = { activities, calendars, defaultCalendarId: usual.id };
    return summedLoading(assignments.map((assignment) => assignmentDailyLoading(schedule, assignment)));
  },
);
