import { hourMs, minuteMs, type Time } from '../../basics/time';
import type { WorkCalendar } from './calendar';
import { nextWork, previousEnd, workAfter, workBefore, workBetween, workClock } from './work-clock';

/** The moment at which the working hours after a time are used up; with negative hours, the one from which those before it begin. */
export function addWorkHours(calendar: WorkCalendar, time: Time, hours: number): Time {
  const work = hoursToMs(hours);
  return work < 0 ? workBefore(workClock(calendar), time, -work) : workAfter(workClock(calendar), time, work);
}

/** The time itself when it lies in working time, else the start of the next span. */
export function nextWorkTime(calendar: WorkCalendar, time: Time): Time {
  return nextWork(workClock(calendar), time);
}

/** The time itself when working time leads up to it, else the end of the previous span. */
export function previousWorkEnd(calendar: WorkCalendar, time: Time): Time {
  return previousEnd(workClock(calendar), time);
}

/** The working hours between two times; negative when the second is earlier. */
export function workHoursBetween(calendar: WorkCalendar, from: Time, to: Time): number {
  return workBetween(workClock(calendar), from, to) / hourMs;
}

/** Hours as milliseconds. Files hold 26.666667 for 26:40, and the excess would end work on the next morning. */
export function inWholeMinutes(hours: number): number {
  return Math.round(hours * 60) * minuteMs;
}

/** Hours as whole milliseconds, so that fractions of hours never overshoot the end of a span. */
function hoursToMs(hours: number): number {
  return Math.round(hours * hourMs);
}
