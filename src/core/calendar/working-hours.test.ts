/*
 * Checks that typed working hours are read, written back and counted alike by hoursWithin and the
 * prepared clock.
 */
import { expect, test } from 'vitest';
import { hourMs } from '../../basics/time';
import { hoursWithin, standardCalendar } from './calendar';
import { workClock } from './work-clock';
import { formatHourOfDay, formatWorkingSpans, parseWorkingHours } from './working-hours';

// Minutes above 59 carry over: 8:75 is 8 + 75/60 = 9.25, so 09:15. Overlapping spans are kept as
// typed.
test.each([
  ['8-12, 13:30-17', '08:00-12:00, 13:30-17:00'],
  ['13-17,8 - 12', '08:00-12:00, 13:00-17:00'],
  ['23:00-24:00', '23:00-24:00'],
  ['08:20-8:75', '08:20-09:15'],
  ['8-12, 10-14', '08:00-12:00, 10:00-14:00'],
  [' ', ''],
])('"%s" is written as "%s"', (text, written) => {
  expect(formatWorkingSpans(parseWorkingHours(text)!)).toBe(written);
});

test.each(['8-12,', '12-8', '8-8', '22:00-24:30', '8', '8,5-12', '-8-12', '8:5-12', '8-12 13-17', 'night'])(
  '"%s" means nothing',
  (text) => expect(parseWorkingHours(text)).toBeNull(),
);

// Overlaps count once: 8-12 and 10-14 make 6 hours, not 8.
test.each([
  ['8-12, 8-12, 13-17', 8],
  ['8-12, 10-14', 6],
  ['22:20-24', 1 + 2 / 3],
  ['', 0],
])('"%s" is worked for %d hours, as the run has it', (text, hours) => {
  const spans = parseWorkingHours(text)!;
  expect(hoursWithin(spans)).toBeCloseTo(hours);
  expect(workClock({ ...standardCalendar(), week: [spans] }).weekWork / hourMs).toBeCloseTo(hours);
});

test('fractions of hours are written to the nearest minute', () => {
  // Rounding comes before the split into hours and minutes: 8.9999 is 540 minutes, so 09:00 and
  // not 08:60.
  expect([8 + 1 / 3, 8.9999, 0, 24].map(formatHourOfDay)).toEqual(['08:20', '09:00', '00:00', '24:00']);
});
