import { describe, expect, it } from 'vitest';
import { newReportSchedule, nextRunTime, type ReportSchedule } from './report-schedule';

describe('the next run of a report', () => {
  const monthly = { frequency: 'monthly', utcOffsetMinutes: 0 } as const;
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

  it('fails for weekdays that never come', () => {
    expect(() => nextRunTime({ ...newReportSchedule('d'), weekdays: [7] }, 0)).toThrow('within 400 days');
  });
});
