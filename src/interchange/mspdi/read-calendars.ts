import { sum } from '../../basics/numbers';
import { dayMs, type Time, utcDayStart } from '../../basics/time';
import { type Span, standardWeek, type WorkCalendar } from '../../core/calendar/calendar';
import { freeId } from '../../core/portfolio/members';
import { child, children, childText, type XmlElement } from '../xml';
import { dateIn, flagIn, numberIn, parseMspClock } from './forms';
import { recurrenceOf } from './recurrence';

/** The days that Microsoft Project can plan on. Exceptions that reach further, often meant as "for ever", end here. */
const firstDay = Date.UTC(1984, 0, 1);
const lastDay = Date.UTC(2149, 11, 31);

/** For all calendars of a file together; far beyond any real one. */
const mostExceptionDays = 2_000_000;

export function readMspCalendars(project: XmlElement): WorkCalendar[] {
  const ids = new Set<string>();
  let exceptionDays = 0;
  return children(child(project, 'Calendars'), 'Calendar').map((element) => {
    const calendar = readCalendar(element, freeId(childText(element, 'UID'), ids));
    exceptionDays += calendar.holidays.length + (calendar.workdays?.length ?? 0);
    if (exceptionDays > mostExceptionDays) throw new Error('The calendars in the file have too many exception days.');
    return calendar;
  });
}

function readCalendar(element: XmlElement, id: string): WorkCalendar {
  const week = standardWeek();
  // Files name most exceptions twice, in the form of older versions and in the new one.
  const holidays = new Set<Time>();
  const workdays = new Map<Time, Span[]>();
  const mark = (days: readonly Time[], spans: Span[] | null) => {
    for (const day of days) {
      if (spans) workdays.set(day, spans);
      else holidays.add(day);
    }
  };

  for (const entry of children(child(element, 'WeekDays'), 'WeekDay')) {
    const dayType = numberIn(entry, 'DayType') ?? 0;
    const spans = flagIn(entry, 'DayWorking') ? readSpans(entry) : null;
    if (dayType === 0) mark(daysOf(entry), spans);
    else if (dayType - 1 in week) week[dayType - 1] = spans ?? [];
  }
  for (const exception of children(child(element, 'Exceptions'), 'Exception')) {
    const spans = flagIn(exception, 'DayWorking') ? readSpans(exception) : [];
    mark(daysOf(exception), spans.length > 0 ? spans : null);
  }

  const firstWorkday = week.find((spans) => spans.length > 0);
  return {
    id,
    name: childText(element, 'Name') || `Calendar ${id}`,
    week,
    holidays: [...holidays],
    workdays: Array.from(workdays, ([date, spans]) => ({ date, spans })),
    hoursPerDay: firstWorkday ? sum(firstWorkday.map(([from, to]) => to - from)) : 8,
  };
}

function readSpans(day: XmlElement): Span[] {
  return children(child(day, 'WorkingTimes'), 'WorkingTime').map((time) => [
    parseMspClock(childText(time, 'FromTime')),
    parseMspClock(childText(time, 'ToTime')) || 24,
  ]);
}

/** The days that an exception means: those of its period on which it recurs. */
function daysOf(exception: XmlElement): Time[] {
  const period = child(exception, 'TimePeriod');
  const from = dateIn(period, 'FromDate');
  const to = dateIn(period, 'ToDate');
  if (from === null || to === null) return [];
  const isMeant = recurrenceOf(exception, utcDayStart(from));
  const days: Time[] = [];
  for (let day = Math.max(utcDayStart(from), firstDay); day <= Math.min(to, lastDay); day += dayMs) {
    if (isMeant(new Date(day))) days.push(day);
  }
  return days;
}
