import { describe, expect, test } from 'vitest';
import { twentyFourHourCalendar } from '../calendar/calendar';
import type { Activity } from '../schedule/activity';
import { at, exampleProject } from '../schedule/example-project.fixture';
import type { ScheduleOptions } from '../schedule/options';
import type { Schedule } from '../schedule/schedule';
import { scheduleProject } from './schedule-project';

const since9March = { status: 'in-progress', actualStart: at('2026-03-09 08:00') } as const;

/** "9 Mar 08:00 – 13 Mar 17:00" and the total float, after a run. */
function run(schedule: Schedule, scheduleOptions: Partial<ScheduleOptions> = {}) {
  const result = scheduleProject({ ...schedule, scheduleOptions: { ...schedule.scheduleOptions, ...scheduleOptions } });
  const activity = (code: string) => result.schedule.activities.find((a) => a.code === code)!;
  const link = (id: string) => result.schedule.relationships.find((r) => r.id === id)!;
  const text = (time: number | null) =>
    time === null ? '–' : new Date(time).toISOString().slice(5, 16).replace('T', ' ');
  const dates = (code: string) => `${text(activity(code).start)} to ${text(activity(code).finish)}`;
  const float = (code: string) => activity(code).totalFloatHours;
  return { ...result, activity, link, dates, float };
}

describe('links', () => {
  test('finish to start, driving and critical', () => {
    const { dates, activity, link, criticalPath, projectFinish } = run(exampleProject({ A: {}, B: {} }, ['A FS B']));
    expect(dates('A')).toBe('03-09 08:00 to 03-13 17:00');
    expect(dates('B')).toBe('03-16 08:00 to 03-20 17:00');
    expect(activity('A')).toMatchObject({ totalFloatHours: 0, freeFloatHours: 0, critical: true, longestPath: true });
    expect(link('A FS B')).toMatchObject({ driving: true, freeFloatHours: 0 });
    expect(criticalPath).toEqual(['id-A', 'id-B']);
    expect(projectFinish).toBe(at('2026-03-20 17:00'));
  });

  test.each([
    ['A SS B', '03-09 08:00 to 03-10 17:00', 24],
    ['A SS+16 B', '03-11 08:00 to 03-12 17:00', 8],
    ['A FF B', '03-12 08:00 to 03-13 17:00', 0],
    ['A FF+8 B', '03-13 08:00 to 03-16 17:00', 0],
    ['A SF+24 B', '03-10 08:00 to 03-11 17:00', 16],
    ['A FS-8 B', '03-13 08:00 to 03-16 17:00', 0],
  ])('%s', (link, expected, float) => {
    const result = run(exampleProject({ A: {}, B: { hours: 16 } }, [link]));
    expect(result.dates('B')).toBe(expected);
    expect(result.float('B')).toBe(float);
  });

  test('lags count on the calendar that the options name', () => {
    const project = exampleProject({ A: {}, B: {} }, ['A FS+8 B']);
    expect(run(project).dates('B')).toMatch(/^03-17 08:00/);
    expect(run(project, { lagCalendar: '24h' }).dates('B')).toMatch(/^03-16 08:00/);
  });

  test('a loop is refused by name, the first twelve of them', () => {
    expect(() => run(exampleProject({ A: {}, B: {}, C: {} }, ['A FS B', 'B FS A']))).toThrow(
      /^Logic loop between: A, B$/,
    );
    const codes = Array.from({ length: 15 }, (_, i) => `N${i}`);
    const ring = codes.map((code, i) => `${code} FS ${codes[(i + 1) % 15]}`);
    const project = exampleProject(Object.fromEntries(codes.map((code) => [code, {}])), ring);
    expect(() => run(project)).toThrow(`Logic loop between: ${codes.slice(0, 12).join(', ')} …`);
  });

  test('to inactive or missing activities are ignored and lose their marks', () => {
    const project = exampleProject({ A: { inactive: true, start: 5 }, B: {} }, ['A FS B', 'X FS B']);
    project.relationships[0] = { ...project.relationships[0], driving: true, freeFloatHours: 0 };
    const { dates, activity, link } = run(project);
    expect(dates('B')).toMatch(/^03-09/);
    expect(activity('A')).toBe(project.activities[0]);
    expect(link('A FS B')).toMatchObject({ driving: false, freeFloatHours: null });
    expect(link('X FS B')).toBe(project.relationships[1]);
  });
});

describe('progress', () => {
  const dataDate = at('2026-03-16 08:00');
  const half = { ...since9March, remainingDurationHours: 16 };

  test('complete activities keep their actual dates and have no float', () => {
    const done: Partial<Activity> = { ...since9March, status: 'complete', actualFinish: at('2026-03-11 17:00') };
    const { dates, activity } = run(exampleProject({ A: done, B: {} }, ['A FS B'], { dataDate }));
    expect(dates('A')).toBe('03-09 08:00 to 03-11 17:00');
    expect(activity('A')).toMatchObject({ totalFloatHours: null, critical: false, longestPath: false });
    expect(dates('B')).toMatch(/^03-16 08:00/);
  });

  test('what remains goes on at the data date', () => {
    expect(run(exampleProject({ A: half }, [], { dataDate })).dates('A')).toBe('03-09 08:00 to 03-17 17:00');
  });

  test('out-of-sequence work waits, or has put its link out of force both ways', () => {
    const project = exampleProject({ A: {}, B: half }, ['A FS B'], { dataDate });
    expect(run(project).dates('B')).toBe('03-09 08:00 to 03-24 17:00');
    for (const outOfSequence of ['progress-override', 'actual-dates'] as const) {
      const { dates, activity, link } = run(project, { outOfSequence });
      expect(dates('B')).toBe('03-09 08:00 to 03-17 17:00');
      expect(activity('A')).toMatchObject({ totalFloatHours: 0, freeFloatHours: 0 });
      expect(link('A FS B').driving).toBeFalsy();
    }
  });

  test('a start that has happened bounds nothing any more', () => {
    const remaining = { ...since9March, remainingDurationHours: 40 };
    expect(run(exampleProject({ A: remaining, B: {} }, ['A SS+16 B'], { dataDate })).float('A')).toBe(0);
    for (const type of ['mandatory-start', 'start-on', 'start-on-or-before'] as const) {
      const constraint = { type, date: at('2026-03-09 08:00') };
      const { dates, float } = run(exampleProject({ A: { ...remaining, constraint } }, [], { dataDate }));
      expect([dates('A'), float('A')]).toEqual(['03-09 08:00 to 03-20 17:00', 0]);
    }
  });

  test('links into work that goes on are measured to where it goes on', () => {
    const suspended = { suspendDate: at('2026-03-10 08:00'), resumeDate: at('2026-03-30 08:00') };
    const { activity, link } = run(
      exampleProject({ A: { hours: 8 }, B: { ...half, ...suspended } }, ['A FS B'], { dataDate }),
    );
    expect(activity('A')).toMatchObject({ totalFloatHours: 72, freeFloatHours: 72 });
    expect(link('A FS B').driving).toBe(false);
  });

  test('work without durations keeps its finish, run after run', () => {
    const known = { originalDurationHours: null, remainingDurationHours: null, finish: at('2026-03-20 17:00') };
    const project = exampleProject({ A: { ...since9March, start: at('2026-03-09 08:00'), ...known } }, [], {
      dataDate,
    });
    const { schedule, dates } = run(project);
    expect([dates('A'), run(schedule).dates('A')]).toEqual(Array(2).fill('03-09 08:00 to 03-20 17:00'));
  });

  test('suspended work waits for its resume date', () => {
    const suspended = { ...half, suspendDate: at('2026-03-10 08:00') };
    const resumed = { ...suspended, resumeDate: at('2026-03-18 08:00') };
    const { dates, warnings } = run(exampleProject({ A: suspended, B: resumed }, [], { dataDate }));
    expect([dates('A'), dates('B')]).toEqual(['03-09 08:00 to 03-17 17:00', '03-09 08:00 to 03-19 17:00']);
    expect(warnings[0]).toBe('A: suspended with no resume date');
  });

  test('expected finish dates set what remains', () => {
    const { activity } = run(exampleProject({ A: { expectedFinish: at('2026-03-10 12:00') } }), {
      useExpectedFinish: true,
    });
    expect(activity('A')).toMatchObject({ remainingDurationHours: 12, finish: at('2026-03-10 12:00') });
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
    const project = exampleProject({ A: { constraint: { type, date } }, B: { hours: 80 } });
    const result = run(project);
    expect(result.dates('A')).toBe(expected);
    expect(result.float('A')).toBe(float);
  });

  test('deadlines bound, splits and typed dates hold, whatever the logic', () => {
    const project = exampleProject(
      {
        A: { deadline: at('2026-03-12 17:00') },
        B: { splits: [{ at: 8, gap: 8 }] },
        M: { taskMode: 'manual', start: at('2026-03-11 08:00'), finish: at('2026-03-12 17:00') },
      },
      ['B FS M'],
    );
    const { dates, float } = run(project);
    expect(float('A')).toBe(-8);
    expect(dates('B')).toBe('03-09 08:00 to 03-16 17:00');
    expect(dates('M')).toBe('03-11 08:00 to 03-12 17:00');
  });

  test('each of several open projects has its own finish, unless the options say otherwise', () => {
    const project = exampleProject({ A: { projectId: 'p1' }, B: { projectId: 'p2', hours: 80 } });
    expect(run(project).float('A')).toBe(0);
    expect(run(project, { floatBasis: 'opened-projects' }).float('A')).toBe(40);
  });

  test('as late as possible stays before its successor and never before its own predecessor', () => {
    const late = { constraint: { type: 'as-late-as-possible', date: null } } as const;
    const beside = run(exampleProject({ A: late, B: {}, C: { hours: 160 } }, ['A FS B']));
    expect([beside.dates('A'), beside.dates('B')]).toEqual([
      '03-09 08:00 to 03-13 17:00',
      '03-16 08:00 to 03-20 17:00',
    ]);
    const alone = run(exampleProject({ A: late, C: { hours: 80 } }));
    expect(alone.dates('A')).toBe('03-16 08:00 to 03-20 17:00');
    const tooLate = exampleProject({ P: {}, A: late }, ['P FS A'], { mustFinishBy: at('2026-03-13 17:00') });
    expect([run(tooLate).dates('A'), run(tooLate).float('A')]).toEqual(['03-16 08:00 to 03-20 17:00', -40]);
  });

  test('a project scheduled from its finish puts everything late', () => {
    const { dates, float } = run(exampleProject({ A: {}, C: { hours: 80 } }, [], { scheduleFrom: 'finish' }));
    expect([dates('A'), float('A')]).toEqual(['03-16 08:00 to 03-20 17:00', 0]);
  });
});

test('a finish milestone sits at the end of the work before it, a start milestone at the next start', () => {
  const project = exampleProject({ A: {}, F: { type: 'finish-milestone' }, S: { type: 'milestone' } }, [
    'A FS F',
    'A FS S',
  ]);
  const { dates, float, warnings } = run(project);
  expect(dates('F')).toBe('03-13 17:00 to 03-13 17:00');
  expect(dates('S')).toBe('03-16 08:00 to 03-16 08:00');
  expect([float('F'), float('S')]).toEqual([0, 0]);
  expect(warnings).toEqual(['A: no predecessor', 'S: no successor']);
});

test('levels of effort and WBS summaries span the others', () => {
  const wbs = [
    { id: 'w1', parentId: null, code: '1', name: 'Top', seq: 1 },
    { id: 'w2', parentId: 'w1', code: '2', name: 'Below', seq: 1 },
  ];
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
  expect(activity('L')).toMatchObject({ totalFloatHours: null, critical: false });
  expect(warnings).toContain('E: level-of-effort has no predecessor and successor to span');
});

test('levels of effort may hang on one another', () => {
  const links = ['A SS L', 'L SS M', 'L FF B', 'M FF B'];
  const { dates, warnings } = run(exampleProject({ M: { type: 'loe' }, L: { type: 'loe' }, A: {}, B: {} }, links));
  expect([dates('L'), dates('M')]).toEqual(Array(2).fill('03-09 08:00 to 03-13 17:00'));
  expect(warnings.join()).not.toContain('level-of-effort');
});

test('criticality follows the threshold, the longest path or open ends', () => {
  const project = exampleProject({ A: {}, B: { hours: 32 }, C: {} }, ['A FS C', 'B FS C']);
  const critical = (options: Partial<ScheduleOptions>) =>
    run(project, options)
      .criticalPath.map((id) => id.slice(3))
      .join('');
  expect(critical({})).toBe('AC');
  expect(critical({ criticalFloatHours: 8 })).toBe('BAC');
  expect(critical({ criticalBy: 'longest-path' })).toBe('AC');
  expect(critical({ openEndsCritical: true })).toBe('BAC');
});

test('float paths number the chains that lead to an activity', () => {
  const project = exampleProject({ A: {}, B: { hours: 16 }, C: {}, D: {} }, ['A FS C', 'B FS C']);
  const { activity } = run(project, { floatPaths: { endActivityId: 'id-C' } });
  const paths = ['A', 'B', 'C', 'D'].map((code) => [
    activity(code).floatPath ?? null,
    activity(code).floatPathOrder ?? null,
  ]);
  expect(paths).toEqual([
    [1, 1],
    [2, 1],
    [1, 2],
    [null, null],
  ]);
});

test('resource-dependent activities work when their slowest driving resource does', () => {
  const resource = { code: 'R', name: 'R', type: 'labor', unit: 'h', pricePerUnit: 0 } as const;
  const nothing = { budgetQty: 0, actualQty: 0, remainingQty: 0, budgetCost: 0, actualCost: 0, remainingCost: 0 };
  const project = exampleProject({ A: { type: 'resource-dependent' } }, [], {
    calendars: [exampleProject({}).calendars[0], twentyFourHourCalendar('24')],
    resources: [
      { ...resource, id: 'r24', calendarId: '24' },
      { ...resource, id: 'r8', calendarId: 'std' },
    ],
    assignments: [{ ...nothing, id: '1', activityId: 'id-A', resourceId: 'r24' }],
  });
  expect(run(project).dates('A')).toBe('03-09 08:00 to 03-11 00:00');
  const assignments = [...project.assignments, { ...nothing, id: '2', activityId: 'id-A', resourceId: 'r8' }];
  expect(run({ ...project, assignments }).dates('A')).toBe('03-09 08:00 to 03-13 17:00');
});

test('a second run changes nothing and returns the very same schedule', () => {
  const { schedule } = run(exampleProject({ A: {}, B: {}, L: { type: 'loe' } }, ['A FS B', 'A SS L', 'L FF B']));
  expect(scheduleProject(schedule).schedule).toBe(schedule);
});
