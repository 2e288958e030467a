import { entryOf } from './grouping';
import { sum } from './numbers';
import { dayMs, type Time } from './time';

export interface DateSpan {
  readonly start: Time;
  readonly finish: Time;
}

/** Names some dates, one after the other. Lists of them would take far longer where there are tens of thousands. */
export type Dates = (add: (date: Time | null | undefined) => void) => void;

const yearMs = 365.25 * dayMs;

/** A power station runs for decades between two dates. What lies further off is mistyped, if only by a century. */
const longestPause = 80 * yearMs;
/** Dates that stand beside others, such as those of a baseline, are believed less far from them. */
const furthestBeside = 20 * yearMs;

/**
 * The span of time that a chart of some dates shows: from the first to the last, without those that are centuries away
 * from most. Null when there are no dates.
 */
export function spanOfDates(dates: Dates): DateSpan | null {
  const ends = endsOf(dates);
  if (!ends || ends.finish - ends.start <= longestPause) return ends;
  const years = yearsOf(dates);
  const count = sum(years.map((year) => year.count));
  // Of two dates nobody can say which is mistyped.
  if (count < 3) return ends;
  // A mistyped year drags what follows it into the far future, so most dates may be there, but never into the past.
  let before = 0;
  const home = years.find((year) => {
    before += year.count;
    return before > count / 3;
  })!;
  return reach(home, years, longestPause);
}

/** The same with dates that are drawn beside the others. They widen it only as far as they are not decades away from all. */
export function widenedSpan(span: DateSpan | null, beside: Dates): DateSpan | null {
  const ends = endsOf(beside);
  if (!span || !ends) return span ?? spanOfDates(beside);
  const start = Math.min(span.start, ends.start);
  const finish = Math.max(span.finish, ends.finish);
  const isNear = span.start - start <= furthestBeside && finish - span.finish <= furthestBeside;
  return isNear ? { start, finish } : reach(span, yearsOf(beside), furthestBeside);
}

export function isWithin({ start, finish }: DateSpan, time: Time): boolean {
  return start <= time && time <= finish;
}

function endsOf(dates: Dates): DateSpan | null {
  let start = Number.POSITIVE_INFINITY;
  let finish = Number.NEGATIVE_INFINITY;
  dates((date) => {
    if (date == null) return;
    if (date < start) start = date;
    if (date > finish) finish = date;
  });
  return start > finish ? null : { start, finish };
}

/** The first and the last date in a year, and how many there are. */
interface Year extends DateSpan {
  count: number;
}

/** The years that hold any of the dates, in their order: they are few, however many dates there are. */
function yearsOf(dates: Dates): Year[] {
  const years = new Map<number, { start: Time; finish: Time; count: number }>();
  dates((date) => {
    if (date == null) return;
    const year = entryOf(years, Math.floor(date / yearMs), () => ({ start: date, finish: date, count: 0 }));
    year.count++;
    if (date < year.start) year.start = date;
    if (date > year.finish) year.finish = date;
  });
  return [...years.values()].sort((a, b) => a.start - b.start);
}

/** Goes on from year to year, to both sides, for as long as the next one is not too far away. */
function reach({ start, finish }: DateSpan, years: readonly Year[], furthest: number): DateSpan {
  for (const year of years) if (year.start - finish <= furthest) finish = Math.max(finish, year.finish);
  for (const year of years.toReversed()) if (start - year.finish <= furthest) start = Math.min(start, year.start);
  return { start, finish };
}
