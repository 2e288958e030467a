import { sameItems } from '../../../basics/unchanged';
import type { WorkCalendar } from '../../calendar/calendar';
import { defaultCalendar } from '../../schedule/lookups';
import type { Schedule } from '../../schedule/schedule';
import { applyWorkingTime, type WorkingTime } from './exceptions';

/** What has been done to the calendars of a project, and is still to be taken. */
export interface WorkingTimeEdits {
  /** The new calendars. */
  added: readonly WorkCalendar[];
  /** The working time of those that were edited, by their ids. */
  edited: ReadonlyMap<string, WorkingTime>;
}

/** The calendars that a project works on: without any of its own, the standard one. */
export function calendarsInUse(schedule: Schedule): WorkCalendar[] {
  return schedule.calendars.length > 0 ? schedule.calendars : [defaultCalendar(schedule)];
}

/** The project with its calendars edited and new ones added; the very same when nothing was changed. */
export function saveWorkingTime(schedule: Schedule, { added, edited }: WorkingTimeEdits): Schedule {
  const before = calendarsInUse(schedule);
  const calendars = [...before, ...added].map((calendar) => {
    const time = edited.get(calendar.id);
    return time ? applyWorkingTime(calendar, time) : calendar;
  });
  if (sameItems(before, calendars) === before) return schedule;
  return {
    ...schedule,
    calendars,
    defaultCalendarId: schedule.defaultCalendarId ?? calendars[0].id,
  };
}
