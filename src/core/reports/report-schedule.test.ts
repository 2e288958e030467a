/*
 * Checks when a report runs next: at its usual time, and after a failed sending. Each case changes
 * a few fields of a new schedule, which by default runs on Mondays at 08:00, four hours east of
 * UTC, and so at 04:00Z.
 */
import { describe, expect, it } from 'vitest';
import { isRetried, newReportSchedule, nextRunTime, nextTry, type ReportSchedule } from './report-schedule';

describe('the next run of a report', () => {
  // Without an offset, the local 08:00 is also 08:00Z.
  const monthly = { frequency: 'monthly', utcOffsetMinutes: 0 } as const;
  // The weekday is that of the local day: Friday 22:00 at five hours west is already Saturday
  // 03:00Z, and Monday 01:30 at four hours east is still Sunday 21:30Z.
  it.each<[string, Partial<ReportSchedule>, string, string]>([
    ['a minute before it is due', {}, '2026-03-02T03:59Z', '2026-03-02T04:00Z'],
    ['at the very moment', {}, '2026-03-02T04:00Z', '2026-03-09T04:00Z'],
    ['without weekdays, on Monday', { weekdays: [] }, '2026-03-03T00:00Z', '2026-03-09T04:00Z'],
    [
      'on the local Friday, west',
      { weekdays: [5], time: '22:00', utcOffsetMinutes: -300 },
      '2026-03-07T02:00Z',
      '2026-03-07T03:00Z',
    ],
    ['on the local Monday, east', { time: '01:30' }, '2026-03-01T12:00Z', '2026-03-01T21:30Z'],
    ['daily, with half a time', { frequency: 'daily', time: '7:x' }, '2026-03-03T03:00Z', '2026-03-04T03:00Z'],
    ['on the last day of a leap February', { ...monthly, monthDay: -1 }, '2028-02-15T00:00Z', '2028-02-29T08:00Z'],
    ['on a day that the month lacks', { ...monthly, monthDay: 31 }, '2026-04-01T00:00Z', '2026-04-30T08:00Z'],
    ['on a day below the first', { ...monthly, monthDay: 0 }, '2026-12-02T00:00Z', '2027-01-01T08:00Z'],
    ['when this month’s has passed', { ...monthly, monthDay: 28 }, '2026-01-28T09:00Z', '2026-02-28T08:00Z'],
  ])('%s', (_, change, after, run) => {
    expect(nextRunTime({ ...newReportSchedule('d'), ...change }, Date.parse(after))).toBe(Date.parse(run));
  });

  // The first try was at 04:00Z. At 08:00Z just four hours have passed, which still allows another
  // try 15 minutes later; at 08:01Z it is too late.
  it.each<[string, Partial<ReportSchedule>, string, string | null, boolean]>([
    ['soon', {}, '2026-03-02T08:00Z', '2026-03-02T08:15Z', true],
    ['at its usual time where that is sooner', { time: '12:05' }, '2026-03-02T08:00Z', '2026-03-02T08:05Z', false],
    ['at its usual time after some hours', {}, '2026-03-02T08:01Z', '2026-03-09T04:00Z', false],
    ['not at all once it is switched off', { enabled: false }, '2026-03-02T08:00Z', null, false],
  ])('after the mail server has failed comes %s', (_, change, now, run, isExtra) => {
    const schedule = { ...newReportSchedule('d'), ...change };
    const nextRunAt = nextTry(schedule, Date.parse('2026-03-02T04:00Z'), Date.parse(now));
    expect(nextRunAt && Date.parse(nextRunAt)).toBe(run && Date.parse(run));
    expect(isRetried({ ...schedule, nextRunAt })).toBe(isExtra);
  });

  it('fails for weekdays that never come', () => {
    // Weekdays run from 0 to 6, so 7 matches no day and the search runs out.
    expect(() => nextRunTime({ ...newReportSchedule('d'), weekdays: [7] }, 0)).toThrow('within 400 days');
  });
});
