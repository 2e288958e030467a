import { countedBy } from '../../basics/grouping';
import { clamp } from '../../basics/numbers';
import { remembered } from '../../basics/remembered';
import { type Time, utcDayStart } from '../../basics/time';
import { withFields, withList } from '../../basics/unchanged';
import { type Span, standardCalendar, type WorkCalendar } from '../calendar/calendar';
import type { Activity } from '../schedule/activity';
import { sharedId } from '../schedule/lookups';
import type { Schedule } from '../schedule/schedule';
import { mapActivities } from './change-activities';
import { addRecord } from './change-records';

/** How many activities name each calendar, by its id. */
export const activitiesOnCalendar = remembered((activities: readonly Activity[]) =>
  countedBy(activities, ({ calendarId }) => calendarId),
);

/** The project with a new calendar at the end of its list: a copy of another one, or else the usual five-day week. */
export function addCalendar(schedule: Schedule, id: string, source: WorkCalendar | undefined): Schedule {
  const calendar = source ? { ...source, id, name: `${source.name} (copy)` } : standardCalendar(id, 'New calendar');
  return addRecord(schedule, 'calendars', calendar);
}

/**
 * The project without a calendar. Whatever named it follows the default one from then on, and the first calendar that is
 * left becomes the default when it was that. Of several projects open as one, none loses its default calendar.
 */
export function deleteCalendar(schedule: Schedule, id: string): Schedule {
  const calendars = schedule.calendars.filter((calendar) => calendar.id !== id);
  if (calendars.length === schedule.calendars.length || calendars.length === 0) return schedule;
  const owner = schedule.projects?.find(({ key, rest }) =>
    [rest.defaultCalendarId, rest.projectDefaults?.calendarId].some(
      (own) => own && id === sharedId(schedule.calendars, key, own),
    ),
  );
  if (owner) throw new Error(`This is a default calendar of ${owner.code}. Open that project alone to delete it.`);

  const { defaultCalendarId, projectDefaults } = schedule;
  const withoutIt = <Owner extends { calendarId?: string | null }>(owner: Owner): Owner =>
    owner.calendarId === id ? { ...owner, calendarId: null } : owner;
  return {
    ...withList(mapActivities(schedule, withoutIt), 'resources', schedule.resources.map(withoutIt)),
    calendars,
    ...(defaultCalendarId === id && { defaultCalendarId: calendars[0].id }),
    ...(projectDefaults && { projectDefaults: withoutIt(projectDefaults) }),
  };
}

/** The calendar with a typed number of hours in a day. Nothing and 0 stand for the usual eight. */
export function withHoursPerDay(calendar: WorkCalendar, hours: number): WorkCalendar {
  return withFields(calendar, { hoursPerDay: clamp(hours || 8, 1, 24) });
}

/** The calendar with other working time on a weekday, Sunday being 0. */
export function withWeekday(calendar: WorkCalendar, weekday: number, spans: Span[]): WorkCalendar {
  return withFields(calendar, { week: calendar.week.with(weekday, spans) });
}

/** The days of the holidays, each once, in order. */
export const holidayDays = remembered(({ holidays }: WorkCalendar): Time[] => distinctDays(holidays));

/** The days that hold some times, each once, in order. */
export function distinctDays(times: readonly Time[]): Time[] {
  return [...new Set(times.map(utcDayStart))].sort((a, b) => a - b);
}

/** The calendar with one more holiday. A working exception on that day stays and goes before it. */
export function withHoliday(calendar: WorkCalendar, day: Time): WorkCalendar {
  if (holidayDays(calendar).includes(utcDayStart(day))) return calendar;
  return { ...calendar, holidays: [...calendar.holidays, utcDayStart(day)].sort((a, b) => a - b) };
}

export function withoutHoliday(calendar: WorkCalendar, day: Time): WorkCalendar {
  return withFields(calendar, { holidays: calendar.holidays.filter(isOtherThan(day)) });
}

/** The calendar with working time of its own on a day, in place of a holiday or of what it had there. */
export function withWorkday(calendar: WorkCalendar, day: Time, spans: Span[]): WorkCalendar {
  const { workdays } = withoutWorkday(calendar, day);
  return withFields(withoutHoliday(calendar, day), {
    workdays: [...(workdays ?? []), { date: utcDayStart(day), spans }].sort((a, b) => a.date - b.date),
  });
}

export function withoutWorkday(calendar: WorkCalendar, day: Time): WorkCalendar {
  const { workdays } = calendar;
  const isOther = isOtherThan(day);
  return workdays ? withFields(calendar, { workdays: workdays.filter(({ date }) => isOther(date)) }) : calendar;
}

/** Holidays and exceptions may hold any time of their day. */
function isOtherThan(day: Time): (time: Time) => boolean {
  return (time) => utcDayStart(time) !== utcDayStart(day);
}
