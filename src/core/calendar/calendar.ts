import { sum } from '../../basics/numbers';
import { remembered, rememberedTogether } from '../../basics/remembered';
import { dayMs, hourMs, type Time } from '../../basics/time';

/** Working time within a day, from hour to hour; fractions are allowed, 24 is midnight. */
export type Span = [from: number, to: number];

export interface WorkCalendar {
  id: string;
  name: string;
  /** The spans of each weekday, Sunday first. */
  week: Span[][];
  /** Days without work. Any time within the day marks it. */
  holidays: Time[];
  /** Days with spans of their own, which go before holidays and the week. */
  workdays?: { date: Time; spans: Span[] }[];
  /** Turns hours into days on screens; working-time arithmetic does not use it. */
  hoursPerDay: number;
  /** Names of holiday runs and of days with spans of their own, by the text of their first day's time. */
  exceptionNames?: Record<string, string>;
}

const workday: Span[] = [
  [8, 12],
  [13, 17],
];

/** Monday to Friday, 8 to 12 and 13 to 17. */
export function standardWeek(): Span[][] {
  return [0, 1, 2, 3, 4, 5, 6].map((day) =>
    day === 0 || day === 6 ? [] : workday.map(([from, to]): Span => [from, to]),
  );
}

export function standardCalendar(id = 'std', name = 'Standard 5-day'): WorkCalendar {
  return { id, name, week: standardWeek(), holidays: [], hoursPerDay: 8 };
}

export function twentyFourHourCalendar(id = '24x7', name = '24/7'): WorkCalendar {
  return { id, name, week: Array.from({ length: 7 }, () => [[0, 24]]), holidays: [], hoursPerDay: 24 };
}

export function hasWorkingTime(calendar: WorkCalendar): boolean {
  return (calendar.workdays?.length ?? 0) > 0 || weeklyHours(calendar) > 0;
}

/** Working hours of a week without exceptions. */
export const weeklyHours = remembered(({ week }: WorkCalendar) => sum(week.map(hoursWithin)));

/** How many hours the spans of a day come to. */
export function hoursWithin(spans: readonly Span[]): number {
  return sum(spansInMs(spans).map(([start, end]) => end - start)) / hourMs;
}

/** The spans of a day in milliseconds, in order and without overlaps. */
export function spansInMs(spans: readonly Span[]): [start: number, end: number][] {
  const result: [number, number][] = [];
  let free = 0;
  for (const [from, to] of [...spans].sort((a, b) => a[0] - b[0])) {
    const start = Math.max(free, Math.round(from * hourMs));
    const end = Math.min(dayMs, Math.round(to * hourMs));
    if (end <= start) continue;
    result.push([start, end]);
    free = end;
  }
  return result;
}

/** The spans of the days that are exceptions, by the number of the day since 1970; a holiday has none. */
export function exceptionDays({ holidays, workdays = [] }: WorkCalendar): Map<number, Span[]> {
  const days = new Map<number, Span[]>(holidays.map((holiday) => [Math.floor(holiday / dayMs), []]));
  for (const { date, spans } of workdays) days.set(Math.floor(date / dayMs), spans);
  return days;
}

/** The calendar with other exceptions, in their order, each given as above. */
export function withExceptionDays(calendar: WorkCalendar, days: ReadonlyMap<number, Span[]>): WorkCalendar {
  const exceptions = [...days].sort(([a], [b]) => a - b).map(([day, spans]) => ({ date: day * dayMs, spans }));
  const workdays = exceptions.filter(({ spans }) => spans.length > 0);
  return {
    ...calendar,
    holidays: exceptions.filter(({ spans }) => spans.length === 0).map(({ date }) => date),
    ...((calendar.workdays || workdays.length > 0) && { workdays }),
  };
}

/** Whether two calendars work at the very same times, whatever they are called. */
export const workAlike = rememberedTogether(
  (one: WorkCalendar, other: WorkCalendar) => workingTimeText(one) === workingTimeText(other),
);

/** The same text for calendars that work alike. */
export const workingTimeText = remembered(({ week, holidays, workdays = [] }: WorkCalendar) =>
  JSON.stringify([week, holidays, workdays]),
);

/** A calendar that works only in some hours of the day. */
export function withinHours(calendar: WorkCalendar, from: number, to: number): WorkCalendar {
  const within = (spans: readonly Span[]) =>
    spans.map(([start, end]): Span => [Math.max(start, from), Math.min(end, to)]).filter(([start, end]) => start < end);
  const workdays = calendar.workdays?.map(({ date, spans }) => ({ date, spans: within(spans) }));
  return { ...calendar, week: calendar.week.map(within), ...(workdays && { workdays }) };
}

/** A calendar that works on its days off and holidays as well, as on its longest day. */
export const withoutDaysOff = remembered((calendar: WorkCalendar): WorkCalendar => {
  const longest = calendar.week.reduce((most, spans) => (hoursWithin(spans) > hoursWithin(most) ? spans : most));
  const workdays = calendar.workdays?.filter(({ spans }) => hoursWithin(spans) > 0);
  const week = calendar.week.map((spans) => (hoursWithin(spans) > 0 ? spans : longest));
  return { ...calendar, week, holidays: [], ...(workdays && { workdays }) };
});
