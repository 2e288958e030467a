import { hourMs, type Time, utcDayStart } from '../../basics/time';
import { standardCalendar } from '../calendar/calendar';
import type { Schedule } from '../schedule/schedule';

/** A project that holds nothing yet but a five-day week, and begins on the morning of the day. */
export function emptyProject(now: Time): Schedule {
  const start = utcDayStart(now) + 8 * hourMs;
  const calendar = standardCalendar();
  return {
    projectId: '1',
    projectCode: 'NEW',
    projectName: 'New Project',
    dataDate: start,
    plannedStart: start,
    activities: [],
    wbs: [],
    relationships: [],
    calendars: [calendar],
    defaultCalendarId: calendar.id,
    resources: [],
    assignments: [],
  };
}
