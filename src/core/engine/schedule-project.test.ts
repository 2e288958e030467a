/*
 * Pins down what a scheduling run yields for small projects: dates, float, driving links, critical
 * path and warnings, from plain links through progress, constraints and milestones to levels of
 * effort. A helper overlays options on a schedule, runs it, and hands back lookups by activity
 * code, so expectations read as short strings. Unless a test says otherwise an activity takes 40
 * hours and work begins on Monday 9 March 2026 at 08:00, so one activity fills a week up to Friday
 * 17:00. Several tests feed a result back in, because a run on its own output must give that same
 * object.
 */
import { describe, expect, test } from 'vitest';
import { dayMs } from '../../basics/time';
import { standardCalendar, twentyFourHourCalendar } from '../calendar/calendar';
import { withOwn } from '../merged-projects/member-sources';
import { mergeProjects } from '../merged-projects/merge';
import type { Activity } from '../schedule/activity';
import { at, exampleProject } from '../schedule/example-project.fixture';
import type { ScheduleOptions } from '../schedule/options';
import type { Schedule } from '../schedule/schedule';
import { scheduleProject } from './schedule-project';

/**
 * Spread into activities that are under way. The const assertion keeps the status a literal type,
 * which the activity type needs.
 */
const since9March = { status: 'in-progress', actualStart: at('2026-03-09 08:00') } as const;

/** "9 Mar 08:00 – 13 Mar 17:00" and the total float, after a run. */
function run(schedule: Schedule, scheduleOptions: Partial<ScheduleOptions> = {}) {
  // The options passed here win over those of the schedule, and the schedule itself is copied
  // rather than changed, so one project can be run several times under different options.
  const result = scheduleProject({ ...schedule, scheduleOptions: { ...schedule.scheduleOptions, ...scheduleOptions } });
  // The assertion hides a missing activity from the compiler. A mistyped code therefore shows up
  // as an error on reading a property of undefined, not as a failed expectation.
  const activity = (code: string) => result.schedule.activities.find((a) => a.code === code)!;
  const link = (id: string) => result.schedule.relationships.find((r) => r.id === id)!;
  // Cuts the month, day and time out of the ISO text in UTC, such as "03-09 08:00", so results do
  // not depend on the time zone of the machine.
  const text = (time: number | null) =>
    time === null ? '–' : new Date(time).toISOString().slice(5, 16).replace('T', ' ');
  const dates = (code: string) => `${text(activity(code).start)} to ${text(activity(code).finish)}`;
  const float = (code: string) => activity(code).totalFloatHours;
  // The lookups close over this one result and need no receiver, so tests can destructure them or
  // pass them straight to map.
  return { ...result, activity, link, dates, float };
}

describe('links', () => {
  test('finish to start, driving and critical', () => {
    // A fills Monday to Friday. Its finish of Friday 17:00 and B's start on Monday 08:00 are the
    // same point in working time, hence no free float and a driving link.
    const { dates, activity, link, criticalPath, projectFinish } = run(exampleProject({ A: {}, B: {} }, ['A FS B']));
    expect(dates('A')).toBe('03-09 08:00 to 03-13 17:00');
    expect(dates('B')).toBe('03-16 08:00 to 03-20 17:00');
    expect(activity('A')).toMatchObject({ totalFloatHours: 0, freeFloatHours: 0, critical: true, longestPath: true });
    expect(link('A FS B')).toMatchObject({ driving: true, freeFloatHours: 0 });
    expect(criticalPath).toEqual(['id-A', 'id-B']);
    expect(projectFinish).toBe(at('2026-03-20 17:00'));
  });

  // A runs from 9 to 13 March and B takes two days. With SS+16, B starts two working days after A,
  // ends on the 12th, and has the Friday as its 8 hours of float. With SF+24, B must end 24
  // working hours after A starts, on the 11th at 17:00, so it starts on the 10th. With FF+8, the
  // lag runs over the weekend to Monday 17:00, which puts B's start back to Friday the 13th.
  test.each([
    ['A SS B', '03-09 08:00 to 03-10 17:00', 24],
    ['A SS+16 B', '03-11 08:00 to 03-12 17:00', 8],
    ['A FF B', '03-12 08:00 to 03-13 17:00', 0],
    ['A FF+8 B', '03-13 08:00 to 03-16 17:00', 0],
    ['A FF-8 B', '03-11 08:00 to 03-12 17:00', 8],
    ['A SF+24 B', '03-10 08:00 to 03-11 17:00', 16],
    ['A FS-8 B', '03-13 08:00 to 03-16 17:00', 0],
  ])('%s', (link, expected, float) => {
    const result = run(exampleProject({ A: {}, B: { hours: 16 } }, [link]));
    expect(result.dates('B')).toBe(expected);
    expect(result.float('B')).toBe(float);
  });

  test('durations and lags count in whole minutes', () => {
    // This is a hair over 1600 minutes. Two durations and the lag between them then make 4800
    // minutes, exactly 80 hours or two working weeks; unrounded, the remainder would push the
    // finish past Friday 17:00.
    const third = { hours: 26.666667 };
    const project = exampleProject({ A: third, B: third }, ['A FS B']);
    project.relationships[0].lagHours = 26.666667;
    expect(run(project).activity('B').finish).toBe(at('2026-03-20 17:00'));
  });

  test('lags count on the calendar that the options name', () => {
    const project = exampleProject({ A: {}, B: {} }, ['A FS+8 B']);
    // Eight working hours after Friday 17:00 use up the Monday, so B starts on Tuesday. Around the
    // clock the lag is over on Saturday at 01:00, and B starts on Monday morning.
    expect(run(project).dates('B')).toMatch(/^03-17 08:00/);
    expect(run(project, { lagCalendar: '24h' }).dates('B')).toMatch(/^03-16 08:00/);
  });

  test.each<[string, Partial<Activity>]>([
    ['to do', {}],
    ['done', { status: 'complete', actualStart: at('2026-03-09 08:00'), actualFinish: at('2026-03-13 17:00') }],
  ])('a lead reaches no further back than the project, or than a predecessor before it; one is %s', (_, state) => {
    // Starts a week before the project does, so the two leads have different lower bounds: the
    // project's start for B, and the start of this predecessor for C.
    const early = { constraint: { type: 'start-on', date: at('2026-03-02 08:00') } } as const;
    const starts = (lead: number) => {
      const links = [`A FS-${lead} B`, `Early FS-${lead} C`];
      const project = exampleProject({ A: state, B: {}, Early: early, C: {} }, links, { noStatusDate: true });
      return ['B', 'C'].map((code) => run(project).dates(code).slice(0, 11));
    };
    // Sixteen hours back from Friday 17:00 is Thursday 08:00, within both bounds. The larger leads
    // below reach decades back and are cut off at 9 and 2 March.
    expect(starts(16)).toEqual(['03-12 08:00', '03-05 08:00']);
    expect(starts(80_000)).toEqual(['03-09 08:00', '03-02 08:00']);
    expect(starts(180_000), 'beyond all calendars').toEqual(['03-09 08:00', '03-02 08:00']);
  });

  test('to inactive or missing activities are ignored and lose their marks', () => {
    const project = exampleProject({ A: { inactive: true, start: 5 }, B: {} }, ['A FS B', 'X FS B']);
    // Marks as an earlier run could have left them. They must be cleared, since a link from an
    // inactive activity drives nothing.
    project.relationships[0] = { ...project.relationships[0], driving: true, freeFloatHours: 0 };
    const { dates, activity, link } = run(project);
    expect(dates('B')).toMatch(/^03-09/);
    // Compares identity: an inactive activity is passed through as the same object, and even its
    // odd start of 5 stays as it is.
    expect(activity('A')).toBe(project.activities[0]);
    expect(link('A FS B')).toMatchObject({ driving: false, freeFloatHours: null });
    expect(link('X FS B')).toBe(project.relationships[1]);
  });
});

describe('progress', () => {
  // A week after the usual start, so the work recorded from 9 March lies in the past and open work
  // goes on from here.
  const dataDate = at('2026-03-16 08:00');
  const half = { ...since9March, remainingDurationHours: 16 };
  const done: Partial<Activity> = { ...since9March, status: 'complete', actualFinish: at('2026-03-11 17:00') };

  test('complete activities keep their actual dates and have no float', () => {
    const { dates, activity } = run(exampleProject({ A: done, B: {} }, ['A FS B'], { dataDate }));
    expect(dates('A')).toBe('03-09 08:00 to 03-11 17:00');
    expect(activity('A')).toMatchObject({ lateStart: null, lateFinish: null, totalFloatHours: null, critical: false });
    // A ended on the 11th, but B cannot start in the past: the data date holds it, not the link.
    expect(dates('B')).toMatch(/^03-16 08:00/);
    const { projectFinish } = run(exampleProject({ A: done }, [], { dataDate }));
    // With nothing left to do, the project ends when its work ended and not at the data date.
    expect(projectFinish, 'of a project that is done').toBe(done.actualFinish);
  });

  test('work done out of sequence hands the dates of its predecessors on and back, under retained logic only', () => {
    const links = ['A FS B', 'B FS C'];
    // A is still open although its successor B is done. Long runs to 3 April and sets the project
    // finish, which gives the others room for float.
    const project = exampleProject({ A: {}, B: done, C: {}, Long: { hours: 120 } }, links, { dataDate });
    const retained = run(project);
    // B keeps its actual dates, yet passes on A's finish of 20 March, so C waits until the 23rd.
    expect(['B', 'C'].map(retained.dates)).toEqual(['03-09 08:00 to 03-11 17:00', '03-23 08:00 to 03-27 17:00']);
    // The way back works too: C may slip by a week to 3 April, and through B that same week
    // reaches A.
    expect(['A', 'C'].map(retained.float)).toEqual([40, 40]);
    for (const outOfSequence of ['progress-override', 'actual-dates'] as const) {
      const { dates, float } = run(project, { outOfSequence });
      // Both other modes cut the chain at B. C starts at the data date, and A has the two weeks
      // from 20 March to 3 April.
      expect([dates('C'), float('A')]).toEqual(['03-16 08:00 to 03-20 17:00', 80]);
    }
  });

  test('what starts with work that is done does not wait for that with which it was to end, though this is due before', () => {
    const project = exampleProject({ A: {}, B: done, C: { hours: 120 } }, ['A FF B', 'B SS C'], { dataDate });
    const { dates, float, activity } = run(project);
    // C does not wait for A, but its late start of 16 March 08:00 still reaches A through B. A
    // ends on the 20th, five working days after that, hence -40.
    expect([dates('C'), float('A')]).toEqual(['03-16 08:00 to 04-03 17:00', -40]);
    expect(activity('A').longestPath).toBe(false);
  });

  test('the longest path and the float paths lead through such work without marking it', () => {
    const project = exampleProject({ A: {}, B: done, C: {} }, ['A FS B', 'B FS C'], { dataDate });
    const options = { criticalBy: 'longest-path', floatPaths: { endActivityId: 'id-C' } } as const;
    const { criticalPath, activity, link } = run(project, options);
    expect(criticalPath).toEqual(['id-A', 'id-C']);
    // B carries the chain from A to C without a number of its own, as complete work gets no float
    // path.
    expect(['A', 'B', 'C'].map((code) => activity(code).floatPath ?? null)).toEqual([1, null, 1]);
    // Accepts false as well as an unset mark; what matters is that neither link claims to drive.
    expect([link('A FS B').driving, link('B FS C').driving]).not.toContain(true);
  });

  // B ended 16 working hours before the data date and began 40 before it. Open A pushes its point by a week.
  test.each([
    ['B FS+8 C', '03-23 08:00'],
    ['B FS+24 C', '03-24 08:00'],
    ['B FS-16 C', '03-23 08:00'],
    ['B SS+56 C', '03-25 08:00'],
    ['B FF+64 C', '03-24 08:00'],
  ])('of %s, what has elapsed since the actual date no longer counts', (link, start) => {
    // A ends on Friday 20 March, and only the rest of the lag counts from there. Of FS+24, 16
    // hours have passed since B's finish, so 8 remain and C starts on the 24th. Of SS+56, 40 have
    // passed since B's start, which leaves 16 and the 25th. Of FF+64, 48 remain for C's finish,
    // the 30th, so C starts on the 24th. A lead is not applied again: FS-16 gives the 23rd.
    const { dates, float } = run(exampleProject({ A: {}, B: done, C: {} }, ['A FS B', link], { dataDate }));
    expect([dates('C').slice(0, 11), float('A')]).toEqual([start, 0]);
  });

  test.each([
    ['actual-start', '03-17 08:00', -16],
    ['early-start', '03-19 08:00', 0],
  ] as const)('the rest of a lag from a start that has happened counts by "%s"', (ssLagFrom, start, float) => {
    // P takes up 16 and 17 March, so A goes on from the 18th. By the actual start, 48 hours from 9
    // March are over at the end of the 16th, and B starts on the 17th, before A goes on, which
    // makes A 16 hours late. By the early start, the 8 hours left at the data date count from the
    // 18th, and B starts on the 19th.
    const project = exampleProject({ P: { hours: 16 }, A: half, B: {} }, ['P FS A', 'A SS+48 B'], { dataDate });
    const result = run(project, { ssLagFrom });
    expect([result.dates('B').slice(0, 11), result.float('A')]).toEqual([start, float]);
  });

  test('nothing goes on before its own actual start', () => {
    // The actual start lies two days after the data date, and the later of the two is where the
    // remaining 16 hours begin.
    const { dates } = run(exampleProject({ A: { ...half, actualStart: at('2026-03-18 08:00') } }, [], { dataDate }));
    expect(dates('A')).toBe('03-18 08:00 to 03-19 17:00');
  });

  test.each([
    ['mspdi', 'retained-logic', '03-12 08:00'],
    ['xer', 'actual-dates', '03-12 08:00'],
    ['xer', 'retained-logic', '03-09 08:00'],
  ] as const)('an actual finish after the data date, from %s under %s', (sourceFormat, outOfSequence, start) => {
    // Without a data date of its own the project goes on from 9 March, before A's recorded finish
    // on the 11th. Either B respects that finish and starts on the 12th, or it starts with the
    // project, depending on format and mode.
    const { dates } = run(exampleProject({ A: done, B: {} }, ['A FS B'], { sourceFormat }), { outOfSequence });
    expect(dates('B').slice(0, 11)).toBe(start);
  });

  test('what remains goes on at the data date', () => {
    expect(run(exampleProject({ A: half }, [], { dataDate })).dates('A')).toBe('03-09 08:00 to 03-17 17:00');
  });

  test.each([
    ['retained-logic', '03-09 08:00 to 03-24 17:00', 0, true],
    // A was to be done when B began, ten working days before its own finish.
    ['actual-dates', '03-09 08:00 to 03-24 17:00', -80, true],
    ['progress-override', '03-09 08:00 to 03-17 17:00', 0, false],
  ] as const)('out-of-sequence work under %s', (outOfSequence, dates, float, isDriving) => {
    // A runs from 16 to 20 March while B, its successor, has already begun. B either waits and
    // does its last 16 hours on the 23rd and 24th, or goes on at once and ends on the 17th.
    const project = exampleProject({ A: {}, B: half }, ['A FS B'], { dataDate });
    const result = run(project, { outOfSequence });
    expect([result.dates('B'), result.float('A'), result.link('A FS B').driving === true]).toEqual([
      dates,
      float,
      isDriving,
    ]);
    expect(result.activity('A').freeFloatHours).toBe(0);
  });

  test('a start that has happened makes nothing late', () => {
    const remaining = { ...since9March, remainingDurationHours: 40 };
    // The start was a week ago and the 16 hours of lag are over, so the link must not set a late
    // start for what remains of A.
    expect(run(exampleProject({ A: remaining, B: {} }, ['A SS+16 B'], { dataDate })).float('A')).toBe(0);
    for (const type of ['mandatory-start', 'start-on', 'start-on-or-before'] as const) {
      const constraint = { type, date: at('2026-03-09 08:00') };
      const { dates, float } = run(exampleProject({ A: { ...remaining, constraint } }, [], { dataDate }));
      // The date of 9 March is met by the actual start. Held against the remaining work, which
      // goes on from the 16th, it would give -40 instead of 0.
      expect([dates('A'), float('A')]).toEqual(['03-09 08:00 to 03-20 17:00', 0]);
    }
  });

  test('links into work that goes on are measured to where it goes on', () => {
    const suspended = { suspendDate: at('2026-03-10 08:00'), resumeDate: at('2026-03-30 08:00') };
    const { activity, link } = run(
      exampleProject({ A: { hours: 8 }, B: { ...half, ...suspended } }, ['A FS B'], { dataDate }),
    );
    // A ends on 16 March and B goes on from the 30th. The nine working days between make 72 hours;
    // measured to B's actual start, A would look late.
    expect(activity('A')).toMatchObject({ totalFloatHours: 72, freeFloatHours: 72 });
    expect(link('A FS B').driving).toBe(false);
  });

  test('work without durations keeps its finish, run after run', () => {
    const known = { originalDurationHours: null, remainingDurationHours: null, finish: at('2026-03-20 17:00') };
    const project = exampleProject({ A: { ...since9March, start: at('2026-03-09 08:00'), ...known } }, [], {
      dataDate,
    });
    const { schedule, dates } = run(project);
    // With no duration to count from, the known finish is the only thing that fixes the end. The
    // second run takes the first one's result, to show that the finish does not drift.
    expect([dates('A'), run(schedule).dates('A')]).toEqual(Array(2).fill('03-09 08:00 to 03-20 17:00'));
  });

  test('suspended work waits for its resume date', () => {
    const suspended = { ...half, suspendDate: at('2026-03-10 08:00') };
    const resumed = { ...suspended, resumeDate: at('2026-03-18 08:00') };
    const { dates, warnings } = run(exampleProject({ A: suspended, B: resumed }, [], { dataDate }));
    // A has no resume date, so it goes on at the data date and a warning says so. B waits for the
    // 18th and then needs its two days.
    expect([dates('A'), dates('B')]).toEqual(['03-09 08:00 to 03-17 17:00', '03-09 08:00 to 03-19 17:00']);
    expect(warnings[0]).toBe('A: suspended with no resume date');
  });

  test('expected finish dates set what remains, but one that has passed leaves unstarted work its duration', () => {
    const [coming, passed] = ['2026-03-17 12:00', '2026-03-10 12:00'].map((text) => ({ expectedFinish: at(text) }));
    const project = exampleProject({ A: coming, B: passed, C: { ...half, ...passed } }, [], { dataDate });
    const { activity } = run(project, { useExpectedFinish: true });
    // From 16 March 08:00 to noon on the 17th is 12 working hours. The date that has passed leaves
    // B, not yet begun, its 40 hours, but says of C, which is under way, that nothing remains.
    expect(['A', 'B', 'C'].map((code) => activity(code).remainingDurationHours)).toEqual([12, 40, 0]);
    expect(['A', 'B'].map((code) => activity(code).finish)).toEqual([coming.expectedFinish, at('2026-03-20 17:00')]);
  });

  test('a link that ends work after its expected finish holds, and the duration stays run after run', () => {
    const project = exampleProject({ A: { hours: 48 }, B: { expectedFinish: at('2026-03-13 17:00') } }, ['A FF B']);
    const { schedule, dates } = run(project, { useExpectedFinish: true });
    // A's 48 hours end on Monday the 16th, and the link takes B's finish there, past the expected
    // Friday. B keeps 40 hours and so starts on the 10th, instead of being stretched or shortened.
    expect(dates('B')).toBe('03-10 08:00 to 03-16 17:00');
    // Had the first run written a changed duration into B, the second would compute other dates
    // and could not return the same object.
    expect(scheduleProject(schedule).schedule).toBe(schedule);
  });
});

describe('constraints', () => {
  const monday = at('2026-03-16 08:00');
  test.each([
    ['start-on-or-after', monday, '03-16 08:00 to 03-20 17:00', 0],
    ['finish-on-or-after', at('2026-03-17 17:00'), '03-11 08:00 to 03-17 17:00', 24],
    ['mandatory-start', at('2026-03-02 08:00'), '03-02 08:00 to 03-06 17:00', 0],
    ['finish-on-or-before', at('2026-03-12 17:00'), '03-09 08:00 to 03-13 17:00', -8],
    ['start-on-or-before', at('2026-03-10 08:00'), '03-09 08:00 to 03-13 17:00', 8],
  ] as const)('%s', (type, date, expected, float) => {
    // B lasts two weeks and puts the project finish on 20 March, so A's float shows whether a
    // constraint bounds its late dates. Starting by the 10th leaves 8 hours instead of 40, and
    // finishing by the 12th gives -8. A mandatory start on 2 March holds even before the project
    // begins.
    const project = exampleProject({ A: { constraint: { type, date } }, B: { hours: 80 } });
    const result = run(project);
    expect(result.dates('A')).toBe(expected);
    expect(result.float('A')).toBe(float);
  });

  // Two days of work, before one that has to be done by 11 March; a week of other work goes on beside them.
  test.each<[string, Partial<Activity>, dates: string, float: number, free: number]>([
    [
      'two that hold together',
      {
        constraint: { type: 'start-on-or-after', date: at('2026-03-04 08:00') },
        secondaryConstraint: { type: 'finish-on-or-after', date: at('2026-03-13 17:00') },
      },
      '03-12 08:00 to 03-13 17:00',
      -24,
      0,
    ],
    [
      'a secondary one that is mandatory, and holds no better than links',
      { secondaryConstraint: { type: 'mandatory-start', date: at('2026-03-02 08:00') } },
      '03-09 08:00 to 03-10 17:00',
      -40,
      0,
    ],
    [
      'a mandatory one, which leaves it to the others to be late',
      { constraint: { type: 'mandatory-finish', date: at('2026-03-13 17:00') } },
      '03-12 08:00 to 03-13 17:00',
      0,
      0,
    ],
    [
      'none that puts off work under way',
      { ...since9March, constraint: { type: 'finish-on-or-after', date: at('2026-03-13 17:00') } },
      '03-09 08:00 to 03-10 17:00',
      0,
      0,
    ],
    [
      'an expected finish, which none about the finish puts off',
      {
        expectedFinish: at('2026-03-09 17:00'),
        constraint: { type: 'finish-on-or-after', date: at('2026-03-13 17:00') },
      },
      '03-09 08:00 to 03-09 17:00',
      8,
      0,
    ],
  ])('of an activity: %s', (_, special, dates, float, free) => {
    // Has to start on 11 March at 08:00 to be in time, so the work before it is due on the 10th at
    // 17:00. Work that the constraints move to 12 and 13 March is thus three days or 24 hours
    // late, unless a mandatory finish sets its own late date.
    const due = { hours: 8, constraint: { type: 'finish-on-or-before', date: at('2026-03-11 17:00') } } as const;
    const project = exampleProject({ A: { hours: 16, ...special }, Due: due, Beside: {} }, ['A FS Due']);
    const result = run(project, { useExpectedFinish: true });
    // Free float is 0 throughout, because Due starts straight after A, even where Due itself is
    // late.
    expect([result.dates('A'), result.float('A'), result.activity('A').freeFloatHours]).toEqual([dates, float, free]);
  });

  test('deadlines bound, splits and typed dates hold, whatever the logic', () => {
    const project = exampleProject(
      {
        A: { deadline: at('2026-03-12 17:00') },
        B: { splits: [{ at: 8, gap: 8 }] },
        M: {
          ...{ taskMode: 'manual', start: at('2026-03-11 08:00'), finish: at('2026-03-12 17:00') },
          constraint: { type: 'mandatory-finish', date: at('2026-03-13 17:00') },
        },
        C: { hours: 16 },
      },
      ['B FS M', 'M FS C'],
    );
    const { dates, float } = run(project);
    expect(float('A')).toBe(-8);
    // The gap of 8 hours after the first day adds a day to the span, so 40 hours of work end on
    // Monday the 16th.
    expect(dates('B')).toBe('03-09 08:00 to 03-16 17:00');
    // The typed dates stand although B ends four days later and the constraint names the 13th.
    expect([dates('M'), float('M')]).toEqual(['03-11 08:00 to 03-12 17:00', 0]);
  });

  test('unstarted work waits for the planned start, unless a date holds it or the project runs from its finish', () => {
    const start = at('2026-03-10 08:00');
    const project = exampleProject(
      {
        A: {},
        Begun: since9March,
        Held: { constraint: { type: 'mandatory-start', date: start } },
        Manual: { taskMode: 'manual', start },
      },
      [],
      { plannedStart: monday },
    );
    // Characters 15 to 20 are the month and day of the finish, after an 11-character start and "
    // to ".
    const finishes = ['A', 'Begun', 'Held', 'Manual'].map((code) => run(project).dates(code).slice(15, 20));
    // Only A waits for 16 March. Begun goes on from the 9th, and the two that are held to the 10th
    // end on Monday the 16th.
    expect(finishes).toEqual(['03-20', '03-13', '03-16', '03-16']);
    // From the finish, the planned start no longer counts. The other work ends on the 16th, and 40
    // hours back from there is the 10th.
    expect(run({ ...project, scheduleFrom: 'finish' }).dates('A')).toMatch(/^03-10/);
  });

  test('each of several open projects has its own planned start', () => {
    const schedules = [exampleProject({ A: {} }), exampleProject({ B: {} }, [], { plannedStart: monday })];
    const { dates } = run(mergeProjects(schedules.map((schedule) => ({ schedule }))));
    expect([dates('A').slice(0, 5), dates('B').slice(0, 5)]).toEqual(['03-09', '03-16']);
  });

  test('each of several open projects goes on from its own data date, until one is set for all', () => {
    const done = { status: 'complete', actualStart: monday, actualFinish: monday } as const;
    const schedules = [
      exampleProject({ Done: done, A: {} }, ['Done FS A'], { dataDate: monday }),
      exampleProject({ B: {} }, [], { dataDate: at('2026-03-30 08:00') }),
    ];
    const merged = mergeProjects(schedules.map((schedule) => ({ schedule })));
    const starts = (schedule: Schedule) => ['A', 'B'].map((code) => run(schedule).dates(code).slice(0, 5));
    expect(starts(merged)).toEqual(['03-16', '03-30']);
    // A data date set on the merged schedule as a whole replaces those of both projects, moving A
    // later and B earlier.
    expect(starts(withOwn(merged, null, { dataDate: at('2026-03-23 08:00') }))).toEqual(['03-23', '03-23']);
  });

  test('work whose predecessor is gone or in a project that is not open does not wait, and the planner is told', () => {
    const link = {
      predecessorProject: 'HALL',
      predecessorCode: 'H9',
      successorId: 'id-A',
      type: 'FS',
      lagHours: 0,
    } as const;
    const alone = exampleProject({ A: {} }, [], { externalRelationships: [link] });
    const told = 'A: does not wait for its predecessor H9 of HALL, which is not open';
    // The second project decides the wording: if its code is that of the link, the project is open
    // but has no H9.
    const together = (code: string) =>
      mergeProjects([alone, exampleProject({ B: {} }, [], { projectCode: code })].map((schedule) => ({ schedule })));
    for (const schedule of [alone, together('ROAD')]) expect(run(schedule).warnings).toContain(told);
    expect(run(together('HALL')).warnings).toContain(told.replace('is not open', 'has been deleted'));
    expect(run(alone, { ignoreExternal: true }).warnings).not.toContain(told);
  });

  test('a project that is late stays so when it is opened with others', () => {
    const late = exampleProject({ B: {} }, [], { mustFinishBy: at('2026-03-12 17:00') });
    const schedules = [late, exampleProject({ A: { hours: 80 } })];
    const merged = mergeProjects(schedules.map((schedule) => ({ schedule })));
    // B misses its own contract date by a day. A's project, which lasts two weeks, must not turn
    // that into float.
    expect(['A', 'B'].map(run(merged).float)).toEqual([0, -8]);
    // Measured to the end of all open projects, 20 March, B has a week of float and its own
    // contract date no longer counts.
    expect(run(merged, { floatBasis: 'opened-projects' }).float('B')).toBe(40);
  });

  test('each of several open projects has its own finish, unless the options say otherwise', () => {
    const project = exampleProject({ A: { projectId: 'p1' }, B: { projectId: 'p2', hours: 80 } });
    expect(run(project).float('A')).toBe(0);
    // The second project ends a week after A, and only when late dates count from all open
    // projects does A get that week.
    expect(run(project, { floatBasis: 'opened-projects' }).float('A')).toBe(40);
  });

  test.each<[string, free: number, rest: Partial<Schedule>, options?: Partial<ScheduleOptions>]>([
    ['to the latest early finish without successors', 40, {}],
    ['though a contract date makes the work late', 40, { mustFinishBy: at('2026-03-12 17:00') }],
    ['and not to a contract date that leaves time', 40, { mustFinishBy: at('2026-06-12 17:00') }],
    ['to the end of all open projects if late dates count from it', 80, {}, { floatBasis: 'opened-projects' }],
  ])('free float is the room %s', (_, free, rest, options) => {
    const own = { projectId: 'p1' };
    // Long ends the project p1 on 20 March, a week after A. Other ends p2 on the 27th, which
    // matters only when all projects count together. B ends on the 10th, and its link to Long
    // leaves eight working days, 64 hours, in each case.
    const work = {
      A: own,
      B: { ...own, hours: 16 },
      Long: { ...own, hours: 80 },
      Other: { projectId: 'p2', hours: 120 },
    };
    const { activity } = run(exampleProject(work, ['B FF Long'], rest), options);
    expect([activity('A').freeFloatHours, activity('B').freeFloatHours]).toEqual([free, 64]);
  });

  test('as late as possible stays before its successor and never before its own predecessor', () => {
    const late = { constraint: { type: 'as-late-as-possible', date: null } } as const;
    // C lasts four weeks, so A has plenty of total float. It still stays before B, because moving
    // further would push B's early dates.
    const beside = run(exampleProject({ A: late, B: {}, C: { hours: 160 } }, ['A FS B']));
    expect([beside.dates('A'), beside.dates('B')]).toEqual([
      '03-09 08:00 to 03-13 17:00',
      '03-16 08:00 to 03-20 17:00',
    ]);
    const alone = run(exampleProject({ A: late, C: { hours: 80 } }));
    expect(alone.dates('A')).toBe('03-16 08:00 to 03-20 17:00');
    const tooLate = exampleProject({ P: {}, A: late }, ['P FS A'], { mustFinishBy: at('2026-03-13 17:00') });
    // The imposed finish would put A in the same week as P. The link wins, and A shows the lost
    // week as -40.
    expect([run(tooLate).dates('A'), run(tooLate).float('A')]).toEqual(['03-16 08:00 to 03-20 17:00', -40]);
  });

  test('as late as possible goes beyond its late finish, and to the finish of the project, not the imposed one', () => {
    const late = { constraint: { type: 'as-late-as-possible', date: monday } } as const;
    const held = { constraint: { type: 'start-on-or-after', date: at('2026-03-23 08:00') } } as const;
    const project = exampleProject({ A: late, B: held, C: late }, ['A FS B']);
    const tight = run({ ...project, mustFinishBy: at('2026-03-20 17:00') }, { floatType: 'start' });
    // B cannot start before the 23rd, so A moves up against it. The imposed finish of the 20th
    // puts A's late finish on the 13th, a week earlier, and the move goes past it.
    expect([tight.dates('A'), tight.float('A')]).toEqual(['03-16 08:00 to 03-20 17:00', -40]);
    // The work itself ends on 27 March with B. C goes that far, not on to June.
    expect(run({ ...project, mustFinishBy: at('2026-06-01') }).dates('C')).toBe('03-23 08:00 to 03-27 17:00');
    expect(tight.warnings).not.toContain('A: no predecessor');
  });

  test('a project scheduled from its finish puts everything late', () => {
    const { dates, float } = run(exampleProject({ A: {}, C: { hours: 80 } }, [], { scheduleFrom: 'finish' }));
    // C fills the two weeks. The late dates become the scheduled ones, so A takes the second week
    // and has no float left.
    expect([dates('A'), float('A')]).toEqual(['03-16 08:00 to 03-20 17:00', 0]);
  });
});

describe('milestones', () => {
  test('a finish milestone sits at the end of the work before it, a start milestone at the next start', () => {
    const project = exampleProject({ A: {}, F: { type: 'finish-milestone' }, S: { type: 'milestone' } }, [
      'A FS F',
      'A FS S',
    ]);
    const { dates, float, warnings } = run(project);
    expect(dates('F')).toBe('03-13 17:00 to 03-13 17:00');
    expect(dates('S')).toBe('03-16 08:00 to 03-16 08:00');
    expect([float('F'), float('S')]).toEqual([0, 0]);
    // The list is exact: F has no successor either, yet is not named.
    expect(warnings).toEqual(['A: no predecessor', 'S: no successor']);
  });

  test.each([
    ['finish-on', '03-16 08:00', '03-16 08:00'],
    ['finish-on-or-after', '03-14 00:00', '03-16 08:00'],
    ['finish-on-or-after', '03-16 17:00', '03-16 17:00'],
    ['mandatory-finish', '03-11 00:00', '03-11 00:00'],
    ['mandatory-finish', '03-02 17:00', '03-09 08:00'],
  ] as const)('a finish milestone after a week of work, with %s %s, is on %s', (type, date, expected) => {
    const F = { type: 'finish-milestone', constraint: { type, date: at(`2026-${date}`) } } as const;
    // A ends on Friday the 13th. A minimum date that falls on Saturday moves on to Monday 08:00,
    // while a mandatory one stays at its midnight, though that is before A's end and outside
    // working hours. One before the project begins is brought up to the project's start.
    expect(run(exampleProject({ A: {}, F }, ['A FF F'])).dates('F')).toBe(`${expected} to ${expected}`);
  });

  test.each([
    ['finish-milestone', '03-15 00:00', '03-13 17:00'],
    ['finish-milestone', '03-16 08:00', '03-13 17:00'],
    ['milestone', '03-15 00:00', '03-13 17:00'],
    ['milestone', '03-16 08:00', '03-16 08:00'],
  ] as const)('a %s that is due on %s has the late date %s, which bounds work at the weekend', (type, due, late) => {
    // A works around the clock and could use the weekend, so its late finish shows whether the
    // milestone's late date is passed on as rounded or as the raw due date.
    const calendars = [standardCalendar(), twentyFourHourCalendar('24')];
    const rest = { calendars, mustFinishBy: at(`2026-${due}`) };
    const { activity } = run(exampleProject({ A: { calendarId: '24' }, M: { type } }, ['A FS M'], rest));
    // A finish milestone goes back to Friday 17:00 even from Monday 08:00. A start milestone may
    // stay at Monday 08:00, as work can start then.
    expect([activity('M').lateStart, activity('A').lateFinish]).toEqual(Array(2).fill(at(`2026-${late}`)));
  });

  test('work that reaches a finish milestone at the weekend is critical, not late', () => {
    const calendars = [standardCalendar(), twentyFourHourCalendar('24')];
    const activities = { Cure: { calendarId: '24', hours: 144 }, F: { type: 'finish-milestone' } } as const;
    const { dates, float } = run(exampleProject(activities, ['Cure FS F'], { calendars }));
    // Six days around the clock end on Sunday at 08:00, and the milestone moves on to Monday
    // 08:00. The idle day between counts neither as float for Cure nor as lateness.
    expect([dates('F'), float('Cure'), float('F')]).toEqual(['03-16 08:00 to 03-16 08:00', 0, 0]);
  });
});

test('levels of effort and WBS summaries span the others', () => {
  const wbs = [
    { id: 'w1', parentId: null, code: '1', name: 'Top', seq: 1 },
    { id: 'w2', parentId: 'w1', code: '2', name: 'Below', seq: 1 },
  ];
  // S sits on the top element and A and B on the one below, so its span has to take in work from
  // nested elements.
  const project = exampleProject(
    {
      A: { wbsId: 'w2' },
      B: { wbsId: 'w2' },
      S: { type: 'wbs-summary', wbsId: 'w1' },
      L: { type: 'loe' },
      E: { type: 'loe' },
    },
    ['A FS B', 'A SS L', 'L FF B'],
    { wbs },
  );
  const { dates, activity, warnings } = run(project);
  expect(dates('S')).toBe('03-09 08:00 to 03-20 17:00');
  expect(dates('L')).toBe('03-09 08:00 to 03-20 17:00');
  // Ten days of work, whatever it was said to take.
  const wholeSpan = { originalDurationHours: 80, remainingDurationHours: 80 };
  expect(activity('L')).toMatchObject({ totalFloatHours: null, critical: false, ...wholeSpan });
  expect(warnings).toContain('E: level-of-effort has no predecessor and successor to span');
});

test('work that becomes a level of effort loses what the last run said of it', () => {
  const asWork = run(exampleProject({ A: {}, L: {} }), { floatPaths: { endActivityId: 'id-L' } }).schedule;
  // Only the type changes; the late dates, float and path number of the first run stay in the data
  // and must be cleared by the next one.
  const activities = asWork.activities.map((one): Activity => (one.code === 'L' ? { ...one, type: 'loe' } : one));
  const { lateStart, lateFinish, freeFloatHours, longestPath, floatPath } = run({ ...asWork, activities }).activity(
    'L',
  );
  expect([lateStart, lateFinish, freeFloatHours, longestPath, floatPath]).toEqual([null, null, null, false, null]);
});

test('levels of effort may hang on one another', () => {
  const links = ['A SS L', 'L SS M', 'L FF B', 'M FF B'];
  const { dates, warnings } = run(exampleProject({ M: { type: 'loe' }, L: { type: 'loe' }, A: {}, B: {} }, links));
  expect([dates('L'), dates('M')]).toEqual(Array(2).fill('03-09 08:00 to 03-13 17:00'));
  expect(warnings.join()).not.toContain('level-of-effort');
  // Each waits for the other: the first lasts two days by itself, and the second goes on from there.
  const efforts = { L: { type: 'loe', hours: 16 }, M: { type: 'loe' } } as const;
  const inTurn = run(exampleProject({ ...efforts, A: {} }, ['A SS L', 'L FS M', 'A FF M']));
  expect(inTurn.dates('L')).toBe('03-09 08:00 to 03-10 17:00');
  // Begins at the very moment at which L ends, 17:00, and is not moved on to the next morning as
  // ordinary work would be.
  expect(inTurn.dates('M')).toBe('03-10 17:00 to 03-13 17:00');
  // These would put each other off without an end.
  const effort = { type: 'loe', hours: 8 } as const;
  const round = exampleProject({ A: { hours: 8 }, L: effort, M: effort, N: effort }, [
    'L SS A',
    'L FF M',
    'M SF N',
    'L FS N',
  ]);
  expect(run(round).dates('N')).toMatch(/^03-09/);
});

test.each([
  ['A SS L, B FF L', '03-09 08:00 to 03-20 17:00', 'spans'],
  ['A FS L, B FF L, A FF L', '03-13 17:00 to 03-20 17:00', 'spans'],
  ['A SS L, B SF L', '03-09 08:00 to 03-16 08:00', 'spans'],
  ['B SS L', '03-16 08:00 to 03-17 17:00', 'has no end'],
  ['B SS L, A FF L', '03-16 08:00 to 03-17 17:00', 'has no end'],
  ['B FF L', '03-09 08:00 to 03-20 17:00', 'has no begin'],
  ['L FS B', '03-09 08:00 to 03-16 08:00', 'has no begin'],
])('a level of effort with the links %s lasts from %s, and moves along', (links, expected, what) => {
  // A runs from 9 to 13 March and B from the 16th to the 20th. With only B SS L, L starts on the
  // 16th and lasts its own 16 hours. A FF L gives no usable end there, since A finishes before L
  // begins. With only links for the end, L begins with the project on the 9th.
  const project = exampleProject({ A: {}, B: {}, L: { type: 'loe', hours: 16 } }, ['A FS B', ...links.split(', ')]);
  const { schedule, dates, activity, float, warnings } = run(project);
  expect([dates('L'), float('L')]).toEqual([expected, null]);
  expect(warnings.includes('L: level-of-effort has no predecessor and successor to span')).toBe(what !== 'spans');
  expect(scheduleProject(schedule).schedule).toBe(schedule);
  const { start, finish } = activity('L');
  const aWeekLater = run({ ...schedule, dataDate: at('2026-03-16 08:00') }).activity('L');
  // The data date moves on by a whole week, so the weekdays match and both ends must shift by
  // exactly seven days. An end kept from the last run would show up here.
  expect([aWeekLater.start! - start!, aWeekLater.finish! - finish!]).toEqual([7 * dayMs, 7 * dayMs]);
});

test('a level of effort that nothing lets begin does so when its project does', () => {
  const links = ['A FF L'];
  const project = exampleProject({ A: {}, L: { type: 'loe' } }, links, { plannedStart: at('2026-03-11') });
  // A link to the finish gives no start, so L takes the planned start of the 11th rather than the
  // earlier date from which work goes on.
  expect(run(project).dates('L')).toBe('03-11 08:00 to 03-17 17:00');
  expect(run({ ...project, noStatusDate: true, plannedStart: at('2026-03-04') }).dates('L')).toBe(
    '03-04 08:00 to 03-10 17:00',
  );
});

const begun = {
  status: 'in-progress',
  actualStart: at('2026-03-10 08:00'),
  remainingDurationHours: 64,
  percentComplete: 40,
} as const;
const done = {
  ...begun,
  status: 'complete',
  actualFinish: at('2026-03-13 17:00'),
  remainingDurationHours: 0,
  percentComplete: 100,
} as const;

// A ends on 27 March. Begun on the 10th, L spans 14 working days or 112 hours. Up to the data date
// 32 are done, which leaves 80 and makes 28.57 percent. Without a status date, what is done comes
// from the record instead: 80 less 64 is 16, which leaves 96 and makes 14.29 percent.
test.each<[name: string, effort: Partial<Activity>, rest: Partial<Schedule>, dates: string, left: number, pct: number]>(
  [
    ['has all to do before it begins', {}, {}, '03-09 08:00 to 03-27 17:00', 120, 0],
    ['is done up to the data date', begun, {}, '03-10 08:00 to 03-27 17:00', 80, 28.57],
    ['keeps a percentage of its own', { ...begun, pctType: 'physical' }, {}, '03-10 08:00 to 03-27 17:00', 80, 40],
    [
      'keeps what is done, without a status date',
      begun,
      { noStatusDate: true },
      '03-10 08:00 to 03-27 17:00',
      96,
      14.29,
    ],
    ['stays complete as it was recorded', done, {}, '03-10 08:00 to 03-13 17:00', 0, 100],
  ],
)('a level of effort, while the work that it spans gets longer, %s', (_, effort, rest, span, left, pct) => {
  const project = exampleProject(
    { A: { ...since9March, hours: 120, remainingDurationHours: 80 }, L: { type: 'loe', hours: 80, ...effort } },
    ['A SS L', 'L FF A'],
    { dataDate: at('2026-03-16 08:00'), ...rest },
  );
  const { dates, activity, schedule } = run(project);
  expect(dates('L')).toBe(span);
  expect(activity('L')).toMatchObject({ remainingDurationHours: left, percentComplete: pct });
  // Both the remaining duration and the percentage are written back, so a second run must read
  // them without counting the progress twice.
  expect(scheduleProject(schedule).schedule).toBe(schedule);
});

test('criticality follows the threshold, the longest path or open ends', () => {
  const project = exampleProject({ A: {}, B: { hours: 32 }, C: {} }, ['A FS C', 'B FS C']);
  const critical = (options: Partial<ScheduleOptions>) =>
    run(project, options)
      .criticalPath.map((id) => id.slice(3))
      .join('');
  expect(critical({})).toBe('AC');
  // B is a day shorter than A and has 8 hours of float. A float equal to the threshold counts as
  // critical.
  expect(critical({ criticalFloatHours: 8 })).toBe('BAC');
  expect(critical({ criticalBy: 'longest-path' })).toBe('AC');
  // B has no predecessor, and that makes it critical despite its float.
  expect(critical({ openEndsCritical: true })).toBe('BAC');
});

test('float paths number the chains that lead to an activity', () => {
  const project = exampleProject({ A: {}, B: { hours: 16 }, C: {}, D: {} }, ['A FS C', 'B FS C']);
  const { activity } = run(project, { floatPaths: { endActivityId: 'id-C' } });
  const paths = ['A', 'B', 'C', 'D'].map((code) => [
    activity(code).floatPath ?? null,
    activity(code).floatPathOrder ?? null,
  ]);
  // A drives C, so the two share path 1, and the order counts from the start of the chain towards
  // its end. B joins with some slack and gets path 2. D does not lead to C and stays without a
  // number.
  expect(paths).toEqual([
    [1, 1],
    [2, 1],
    [1, 2],
    [null, null],
  ]);
});

test('resource-dependent activities work when their slowest driving resource does', () => {
  const resource = { code: 'R', name: 'R', type: 'labor', unit: 'h', pricePerUnit: 0 } as const;
  // All quantities are zero, so the expected dates rest on the activity's 40 hours and the
  // resource calendars alone.
  const nothing = { budgetQty: 0, actualQty: 0, remainingQty: 0, budgetCost: 0, actualCost: 0, remainingCost: 0 };
  const project = exampleProject({ A: { type: 'resource-dependent' } }, [], {
    calendars: [exampleProject({}).calendars[0], twentyFourHourCalendar('24')],
    resources: [
      { ...resource, id: 'r24', calendarId: '24' },
      { ...resource, id: 'r8', calendarId: 'std' },
    ],
    assignments: [{ ...nothing, id: '1', activityId: 'id-A', resourceId: 'r24' }],
  });
  // Forty hours around the clock from Monday 08:00 end on Wednesday at midnight. With the second
  // resource added below, the same hours take the full working week.
  expect(run(project).dates('A')).toBe('03-09 08:00 to 03-11 00:00');
  const assignments = [...project.assignments, { ...nothing, id: '2', activityId: 'id-A', resourceId: 'r8' }];
  expect(run({ ...project, assignments }).dates('A')).toBe('03-09 08:00 to 03-13 17:00');
});

test('a second run changes nothing and returns the very same schedule', () => {
  const { schedule } = run(exampleProject({ A: {}, B: {}, L: { type: 'loe' } }, ['A FS B', 'A SS L', 'L FF B']));
  // Identity, not just equality, so a caller can tell by reference that nothing changed. The level
  // of effort is included because its durations are rewritten by a run.
  expect(scheduleProject(schedule).schedule).toBe(schedule);
});
