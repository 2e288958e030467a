/*
 * Checks the one-line description of a schedule: its timing by frequency, its offset with sign and
 * minutes, the recipients of both lists together, and the formats.
 */
import { expect, it } from 'vitest';
import { newReportSchedule, type ReportSchedule } from './report-schedule';
import { describeSchedule } from './schedule-texts';

// The sign is set apart before dividing: -210 minutes become 3 hours and 30 minutes, hence
// "-03:30".
it.each<[Partial<ReportSchedule>, string]>([
  [{ weekdays: [1, 4], utcOffsetMinutes: 240 }, 'Mon, Thu 08:00 UTC+04:00'],
  [{ weekdays: [], utcOffsetMinutes: -300 }, 'Mon 08:00 UTC-05:00'],
  [{ frequency: 'daily', utcOffsetMinutes: 345 }, 'Daily 08:00 UTC+05:45'],
  [{ frequency: 'monthly', monthDay: -1, utcOffsetMinutes: 0 }, 'Monthly, day last, 08:00 UTC+00:00'],
  [{ frequency: 'monthly', monthDay: 28, utcOffsetMinutes: -210 }, 'Monthly, day 28, 08:00 UTC-03:30'],
])('says when %j goes out', (fields, text) => {
  const schedule = { ...newReportSchedule('d'), to: ['a@b.c', 'd@e.f'], cc: ['g@h.i'], ...fields };
  expect(describeSchedule(schedule)).toBe(`${text} · 3 recipients · PDF + XLSX`);
});
