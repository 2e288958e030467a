import type { Time } from '../../basics/time';
import { standardCalendar } from '../calendar/calendar';
import { startOn } from '../schedule/day-edges';
import { proposedNames } from '../schedule/names-in-files';
import type { Schedule } from '../schedule/schedule';

/** P6 takes no longer one. */
const longestCode = 40;

/**
 * A project that holds nothing yet but a five-day week, and begins on the morning of the day. Its ID is its name, as far
 * as that goes.
 */
export function emptyProject(now: Time, name?: string): Schedule {
  const calendar = standardCalendar();
  const start = startOn({ calendars: [calendar], defaultCalendarId: calendar.id, activities: [] }, now);
  return {
    projectId: '1',
    projectCode: name?.slice(0, longestCode).trim() ?? proposedNames.code,
    projectName: name ?? proposedNames.name,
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
