import { dayMs } from '../../basics/time';
import { exceptionDays, type Span, type WorkCalendar } from './calendar';
import { withAverageHours } from './shifts';

/** A calendar that works whenever one of two does: one of these, if the other never works alone. */
export function joinedCalendar(one: WorkCalendar, other: WorkCalendar): WorkCalendar {
  const exceptions = [exceptionDays(one), exceptionDays(other)];
  const days = [...new Set(exceptions.flatMap((own) => [...own.keys()]))];
  const spansOn = (day: number) =>
    [one, other].map(({ week }, place) => exceptions[place].get(day) ?? week[new Date(day * dayMs).getUTCDay()]);
  const week = one.week.map((spans, weekday) => [spans, other.week[weekday]]);
  const workdays = days.map((day) => ({ date: day * dayMs, pair: spansOn(day) }));
  /** Which of the two works whenever the other does. */
  const longer = (pairs: readonly Span[][][]) => {
    if (pairs.every(([own, others]) => isWithin(others, own))) return one;
    return pairs.every(([own, others]) => isWithin(own, others)) ? other : null;
  };
  const whole = longer([...week, ...workdays.map(({ pair }) => pair)]);
  if (whole) return whole;
  const alike = longer(week);
  const calendar = {
    ...(alike ?? one),
    id: `${one.id}+${other.id}`,
    name: `${one.name}, ${other.name}`,
    // Where spans overlap, no time counts twice.
    week: week.map((pair) => pair.flat()),
    holidays: [],
    workdays: workdays.map(({ date, pair }) => ({ date, spans: pair.flat() })),
  };
  // An early shift and a late one make a day that neither of them has.
  return alike ? calendar : withAverageHours(calendar);
}

function isWithin(spans: readonly Span[], others: readonly Span[]): boolean {
  return spans.every(([from, to]) => others.some(([start, end]) => start <= from && to <= end));
}
