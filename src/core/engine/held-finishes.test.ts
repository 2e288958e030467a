/*
 * Checks what happens around a weekend when linked activities keep different calendars, one with
 * work on all seven days and one on weekdays. The projects share a data date on a Monday and
 * eight-hour days, so a weekend is worth 16 hours on one calendar and nothing on the other. Each
 * goes through scheduleProject, one also through levelResources, and the tests compare dates,
 * floats and driving marks.
 */
import { expect, test } from 'vitest';
import { standardCalendar } from '../calendar/calendar';
import {
  at,
  exampleAssignment,
  exampleCalendar,
  exampleProject,
  exampleResource,
} from '../schedule/example-project.fixture';
import { restOf } from '../schedule/rest';
import type { Schedule } from '../schedule/schedule';
import { levelResources } from './leveling';
import { scheduleProject } from './schedule-project';

const allWeek = { calendarId: 'seven' };
const rest = {
  dataDate: at('2026-03-02 08:00'),
  calendars: [standardCalendar(), exampleCalendar(Array(7).fill('8-12, 13-17'), 'seven')],
};

const time = (ms: number | null) => new Date(ms!).toISOString().slice(5, 16).replace('T', ' ');
const datesIn = ({ activities }: Schedule) =>
  Object.fromEntries(activities.map(({ code, start, finish }) => [code, `${time(start)} to ${time(finish)}`]));

const links = ['Trench FF Survey', 'Survey FS Backfill'];
/**
 * Trench ends on Sunday 03-08 at 17:00, when Survey has no work, so Survey's finish moves to
 * Monday 08:00. Its start stays 24 working hours before Friday 17:00.
 */
const whenTrenchIsDug = { Survey: '03-04 08:00 to 03-09 08:00', Backfill: '03-09 08:00 to 03-11 17:00' };

test('work on weekdays that has to outlast a weekend ends with the next week, and so do those that wait for it', () => {
  const activities = { Trench: { ...allWeek, hours: 56 }, Survey: { hours: 24 }, Backfill: { ...allWeek, hours: 24 } };
  const { schedule } = scheduleProject(exampleProject(activities, links, rest));
  expect(datesIn(schedule)).toMatchObject(whenTrenchIsDug);
  // Trench ends two days of eight hours after Friday 17:00, the last working time before Survey's
  // Monday finish.
  expect(schedule.activities[0].totalFloatHours).toBe(-16);

  const survey = { ...schedule.activities[1], start: at('2026-03-04 08:00') };
  // The 24 hours alone would end on 03-06 at 17:00; the rest has to keep the finish that the link
  // holds.
  expect(time(restOf(schedule, survey).to), 'recorded as planned').toBe('03-09 08:00');
});

test('it does so too when levelling has put off the work that it has to outlast, though its start stays', () => {
  const activities = {
    Lift: { ...allWeek, hours: 16 },
    Trench: { ...allWeek, hours: 40 },
    Survey: { hours: 24 },
    Backfill: { ...allWeek, hours: 24 },
  };
  const project = exampleProject(activities, links, {
    ...rest,
    resources: [exampleResource('crane', { calendarId: 'seven', maxUnitsPerHour: 1 })],
    assignments: [
      exampleAssignment('Lift', 'crane', { remainingQty: 16 }),
      exampleAssignment('Trench', 'crane', { remainingQty: 40 }),
    ],
  });
  const { schedule } = scheduleProject(project);
  expect(datesIn(schedule).Survey).toBe('03-04 08:00 to 03-06 17:00');
  const leveled = levelResources(schedule, { priority: 'activity-id' });
  expect(datesIn(leveled.schedule)).toMatchObject({ Trench: '03-04 08:00 to 03-08 17:00', ...whenTrenchIsDug });
  // Lift has the crane first, so Trench starts two days later and Backfill follows. Survey only
  // ends later, which leaves two delayed.
  expect(leveled.delayed).toBe(2);
});

test('the longest path leads over a weekend on which only one side works', () => {
  const project = exampleProject({ Dig: allWeek, Pour: { hours: 8 } }, ['Dig FS Pour'], rest);
  const { activities, relationships } = scheduleProject(project).schedule;
  expect(activities.map(({ longestPath }) => longestPath)).toEqual([true, true]);
  // The link has Saturday and Sunday as float on Dig's calendar, but Pour could not begin before
  // Monday, so it drives.
  expect(relationships[0]).toMatchObject({ driving: true, freeFloatHours: 16 });

  const late = { scheduleFrom: 'finish', mustFinishBy: at('2026-03-25 17:00') } as const;
  const fromFinish = exampleProject({ Dig: { hours: 24 }, Pour: { ...allWeek, hours: 24 } }, ['Dig FS Pour'], {
    ...rest,
    ...late,
  });
  // Here Pour has the weekend to spare and Dig, which ends on Friday 03-20, has none; from the
  // finish, Dig's calendar decides.
  expect(scheduleProject(fromFinish).schedule.relationships[0].driving, 'from the finish').toBe(true);
});

test('a milestone that is due after a weekend makes the work late that needs the weekend', () => {
  const due = (date: string, type = 'finish-on-or-before') => ({ constraint: { type, date: at(date) } });
  const floatOfWork = (special: object) => {
    const activities = { Work: { ...allWeek, hours: 56 }, Done: { type: 'finish-milestone', ...special } } as const;
    return scheduleProject(exampleProject(activities, ['Work FS Done'], rest)).schedule.activities[0].totalFloatHours;
  };
  expect(floatOfWork({})).toBe(0);
  // For a milestone on weekdays, Monday 08:00 is as good as Friday 17:00, and Work runs 16 hours
  // past that.
  expect(floatOfWork(due('2026-03-09 08:00'))).toBe(-16);
  expect(floatOfWork(due('2026-03-20 17:00'))).toBe(0);
  expect(floatOfWork(due('2026-03-09 08:00', 'start-on-or-after'))).toBe(0);
});

test('a start milestone that is to be as late as possible begins with the next work, except in Microsoft Project', () => {
  const late = { type: 'milestone', constraint: { type: 'as-late-as-possible', date: null } } as const;
  const project = exampleProject({ Work: {}, Start: late }, [], rest);
  const starts = (schedule: Schedule) => datesIn(scheduleProject(schedule).schedule).Start.slice(0, 11);
  expect(starts(project)).toBe('03-09 08:00');
  // The milestone stands after all work, but the path is still traced from Work, at the project
  // finish.
  expect(scheduleProject(project).schedule.activities[0].longestPath).toBe(true);
  expect(starts({ ...project, sourceFormat: 'mspdi' })).toBe('03-06 17:00');
});
