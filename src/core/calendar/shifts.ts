import { entryOf } from '../../basics/grouping';
import { roundTo } from '../../basics/numbers';
import { remembered } from '../../basics/remembered';
import { dayMs, hourMs, minuteMs, type Time, utcDayStart } from '../../basics/time';
import { withFields } from '../../basics/unchanged';
import type { WorkCalendar } from './calendar';
import { type Period, workClock, workPeriods } from './work-clock';
import { previousWorkEnd } from './work-time';

/** When a day is worked on. A shift that runs through midnight begins on one day and ends on the next. */
export interface DayOfWork {
  /** When its first shift begins; null where only that of the day before ends. */
  start: Time | null;
  /** When the last shift ends that is its own, as most of it lies on the day; null where none does. */
  over: Time | null;
  /** The same, or else the end of the day. */
  finish: Time;
  /** The end of the last work that still shows it. */
  last: Time;
}

/** A shift goes on after a pause that is shorter than this. */
const restMs = 2 * hourMs;

/** When the day of a time is worked on; null for a free day. */
export function dayOfWork(calendar: WorkCalendar, time: Time): DayOfWork | null {
  const day = utcDayStart(time);
  return entryOf(knownDays(calendar), day, () => workOnDay(calendar, day));
}

/** Many activities begin and end on the same days. */
const knownDays = remembered((_calendar: WorkCalendar) => new Map<Time, DayOfWork | null>());

function workOnDay(calendar: WorkCalendar, day: Time): DayOfWork | null {
  const clock = workClock(calendar);
  const midnight = day + dayMs;
  const own = workPeriods(clock, day);
  if (own.length === 0) return null;
  const shifts = joined([...workPeriods(clock, day - dayMs), ...own, ...workPeriods(clock, midnight)]);
  const begun = shifts.find(([from]) => from >= day && from < midnight);
  const ended = shifts.findLast(([, to]) => to > day && to <= midnight);
  const isWorkedThrough = shifts.some(([from, to]) => from < day && to >= midnight);
  // Midnight itself would show the next day.
  const within = (end: Time) => Math.min(end, midnight - minuteMs);
  const finish = within(ended?.[1] ?? midnight);
  // A second shift may run through midnight, while a night belongs to its morning.
  const isOwn = shifts.some(([from, to]) => from >= day && to > midnight && midnight - from > to - midnight);
  return {
    start: begun?.[0] ?? (isWorkedThrough ? day : null),
    over: isOwn ? within(midnight) : ended ? finish : null,
    finish,
    last: within(own.at(-1)![1]),
  };
}

/** The last day before that of a time on which a shift begins. */
export function workdayBefore(calendar: WorkCalendar, time: Time): Time {
  const last = utcDayStart(previousWorkEnd(calendar, utcDayStart(time)) - 1);
  // A night shift ends on a day that may have none of its own.
  return dayOfWork(calendar, last)?.start === null ? last - dayMs : last;
}

/** The days of a week without exceptions, Sunday first. */
const usualDays = remembered((calendar: WorkCalendar) => {
  const usual = { ...calendar, holidays: [], workdays: [] };
  return calendar.week.map((_, weekday) => dayOfWork(usual, sunday + weekday * dayMs));
});

const sunday = Date.UTC(2026, 0, 4);

/**
 * A calendar whose day counts as many hours as its working days have on average; without one, it keeps its hours. A day that
 * only ends the shift of the day before is none.
 */
export function withAverageHours(calendar: WorkCalendar): WorkCalendar {
  const begun = usualDays(calendar).filter((day) => day?.start != null).length;
  if (begun === 0) return calendar;
  return withFields(calendar, { hoursPerDay: roundTo(Math.min(24, workClock(calendar).weekWork / hourMs / begun), 2) });
}

/** Whether there are days of which work neither begins nor ends within. */
export function worksDayAndNight(calendar: WorkCalendar): boolean {
  return usualDays(calendar).some((day) => day?.start != null && day.finish - day.start === dayMs - minuteMs);
}

function joined(periods: readonly Period[]): Period[] {
  const shifts: [from: Time, to: Time][] = [];
  for (const [from, to] of periods) {
    const last = shifts.at(-1);
    if (last && from - last[1] < restMs) last[1] = to;
    else shifts.push([from, to]);
  }
  return shifts;
}
