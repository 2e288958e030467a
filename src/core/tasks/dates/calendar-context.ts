import type { Time } from '../../../basics/time';
import { addWorkHours, nextWorkTime, previousWorkEnd, workHoursBetween } from '../../calendar/work-time';
import { plannedFinish } from '../../engine/planned-dates';
import type { Activity } from '../../schedule/activity';
import { activityCalendar, type OnCalendar } from '../../schedule/lookups';
import type { Schedule } from '../../schedule/schedule';

/** What the rules of tasks need of a project beside the task: working time on each calendar. */
export interface ScheduleCalendarContext {
  schedule: Schedule;
  /** When scheduling will have a task finished, as long as nothing puts it off. */
  plannedFinish: (task: Activity) => Time | null;
  /** The first working moment at or after a time. */
  snap: (task: OnCalendar, time: Time) => Time;
  finishFor: (task: OnCalendar, start: Time, hours: number) => Time;
  /** Negative when the second time is earlier. */
  hoursBetween: (task: OnCalendar, from: Time, to: Time) => number;
  /** The last moment up to a time at which work has been done. */
  workEnd: (task: OnCalendar, time: Time) => Time;
}

/** The context of a project as it is now. Its operations fail as working time does, as on a calendar without any. */
export function scheduleCalendarContext(schedule: Schedule): ScheduleCalendarContext {
  const calendarOf = (task: OnCalendar) => activityCalendar(schedule, task);
  return {
    schedule,
    plannedFinish: (task) => plannedFinish(schedule, task),
    snap: (task, time) => nextWorkTime(calendarOf(task), time),
    finishFor: (task, start, hours) => addWorkHours(calendarOf(task), start, hours),
    hoursBetween: (task, from, to) => workHoursBetween(calendarOf(task), from, to),
    workEnd: (task, time) => previousWorkEnd(calendarOf(task), time),
  };
}
