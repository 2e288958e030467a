import { exceptionDays, type Span, type WorkCalendar, withExceptionDays } from '../../core/calendar/calendar';
import { compact } from '../values';
import { settled, settledWhole } from './settle';

/** The calendar of a newer issue with the weekdays, holidays and working days that were changed here and not in P6. */
export function settledCalendar(older: WorkCalendar, newer: WorkCalendar, own: WorkCalendar): WorkCalendar {
  const versions = [older, newer, own].map(exceptionDays);
  const exceptions = new Map<number, Span[]>();
  for (const day of new Set(versions.flatMap((known) => [...known.keys()]))) {
    const [before, now, mine] = versions.map((known) => known.get(day));
    const spans = settledWhole(before, now, mine);
    if (spans) exceptions.set(day, spans);
  }
  return compact<WorkCalendar>({
    ...withExceptionDays(newer, exceptions),
    week: newer.week.map((spans, weekday) => settledWhole(older.week[weekday], spans, own.week[weekday])),
    hoursPerDay: settledWhole(older.hoursPerDay, newer.hoursPerDay, own.hoursPerDay),
    exceptionNames: settled(older.exceptionNames, newer.exceptionNames, own.exceptionNames),
  });
}
