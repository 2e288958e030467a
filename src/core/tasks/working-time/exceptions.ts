import { remembered } from '../../../basics/remembered';
import { dayMs, type Time, utcDayStart } from '../../../basics/time';
import { sameJson } from '../../../basics/unchanged';
import { type Span, standardWeek, type WorkCalendar } from '../../calendar/calendar';
import { withAverageHours } from '../../calendar/shifts';
import { distinctDays } from '../../edits/calendars';

/** A named run of days without work, or of working days that have hours of their own. */
export interface WorkingTimeException {
  /** Tells it from the others in a table. */
  key: string;
  name: string;
  /** The first and the last day. */
  from: Time;
  to: Time;
  working: boolean;
  /** The hours of each day; of no account while it is nonworking. */
  spans: Span[];
}

/** What a planner edits of a calendar. */
export interface WorkingTime {
  exceptions: WorkingTimeException[];
  week: Span[][];
}

export const workingTimeOf = remembered(
  (calendar: WorkCalendar): WorkingTime => ({
    exceptions: exceptionsFromCalendar(calendar),
    week: calendar.week,
  }),
);

/** What an exception is called that nobody has given a name. */
const usualNames = { off: 'Nonworking', work: 'Working' };

/** The names that planners gave to exceptions of a calendar. */
export function namedExceptions({ exceptionNames = {} }: WorkCalendar): string[] {
  const usual = new Set(Object.values(usualNames));
  return Object.values(exceptionNames).filter((name) => !usual.has(name));
}

/** The latest day that an exception is given: every day of it is kept one by one. */
export const lastExceptionDay = Date.UTC(2149, 11, 31);

/** The exception with another first day. The last day, which may be given as it was before, never lies before it. */
export function withStart(exception: WorkingTimeException, from: Time, to = exception.to): WorkingTimeException {
  return { ...exception, from, to: Math.max(from, to) };
}

/** The exception with another last day, but none before the first one. */
export function withFinish(exception: WorkingTimeException, to: Time): WorkingTimeException {
  return { ...exception, to: Math.max(exception.from, to) };
}

/** The exception as days with or without work. Those that never had hours get the usual ones. */
export function withWorking(exception: WorkingTimeException, working: boolean): WorkingTimeException {
  const spans = working && exception.spans.length === 0 ? standardWeek()[1] : exception.spans;
  return { ...exception, working, spans };
}

/**
 * The calendar with edited working time. One whose time was not changed stays the very same. With another week, a day counts as
 * many hours as its working days have on average.
 */
export function applyWorkingTime(calendar: WorkCalendar, edited: WorkingTime): WorkCalendar {
  if (sameJson(edited, workingTimeOf(calendar))) return calendar;
  const exceptionNames: Record<string, string> = {};
  const holidays = new Set<Time>();
  const workdays = new Map<Time, Span[]>();
  for (const { name, from, to, working, spans } of edited.exceptions) {
    exceptionNames[from] = name;
    for (let day = from; day <= to; day += dayMs) {
      if (working) workdays.set(day, spans);
      else holidays.add(day);
    }
  }
  const withWeek = sameJson(edited.week, calendar.week)
    ? calendar
    : withAverageHours({ ...calendar, week: edited.week });
  return {
    ...withWeek,
    holidays: distinctDays([...holidays]),
    workdays: distinctDays([...workdays.keys()]).map((date) => ({ date, spans: workdays.get(date)! })),
    exceptionNames,
  };
}

/** Neighbouring days off are one run, unless a name begins another. Days that nobody works in fact are off too. */
function exceptionsFromCalendar({ holidays, workdays = [], exceptionNames }: WorkCalendar): WorkingTimeException[] {
  const names = exceptionNames ?? {};
  const ownHours = new Map(workdays.map(({ date, spans }) => [utcDayStart(date), spans]));
  const isWorked = (day: Time) => (ownHours.get(day)?.length ?? 0) > 0;
  const workless = [...ownHours.keys()].filter((day) => !isWorked(day));

  const runs: WorkingTimeException[] = [];
  for (const day of distinctDays([...holidays, ...workless])) {
    const run = runs.at(-1);
    // The name of a holiday that is worked all the same is that of the work.
    const beginsRun = names[day] != null && !isWorked(day);
    if (run && day - run.to === dayMs && !beginsRun) {
      run.to = day;
    } else {
      const name = names[day] ?? usualNames.off;
      runs.push({ key: `off ${day}`, name, from: day, to: day, working: false, spans: [] });
    }
  }
  const worked = [...ownHours].flatMap(([day, spans]): WorkingTimeException[] =>
    isWorked(day)
      ? [{ key: `work ${day}`, name: names[day] ?? usualNames.work, from: day, to: day, working: true, spans }]
      : [],
  );
  return [...runs, ...worked].sort((a, b) => a.from - b.from);
}
