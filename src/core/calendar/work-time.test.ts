/*
 * Holds working-time arithmetic to dates worked out by hand, then to a slow count of minutes on
 * random calendars. That count rests on isWorking, which judges a single moment straight from the
 * calendar's lists, without the prepared clock, so an error in the clock shows up as a difference.
 * The other tests take calendars that run out of work, and P6 texts that are written, read and
 * edited.
 */
import { describe, expect, test } from 'vitest';
import { randomNumbers } from '../../basics/random-numbers.fixture';
import { dayMs, hourMs } from '../../basics/time';
import { type Span, standardCalendar, twentyFourHourCalendar, type WorkCalendar } from './calendar';
import { readP6CalendarData, updateP6CalendarData, writeP6CalendarData } from './p6-calendar';
import { addWorkHours, nextWorkTime, previousWorkEnd, workHoursBetween } from './work-time';

const at = (text: string) => Date.parse(`${text}:00Z`);
const standard = standardCalendar();

// 9 March 2026 is a Monday.
describe('the standard calendar', () => {
  // Work that fills a span ends with it: 8 hours from Monday 08:00 give 17:00, not Tuesday 08:00,
  // though both have the same position. Zero hours leave even a Saturday time where it is.
  test.each([
    ['2026-03-09T08:00', 4, '2026-03-09T12:00'],
    ['2026-03-09T08:00', 8, '2026-03-09T17:00'],
    ['2026-03-14T10:00', 8, '2026-03-16T17:00'],
    ['2026-03-14T10:00', 0, '2026-03-14T10:00'],
    ['2026-03-14T10:00', 1, '2026-03-16T09:00'],
    ['2026-03-10T17:00', -8, '2026-03-10T08:00'],
  ])('%s plus %d hours is %s', (from, hours, to) => {
    expect(addWorkHours(standard, at(from), hours)).toBe(at(to));
  });

  test('counts back to the start of working time', () => {
    // Backwards the later edge of a break counts: 13:00, not 12:00.
    expect(addWorkHours(standard, at('2026-03-09T17:00'), -4)).toBe(at('2026-03-09T13:00'));
    expect(addWorkHours(standard, at('2026-03-09T08:00'), -1)).toBe(at('2026-03-06T16:00'));
  });

  test('finds the neighbouring working time', () => {
    expect(nextWorkTime(standard, at('2026-03-09T12:00'))).toBe(at('2026-03-09T13:00'));
    expect(previousWorkEnd(standard, at('2026-03-09T13:00'))).toBe(at('2026-03-09T12:00'));
    expect(previousWorkEnd(standard, at('2026-03-09T08:00'))).toBe(at('2026-03-06T17:00'));
  });

  test('never overshoots the end of a day by a fraction of a millisecond', () => {
    for (let minutes = 1; minutes <= 480; minutes++) {
      const rest = addWorkHours(standard, at('2026-03-09T08:00'), minutes / 60);
      // Each part is rounded to whole milliseconds, so the two make up exactly 8 hours: 60,000 and
      // 28,740,000 ms for the first minute. One millisecond more would carry the end to Tuesday
      // morning.
      expect(addWorkHours(standard, rest, (480 - minutes) / 60)).toBe(at('2026-03-09T17:00'));
    }
  });
});

test('agrees with counting minute by minute on calendars of every kind', () => {
  const random = randomNumbers(7);
  const pick = (count: number) => Math.floor(random() * count);
  const start = at('2026-03-01T00:00');
  const minutes = 21 * 24 * 60;
  const someSpans = (): Span[] => {
    const hours = Array.from({ length: 2 * pick(3) }, () => pick(97) / 4).sort((a, b) => a - b);
    // Sorted quarter hours are taken in pairs, and a pair of equal ones is dropped: 6, 9.5, 9.5,
    // 24 give two spans that touch at 9.5. Quarter hours fall on whole minutes, which keeps the
    // count exact.
    return hours.flatMap((hour, i): Span[] => (i % 2 === 0 && hours[i + 1] > hour ? [[hour, hours[i + 1]]] : []));
  };
  for (let round = 0; round < 60; round++) {
    // Holidays fall at random hours yet free the whole day. A day may be drawn twice, or as both
    // holiday and workday, so precedence is put to the test too.
    const calendar: WorkCalendar = {
      ...standard,
      week: Array.from({ length: 7 }, someSpans),
      holidays: Array.from({ length: pick(5) }, () => start + pick(21) * dayMs + pick(24) * hourMs),
      workdays: Array.from({ length: pick(5) }, () => ({ date: start + pick(21) * dayMs, spans: someSpans() })),
    };
    const works = Array.from({ length: minutes }, (_, minute) => isWorking(calendar, start + minute * 60_000));
    for (let trial = 0; trial < 40; trial++) {
      const from = pick(minutes);
      const to = from + pick(minutes - from);
      const counted = works.slice(from, to).filter(Boolean).length;
      const [fromTime, toTime] = [start + from * 60_000, start + to * 60_000];
      expect(workHoursBetween(calendar, fromTime, toTime)).toBeCloseTo(counted / 60, 9);
      // Without work in between, the nearest may lie outside the counted minutes.
      if (counted === 0) continue;
      const [first, last] = [works.indexOf(true, from), works.lastIndexOf(true, to - 1)];
      // A minute is known by its beginning, hence the one added for an end. With work from 8 to
      // 12, the 240 minutes between 07:00 and 13:00 end at 12:00 counted forwards and begin at
      // 08:00 counted backwards.
      expect(addWorkHours(calendar, fromTime, counted / 60)).toBe(start + (last + 1) * 60_000);
      expect(addWorkHours(calendar, toTime, -counted / 60)).toBe(start + first * 60_000);
      expect(nextWorkTime(calendar, fromTime)).toBe(start + first * 60_000);
      expect(previousWorkEnd(calendar, toTime)).toBe(start + (last + 1) * 60_000);
    }
  }
});

describe('calendars with little or no working time', () => {
  const never: WorkCalendar = { ...standard, name: 'Never', week: [], holidays: [at('2026-03-09T00:00')] };
  const onceOnly: WorkCalendar = { ...never, workdays: [{ date: at('2026-03-14T00:00'), spans: [[9, 13]] }] };

  test('fail with a sentence that says why', () => {
    expect(() => addWorkHours(never, 0, 8)).toThrow('Calendar "Never" has no working time');
    // There is no fifth hour, so its moment is infinite and out of reach. Exactly four still fit,
    // because the search looks for the last millisecond used and not for the one after it.
    expect(() => addWorkHours(onceOnly, at('2026-03-13T17:00'), 5)).toThrow('ran past 60 years');
    expect(addWorkHours(onceOnly, at('2026-03-13T17:00'), 4)).toBe(at('2026-03-14T13:00'));
  });

  test('leave a time as it is when there is no working time to find', () => {
    // The search finds infinity here as well, but these functions hand back the time instead of
    // throwing.
    expect(nextWorkTime(never, 5)).toBe(5);
    expect(previousWorkEnd(never, 5)).toBe(5);
    expect(workHoursBetween(never, 0, dayMs)).toBe(0);
  });
});

describe('P6 calendar texts', () => {
  test('give back what was written', () => {
    const calendar: WorkCalendar = {
      ...standard,
      week: [
        [],
        ...Array.from({ length: 5 }, (): Span[] => [
          [7.5, 12],
          [13, 24],
        ]),
        [],
      ],
      holidays: [at('2026-12-25T00:00')],
      workdays: [{ date: at('2026-03-14T00:00'), spans: [[9, 13]] }],
    };
    const text = writeP6CalendarData(calendar);
    expect(text).toContain('s|07:30|f|12:00');
    // Hour 24 is written as 00:00 and has to be read as 24 again.
    expect(text).toContain('s|13:00|f|00:00');
    expect(readP6CalendarData('std', 'Standard 5-day', text)).toEqual(calendar);
  });

  test('keep all but what was changed in the calendar', () => {
    const hours = '(0||0(f|17:00|s|08:00)())';
    const text = (week: string, days: string) =>
      `(0||CalendarData()((0||DaysOfWeek()((0||2()(${week}))))(0||VIEW(ShowTotal|Y)())(0||Exceptions()(${days}))))`;
    const old = text(hours, '(0||0(d|46130)())\x7f\x7f(0||1(d|46015)())');
    const calendar = readP6CalendarData('1', 'A', old);
    // Sorting without a comparer goes by the digits as text; that is date order here, as both
    // times have thirteen digits.
    const holidays = calendar.holidays.toSorted();
    expect(updateP6CalendarData(old, { ...calendar, holidays })).toBe(old);
    // The earlier day stays, and its entry is renumbered from 1 to 0.
    expect(updateP6CalendarData(old, { ...calendar, holidays: holidays.slice(0, 1) })).toBe(
      text(hours, '(0||0(d|46015)())'),
    );
    const edited = { ...calendar, week: calendar.week.with(0, [[8, 12]]) };
    // An edited week must also come through where the old text is empty or breaks off.
    for (const source of [old, '', '(0||CalendarData()((0||DaysOfWeek()((']) {
      expect(readP6CalendarData('1', 'A', updateP6CalendarData(source, edited))).toMatchObject({ week: edited.week });
    }
    expect(updateP6CalendarData(old, edited)).toMatch(/VIEW.*\x7f\x7f/);
  });

  test('may name the finish first, and fall back to the standard week', () => {
    const week = (entry: string) => `(0||DaysOfWeek()((0||2()(${entry}))))(0||Exceptions()((0||0(d|46015)())))`;
    expect(readP6CalendarData('1', 'A', week('(0||0(f|17:00|s|08:00)())')).week[1]).toEqual([[8, 17]]);
    const empty = readP6CalendarData('1', 'A', week(''));
    expect(empty.week).toEqual(standard.week);
    expect(empty.holidays).toEqual([at('2025-12-24T00:00')]);
  });
});

test('the 24-hour calendar works at night', () => {
  expect(addWorkHours(twentyFourHourCalendar(), at('2026-03-13T17:00'), 8)).toBe(at('2026-03-14T01:00'));
});

function isWorking(calendar: WorkCalendar, time: number): boolean {
  const day = Math.floor(time / dayMs);
  const hour = (time - day * dayMs) / hourMs;
  const sameDay = (date: number) => Math.floor(date / dayMs) === day;
  const own = calendar.workdays?.findLast(({ date }) => sameDay(date));
  // The last workday entry for a date wins over earlier ones and over a holiday. Day 0 of the
  // epoch was a Thursday, index 4 in a week from Sunday, hence the 4.
  const spans = own ? own.spans : calendar.holidays.some(sameDay) ? [] : calendar.week[(day + 4) % 7];
  return spans.some(([from, to]) => hour >= from && hour < to);
}
