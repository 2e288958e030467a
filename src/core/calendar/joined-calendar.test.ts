/*
 * Checks how many hours a day counts for once two calendars are joined, for shifts that follow
 * each other, shifts that overlap and calendars that differ by leave.
 */
import { expect, test } from 'vitest';
import { standardCalendar, type WorkCalendar } from './calendar';
import { joinedCalendar } from './joined-calendar';

/** Monday to Friday between two hours. */
function shift(from: number, to: number, hoursPerDay = to - from, holidays: number[] = []): WorkCalendar {
  // Weekdays without spans stay empty, so the weekend remains free.
  const week = standardCalendar().week.map((spans): [number, number][] => (spans.length > 0 ? [[from, to]] : []));
  return { id: `${from}-${to} ${holidays}`, name: '', week, holidays, hoursPerDay };
}

const [monday, nextMonday] = [Date.UTC(2026, 2, 9), Date.UTC(2026, 2, 16)];

// The overlapping shifts cover 6 to 18, which is 12 hours and not 16.
test.each([
  ['an early and a late shift', shift(6, 14), shift(14, 22), 16],
  ['shifts that overlap', shift(6, 14), shift(10, 18), 12],
  // Leave makes no other day: what one counts for is still told by the calendar.
  ['leave at different times', shift(8, 16, 7.5, [monday]), shift(8, 16, 7.5, [nextMonday]), 7.5],
  ['leave of who works longer', shift(8, 12), shift(8, 16, 7.5, [monday]), 7.5],
])('the hours of a day on two calendars: %s', (_, one, other, hours) => {
  // Joined both ways round, as the order must not matter.
  const joined = [joinedCalendar(one, other), joinedCalendar(other, one)];
  expect(joined.map(({ hoursPerDay }) => hoursPerDay)).toEqual([hours, hours]);
});
