import { dayMs } from '../../basics/time';
import { exceptionDays, type WorkCalendar } from '../../core/calendar/calendar';
import { compact, nonEmpty } from '../values';
import { settled, settledWhole } from './settle';

/** The calendar of a newer issue with the weekdays, holidays and working days that were changed here and not in P6. */
export function settledCalendar(older: WorkCalendar, newer: WorkCalendar, own: WorkCalendar): WorkCalendar {
  const versions = [older, newer, own].map(exceptionDays);
  const days = [...new Set(versions.flatMap((exceptions) => [...exceptions.keys()]))].sort((a, b) => a - b);
  const exceptions = days.flatMap((day) => {
    const [before, now, mine] = versions.map((known) => known.get(day));
    const spans = settledWhole(before, now, mine);
    return spans ? [{ date: day * dayMs, spans }] : [];
  });
  return compact<WorkCalendar>({
    ...newer,
    week: newer.week.map((spans, weekday) => settledWhole(older.week[weekday], spans, own.week[weekday])),
    holidays: exceptions.filter(({ spans }) => spans.length === 0).map(({ date }) => date),
    workdays: nonEmpty(exceptions.filter(({ spans }) => spans.length > 0)),
    hoursPerDay: settledWhole(older.hoursPerDay, newer.hoursPerDay, own.hoursPerDay),
    exceptionNames: settled(older.exceptionNames, newer.exceptionNames, own.exceptionNames),
  });
}
