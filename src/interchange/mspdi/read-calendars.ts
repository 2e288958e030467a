import { freeId } from '../../basics/ids';
import { dayMs, earliest, latest, type Time, utcDayStart } from '../../basics/time';
import { makeTree } from '../../basics/tree';
import { sameJson } from '../../basics/unchanged';
import { hoursWithin, type Span, standardWeek, type WorkCalendar } from '../../core/calendar/calendar';
import { withAverageHours } from '../../core/calendar/shifts';
import { child, children, childText, type XmlElement } from '../xml';
import { flagIn, mspDateIn, numberIn, parseMspClock } from './forms';
import { recurrenceOf } from './recurrence';

/** The days that Microsoft Project can plan on. Exceptions that reach further, often meant as "for ever", end here. */
const firstDay = Date.UTC(1984, 0, 1);
const lastDay = Date.UTC(2149, 11, 31);

/** The last whole week of older versions. A work week that reaches it goes on for ever. */
const lastWeek = Date.UTC(2049, 11, 19);

/** For all calendars of a file together; far beyond any real one. */
const mostExceptionDays = 2_000_000;

/** Hours by weekday, Sunday being 0. */
type Week = ReadonlyMap<number, Span[]>;

/** Hours that go before the usual ones for some time. */
interface WorkWeek {
  from: Time;
  to: Time;
  week: Week;
}

/** The working time that a calendar states. */
interface Days {
  week: Week;
  workWeeks: readonly WorkWeek[];
  exceptions: Exceptions;
}

/** Hours by date; a holiday has none. */
type Exceptions = ReadonlyMap<Time, Span[]>;

/** The calendars of a file, each with the working time of its base calendar where it does not state its own. */
export function readMspCalendars(project: XmlElement): WorkCalendar[] {
  const ids = new Set<string>();
  const nodes = children(child(project, 'Calendars'), 'Calendar').map((element) => ({
    id: freeId(childText(element, 'UID'), ids),
    parentId: flagIn(element, 'IsBaseCalendar') ? null : childText(element, 'BaseCalendarUID') || null,
    element,
  }));
  // Without a start, no day is known to lie before a work week.
  const projectStart = mspDateIn(project, 'StartDate') ?? lastDay;
  const minutesPerDay = numberIn(project, 'MinutesPerDay') ?? 0;
  const daysById = new Map<string | null, Days>();
  const calendars = new Map<string, WorkCalendar>();
  let exceptionDays = 0;
  // A base calendar may stand after those that build on it.
  for (const { id, parentId, element } of makeTree(nodes, () => 0).topDown) {
    const days = withInherited(readDays(element), daysById.get(parentId));
    const { week, otherDays } = withoutWorkWeeks(days, projectStart);
    const exceptions = new Map([...otherDays, ...days.exceptions]);
    exceptionDays += exceptions.size;
    if (exceptionDays > mostExceptionDays) throw new Error('The calendars in the file have too many exception days.');
    daysById.set(id, days);
    const calendar = calendarOf(id, childText(element, 'Name'), week, exceptions);
    // All durations of the file were typed in such days, whatever the hours of its calendars add up to.
    calendars.set(id, minutesPerDay > 0 ? { ...calendar, hoursPerDay: minutesPerDay / 60 } : calendar);
  }
  return nodes.map(({ id }) => calendars.get(id)!);
}

function readDays(calendar: XmlElement): Days {
  const exceptions = new Map<Time, Span[]>();
  const older = children(child(calendar, 'WeekDays'), 'WeekDay').filter((entry) => dayTypeOf(entry) === 0);
  // Files name most exceptions twice, in the form of older versions and in the new one. Work goes before a holiday.
  for (const exception of [...older, ...children(child(calendar, 'Exceptions'), 'Exception')]) {
    const spans = readSpans(exception);
    for (const day of daysOf(exception)) if (spans.length > 0 || !exceptions.has(day)) exceptions.set(day, spans);
  }
  const workWeeks = children(child(calendar, 'WorkWeeks'), 'WorkWeek').flatMap((element): WorkWeek[] => {
    const period = periodOf(element);
    return period ? [{ ...period, week: readWeek(element) }] : [];
  });
  return { week: readWeek(calendar), workWeeks, exceptions };
}

function readWeek(owner: XmlElement): Week {
  const weekdays = children(child(owner, 'WeekDays'), 'WeekDay').filter((entry) => dayTypeOf(entry) !== 0);
  return new Map(weekdays.map((entry) => [dayTypeOf(entry) - 1, readSpans(entry)]));
}

/** 1 for Sunday to 7 for Saturday, and 0 for an exception. */
const dayTypeOf = (entry: XmlElement) => numberIn(entry, 'DayType') ?? 0;

function withInherited(own: Days, base: Days | undefined): Days {
  if (!base) return own;
  const inherited = base.workWeeks.map((workWeek) => ({
    ...workWeek,
    week: new Map([...workWeek.week].filter(([weekday]) => !own.week.has(weekday))),
  }));
  return {
    week: new Map([...base.week, ...own.week]),
    workWeeks: [...inherited, ...own.workWeeks],
    exceptions: new Map([...base.exceptions, ...own.exceptions]),
  };
}

/** The usual week, which is that of the last days of planning, and the days on which work weeks make another one of it. */
function withoutWorkWeeks({ week, workWeeks }: Days, projectStart: Time): { week: Span[][]; otherDays: Exceptions } {
  const stated = standardWeek().map((spans, weekday) => week.get(weekday) ?? spans);
  const hoursOn = (day: Time) => {
    const weekday = new Date(day).getUTCDay();
    const own = workWeeks.findLast((one) => one.from <= day && day <= one.to && one.week.has(weekday));
    return own?.week.get(weekday) ?? stated[weekday];
  };
  const usual = stated.map((_, weekday) => hoursOn(lastWeek + weekday * dayMs));
  const lastChange = latest(workWeeks.map(({ from, to }) => (to < lastWeek ? to : from))) ?? firstDay;
  const firstChange = Math.min(projectStart, earliest(workWeeks.map(({ from }) => from)) ?? projectStart);
  const hours = daysBetween(firstChange, lastChange).map((day) => [day, hoursOn(day)] as const);
  const others = hours.filter(([day, spans]) => !sameJson(spans, usual[new Date(day).getUTCDay()]));
  return { week: usual, otherDays: new Map(others) };
}

function calendarOf(id: string, name: string, week: Span[][], exceptionDays: Exceptions): WorkCalendar {
  const exceptions = [...exceptionDays];
  const firstWorkday = week.find((spans) => spans.length > 0);
  const calendar = {
    id,
    name: name || `Calendar ${id}`,
    week,
    holidays: exceptions.flatMap(([date, spans]) => (spans.length > 0 ? [] : date)),
    workdays: exceptions.flatMap(([date, spans]) => (spans.length > 0 ? { date, spans } : [])),
    hoursPerDay: firstWorkday ? hoursWithin(firstWorkday) : 8,
  };
  // The first day has only a part of a shift that is cut at midnight.
  const hasNights = week.some((spans, day) => spans.at(-1)?.[1] === 24 && week[(day + 1) % 7][0]?.[0] === 0);
  return hasNights ? withAverageHours(calendar) : calendar;
}

/** The hours of a day; a free one has none. */
function readSpans(day: XmlElement): Span[] {
  if (!flagIn(day, 'DayWorking')) return [];
  return children(child(day, 'WorkingTimes'), 'WorkingTime').map((time) => [
    parseMspClock(childText(time, 'FromTime')),
    parseMspClock(childText(time, 'ToTime')) || 24,
  ]);
}

/** The days that an exception means: those of its period on which it recurs. */
function daysOf(exception: XmlElement): Time[] {
  const period = periodOf(exception);
  if (!period) return [];
  const isMeant = recurrenceOf(exception, period.from);
  return daysBetween(period.from, period.to).filter((day) => isMeant(new Date(day)));
}

function periodOf(element: XmlElement): { from: Time; to: Time } | null {
  const period = child(element, 'TimePeriod');
  const from = mspDateIn(period, 'FromDate');
  const to = mspDateIn(period, 'ToDate');
  return from === null || to === null ? null : { from: utcDayStart(from), to };
}

function daysBetween(from: Time, to: Time): Time[] {
  const days: Time[] = [];
  for (let day = Math.max(utcDayStart(from), firstDay); day <= Math.min(to, lastDay); day += dayMs) days.push(day);
  return days;
}
