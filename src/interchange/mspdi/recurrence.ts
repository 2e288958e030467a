import { dayMs, monthStart, monthStartPlus, type Time } from '../../basics/time';
import type { XmlElement } from '../xml';
import { numberIn } from './forms';

type DayTest = (day: Date) => boolean;

/**
 * Tells whether an exception of a calendar falls on a day. Its period runs from its first to its last occurrence, and
 * its type says which days between them are meant. Without a type, or without what its type needs, all of them are.
 */
export function recurrenceOf(exception: XmlElement, first: Time): DayTest {
  const start = new Date(first);
  const period = Math.max(1, numberIn(exception, 'Period') ?? 1);
  const month = numberIn(exception, 'Month');
  const monthDay = numberIn(exception, 'MonthDay');
  const weekdays = numberIn(exception, 'DaysOfWeek');

  const daysSince = (day: Date) => (day.getTime() - first) / dayMs;
  const inDueWeek: DayTest = (day) => Math.floor((daysSince(day) + start.getUTCDay()) / 7) % period === 0;
  const inDueMonth: DayTest = (day) => (monthCount(day) - monthCount(start)) % period === 0;
  const inMonth: DayTest | null = month === null ? null : (day) => day.getUTCMonth() === month;
  const onDate: DayTest | null = monthDay === null ? null : (day) => day.getUTCDate() === monthDay;
  const onWeekday: DayTest | null = weekdays === null ? null : (day) => (weekdays & (1 << day.getUTCDay())) !== 0;
  const onPosition = positionTest(numberIn(exception, 'MonthPosition'), numberIn(exception, 'MonthItem'));

  const onDueDay: DayTest = (day) => daysSince(day) % period === 0;
  const onDueWeekday: DayTest = (day) =>
    isOfKind(day.getUTCDay(), 1) && (weekdayCount(day) - weekdayCount(start)) % period === 0;

  const testsByType: Record<number, (DayTest | null)[]> = {
    1: [onDueDay],
    2: [inMonth, onDate],
    3: [inMonth, onPosition],
    4: [inDueMonth, onDate],
    5: [inDueMonth, onPosition],
    6: [inDueWeek, onWeekday],
    7: [onDueDay],
    8: [onDueWeekday],
  };
  const tests = testsByType[numberIn(exception, 'Type') ?? 0] ?? [];
  return tests.every((test) => test !== null) ? (day) => tests.every((test) => test(day)) : () => true;
}

const monthCount = (day: Date) => day.getUTCFullYear() * 12 + day.getUTCMonth();

/** How many days from Monday to Friday there have been, by the Monday after 1 January 1970 as number 0. */
function weekdayCount(day: Date): number {
  const days = day.getTime() / dayMs - 4;
  const weeks = Math.floor(days / 7);
  return weeks * 5 + Math.min(days - weeks * 7, 5);
}

const lastPosition = 4;

/** Such as "the second Monday" or "the last weekday" of a month. Positions count from 0. */
function positionTest(position: number | null, item: number | null): DayTest | null {
  if (position === null || item === null) return null;
  return (day) => {
    if (!isOfKind(day.getUTCDay(), item)) return false;
    const time = day.getTime();
    const end = monthStartPlus(time, 1);
    const ofKind: Time[] = [];
    for (let other = monthStart(time); other < end; other += dayMs) {
      if (isOfKind(new Date(other).getUTCDay(), item)) ofKind.push(other);
    }
    return ofKind.at(position === lastPosition ? -1 : position) === time;
  };
}

/** The kinds are 0 any day, 1 a weekday, 2 a weekend day, and 3 Sunday to 9 Saturday. */
function isOfKind(weekday: number, item: number): boolean {
  const isWeekend = weekday === 0 || weekday === 6;
  return [true, !isWeekend, isWeekend][item] ?? weekday === item - 3;
}
