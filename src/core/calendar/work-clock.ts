import { remembered } from '../../basics/remembered';
import { dayMs, type Time } from '../../basics/time';
import { exceptionDays, hasWorkingTime, spansInMs, type WorkCalendar } from './calendar';

/**
 * A calendar prepared for arithmetic. Working time is counted from a fixed origin, so a moment has a position (the
 * working milliseconds before it) and a position has a moment. The week repeats, so both follow by calculation; only
 * the exception days are looked up. Any date costs the same, however far away.
 */
export interface WorkClock {
  name: string;
  hasWork: boolean;
  /** Working milliseconds of a week without exceptions. */
  weekWork: number;
  /** The spans of the week in milliseconds from Sunday 00:00, with the working time before each. */
  spanStart: number[];
  spanEnd: number[];
  spanBefore: number[];
  /** The first span of each weekday; the eighth entry is the number of spans. */
  firstSpan: number[];
  /** Exception days in order, with the working positions at their start and end and their own spans. */
  exceptionDay: number[];
  exceptionBefore: number[];
  exceptionAfter: number[];
  /** What the exceptions up to and with this one add to the working time of the repeating week. */
  exceptionShift: number[];
  exceptionSpans: [start: number, end: number][][];
}

/** Working-time arithmetic gives up beyond 60 years: the calendar has next to no working time. */
export const calendarReach = 23_424 * dayMs;
const weekMs = 7 * dayMs;
/** A Sunday. */
const origin = -4 * dayMs;

/** Working time that cannot be counted on a calendar; the message is for the planner. */
export class CalendarError extends Error {}

/** Work that ends beyond the reach of its calendar. Whoever knows what work that is names it. */
export class ReachError extends CalendarError {}

/** What is worked out on a calendar, or something else where that has too little working time. The next run says so. */
export function whereCalendarReaches<Result>(compute: () => Result, otherwise: Result): Result {
  try {
    return compute();
  } catch (error) {
    if (error instanceof CalendarError) return otherwise;
    throw error;
  }
}

/** The prepared form of a calendar, made once for each calendar. */
export const workClock = remembered((calendar: WorkCalendar): WorkClock => {
  const clock: WorkClock = {
    name: calendar.name,
    hasWork: hasWorkingTime(calendar),
    weekWork: 0,
    spanStart: [],
    spanEnd: [],
    spanBefore: [],
    firstSpan: [],
    exceptionDay: [],
    exceptionBefore: [],
    exceptionAfter: [],
    exceptionShift: [],
    exceptionSpans: [],
  };
  for (let day = 0; day < 7; day++) {
    clock.firstSpan.push(clock.spanStart.length);
    for (const [start, end] of spansInMs(calendar.week[day] ?? [])) {
      clock.spanStart.push(day * dayMs + start);
      clock.spanEnd.push(day * dayMs + end);
      clock.spanBefore.push(clock.weekWork);
      clock.weekWork += end - start;
    }
  }
  clock.firstSpan.push(clock.spanStart.length);

  const exceptions = exceptionDays(calendar);
  let shift = 0;
  for (const day of [...exceptions.keys()].sort((a, b) => a - b)) {
    const start = day * dayMs;
    const spans = spansInMs(exceptions.get(day)!);
    const before = weekPosition(clock, start) + shift;
    const after = spans.reduce((sum, [from, to]) => sum + to - from, before);
    clock.exceptionDay.push(start);
    clock.exceptionBefore.push(before);
    clock.exceptionAfter.push(after);
    clock.exceptionSpans.push(spans);
    shift = after - weekPosition(clock, start + dayMs);
    clock.exceptionShift.push(shift);
  }
  return clock;
});

/** The moment at which so many working milliseconds after a time are used up: the end of a span at its boundary. */
export function workAfter(clock: WorkClock, time: Time, work: number): Time {
  if (work === 0) return time;
  return inReach(clock, time, momentReaching(clock, position(clock, time) + work));
}

/** The moment from which so many working milliseconds before a time begin: the start of a span at its boundary. */
export function workBefore(clock: WorkClock, time: Time, work: number): Time {
  if (work === 0) return time;
  return inReach(clock, time, momentPassing(clock, position(clock, time) - work));
}

export type Period = readonly [from: Time, to: Time];

/** The working time of the day that begins at a time, in order. */
export function workPeriods(clock: WorkClock, day: Time): Period[] {
  const exception = lastAtMost(clock.exceptionDay, day);
  if (clock.exceptionDay[exception] === day) {
    return clock.exceptionSpans[exception].map(([start, end]) => [day + start, day + end]);
  }
  const weekday = new Date(day).getUTCDay();
  const sunday = day - weekday * dayMs;
  const [first, next] = clock.firstSpan.slice(weekday, weekday + 2);
  return clock.spanStart
    .slice(first, next)
    .map((start, span) => [sunday + start, sunday + clock.spanEnd[first + span]]);
}

/** The time itself while work is going on, else the start of the next span; the time when there is none. */
export function nextWork(clock: WorkClock, time: Time): Time {
  const moment = momentPassing(clock, position(clock, time));
  return Math.abs(moment - time) <= calendarReach ? moment : time;
}

/** The time itself when work goes on up to it, else the end of the span before; the time when there is none. */
export function previousEnd(clock: WorkClock, time: Time): Time {
  const moment = momentReaching(clock, position(clock, time));
  return moment < time && time - moment <= calendarReach ? moment : time;
}

/** Working milliseconds from one time to another; negative when the second is earlier. */
export function workBetween(clock: WorkClock, from: Time, to: Time): number {
  return from === to ? 0 : position(clock, to) - position(clock, from);
}

function inReach(clock: WorkClock, time: Time, moment: Time): Time {
  if (Math.abs(moment - time) <= calendarReach) return moment;
  if (!clock.hasWork) throw new CalendarError(`Calendar "${clock.name}" has no working time`);
  throw new ReachError('Date arithmetic ran past 60 years; check the calendar');
}

/** The working milliseconds before a time, counted from the same moment for all times. */
export function position(clock: WorkClock, time: Time): number {
  const exception = lastAtMost(clock.exceptionDay, time);
  if (exception < 0) return weekPosition(clock, time);
  const day = clock.exceptionDay[exception];
  if (time >= day + dayMs) return weekPosition(clock, time) + clock.exceptionShift[exception];
  let work = clock.exceptionBefore[exception];
  for (const [start, end] of clock.exceptionSpans[exception]) {
    if (day + start < time) work += Math.min(time - day, end) - start;
  }
  return work;
}

/** The first moment whose position is at least the target: the end of a span at its boundary. */
function momentReaching(clock: WorkClock, target: number): Time {
  return startOfWork(clock, target - 1) + 1;
}

/** The first moment after which the position is above the target: the start of a span at its boundary. */
function momentPassing(clock: WorkClock, target: number): Time {
  return startOfWork(clock, target);
}

/** When the working millisecond that follows a position begins; infinity when there is none. */
function startOfWork(clock: WorkClock, position: number): Time {
  const exception = lastAtMost(clock.exceptionBefore, position);
  if (exception >= 0 && clock.exceptionAfter[exception] > position) {
    let before = clock.exceptionBefore[exception];
    for (const [start, end] of clock.exceptionSpans[exception]) {
      if (before + end - start > position) return clock.exceptionDay[exception] + start + position - before;
      before += end - start;
    }
  }
  const { weekWork } = clock;
  if (weekWork === 0) return Number.POSITIVE_INFINITY;
  const regular = exception < 0 ? position : position - clock.exceptionShift[exception];
  const week = Math.floor(regular / weekWork);
  const rest = regular - week * weekWork;
  let span = clock.spanBefore.length - 1;
  while (clock.spanBefore[span] > rest) span--;
  return origin + week * weekMs + clock.spanStart[span] + rest - clock.spanBefore[span];
}

/** The working milliseconds before a time if the week repeated without exceptions. */
function weekPosition(clock: WorkClock, time: Time): number {
  const week = Math.floor((time - origin) / weekMs);
  const inWeek = time - origin - week * weekMs;
  const last = clock.firstSpan[Math.floor(inWeek / dayMs) + 1];
  const work = week * clock.weekWork;
  for (let span = last - 1; span >= 0; span--) {
    if (clock.spanStart[span] < inWeek) {
      return work + clock.spanBefore[span] + Math.min(inWeek, clock.spanEnd[span]) - clock.spanStart[span];
    }
  }
  return work;
}

/** The last position in an ascending list whose value is at most the wanted one; -1 without any. */
function lastAtMost(ascending: readonly number[], wanted: number): number {
  let low = 0;
  let high = ascending.length;
  while (low < high) {
    const middle = (low + high) >> 1;
    if (ascending[middle] <= wanted) low = middle + 1;
    else high = middle;
  }
  return low - 1;
}
