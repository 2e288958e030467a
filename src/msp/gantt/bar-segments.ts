import { clamp } from '../../basics/numbers';
import type { Time } from '../../basics/time';
import type { DatedActivity } from '../../core/schedule/bar-dates';
import type { ScheduleCalendarContext } from '../../core/tasks/dates/calendar-context';
import { splitSegments } from '../../core/tasks/dates/splits';

/** A stretch of uninterrupted work. */
export interface BarSegment {
  start: Time;
  finish: Time;
  /** The share of it that is done, from 0 to 1. */
  done: number;
}

/** The parts of a task's bar, more than one when pauses interrupt it. Work that is done fills the first ones first. */
export function barSegments(task: DatedActivity, calendar: ScheduleCalendarContext): BarSegment[] {
  const done = clamp(task.percentComplete / 100, 0, 1);
  const whole = [{ start: task.start, finish: task.finish, done }];
  if (!task.splits?.length) return whole;
  try {
    const segments = splitSegments(task, calendar.finishFor);
    if (segments.length < 2) return whole;
    let left = (task.originalDurationHours ?? 0) * done;
    return segments.map(([start, finish]) => {
      const hours = calendar.hoursBetween(task, start, finish);
      const share = hours > 0 ? clamp(left / hours, 0, 1) : 0;
      left -= hours;
      return { start, finish, done: share };
    });
  } catch {
    // Its calendar has no working time, which the next scheduling run will say.
    return whole;
  }
}
