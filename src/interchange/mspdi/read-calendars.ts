import { sum } from '../../basics/numbers';
import { dayMs, type Time, utcDayStart } from '../../basics/time';
import { makeTree } from '../../basics/tree';
import { type Span, standardWeek, type WorkCalendar } from '../../core/calendar/calendar';
import { freeId } from '../../core/merged-projects/members';
import { child, children, childText, type XmlElement } from '../xml';
import { flagIn, mspDateIn, numberIn, parseMspClock } from './forms';
import { recurrenceOf } from './recurrence';

/** The days that Microsoft Project can plan on. Exceptions that reach further, often meant as "for ever", end here. */
const firstDay = Date.UTC(1984, 0, 1);
const lastDay = Date.UTC(2149, 11, 31);

/** For all calendars of a file together; far beyond any real one. */
const mostExceptionDays = 2_000_000;

/** The working time that a calendar states. */
interface Days {
  /** By weekday, Sunday being 0. */
  week: Map<number, Span[]>;
  /** By date; null is a holiday. */
  exceptions: Map<Time, Span[] | null>;
}

/** The calendars of a file, each with the weekdays and exceptions of its base calendar that it does not state itself. */
export function readMspCalendars(project: XmlElement): WorkCalendar[] {
  const ids = new Set<string>();
  const nodes = children(child(project, 'Calendars'), 'Calendar').map((element) => ({
    id: freeId(childText(element, 'UID'), ids),
    parentId: flagIn(element, 'IsBaseCalendar') ? null : childText(element, 'BaseCalendarUID') || null,
    element,
  }));
  const daysById = new Map<string | null, Days>();
  let exceptionDays = 0;
  // A base calendar may stand after those that build on it.
  for (const node of makeTree(nodes, () => 0).topDown) {
    const days = withInherited(readDays(node.element), daysById.get(node.parentId));
    exceptionDays += days.exceptions.size;
    if (exceptionDays > mostExceptionDays) throw new Error('The calendars in the file have too many exception days.');
    daysById.set(node.id, days);
  }
  return nodes.map(({ id, element }) => calendarOf(id, childText(element, 'Name'), daysById.get(id)!));
}

function readDays(calendar: XmlElement): Days {
  const week: Days['week'] = new Map();
  const exceptions: Days['exceptions'] = new Map();
  // Files name most exceptions twice, in the form of older versions and in the new one. Work goes before a holiday.
  const mark = (days: readonly Time[], spans: Span[] | null) => {
    for (const day of days) exceptions.set(day, spans ?? exceptions.get(day) ?? null);
  };

  for (const entry of children(child(calendar, 'WeekDays'), 'WeekDay')) {
    const dayType = numberIn(entry, 'DayType') ?? 0;
    const spans = flagIn(entry, 'DayWorking') ? readSpans(entry) : null;
    if (dayType === 0) mark(daysOf(entry), spans);
    else week.set(dayType - 1, spans ?? []);
  }
  for (const exception of children(child(calendar, 'Exceptions'), 'Exception')) {
    const spans = flagIn(exception, 'DayWorking') ? readSpans(exception) : [];
    mark(daysOf(exception), spans.length > 0 ? spans : null);
  }
  return { week, exceptions };
}

function withInherited(own: Days, base: Days | undefined): Days {
  if (!base) return own;
  return { week: new Map([...base.week, ...own.week]), exceptions: new Map([...base.exceptions, ...own.exceptions]) };
}

function calendarOf(id: string, name: string, days: Days): WorkCalendar {
  const week = standardWeek().map((usual, weekday) => days.week.get(weekday) ?? usual);
  const exceptions = [...days.exceptions];
  const firstWorkday = week.find((spans) => spans.length > 0);
  return {
    id,
    name: name || `Calendar ${id}`,
    week,
    holidays: exceptions.flatMap(([date, spans]) => (spans ? [] : date)),
    workdays: exceptions.flatMap(([date, spans]) => (spans ? { date, spans } : [])),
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
  const from = mspDateIn(period, 'FromDate');
  const to = mspDateIn(period, 'ToDate');
  if (from === null || to === null) return [];
  const isMeant = recurrenceOf(exception, utcDayStart(from));
  const days: Time[] = [];
  for (let day = Math.max(utcDayStart(from), firstDay); day <= Math.min(to, lastDay); day += dayMs) {
    if (isMeant(new Date(day))) days.push(day);
  }
  return days;
}
