/*
 * Checks that schedules come out of Microsoft Project XML, and go back into it, with the same
 * dates, work, calendars and costs. Most tests build a small text with mspXml, read it and compare
 * the schedule; others write a schedule and look at the text or read it once more. Where a date
 * depends on several values together, the schedule also runs through scheduleProject, since a
 * value can be read correctly and still move a finish. Unless a test says otherwise, days have
 * eight working hours, from 8 to 12 and from 13 to 17, and 2 March 2026 is a Monday.
 */
import { describe, expect, test } from 'vitest';
import { resultOf } from '../../basics/steps';
import { dayMs } from '../../basics/time';
import {
  exceptionDays,
  standardCalendar,
  twentyFourHourCalendar,
  type WorkCalendar,
} from '../../core/calendar/calendar';
import { withDataDate, withoutStatusDate } from '../../core/edits/data-date';
import { scheduleProject } from '../../core/engine/schedule-project';
import { mergeProjects } from '../../core/merged-projects/merge';
import type { Activity } from '../../core/schedule/activity';
import {
  at,
  exampleAssignment,
  exampleCalendar,
  exampleProject,
  exampleResource,
  linkTexts,
  nightShifts,
} from '../../core/schedule/example-project.fixture';
import { statusDateOf } from '../../core/schedule/own-project';
import type { Schedule } from '../../core/schedule/schedule';
import { openStoredSchedule } from '../stored-schedule';
import { formatXerDate } from '../xer/rows';
import { elements, exampleMspXml, mspXml } from './example-file.fixture';
import { formatMspDuration, parseMspDuration } from './forms';
import { readMspXml, readMspXmlInSteps } from './read-schedule';
import { writeMspXml } from './write-schedule';

/**
 * Cuts off the time of day, so comparisons made with it check the date alone.
 */
const days = (times: readonly number[]) => times.map((time) => formatXerDate(time).slice(0, 10));

describe('reading', () => {
  // Read once and shared by the tests of this block that look at the example file, so they must
  // not change it.
  const schedule = readMspXml(exampleMspXml);

  test('makes the WBS of summary tasks and activities of the others', () => {
    // The code is the Name of the file, "Plant.XML", without its extension.
    expect(schedule).toMatchObject({ projectCode: 'Plant', projectName: 'Pump & valve house', sourceFormat: 'mspdi' });
    // The status date ends in "+04:00", yet it stays 08:00: times are taken as they stand on the
    // wall, whatever zone follows.
    expect(schedule).toMatchObject({ dataDate: at('2026-03-09 08:00'), currencyCode: 'GBP' });
    // Only Civil becomes a WBS element. The summary task with outline number 0 stands for the
    // project itself and is left out.
    expect(schedule.wbs).toEqual([{ id: 'w9', parentId: null, code: 'CIV', name: 'Civil', seq: 1 }]);
    // The codes come from ID and the ids from UID. The task with IsNull is dropped, which the
    // length of the list checks as well. A slack of -2400 tenths of minutes is -2400 / 600 = -4
    // hours, and a baseline cost of 96050 hundredths is 960.5. Permit has no calendar, as its
    // CalendarUID is -1.
    expect(schedule.activities).toMatchObject([
      { id: '12', code: 'T1', type: 'milestone', status: 'complete', wbsId: null, calendarId: null },
      {
        id: '4',
        code: 'T3',
        name: 'Dig é',
        wbsId: 'w9',
        status: 'in-progress',
        originalDurationHours: 40,
        remainingDurationHours: 7.5,
        totalFloatHours: -4,
        baselineFinish: at('2026-03-05 17:00'),
        baselineBudget: { cost: 960.5, work: 16, labor: 16 },
        durationType: 'fixed-duration-units',
        priority: 700,
        notes: 'Mind the\n<gas main>',
      },
      { code: 'T4', taskMode: 'manual', constraint: { type: 'start-on-or-after', date: at('2026-03-10 08:00') } },
    ]);
    // Permit precedes the summary task Civil, and the link is handed down to T3 alone, because T4
    // already follows T3 within Civil. The lag is 4800 / 600 = 8 hours. Of the two links from T3
    // to T4 the first one stays.
    expect(linkTexts(schedule)).toEqual(['T1 FS T3', 'T3 FS+8 T4']);
    // Baseline 0 has gone into the activity itself, and number 11 is not taken. The cost is (5000
    // - 1000) / 100 = 40, as fixed costs are not read. Work of zero hours leaves no entry, and a
    // missing finish is null.
    expect(schedule.baselines).toMatchObject([
      { name: 'Baseline 3', dates: { T3: [at('2026-02-02 08:00'), null] }, budgets: { T3: { cost: 40 } } },
    ]);
  });

  test('takes resources with their work, and calendars with their exceptions', () => {
    // The resource with UID 0 has no name and is skipped. Concrete has no initials, so its name
    // serves as its code. CostPerUse is in hundredths, 123 being 1.23, while the rate of 60 is
    // taken as it is.
    expect(schedule.resources).toMatchObject([
      { id: '7', code: 'CR', type: 'labor', pricePerUnit: 60, maxUnitsPerHour: 0.5, accrueAt: 'end', calendarId: '1' },
      { id: '3', code: 'Concrete', type: 'material', unit: 'm3', costPerUse: 1.23 },
    ]);
    // The second assignment belongs to UID 9, a summary task, and is left out.
    expect(schedule.assignments).toMatchObject([
      { activityId: '4', resourceId: '7', budgetQty: 20, budgetCost: 1200, actualCost: 900, remainingCost: 300 },
    ]);
    // The file states Saturday only, and the other days come from the standard week. Its shift
    // ends at "00:00:00", which parseMspClock gives as 0; it has to become 24 here, or the span
    // would end before it begins.
    const [{ week, holidays, workdays, hoursPerDay }] = schedule.calendars;
    expect([week[0], week[1].length, week[6], hoursPerDay]).toEqual([[], 2, [[22, 24]], 8]);
    expect(days(holidays)).toEqual(['2026-12-24', '2026-12-25', '2026-12-26']);
    // The period begins and ends at the same midnight and still counts as one day. "8:30:00", with
    // a single digit for the hour, is read as 8.5.
    expect(workdays).toEqual([{ date: at('2026-04-05'), spans: [[8.5, 12]] }]);
  });

  // Entities that a text declares in its own DOCTYPE count as undefined, so the reference is
  // refused instead of being looked up or expanded. The last text has the right tags, but neither
  // the namespace nor a task.
  test.each([
    [
      'a file that is cut off between two tasks',
      exampleMspXml.slice(0, exampleMspXml.lastIndexOf('<Task>')),
      'cut off',
    ],
    ['an empty file', '', 'cut off'],
    [
      'an entity from outside',
      '<!DOCTYPE Project [<!ENTITY x SYSTEM "file:///etc/passwd">]><Project>&x;</Project>',
      'undefined entity',
    ],
    [
      'entities within entities',
      '<!DOCTYPE Project [<!ENTITY a "aa"><!ENTITY b "&a;&a;">]><Project>&b;</Project>',
      'undefined entity',
    ],
    ['another kind of XML', '<Project><Tasks/></Project>', 'Not a Microsoft Project XML file (no <Project><Tasks>).'],
  ])('refuses %s', (_, text, message) => {
    // With a string, toThrow looks for a part of the message, so "cut off" is enough. The text is
    // read inside a function, as the error would otherwise end the test before it is expected.
    expect(() => readMspXml(text)).toThrow(message);
  });

  // Spelled like the XML elements, so that shorthand properties put them into a file under the
  // right names.
  const StartDate = '2026-03-02T08:00:00';
  const StatusDate = '2026-04-01T17:00:00';
  // The cases stand in order of precedence: a status date wins, then the start of the project as
  // long as no task has begun, then the day of saving. Only the first leaves noStatusDate false.
  test.each([
    ['its status date', { StartDate, StatusDate }, {}, '2026-04-01 17:00', false],
    ['its start while nothing has begun', { StartDate }, {}, '2026-03-02 08:00', true],
    ['the day of saving once work has begun', { StartDate }, { ActualStart: StartDate }, '2029-01-09 08:00', true],
    ['the day of saving when it has no other', {}, {}, '2029-01-09 08:00', true],
  ])('the data date of a file is %s', (_, dates, progress, dataDate, noStatusDate) => {
    // The first task never has progress, so one task that has begun is enough to rule out the
    // start of the project. CurrentDate is in all four files, which shows that it gives way to the
    // other two dates.
    const text = mspXml([{ UID: 1 }, { UID: 2, ...progress }], { ...dates, CurrentDate: '2029-01-09T08:00:00' });
    const schedule = readMspXml(text);
    expect(schedule).toMatchObject({ dataDate: at(dataDate), noStatusDate });
    // The flag has to survive an export too, or a date that was only assumed would come back as a
    // status date and put work off.
    expect(readMspXml(writeMspXml(schedule))).toMatchObject({ dataDate: at(dataDate), noStatusDate });
  });

  test('a status date that has put nothing off in Microsoft Project only does so once it is set here', () => {
    const begun = { ActualStart: StartDate, PercentComplete: 50, Duration: 'PT16H0M0S', RemainingDuration: 'PT8H0M0S' };
    const read = (Start: string, Finish: string, progress = {}) =>
      readMspXml(mspXml([{ UID: 1, Duration: 'PT16H0M0S', Start, Finish, ...progress }], { StartDate, StatusDate }));
    // In the first, all work lies before the status date. The second has 8 hours left but ends
    // right at that date, so they lie before it too. In the third, the 8 hours fill 2 April, the
    // day after it, and the fourth begins after it. Only the last two look as if the date had put
    // work off.
    const late = [
      read(StartDate, '2026-03-03T17:00:00'),
      read(StartDate, '2026-04-01T17:00:00', begun),
      read(StartDate, '2026-04-02T17:00:00', begun),
      read('2026-04-02T08:00:00', '2026-04-03T17:00:00'),
    ];
    expect(late.map(({ noStatusDate }) => noStatusDate)).toEqual([true, true, false, false]);
    // The date itself is still known in all four, even where the flag says that it puts nothing
    // off.
    expect(late.map(statusDateOf)).toEqual(late.map(() => at('2026-04-01 17:00')));
    const [first] = late;
    expect(statusDateOf(readMspXml(writeMspXml(first)))).toBe(at('2026-04-01 17:00'));
    // As read, the first task keeps its dates in March. Once the same date is set with
    // withDataDate, its 16 hours begin after 1 April at 17:00 and fill Thursday and Friday, up to
    // 3 April. Taking the status date away leaves null and not the old date.
    const finishOf = (schedule: Schedule) => scheduleProject(schedule).schedule.activities[0].finish;
    expect(finishOf(first)).toBe(at('2026-03-03 17:00'));
    expect(finishOf(withDataDate(first, first.dataDate!))).toBe(at('2026-04-03 17:00'));
    expect(statusDateOf(withoutStatusDate(first))).toBeNull();
  });

  test('a milestone that is reached with the work before it stays there', () => {
    // Hides the imported at within this test, and makes a milestone whose start and finish are the
    // same.
    const at = (UID: number, Start: string) => ({ UID, Milestone: 1, Start, Finish: Start });
    // Friday at 17:00 and Monday at 12:00 each end a stretch of work, so these two become finish
    // milestones. Monday at 08:00 begins one, so it stays a plain milestone. A plain one on Friday
    // at 17:00 would slip to the next working time, Monday morning.
    const tasks = [at(1, '2026-03-06T17:00:00'), at(2, '2026-03-09T08:00:00'), at(3, '2026-03-09T12:00:00')];
    const { activities } = scheduleProject(readMspXml(mspXml(tasks, { StartDate }))).schedule;
    expect(activities.map(({ type }) => type)).toEqual(['finish-milestone', 'milestone', 'finish-milestone']);
  });

  test('so it does when an earlier build has stored it, which did not know whether there is a status date', () => {
    const milestone = { UID: 1, Milestone: 1, Start: '2026-03-06T17:00:00', Finish: '2026-03-06T17:00:00' };
    // The flag is taken out, as caughtUpWithMsp returns a schedule in which it is defined without
    // a change. The type is then set back to a plain milestone, so the result can't be right by
    // having been stored that way.
    const { noStatusDate, ...schedule } = readMspXml(mspXml([milestone], { StartDate }));
    const activities = schedule.activities.map((activity): Activity => ({ ...activity, type: 'milestone' }));
    const stored = { ...schedule, activities };
    expect(openStoredSchedule(stored)).toMatchObject({
      noStatusDate: true,
      activities: [{ type: 'finish-milestone' }],
    });
    // A status date that was set has put off all that is left to do.
    const statusOf = (dataDate: string) => openStoredSchedule({ ...stored, dataDate: at(dataDate) }).noStatusDate;
    // The milestone is on 6 March at 17:00. A data date on that morning leaves nothing behind it,
    // so it counts as a status date; one on 1 April has unfinished work before it, so it does not.
    // In the check above, the data date equals the planned start, which is enough by itself.
    expect(['2026-03-06 08:00', '2026-04-01 17:00'].map(statusOf)).toEqual([false, true]);
  });

  test('what is left of a task goes on when the file says, if that is later than after what has been done', () => {
    const task = { ActualStart: StartDate, PercentComplete: 50, Duration: 'PT16H0M0S', RemainingDuration: 'PT8H0M0S' };
    const Stop = '2026-03-02T17:00:00';
    // Both tasks stop on Monday evening with 8 hours left. The first resumes on the next morning,
    // which is no pause at all, and the second on Thursday. The place in the list begins at 0, so
    // one is added for the UID.
    const text = mspXml(
      ['2026-03-03T08:00:00', '2026-03-05T08:00:00'].map((Resume, UID) => ({ UID: UID + 1, ...task, Stop, Resume })),
      { StartDate },
    );
    const finishes = (schedule: Schedule) => scheduleProject(schedule).schedule.activities.map(({ finish }) => finish);
    const schedule = readMspXml(text);
    // The 8 hours fill the day of resuming, 3 March for one and 5 March for the other. Without
    // Resume, both would end on the 3rd.
    expect(finishes(schedule)).toEqual([at('2026-03-03 17:00'), at('2026-03-05 17:00')]);
    expect(finishes(readMspXml(writeMspXml(schedule)))).toEqual(finishes(schedule));
  });

  // The second five are the first five plus 32, the part that marks an estimate and is taken off
  // before the format is compared. Elapsed percent, 20, has a test of its own.
  test.each([4, 6, 8, 10, 12, 36, 38, 40, 42, 44])(
    'a duration or a lag of format %i goes on day and night',
    (format) => {
      // 28800 tenths of minutes are 48 hours.
      const PredecessorLink = { PredecessorUID: 1, LinkLag: 28800, LagFormat: format };
      const text = mspXml([
        { UID: 1, Duration: 'PT72H0M0S', DurationFormat: format },
        { UID: 2, DurationFormat: 7, PredecessorLink },
      ]);
      const schedule = readMspXml(text);
      expect(schedule.activities.map(({ elapsed }) => elapsed)).toEqual([true, undefined]);
      expect(schedule.relationships).toMatchObject([{ lagHours: 48, elapsedLag: true }]);
      // Whatever unit the file had, elapsed time is written in days, format 8. The s flag lets the
      // pattern run on across lines, from the duration to the lag.
      expect(writeMspXml(schedule)).toMatch(/<DurationFormat>8<.*<LagFormat>8</s);
    },
  );

  test('a task that is marked as a milestone keeps its duration, and its mark', () => {
    const text = mspXml([{ UID: 1, Milestone: 1, Duration: 'PT40H0M0S' }], { StartDate });
    const { schedule } = scheduleProject(readMspXml(text));
    // Forty hours from Monday at 08:00 end on Friday at 17:00. A milestone without a duration
    // would finish where it starts.
    expect(schedule.activities).toMatchObject([{ start: at('2026-03-02 08:00'), finish: at('2026-03-06 17:00') }]);
    expect(writeMspXml(schedule)).toContain('<Milestone>1<');
  });

  test('a lag in percent is a share of the duration of its predecessor', () => {
    // LinkLag is a percentage here and not tenths of minutes, so 50 means half.
    const lagged = (UID: number, LagFormat: number) => ({ PredecessorUID: UID, LinkLag: 50, LagFormat });
    // Each task follows one that comes later in the file, so a lag can be worked out only when the
    // durations of all tasks are known.
    const text = mspXml([
      { UID: 1, PredecessorLink: lagged(2, 19) },
      { UID: 2, Duration: 'PT16H0M0S', PredecessorLink: lagged(3, 52) },
      { UID: 3, Duration: 'PT40H0M0S' },
    ]);
    const { relationships } = readMspXml(text);
    // Half of 16 hours is 8, at work. Format 52 is 20 + 32, elapsed percent of an estimate, and
    // half of 40 hours is 20, day and night.
    expect(relationships.map(({ lagHours, elapsedLag }) => [lagHours, elapsedLag])).toEqual([
      [8, undefined],
      [20, true],
    ]);
  });

  test('a task is split where nobody works on it, if that is why it takes longer', () => {
    // A piece of timephased data. Value is left out if none is given, as spreading undefined adds
    // nothing.
    const day = (date: string, next: string, Value?: string) => ({
      Type: 1,
      Start: `2026-03-${date}T08:00:00`,
      Finish: `2026-03-${next}T08:00:00`,
      ...(Value && { Value }),
    });
    const [work, rest] = ['PT8H0M0S', 'PT0H0M0S'];
    // 5 March is a Thursday. Work stands on the 5th, 10th and 12th, and zeros on the 6th, 9th and
    // 11th. The piece from the 7th to the 9th is the weekend and has no value, so it must not add
    // to the pause around it.
    const TimephasedData = [
      day('05', '06', work),
      day('06', '07', rest),
      day('07', '09'),
      day('09', '10', rest),
      day('10', '11', work),
      day('11', '12', rest),
      day('12', '13', work),
    ];
    const task = { Start: '2026-03-05T08:00:00', Finish: '2026-03-12T17:00:00', Duration: 'PT24H0M0S' };
    // From the 5th to the 12th there are six working days, or 48 hours. The first task needs 24,
    // so the other 24 are pauses. The second has 24 done and 24 left, and the third fills all 48,
    // which leaves no room for a pause.
    const tasks = [
      { UID: 1, ...task },
      { UID: 2, ...task, PercentComplete: 50, Duration: 'PT48H0M0S', RemainingDuration: 'PT24H0M0S' },
      { UID: 3, ...task, Duration: 'PT48H0M0S' },
    ];
    // The ResourceUID names no resource of the file, and still the timephased data counts for the
    // task.
    const Assignment = tasks.map(({ UID }) => ({ UID, TaskUID: UID, ResourceUID: -65535, TimephasedData }));
    const { activities } = readMspXml(mspXml(tasks, { StartDate, Assignments: { Assignment } }));
    // A pause is placed by the hours worked before it. Friday and Monday make the first gap of 16
    // hours; after 8 more hours of work, Wednesday makes the second of 8.
    const pausesAfter = (first: number) => [
      { at: first, gap: 16 },
      { at: first + 8, gap: 8 },
    ];
    // The second list begins at 24 + 8 = 32, as the hours that are done come before the ones laid
    // out here. The third has no splits, although its data has the same zeros.
    expect(activities.map(({ splits }) => splits)).toEqual([pausesAfter(8), pausesAfter(32), undefined]);
  });

  test('puts a task under the nearest summary task where the file skips a level, or has one that is not marked', () => {
    const levels = ['1', '1.1', '1.1.1', '1.2.1.1', '2', '2.1'];
    const tasks = levels.map((OutlineNumber, place) => ({ UID: place + 1, OutlineNumber, Summary: place ? 0 : 1 }));
    expect(readMspXml(mspXml(tasks)).activities.map(({ wbsId }) => wbsId)).toEqual(['w1', 'w1', 'w1', null, null]);
  });

  test('keeps tasks apart that have one unique id, or none', () => {
    // Two share a UID and two have none. Links and assignments refer to activities by id, so a
    // repeated id would mix them up.
    const { activities } = readMspXml(mspXml([{ UID: 1 }, { UID: 1 }, { Name: 'a' }, { Name: 'b' }]));
    expect(new Set(activities.map(({ id }) => id)).size).toBe(4);
  });
});

describe('a link between summary tasks', () => {
  // The second link of the later summary names UID 0, which is no task here. It must be passed
  // over without adding a link.
  const summaries = (Type: number, below: (summary: number) => object[]) =>
    mspXml([
      { UID: 1, OutlineNumber: '1', Summary: 1 },
      ...below(1),
      { UID: 2, OutlineNumber: '2', Summary: 1, PredecessorLink: [{ PredecessorUID: 1, Type }, { PredecessorUID: 0 }] },
      ...below(2),
    ]);
  // Two tasks in a row below summary n, so that it has one first and one last task: for n = 1, T11
  // and then T12.
  const chain = (n: number) => [
    { UID: `${n}1`, ID: `${n}1`, OutlineNumber: `${n}.1` },
    { UID: `${n}2`, ID: `${n}2`, OutlineNumber: `${n}.2`, PredecessorLink: { PredecessorUID: `${n}1` } },
  ];

  // The start of a summary is the start of its first task, and its finish the finish of its last.
  // FS therefore runs from the last, T12, to the first, T21, while SF runs from T11 to T22.
  test.each([
    [1, 'T12 FS T21'],
    [3, 'T11 SS T21'],
    [0, 'T12 FF T22'],
    [2, 'T11 SF T22'],
  ])('of type %i becomes %s', (type, link) => {
    expect(linkTexts(readMspXml(summaries(type, chain)))).toEqual(['T11 FS T12', link, 'T21 FS T22']);
  });

  test('is refused when it stands for millions', () => {
    // No links within a summary, so each task is both a first and a last one, and the link would
    // become 1500 × 1500 = 2,250,000.
    const many = (n: number) =>
      Array.from({ length: 1500 }, (_, i) => ({ UID: `${n}0${i}`, OutlineNumber: `${n}.${i}` }));
    expect(() => readMspXml(summaries(1, many))).toThrow('more than 500,000 links');
  });
});

describe('a calendar with a base calendar', () => {
  const read = (...Calendar: object[]) => readMspXml(mspXml([{ UID: 1 }], { Calendars: { Calendar } })).calendars;
  const on = (day: string) => ({ TimePeriod: { FromDate: `${day}T00:00:00`, ToDate: `${day}T23:59:00` } });
  const off = { DayWorking: 0 };
  const early = { DayWorking: 1, WorkingTimes: { WorkingTime: { FromTime: '06:00:00', ToTime: '12:00:00' } } };
  // Sunday and Monday, DayType 1 and 2, are worked from 6 to 12. The four exceptions give the
  // calendars below something to inherit and something to override.
  const site = {
    UID: 1,
    WeekDays: { WeekDay: [1, 2].map((DayType) => ({ DayType, ...early })) },
    Exceptions: {
      Exception: [
        { ...on('2026-05-01'), ...off },
        { ...on('2026-05-02'), ...early },
        { ...on('2026-05-08'), ...off },
        { ...on('2026-05-09'), ...early },
      ],
    },
  };

  test('inherits the days and exceptions that it does not state, wherever the base stands', () => {
    // Monday off, and two exceptions in the older form, a weekday of DayType 0 with a period. They
    // turn round what the base says of 8 and 9 May.
    const WeekDay = [
      { DayType: 2, ...off },
      { DayType: 0, ...on('2026-05-08'), ...early },
      { DayType: 0, ...on('2026-05-09'), ...off },
    ];
    // Each calendar stands ahead of its base, so bases can't be resolved in the order of the file.
    // The fitter gets the days of the site through the crew, two steps away.
    const [fitter, crew, base] = read(
      { UID: 3, BaseCalendarUID: 2 },
      { UID: 2, BaseCalendarUID: 1, WeekDays: { WeekDay } },
      site,
    );
    // Sunday comes from the site, Monday is its own day off, and the rest is the standard week.
    expect(crew.week).toEqual([[[6, 12]], [], ...standardCalendar().week.slice(2)]);
    // 1 and 2 May are inherited, 8 and 9 May are its own. A day that is overridden has to leave
    // the other list, or it would be both a holiday and a workday.
    expect(days(crew.holidays)).toEqual(['2026-05-01', '2026-05-09']);
    expect(days(crew.workdays!.map(({ date }) => date))).toEqual(['2026-05-02', '2026-05-08']);
    expect(fitter).toEqual({ ...crew, id: '3', name: 'Calendar 3', hoursPerDay: 6 });
    // The site keeps its own Monday and its own holidays, so deriving a calendar must not change
    // its base.
    expect([base.week[1], days(base.holidays)]).toEqual([[[6, 12]], ['2026-05-01', '2026-05-08']]);
  });

  test.each([
    ['is missing', [{ UID: 2, BaseCalendarUID: 9 }]],
    [
      'leads back to it',
      [
        { UID: 2, BaseCalendarUID: 3 },
        { UID: 3, BaseCalendarUID: 2 },
      ],
    ],
    ['is named by one that is a base itself', [{ UID: 2, IsBaseCalendar: 1, BaseCalendarUID: 1 }]],
  ])('has the standard week when the base %s', (_, calendars) => {
    // The site is in the file each time, with early shifts and holidays that would show if they
    // were wrongly inherited. The loop of two calendars also has to end.
    expect(read(...calendars, site)[0]).toMatchObject({ week: standardCalendar().week, holidays: [] });
  });
});

describe('a work week', () => {
  // A day without hours is a day off. DayType counts from 1 for Sunday, so 6 is Friday and 7 is
  // Saturday.
  const day = (DayType: number, ...hours: [from: number, to: number][]) => ({
    DayType,
    DayWorking: hours.length > 0 ? 1 : 0,
    WorkingTimes: { WorkingTime: hours.map(([from, to]) => ({ FromTime: `${from}:00:00`, ToTime: `${to}:00:00` })) },
  });
  const sundayToThursday = [1, 2, 3, 4, 5];
  const WeekDay = [...sundayToThursday.map((type) => day(type, [8, 12], [13, 17])), day(6), day(7)];
  const period = (from: string, to: string) => ({
    TimePeriod: { FromDate: `${from}T00:00:00`, ToDate: `${to}T23:59:00` },
  });
  // Six hours a day from Sunday to Thursday, for 30 days. Friday and Saturday are not stated and
  // stay as they are in the usual week.
  const ramadan = {
    ...period('2026-02-18', '2026-03-19'),
    Name: 'Ramadan',
    WeekDays: { WeekDay: sundayToThursday.map((type) => day(type, [8, 14])) },
  };
  const site = { UID: 1, IsBaseCalendar: 1, WeekDays: { WeekDay }, WorkWeeks: { WorkWeek: ramadan } };
  const read = (...Calendar: object[]) => {
    const rest = { StartDate: '2026-02-22T08:00:00', CalendarUID: 1, Calendars: { Calendar } };
    return readMspXml(mspXml([{ UID: 1, Duration: 'PT80H0M0S', Start: '2026-02-22T08:00:00' }], rest));
  };
  /** The hours of a day, as "8-12 13-17". */
  const hoursOn = (calendar: WorkCalendar, date: string) => {
    // Exceptions are kept by the number of the day since 1970, hence the division. Where a day has
    // none, the usual week applies, and its first entry is Sunday, like that of getUTCDay.
    const spans = exceptionDays(calendar).get(at(date) / dayMs) ?? calendar.week[new Date(at(date)).getUTCDay()];
    return spans.map((span) => span.join('-')).join(' ');
  };

  test('is worked while it lasts, also after an export', () => {
    const schedule = read(site);
    const finish = (project: Schedule) => scheduleProject(project).schedule.activities[0].finish;
    // 80 hours are 13 days of 6 hours and 2 hours more. From Sunday 22 February, the 13th working
    // day is Tuesday 10 March, so the work ends on Wednesday at 10:00. With the usual 8 hours it
    // would end on 5 March.
    expect(finish(schedule)).toBe(at('2026-03-11 10:00'));
    const [{ workdays }] = schedule.calendars;
    // Only days that are worked become workdays: two in the first week, then four full weeks of
    // five, 22 in all.
    expect([workdays!.length, workdays![0].date]).toEqual([22, at('2026-02-18')]);
    const again = readMspXml(writeMspXml(schedule));
    // The second reading has to give equal calendars too, so an export neither loses these days
    // nor adds any.
    expect([finish(again), again.calendars]).toEqual([finish(schedule), schedule.calendars]);
  });

  test('goes after exceptions, and after what a calendar says itself', () => {
    const Exceptions = { Exception: [{ ...period('2026-03-01', '2026-03-02'), DayWorking: 0 }] };
    // Spread from the other work week for its period, with a Friday from 6 to 10 and no work on
    // Thursday.
    const friday = { ...ramadan, WeekDays: { WeekDay: [day(6, [6, 10]), day(5)] } };
    const { calendars } = read(
      { ...site, Exceptions },
      { UID: 2, BaseCalendarUID: 1, WeekDays: { WeekDay: [day(3, [7, 11])] }, WorkWeeks: { WorkWeek: friday } },
    );
    const days = ['2026-03-01', '2026-03-03', '2026-03-04', '2026-03-05', '2026-03-06', '2026-03-26'];
    // 1 March is off by the exception, in both. On Tuesday the 3rd the second calendar's own
    // weekday beats the work week of its base, on the 4th it inherits 8-14, and on the 5th and 6th
    // its own work week decides. On the 26th the period is over.
    expect(calendars.map((calendar) => days.map((date) => hoursOn(calendar, date)))).toEqual([
      ['', '8-14', '8-14', '8-14', '', '8-12 13-17'],
      ['', '7-11', '8-14', '', '6-10', '8-12 13-17'],
    ]);
  });

  test('is the usual one from its first day on when it is meant for ever', () => {
    // The later work week takes Wednesdays off until the end of 2049, which stands for no end.
    // Kept day by day, that would be more than 1,200 days off in each of the 400 calendars that
    // inherit it.
    const WorkWeek = [ramadan, { ...ramadan, ...period('2026-04-01', '2049-12-31'), WeekDays: { WeekDay: [day(4)] } }];
    const crews = Array.from({ length: 400 }, (_, place) => ({ UID: place + 2, BaseCalendarUID: 1 }));
    const crew = read({ ...site, WorkWeeks: { WorkWeek } }, ...crews).calendars.at(-1)!;
    const days = ['2026-02-25', '2026-03-25', '2026-03-31', '2026-04-01', '2060-01-07', '2060-01-08'];
    // Wednesday 25 March is still worked, so the new week must not reach back before 1 April. It
    // does go on past 2049: 7 January 2060 is a Wednesday and is off, and the Thursday after it is
    // worked.
    expect(days.map((date) => hoursOn(crew, date))).toEqual(['8-14', '8-12 13-17', '8-12 13-17', '', '', '8-12 13-17']);
  });
});

describe('a recurring exception', () => {
  const holidays = (from: string, to: string, recurrence: object) => {
    const TimePeriod = { FromDate: `${from}T00:00:00`, ToDate: `${to}T23:59:00` };
    const Calendar = { UID: 1, Exceptions: { Exception: { TimePeriod, ...recurrence } } };
    return days(readMspXml(mspXml([{ UID: 1 }], { Calendars: { Calendar } })).calendars[0].holidays);
  };

  // Months and positions count from 0, so Month 10 with position 3 is the fourth Thursday of
  // November, and position 4 is the last. Type 8 counts working days: from Thursday 1 January, the
  // third is Tuesday the 6th. Month items 1 and 2 are a weekday and a day of the weekend, so the
  // last weekday of January is the 30th. DaysOfWeek adds up bits, 2 for Monday and 32 for Friday,
  // and a period of 2 leaves out 5 and 9 January. A yearly type without a month falls on each day
  // of its period.
  test.each([
    [{ Type: 1, Period: 3 }, '2026-01-01 2026-01-04 2026-01-07'],
    [{ Type: 7, Period: 3 }, '2026-01-01 2026-01-04 2026-01-07'],
    [{ Type: 8, Period: 3 }, '2026-01-01 2026-01-06 2026-01-09 2026-01-14'],
    [{ Type: 2, Month: 0, MonthDay: 1 }, '2026-01-01 2027-01-01 2028-01-01'],
    [{ Type: 3, Month: 10, MonthPosition: 3, MonthItem: 7 }, '2026-11-26 2027-11-25'],
    [{ Type: 4, Period: 5, MonthDay: 15 }, '2026-10-15 2027-03-15 2027-08-15'],
    [{ Type: 5, Period: 1, MonthPosition: 4, MonthItem: 1 }, '2026-01-30 2026-02-27 2026-03-31'],
    [{ Type: 5, Period: 2, MonthPosition: 0, MonthItem: 2 }, '2026-01-03 2026-03-01'],
    [{ Type: 6, Period: 2, DaysOfWeek: 2 + 32 }, '2026-01-02 2026-01-12 2026-01-16'],
    [{ Type: 2 }, '2026-01-01 2026-01-02'],
  ])('%j falls on %s', (recurrence, expected) => {
    // The first and the last expected date also limit the period, so both ends have to count as
    // part of it.
    expect(holidays(expected.slice(0, 10), expected.slice(-10), recurrence).join(' ')).toBe(expected);
  });

  test('"for ever" ends with the years that can be planned', () => {
    // It falls on one day a year, so the length is the number of years that can be planned.
    // Without that limit there would be 9,900.
    expect(holidays('0100-01-01', '9999-12-31', { Type: 2, Month: 0, MonthDay: 1 })).toHaveLength(166);
  });
});

test('durations', () => {
  // A day in such a text has 24 hours, whatever a calendar says, so P2DT4H is 52. Months have no
  // fixed length and give null, as does an empty text.
  expect(['PT40H0M0S', 'P2DT4H', '-PT1.5H', 'P1M', ''].map(parseMspDuration)).toEqual([40, 52, -1.5, null, null]);
  // Rounded to the minute: 7.999 hours are 479.94 minutes, which become 480. Less than nothing is
  // written as zero.
  expect([7.999, -2, 0.25].map(formatMspDuration)).toEqual(['PT8H0M0S', 'PT0H0M0S', 'PT0H15M0S']);
});

describe('writing', () => {
  /** Without what a file has of its own: the numbers of its links and assignments. */
  const content = ({ projectId, relationships, assignments, ...rest }: Schedule) => ({
    ...rest,
    relationships: relationships.map(({ id, ...link }) => link),
    assignments: assignments.map(({ id, ...assignment }) => assignment),
  });

  test('gives back what was read, and what was edited', () => {
    // A schedule of its own, as the test changes it in place.
    const schedule = readMspXml(exampleMspXml);
    expect(content(readMspXml(writeMspXml(schedule)))).toEqual(content(schedule));

    Object.assign(schedule, { scheduleFrom: 'finish', mustFinishBy: at('2026-05-01'), newTaskMode: 'manual' });
    // The quotes, brackets and ampersand have to be escaped on the way out and come back as they
    // were.
    Object.assign(schedule.activities[2], {
      name: `"A" <&> 'B'`,
      deadline: at('2026-04-01'),
      inactive: true,
      estimated: true,
    });
    Object.assign(schedule.wbs[0], { name: 'Works' });
    // Minus 1.5 hours are -900 tenths of minutes, so the sign has to get through.
    Object.assign(schedule.relationships[1], { type: 'SF', lagHours: -1.5 });
    Object.assign(schedule.resources[1], { pricePerUnit: 99.5, costPerUse: 20, group: 'Bought' });
    Object.assign(schedule.assignments[0], { remainingQty: 2.25 });
    // Later than the holidays that are there, so the list stays in order and compares equal after
    // reading.
    schedule.calendars[0].holidays.push(at('2027-01-04'));
    expect(content(readMspXml(writeMspXml(schedule)))).toEqual(content(schedule));
  });

  test('loses nothing between the steps of a long file', () => {
    const schedule = readMspXml(exampleMspXml);
    const [model] = schedule.activities;
    // 1500 copies, each with its own mspUid. Copies that shared one would be given new numbers by
    // the writer, and their ids would differ after reading.
    for (let uid = 100; uid < 1600; uid++) schedule.activities.push({ ...model, id: `${uid}`, mspUid: uid });
    // Sorted, as what counts is that none is missing or doubled, not where it stands.
    const ids = ({ activities }: Schedule) => activities.map(({ id }) => id).sort();
    expect(ids(readMspXml(writeMspXml(schedule)))).toEqual(ids(schedule));
  });

  test('loses no letter whose bytes lie on both sides of a step', () => {
    // Each letter takes three bytes in UTF-8, so a name is 1.2 million bytes long and a step is
    // likely to end within a letter. Decoding each step by itself would put replacement characters
    // there.
    const name = '建'.repeat(400_000);
    // A byte order mark and a line break come first, and both have to be skipped ahead of the XML
    // declaration.
    const bytes = new TextEncoder().encode(`\ufeff\n${writeMspXml(exampleProject({ A: { name }, B: { name } }))}`);
    // Compared to true or false, so a failure does not print names of 400,000 letters.
    expect(resultOf(readMspXmlInSteps(bytes)).activities.map((one) => one.name === name)).toEqual([true, true]);
  });

  test('keeps the order of elements that Microsoft Project insists on', () => {
    const text = writeMspXml(readMspXml(exampleMspXml));
    expect(text).toMatch(/<Baseline>\s+<Number>0.*\s+<Start>.*\s+<Finish>.*\s+<Work>.*\s+<Cost>.*\s+<\/Baseline>/);
    // The last piece after a Task tag still holds the rest of the file, so it is cut at the end of
    // the task.
    const [lastTask] = text.split('<Task>').at(-1)!.split('</Task>');
    // Four spaces of indentation pick the direct children of the task; what lies deeper, such as
    // the parts of a link, is passed over.
    expect(Array.from(lastTask.matchAll(/^ {4}<(\w+)>/gm), ([, tag]) => tag).join(' ')).toBe(
      'UID ID Name Active Manual Type IsNull WBS OutlineNumber OutlineLevel Priority Start Finish Duration ' +
        'ManualStart ManualFinish ManualDuration DurationFormat EffortDriven Estimated Milestone Summary Critical ' +
        'EarlyStart EarlyFinish PercentComplete ActualDuration RemainingDuration ConstraintType CalendarUID ' +
        'ConstraintDate HideBar PredecessorLink',
    );
  });

  test('gives costs in hundredths, rates as they are, and the rate of a material per unit', () => {
    const text = writeMspXml(readMspXml(exampleMspXml));
    const values = (tag: string) =>
      Array.from(text.matchAll(new RegExp(`<${tag}>(.*)<`, 'g')), ([, value]) => value).join(' ');
    // The costs are those of baseline 0, baseline 3 and the assignment, in this order. Baseline 3
    // comes back as 4000 and not 5000, as its fixed cost was taken off on reading.
    expect(['Cost', 'ActualCost', 'RemainingCost', 'CostPerUse'].map(values)).toEqual([
      '96050 4000 120000',
      '90000',
      '30000',
      '0 123',
    ]);
    // The crew has rate format 2, and the material has 8.
    expect(['StandardRate', 'StandardRateFormat'].map(values)).toEqual(['60 0', '2 8']);
  });

  test('gives a material by its quantity, which is no share of the working time', () => {
    const work = { activityId: 'id-A', actualQty: 0, remainingQty: 0, budgetCost: 0, actualCost: 0, remainingCost: 0 };
    const resource = { code: 'R', name: 'R', unit: 'h', pricePerUnit: 0 };
    const project = exampleProject({ A: { hours: 40 } }, [], {
      resources: [
        { ...resource, id: '1', type: 'material' },
        { ...resource, id: '2', type: 'labor' },
      ],
      assignments: ['1', '2'].map((resourceId) => ({ ...work, id: resourceId, resourceId, budgetQty: 60.33 })),
    });
    // An earlier build took the quantity for a share too.
    project.assignments[0].units = 0.6;
    const text = writeMspXml(project);
    // For the material, Units is the quantity itself. For labour it is a share of the working
    // time, 60.33 / 40 = 1.508, rounded to 1.51.
    expect(text.match(/<Units>.*?</g)).toEqual(['<Units>60.33<', '<Units>1.51<']);
    expect(text.match(/<FixedMaterial>/g)).toHaveLength(1);
    const [material, labour] = readMspXml(text).assignments;
    // The quantity is written as hours to the second, 60.33 being 60 hours, 19 minutes and 48
    // seconds. Rounded to minutes, as durations are, it would come back as 60.3333. Adding the
    // parts up again can leave a tiny error, so it is not compared exactly.
    expect(material.budgetQty).toBeCloseTo(60.33, 9);
    expect([material.units, labour.units]).toEqual([undefined, 1.51]);
  });

  test.each([
    [{ currencyCode: 'AED' }, 'AED'],
    [{ currencyCode: 'Dollar' }, 'USD'],
    [{}, 'USD'],
  ])('names the currency of %j as %s, in its place', (currency, written) => {
    const text = writeMspXml(
      exampleProject({}, [], { ...currency, mustFinishBy: at('2026-05-01'), calendars: [standardCalendar()] }),
    );
    // Pins the currency between its two neighbours, as the order of elements matters. A text that
    // is no currency code and a missing one both give USD.
    expect(text).toContain(`</FinishDate>\n<CurrencyCode>${written}</CurrencyCode>\n<CalendarUID>`);
  });

  test('counts days as the file does, whatever the hours of its calendars add up to', () => {
    const Calendar = [{ UID: 1 }, { UID: 2, BaseCalendarUID: 1 }];
    const schedule = readMspXml(mspXml([{ UID: 1 }], { MinutesPerDay: 450, Calendars: { Calendar } }));
    // 450 minutes are 7.5 hours, and they hold for both calendars although a standard day adds up
    // to 8.
    expect(schedule.calendars.map(({ hoursPerDay }) => hoursPerDay)).toEqual([7.5, 7.5]);
    expect(writeMspXml(schedule)).toContain('<MinutesPerDay>450<');
  });

  test('a plan that was begun here ends on the same days when it is read again, with leave and lags', () => {
    const leave = [0, 1, 2, 3, 4].map((day) => at('2026-03-09') + day * dayMs);
    // The painter is on leave from 9 to 13 March, so 80 hours fill the weeks before and after it
    // and end on the 20th at 17:00. The lag of 24 hours runs on the round-the-clock calendar of
    // Dry and takes one day, and drying takes another, which makes the 22nd.
    const plan = exampleProject({ Paint: { hours: 80 }, Dry: { hours: 24, calendarId: '24x7' } }, ['Paint FS+24 Dry'], {
      dataDate: at('2026-03-02 08:00'),
      noStatusDate: true,
      calendars: [standardCalendar(), twentyFourHourCalendar(), { ...standardCalendar('painter'), holidays: leave }],
      resources: [exampleResource('painter', { name: 'Painter', calendarId: 'painter' })],
      assignments: [exampleAssignment('Paint', 'painter', { remainingQty: 80 })],
    });
    const begun = scheduleProject(plan).schedule;
    const readAgain = scheduleProject(readMspXml(writeMspXml(begun))).schedule;
    const expected = [at('2026-03-20 17:00'), at('2026-03-22 17:00')];
    // The plan is checked before the export too, so that two equally wrong results don't pass as a
    // match.
    for (const { activities } of [begun, readAgain]) expect(activities.map(({ finish }) => finish)).toEqual(expected);
  });

  // The common ground of the cases below: 8 of 40 hours are done on Monday 2 March, and 32 are
  // left.
  const begun = {
    status: 'in-progress',
    start: at('2026-03-02 08:00'),
    actualStart: at('2026-03-02 08:00'),
    percentComplete: 20,
    remainingDurationHours: 32,
  } as const;
  const pause = { splits: [{ at: 24, gap: 8 }] };
  const planned = { status: 'not-started', actualStart: null, percentComplete: 0 } as const;
  const hoursLeft = (hours: number, day: string) => ({
    remainingDurationHours: hours,
    finish: at(`2026-03-${day} 17:00`),
  });
  // The last text of a case lists duration, done and left in hours, then Stop and Resume if they
  // are written. Late work from 2 to 12 March spans nine working days, or 72 hours; 32 are left,
  // so 40 count as done. With a pause of 8 hours, ending a day later gives the same 72. A
  // suspension is written as a gap instead: 16 hours before it and 32 after it make 48. Work put
  // off to a status date likewise stops after 8 hours and resumes on the 9th.
  test.each<[string, Partial<Activity>, Partial<Schedule>, string]>([
    ['late work of P6', { finish: at('2026-03-12 17:00') }, {}, '72 40 32'],
    ['split work of P6', { finish: at('2026-03-13 17:00'), ...pause }, {}, '72 40 32'],
    [
      'suspended work of P6',
      { finish: at('2026-03-16 17:00'), suspendDate: at('2026-03-03 17:00'), resumeDate: at('2026-03-11 08:00') },
      {},
      '48 16 32 2026-03-03T17:00:00 2026-03-11T08:00:00',
    ],
    [
      'work of P6 that was done sooner',
      {
        status: 'complete',
        percentComplete: 100,
        actualFinish: at('2026-03-04 17:00'),
        finish: at('2026-03-04 17:00'),
      },
      {},
      '24 24 0',
    ],
    ['work of P6 that takes longer, before it begins', { ...planned, ...hoursLeft(56, '10') }, {}, '56 0 56'],
    ['work of P6 that takes less, before it begins', { ...planned, ...hoursLeft(24, '04') }, {}, '24 0 24'],
    [
      'an effort that goes along with others',
      { type: 'loe', status: 'not-started', actualStart: null, finish: at('2026-03-13 17:00') },
      {},
      '80 0 80',
    ],
    [
      'a task that was put off to the status date',
      { finish: at('2026-03-12 17:00') },
      { noStatusDate: false },
      '40 8 32 2026-03-02T17:00:00 2026-03-09T08:00:00',
    ],
    [
      'a task that is ahead of the status date',
      { finish: at('2026-03-04 17:00'), remainingDurationHours: 8 },
      { noStatusDate: false, dataDate: at('2026-03-04 08:00') },
      '24 16 8',
    ],
    ['a task without a status date', { finish: at('2026-03-06 17:00') }, { noStatusDate: true }, '40 8 32'],
  ])('the finish of %s follows from its duration and interruptions', (_, activity, project, told) => {
    const schedule = exampleProject({ A: { ...begun, ...activity } }, [], project);
    const text = writeMspXml(schedule);
    // Whole hours are cut down to their number and other texts are kept, so only one of the two
    // groups is filled and joining them gives it. A missing element gives an empty text.
    const values = ['Duration', 'ActualDuration', 'RemainingDuration', 'Stop', 'Resume'].map(
      (tag) => new RegExp(`<${tag}>(?:PT(\\d+)H0M0S|(.*))</`).exec(text)?.slice(1).join('') ?? '',
    );
    expect(values.join(' ').trim()).toBe(told);
    const back = readMspXml(text);
    // Checked as read and once more after scheduling, since a finish that is merely copied would
    // move as soon as the plan is calculated.
    for (const { activities } of [back, scheduleProject(back).schedule]) {
      // The percentage has to stay at 20 even where 40 of 72 hours are written as done.
      expect(activities).toMatchObject([
        { finish: activity.finish, percentComplete: schedule.activities[0].percentComplete },
      ]);
    }
  });

  test.each([
    ['nobody', {}, []],
    ['somebody', {}, [{ remainingQty: 20 }]],
    ['somebody who has done his part, and another', {}, [{ actualQty: 8 }, { remainingQty: 0.5 }]],
    ['somebody who has done his part', begun, [{ actualQty: 8 }]],
  ])('the pauses of a task come back on which %s works', (_, progress, work) => {
    const splits = [
      { at: 16, gap: 24 },
      { at: 28, gap: 4 },
    ];
    // One resource and one assignment for each entry of the case, matched by their place in the
    // list.
    const resources = work.map((_one, place) => exampleResource(`${place}`, { name: `${place}` }));
    const assignments = work.map((amounts, place) => exampleAssignment('A', `${place}`, amounts));
    const project = exampleProject({ A: { ...progress, splits } }, [], { noStatusDate: true, resources, assignments });
    const { schedule } = scheduleProject(project);
    const back = readMspXml(writeMspXml(schedule));
    // The pauses have to return at the same hours of work, whether the amounts lie in the past,
    // lie ahead or are missing.
    expect(back.activities).toMatchObject([{ splits, finish: schedule.activities[0].finish }]);
    // Where nobody works on the task, no assignment may appear, whatever carried the pauses in the
    // file.
    expect(back.assignments).toHaveLength(work.length);
  });

  test('gives nobody back the work that he has left', () => {
    const left = { budgetQty: 40, actualQty: 30, takenOff: true } as const;
    const project = exampleProject({ A: { status: 'in-progress' } }, [], {
      resources: [exampleResource('roofer', { name: 'Roofer' })],
      assignments: [exampleAssignment('A', 'roofer', left)],
    });
    // The budget shrinks from 40 to the 30 hours that were done. Kept at 40, it would come back
    // with 10 hours for him to do.
    const back = { budgetQty: 30, actualQty: 30, remainingQty: 0 };
    expect(readMspXml(writeMspXml(project)).assignments).toMatchObject([back]);
  });

  test('keeps the days of a night shift, which is cut at midnight', () => {
    const nights = exampleCalendar(nightShifts);
    const project = exampleProject({ A: {} }, [], { calendars: [nights] });
    // The two halves of a shift lie on different weekdays, and both have to come back under the
    // day on which they stood.
    expect(readMspXml(writeMspXml(project)).calendars[0]).toMatchObject({ week: nights.week, hoursPerDay: 8 });
  });

  test('numbers new tasks around those that have a unique id', () => {
    const project = exampleProject({ A: {}, B: { mspUid: 3 }, C: { mspUid: 3 }, D: { mspUid: 5 }, E: {} });
    // The first to have a number keeps it: B has 3 and D has 5. A, C and E get the lowest free
    // ones in order, so C, whose 3 is taken, becomes 2.
    expect(readMspXml(writeMspXml(project)).activities.map(({ mspUid }) => mspUid)).toEqual([1, 3, 2, 5, 4]);
  });

  test('drops what would make the file unreadable, and completes nothing by rounding', () => {
    const project = exampleProject({
      A: { name: 'a\v\0b\ud800\uffff 🏗', status: 'in-progress', percentComplete: 99.6 },
    });
    // The control characters, the lone half of a surrogate pair and U+FFFF are dropped, while the
    // emoji, a whole pair, stays. 99.6 is cut to 99, as 100 would make the activity complete.
    expect(readMspXml(writeMspXml(project)).activities).toMatchObject([
      { name: 'ab 🏗', status: 'in-progress', percentComplete: 99 },
    ]);
  });

  test('tells what was measured last, whatever had been measured beside another percentage', () => {
    // With a physical percentage as the measure, the 60 is the current value and the 30 beside it
    // an older one, which must not be written.
    const measured = { pctType: 'physical', status: 'in-progress', percentComplete: 60, physicalPercent: 30 } as const;
    expect(readMspXml(writeMspXml(exampleProject({ A: measured }))).activities[0].physicalPercent).toBe(60);
  });

  test('joins holidays that follow each other', () => {
    // Out of order, and with 2 January twice, once at noon. They have to be sorted and reduced to
    // days first, or the 1st and the 2nd would not join.
    const holidays = ['2027-01-04', '2027-01-02 12:00', '2027-01-01', '2027-01-02'].map(at);
    const text = writeMspXml(exampleProject({}, [], { calendars: [{ ...standardCalendar(), holidays }] }));
    const period = (FromDate: string, ToDate: string) => elements({ TimePeriod: { FromDate, ToDate } });
    // White space is removed because elements writes none and the exported text is indented.
    expect(text.replace(/\s/g, '').match(/<TimePeriod>.*?<\/TimePeriod>/g)).toEqual([
      period('2027-01-01T00:00:00', '2027-01-02T23:59:00'),
      period('2027-01-04T00:00:00', '2027-01-04T23:59:00'),
    ]);
  });
});

test('of projects that are open together, each hands on what was agreed for it, and no planned dates', () => {
  const dates = { baselineStart: at('2026-03-02 08:00'), baselineFinish: at('2026-03-06 17:00') };
  const baselineInfo = { name: 'Contract', dataDate: null, assignedAt: '', matched: 1, missing: 0 };
  // Both projects have the same baseline dates, but only the first has a baseline that was
  // assigned.
  const projects = [{ baselineInfo }, {}].map((own) =>
    exampleProject({ A: dates }, [], { sourceFormat: 'xer', ...own }),
  );
  const merged = mergeProjects(projects.map((schedule) => ({ schedule, copies: [] })));
  const { activities } = readMspXml(writeMspXml(merged));
  // The second gives null: without an assigned baseline its dates are merely planned, and after
  // merging it must not borrow the baseline of its neighbour.
  expect(activities.map(({ baselineStart }) => baselineStart)).toEqual([dates.baselineStart, null]);
});
