import { expect, test } from 'vitest';
import { standardCalendar } from '../../core/calendar/calendar';
import { exampleProject } from '../../core/schedule/example-project.fixture';
import type { Schedule } from '../../core/schedule/schedule';
import { openXerFile, readXerSchedule } from '../../interchange/xer/read-schedule';
import { exportXer } from '../../interchange/xer/write-schedule';
import { whatFollows } from './what-follows';

const exported = (schedule: Schedule) => readXerSchedule(openXerFile(exportXer(schedule).bytes));

test('an XER export lacks the changes to the calendars of the file, and has the new ones', () => {
  const before = exported(exampleProject({}, [], { calendars: [standardCalendar('1', 'Site')] }));
  const [site] = before.calendars;
  const holidays = [Date.UTC(2026, 11, 24)];
  const changed = { ...before, calendars: [{ ...site, holidays }] };
  const added = { ...before, calendars: [site, { ...site, id: '2', holidays }] };
  expect([changed, added].map((after) => exported(after).calendars.at(-1)!.holidays)).toEqual([[], holidays]);
  expect([changed, added].map((after) => whatFollows(before, after))).toEqual([
    'An XER export keeps the calendars as they were imported.',
    '',
  ]);
});
