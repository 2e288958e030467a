/*
 * Checks the dates that scheduling gives to plans from Microsoft Project, alone and merged with
 * plans from P6. Small plans are built from activities and link texts, scheduled, and reduced to
 * one short text of start and finish per activity, which is compared with dates worked out by
 * hand. The tests go from plans without a status date to plans with one, then to merged projects
 * and to work that follows the calendars of its resources.
 */
import { expect, test } from 'vitest';
import { standardCalendar, twentyFourHourCalendar, type WorkCalendar } from '../calendar/calendar';
import { withDataDate, withoutStatusDate } from '../edits/data-date';
import { mergeProjects } from '../merged-projects/merge';
import { splitProjects } from '../merged-projects/split';
import type { Activity } from '../schedule/activity';
import { at, exampleAssignment, exampleProject, exampleResource } from '../schedule/example-project.fixture';
import type { Schedule } from '../schedule/schedule';
import { levelResources } from './leveling';
import { scheduleProject } from './schedule-project';

/** A plan from Microsoft Project that starts on Monday 2 March 2026, and was saved in May. */
function mspProject(
  activities: Record<string, Partial<Activity> & { hours?: number }>,
  links: string[] = [],
  rest: Partial<Schedule> = {},
): Schedule {
  // The data date lies two months after the start, so work that wrongly waits for it shows up in
  // May. What a test passes as the rest is spread last and can replace these dates.
  const dates = { plannedStart: at('2026-03-02 08:00'), dataDate: at('2026-05-04 08:00'), noStatusDate: true };
  return exampleProject(activities, links, { sourceFormat: 'mspdi', ...dates, ...rest });
}

const hour = (time: number | null) => (time === null ? '-' : new Date(time).toISOString().slice(5, 13));

/** "03-02T08 03-06T17" for each activity. */
function datesOf(schedule: Schedule): Record<string, string> {
  const { activities } = scheduleProject(schedule).schedule;
  return Object.fromEntries(activities.map(({ code, start, finish }) => [code, `${hour(start)} ${hour(finish)}`]));
}

/** Monday to Friday between two hours. */
function workdays(id: string, from: number, to: number): WorkCalendar {
  // Days without work in the standard week stay free; the others get one span without a break.
  const week = standardCalendar().week.map((day): [number, number][] => (day.length > 0 ? [[from, to]] : []));
  return { id, name: id, week, holidays: [], hoursPerDay: to - from };
}

const onOrAfter = (date: string) => ({ constraint: { type: 'start-on-or-after' as const, date: at(date) } });
const begun = (actualStart: string, remainingDurationHours: number): Partial<Activity> => ({
  status: 'in-progress',
  actualStart: at(actualStart),
  remainingDurationHours,
});
const done: Partial<Activity> = {
  status: 'complete',
  actualStart: at('2026-02-16 08:00'),
  actualFinish: at('2026-02-20 17:00'),
};

test('without a status date, work stands where the project, its constraints and its progress put it', () => {
  const project = mspProject(
    {
      free: {},
      early: onOrAfter('2026-02-02 08:00'),
      afterEarly: {},
      begun: begun('2026-03-03 08:00', 24),
      afterBegun: {},
      paused: {
        ...begun('2026-03-03 08:00', 24),
        suspendDate: at('2026-03-04 17:00'),
        resumeDate: at('2026-03-09 08:00'),
      },
      done,
      afterDone: {},
      besideDone: { hours: 8 },
    },
    ['early FS afterEarly', 'begun SS+8 afterBegun', 'free FS done', 'done FS-8 afterDone', 'done SS+8 besideDone'],
  );
  // An early constraint or a link can place work before the project's start on 2 March. Of the 40
  // hours of "begun", 16 are done on 3 and 4 March, and the other 24 take 5, 6 and 9 March;
  // "paused" does its 24 only from 9 March. The link from "free" does not move "done", which keeps
  // its actual dates.
  expect(datesOf(project)).toEqual({
    free: '03-02T08 03-06T17',
    early: '02-02T08 02-06T17',
    afterEarly: '02-09T08 02-13T17',
    begun: '03-03T08 03-09T17',
    afterBegun: '03-04T08 03-10T17',
    paused: '03-03T08 03-11T17',
    done: '02-16T08 02-20T17',
    afterDone: '02-20T08 02-26T17',
    besideDone: '02-17T08 02-17T17',
  });
  // "paused" finishes last and so sets the project's finish, which leaves it no float. The saved
  // data date must come back unchanged although nothing waited for it.
  const { schedule, projectFinish } = scheduleProject(project);
  expect([projectFinish, schedule.dataDate]).toEqual([at('2026-03-11 17:00'), project.dataDate]);
  expect(schedule.activities.find(({ code }) => code === 'paused')!.totalFloatHours).toBe(0);
  expect(levelResources(schedule).projectFinish).toBe(projectFinish);
});

test('a status date that is set puts unfinished work off, until it is taken away', () => {
  const project = mspProject({ free: {}, begun: begun('2026-03-03 08:00', 24) });
  const dated = withDataDate(project, project.dataDate!);
  // The 24 hours left of "begun" now take 4 to 6 May, while its actual start stays.
  expect(datesOf(dated)).toEqual({ free: '05-04T08 05-08T17', begun: '03-03T08 05-06T17' });
  expect(datesOf(withoutStatusDate(dated))).toEqual(datesOf(project));
  const ofP6 = exampleProject({});
  expect(withoutStatusDate(ofP6)).toBe(ofP6);
});

test('what is left begins where the work done ends, but never before the status date; in P6 it begins there', () => {
  const dates = { dataDate: at('2026-03-06 17:00'), noStatusDate: false };
  const ahead = { hours: 80, ...begun('2026-03-02 08:00', 8) };
  const behind = { hours: 80, ...begun('2026-03-02 08:00', 72) };
  const effort = { hours: 80, type: 'loe' as const, ...begun('2026-03-02 08:00', 8) };
  const msp = mspProject({ ahead, behind, beside: {}, effort }, ['ahead SS+56 beside', 'ahead FF effort'], dates);
  const p6 = exampleProject({ P6: ahead }, [], { sourceFormat: 'xer', dataDate: dates.dataDate });
  const merged = mergeProjects([msp, p6].map((schedule) => ({ schedule })));
  // The 72 hours done of "ahead" reach to 12 March, so its last 8 fall on the 13th; the same
  // figures in P6 go on right after the status date, on the 9th. "behind" has done only 8 hours
  // and waits for the status date, then needs nine days.
  expect(datesOf(merged)).toEqual({
    ahead: '03-02T08 03-13T17',
    behind: '03-02T08 03-19T17',
    beside: '03-11T08 03-17T17',
    effort: '03-02T08 03-13T17',
    P6: '03-02T08 03-09T17',
  });
  // "ahead" ends on 13 March and the project on the 19th: four working days between them make 32
  // hours. The effort still runs from 9 to 13 March, which makes 40.
  const { activities } = scheduleProject(msp).schedule;
  // What has begun holds up no start any more, and a level of effort is done as time goes by.
  expect([activities[0].totalFloatHours, activities[3].remainingDurationHours]).toEqual([32, 40]);
});

test('beside a project from P6, each keeps the rules of its own', () => {
  const plannedStart = at('2026-03-02 08:00');
  const calendars = [twentyFourHourCalendar('own')];
  const p6 = exampleProject({ P6: { hours: 48 } }, [], { sourceFormat: 'xer', plannedStart, calendars });
  const msp = mspProject({ Free: {}, Guarded: { hours: 16 } }, [], {
    calendars: [standardCalendar(), workdays('night', 16, 24)],
    resources: [exampleResource('Guard', { calendarId: 'night' })],
    assignments: [exampleAssignment('Guarded', 'Guard')],
  });
  const merged = mergeProjects([p6, msp].map((schedule) => ({ schedule })));
  // P6 takes the later of data date and planned start, the other project its planned start alone.
  // "Guarded" works two shifts from 16 to 24 o'clock, so it ends at midnight.
  expect(datesOf(merged)).toEqual({
    P6: '03-09T08 03-11T08',
    Free: '03-02T08 03-06T17',
    Guarded: '03-02T16 03-04T00',
  });
  // The calendar of a resource must not be left behind on the activities once the projects are
  // separated.
  const [, { schedule: apart }] = splitProjects(merged);
  expect(apart.activities.map(({ calendarId }) => calendarId)).toEqual([null, null]);
});

test('work goes on whenever one of its resources is at work, and elapsed time day and night', () => {
  const night = { ...workdays('night', 16, 24), holidays: [at('2026-03-03')] };
  const project = mspProject(
    {
      day: { hours: 16 },
      night: { hours: 8 },
      both: { hours: 32 },
      own: { hours: 16, calendarId: 'std' },
      curing: { hours: 72, elapsed: true },
      afterCuring: { hours: 8 },
      dry: { hours: 8 },
    },
    ['day FS+48 dry', 'day FS curing', 'curing FS afterCuring', 'day FS+4 night'],
    {
      calendars: [standardCalendar(), night],
      resources: [exampleResource('Mason', { calendarId: 'std' }), exampleResource('Guard', { calendarId: 'night' })],
      assignments: ['day Mason', 'night Guard', 'both Mason', 'both Guard', 'own Guard'].map((text) =>
        exampleAssignment(text.split(' ')[0], text.split(' ')[1]),
      ),
    },
  );
  // This is the link to "dry": 48 hours round the clock from 3 March 17:00 end on 5 March 17:00,
  // so work begins the next morning. Counted in working hours, the lag would take six days.
  project.relationships[0].elapsedLag = true;
  // "both" gets 15 hours on Monday, as the hour that the two shifts share counts once, then 8 on
  // Tuesday without the guard, and the last 9 by 18:00 on Wednesday. "own" has a calendar of its
  // own, which outranks that of its guard.
  expect(datesOf(project)).toEqual({
    day: '03-02T08 03-03T17',
    // The lag is counted on the calendar of the night shift, which has a holiday on Tuesday.
    night: '03-04T20 03-05T20',
    both: '03-02T08 03-04T18',
    own: '03-02T08 03-03T17',
    curing: '03-03T17 03-06T17',
    afterCuring: '03-09T08 03-09T17',
    dry: '03-06T08 03-06T17',
  });
  // Whoever has left counts only where nobody else is at work.
  const assignments = project.assignments.map((one) =>
    one.resourceId === 'Guard' ? { ...one, remainingQty: 0, takenOff: true as const } : one,
  );
  const left = datesOf({ ...project, assignments });
  // "both" falls back to the mason's four days of 8 hours, while "night" has nobody else and keeps
  // its dates.
  expect(left).toMatchObject({ night: '03-04T20 03-05T20', both: '03-02T08 03-05T17' });
});
