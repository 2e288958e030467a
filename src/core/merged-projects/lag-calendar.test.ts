/*
 * Checks which calendar turns days of lag into hours, and that scheduling agrees. The possible
 * calendars have days of different lengths, so the hours found tell which one was chosen. Each
 * case runs on a project alone and on the same project merged behind an empty one with equal
 * settings.
 */
import { expect, test } from 'vitest';
import { standardCalendar } from '../calendar/calendar';
import { nextWorkTime } from '../calendar/work-time';
import { scheduleProject } from '../engine/schedule-project';
import {
  at,
  exampleAssignment,
  exampleCalendar,
  exampleProject,
  exampleResource,
} from '../schedule/example-project.fixture';
import { scheduleOptionsOf } from '../schedule/lookups';
import type { ScheduleOptions } from '../schedule/options';
import type { Schedule } from '../schedule/schedule';
import { lagDayHours } from './lag-calendar';
import { mergeProjects } from './merge';

const long = { ...exampleCalendar(Array(4).fill('7-17'), 'long'), hoursPerDay: 10 };
const short = { ...exampleCalendar(Array(5).fill('11-17'), 'short'), hoursPerDay: 6 };

test.each<[lagCalendar: ScheduleOptions['lagCalendar'] | null, rest: Partial<Schedule>, hours: number]>([
  [null, {}, 10],
  ['predecessor', { sourceFormat: 'mspdi' }, 10],
  [null, { sourceFormat: 'mspdi' }, 8],
  ['successor', {}, 8],
  ['project', {}, 6],
  ['24h', {}, 24],
])('a lag of three days takes three, on whichever calendar it runs: %s %j', (lagCalendar, rest, hours) => {
  // Spreading null adds nothing, so these cases have no scheduleOptions at all and fall back on
  // the usual choice for the project.
  const settings = { ...rest, ...(lagCalendar && { scheduleOptions: { lagCalendar } }) };
  const project = exampleProject(
    // The crew of A sets its dates by a calendar of its own, but no lag.
    {
      A: { calendarId: 'long', type: 'resource-dependent' },
      B: { calendarId: 'std' },
      Curing: { calendarId: 'std', elapsed: true },
    },
    [`A SS+${3 * hours} B`, `A SS+${3 * hours} Curing`],
    {
      calendars: [short, long, standardCalendar()],
      defaultCalendarId: 'short',
      resources: [exampleResource('crew', { calendarId: 'std' })],
      assignments: [exampleAssignment('A', 'crew')],
      ...settings,
    },
  );
  const other = exampleProject({}, [], settings);
  for (const opened of [project, mergeProjects([{ schedule: other }, { schedule: project }])]) {
    const [a, ...successors] = scheduleProject(opened).schedule.activities;
    // Curing is elapsed, yet counts the same hours as B, because calendarForLags drops that flag.
    expect(successors.map((one) => lagDayHours(opened, {}, a, one))).toEqual([hours, hours]);
    expect(scheduleOptionsOf(opened)).toEqual(scheduleOptionsOf(project));
    expect(a.start).toBe(at('2026-03-09 08:00'));
    // Curing goes on day and night, so it may begin the evening before.
    const workdays = successors.map(({ start }) => nextWorkTime(standardCalendar(), start!));
    // On the long calendar, 30 hours from Monday 08:00 take 9 that day, 10 on each of the next two
    // and 1 on Thursday, ending at 08:00. On the short one, 18 hours are used up on Wednesday at
    // 17:00, and the next work time is again Thursday 08:00.
    expect(workdays).toEqual([at('2026-03-12 08:00'), at('2026-03-12 08:00')]);
  }
});
