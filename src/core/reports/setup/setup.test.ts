/*
 * Tests the readiness checks of a report, the choice and overlay of stored baselines, and the rule
 * for which widgets need a baseline. Most cases begin with a small chained schedule that passes
 * all checks and spoil one thing, so a failing id points to that change. The checks run either
 * with a null baseline id, which means the baseline as assigned, or with the id of a stored one.
 * Later tests follow the same schedules into metric values, tones and notes, to hold these to the
 * same idea of when a baseline exists.
 */
import { expect, it, test } from 'vitest';
import { dayMs } from '../../../basics/time';
import { assignBaseline } from '../../edits/baselines';
import type { Activity } from '../../schedule/activity';
import { at, exampleBaseline, exampleProject } from '../../schedule/example-project.fixture';
import type { Assignment } from '../../schedule/resources';
import type { Schedule, StoredBaseline } from '../../schedule/schedule';
import { metricValue } from '../metrics/metric-value';
import type { Widget } from '../widget';
import { exampleWidget } from '../widget.fixture';
import { plannedDatesNote } from '../widgets/planned-dates-note';
import { applyDashboardBaseline, baselineChoices } from './baseline-choices';
import { missingFor, needsBaseline } from './needs-baseline';
import { readinessChecks, readinessMet } from './readiness';

const start = at('2026-03-10 08:00');
const finish = at('2026-03-12 17:00');

/** Activities "A1", "A2"… in one chain that lack nothing, each with what is special about it. */
function chain(
  count: number,
  special: (place: number) => Partial<Activity> = () => ({}),
  rest: Partial<Schedule> = {},
) {
  // Baseline and current dates are equal, so variance is zero until a test moves one of them. A
  // float of 0 counts as present; only null counts as missing.
  const ready = { start, finish, baselineStart: start, baselineFinish: finish, totalFloatHours: 0 };
  const codes = Array.from({ length: count }, (_, place) => `A${place + 1}`);
  // Dropping the first code pairs each activity with the one before it: "A1 FS A2", "A2 FS A3".
  // Only A1 carries a cost, which is enough for the costs check. `rest` is spread last, so a test
  // can replace the assignments.
  return exampleProject(
    Object.fromEntries(codes.map((code, place) => [code, { ...ready, ...special(place) }])),
    codes.slice(1).map((code, place) => `${codes[place]} FS ${code}`),
    { assignments: [{ activityId: 'id-A1', budgetCost: 100 } as Assignment], ...rest },
  );
}

const stored = (dates: StoredBaseline['dates'], dataDate: number | null = null) =>
  exampleBaseline(dates, { id: 'b3', name: 'BL3', dataDate });

const words = { activity: 'activity', activities: 'activities', dataDate: 'data date', totalFloat: 'total float' };
const checksOf = (schedule: Schedule, baselineId: string | null) => readinessChecks(schedule, { baselineId, words });

/**
 * Ids come in the order of the checks, and recommended ones are listed beside required ones, so an
 * id here does not by itself mean that the report is blocked.
 */
const failing = (schedule: Schedule, baselineId: string | null = null) =>
  checksOf(schedule, baselineId).flatMap(({ id, ok }) => (ok ? [] : [id]));

// The cases sit close to the limits: 89 of 100 with baseline dates fails and 90 passes, where one
// date of the two is enough. The loose ends come from borrowing the links of a shorter chain. With
// those of nine, A10 has no link, A1 no predecessor and A9 no successor, which makes three of ten.
// With those of 97, A98 to A100 join A1 and A97, which makes five of a hundred.
it.each<[string, Schedule, string[]]>([
  ['a project that lacks nothing', chain(10), []],
  [
    'without activities',
    exampleProject({}, [], { dataDate: null }),
    ['baseline', 'dataDate', 'scheduled', 'progress', 'costs'],
  ],
  [
    '89 of 100 with a baseline',
    chain(100, (place) => (place < 11 ? { baselineStart: null, baselineFinish: null } : {})),
    ['baselineGaps'],
  ],
  [
    '90 of 100, some by one date only',
    chain(100, (place) => (place < 10 ? { baselineStart: null, baselineFinish: null } : { baselineStart: null })),
    [],
  ],
  ['one without a finish', chain(10, (place) => (place === 3 ? { finish: null } : {})), ['scheduled']],
  ['open activities without float', chain(10, (place) => (place > 7 ? { totalFloatHours: null } : {})), ['scheduled']],
  [
    'a level of effort without float',
    chain(3, (place) => (place === 1 ? { type: 'loe', totalFloatHours: null } : {})),
    [],
  ],
  ['no float, but all is complete', chain(4, () => ({ status: 'complete', totalFloatHours: null })), []],
  ['work that was due and has not begun', chain(3, () => ({ start: at('2026-03-02') })), ['progress']],
  ['work that was due, and some has begun', chain(3, () => ({ start: at('2026-03-02'), actualStart: start })), []],
  ['no costs', chain(3, undefined, { assignments: [] }), ['costs']],
  ['three loose ends of ten', { ...chain(10), relationships: chain(9).relationships }, ['logic']],
  ['five loose ends of a hundred', { ...chain(100), relationships: chain(97).relationships }, []],
])('readiness: %s', (_, schedule, ids) => {
  expect(failing(schedule)).toEqual(ids);
});

test('the checks say what they found', () => {
  // The tuple skips the second check, so the order of the checks matters here. A1 alone keeps its
  // baseline dates, hence 33%, and A1 alone lacks a finish, hence 2 of 3 with dates.
  const [baseline, , scheduled] = checksOf(
    chain(3, (place) => (place === 0 ? { finish: null } : { baselineStart: null, baselineFinish: null })),
    null,
  );
  expect(baseline.detail).toBe('Project baseline (as assigned): 33% of activities have baseline dates.');
  expect(scheduled.detail).toBe('2 of 3 activities have dates; 3 of 3 open activities have total float.');
  expect(readinessMet([baseline])).toBe(false);
  // A failed check blocks only while its level is required; an empty list blocks nothing.
  expect(readinessMet([{ ...baseline, level: 'recommended' }])).toBe(true);
  expect(readinessMet([])).toBe(true);
});

test.each([
  [4, 2, 'recommended', '2 of 4 activities are not in the baseline.'],
  [3, 1, 'recommended', '1 of 3 activities is not in the baseline.'],
  [5, 3, 'required', 'Project baseline (as assigned): 40% of activities have baseline dates.'],
])('a baseline is held against a project that has grown: of %i, %i are new', (count, added, level, detail) => {
  // The first `added` activities lose their baseline dates. Coverage of 50% and 67% is only a
  // recommendation, while 40% counts as having no usable baseline, and only then does the S-curve
  // widget name it as missing.
  const schedule = chain(count, (place) => (place < added ? { baselineStart: null, baselineFinish: null } : {}));
  const checks = checksOf(schedule, null);
  expect(checks[0]).toMatchObject({ ok: false, level, detail });
  expect(missingFor(exampleWidget('scurve'), checks)).toBe(level === 'required' ? 'Baseline assigned' : null);
});

test('planned dates of P6 are no baseline, until one is assigned or chosen', () => {
  const dates: StoredBaseline['dates'] = { A1: [start, finish], A2: [start, finish] };
  // The stored baseline is present but not assigned, and its dates equal those of the activities.
  // What differs between the cases below is therefore whether it counts as a baseline, not the
  // variance.
  const planned: Schedule = { ...chain(2), sourceFormat: 'xer', baselines: [stored(dates)] };
  const seen = (schedule: Schedule) => {
    const { value, tone } = metricValue(schedule, 'finishVariance');
    return [value, tone, plannedDatesNote(exampleWidget('scurve'), schedule) !== null];
  };
  expect(baselineChoices(planned)[0].name).toBe('Planned dates (no baseline assigned)');
  // The baseline check fails, yet readiness is met, so its level is only recommended here.
  expect([failing(planned), readinessMet(checksOf(planned, null))]).toEqual([['baseline'], true]);
  // Zero variance against planned dates is written as a plain number without a tone, because "On
  // time" would claim a baseline that nobody has set.
  expect(seen(planned)).toEqual(['0 days', undefined, true]);
  // They tell a delay all the same.
  const late = planned.activities.map((activity) => ({ ...activity, finish: finish + 2 * dayMs }));
  // Only a good tone is withheld without a baseline; a bad one passes through.
  expect(seen({ ...planned, activities: late })).toEqual(['+2 days', 'bad', true]);

  const assigned = assignBaseline(planned, 'b3');
  const fromMsp: Schedule = { ...planned, sourceFormat: 'mspdi' };
  const member = (rest: Partial<Schedule>) => ({ key: 'p1', code: 'p1', rest }) as NonNullable<Schedule['projects']>[0];
  // With several projects, the source format and the assigned baseline are carried by each
  // member's `rest`, so the format is taken off the schedule itself.
  const { sourceFormat: _, ...several } = planned;
  for (const schedule of [assigned, fromMsp, { ...several, projects: [member(assigned)] }]) {
    expect(failing(schedule)).toEqual([]);
    expect(seen(schedule)).toEqual(['On time', 'good', false]);
  }
  // One member that has only planned dates is enough to fail the check for all of them together.
  expect(failing({ ...several, projects: [member(assigned), member(planned)] })).toEqual(['baseline']);
  expect(failing(planned, 'b3')).toEqual([]);
  expect(seen(applyDashboardBaseline(planned, 'b3'))).toEqual(['On time', 'good', false]);
});

test('held against its own dates, a project without a baseline is never called good', () => {
  // One of three workdays has passed at the data date, so a third is planned and half is done: 0.5
  // / (1/3) = 1.50. That lies above the good limit of an index, but the tone stays undefined
  // because the dates are compared with themselves.
  const schedule = chain(2, () => ({ baselineStart: null, baselineFinish: null, percentComplete: 50 }), {
    dataDate: start + dayMs,
  });
  const { value, tone } = metricValue(schedule, 'spi');
  expect([value, tone]).toEqual(['1.50', undefined]);
  expect(plannedDatesNote(exampleWidget('gauge'), schedule)).toBe('Current dates (no baseline)');
});

test('a stored baseline that is later than the data date is pointed out, where it is chosen', () => {
  const dates: StoredBaseline['dates'] = { A1: [start, finish], A2: [start, finish] };
  const schedule = chain(2, undefined, { dataDate: at('2026-03-01'), baselines: [stored(dates, at('2026-03-10'))] });
  expect(checksOf(schedule, 'b3')[1]).toMatchObject({ id: 'baselineAge', ok: false, level: 'recommended' });
  // The age matters only for the baseline that is chosen. With null, or with an id that this
  // schedule does not have, nothing is reported.
  expect(failing(schedule)).toEqual([]);
  expect(failing(schedule, 'of another project')).toEqual([]);
});

test('a stored baseline lies over the assigned one, and takes away the dates that it lacks', () => {
  const dates: StoredBaseline['dates'] = { A1: [start, finish], A2: [1, null] };
  const schedule = { ...chain(2), baselines: [stored(dates)] };
  // "constructor" is a name that plain objects inherit, so looking up its dates without checking
  // for an own key would find a function instead of nothing. Its assigned start of 1 must give way
  // to null.
  const grown = {
    ...schedule,
    activities: [...schedule.activities, ...exampleProject({ constructor: { baselineStart: 1 } }).activities],
  };
  const laid = applyDashboardBaseline(grown, 'b3');
  expect(laid.activities.map((one) => [one.baselineStart, one.baselineFinish])).toEqual([
    [start, finish],
    [1, null],
    [null, null],
  ]);
  // Identity is part of the contract: an activity whose dates stay the same is not copied, a
  // repeated call returns the same schedule, and an unknown id returns the input itself.
  expect(laid.activities[0]).toBe(grown.activities[0]);
  expect(applyDashboardBaseline(grown, 'b3')).toBe(laid);
  expect(applyDashboardBaseline(schedule, 'of another project')).toBe(schedule);
  // One date is enough to be covered: all three have one in the assigned baseline, but only A1 and
  // A2 have one in the stored one.
  expect(baselineChoices(grown).map(({ id, coverage }) => [id, coverage])).toEqual([
    [null, 1],
    ['b3', 2 / 3],
  ]);
});

test('with several projects open, a stored baseline tells their activities apart', () => {
  const members = ['p1', 'p2'].map(
    (key) => ({ key, code: key, rest: {} }) as NonNullable<Schedule['projects']>[number],
  );
  const { activities, ...rest } = exampleProject({ A: {} });
  // Both activities are copies of one and share its code, so only the id can lead to the right
  // dates. A lookup by code could not give 1 and 3.
  const both = members.map(({ key }) => ({ ...activities[0], id: `${key}~A`, projectId: key }));
  const schedule = {
    ...rest,
    activities: both,
    projects: members,
    baselines: [{ ...stored({ 'p1~A': [1, 2], 'p2~A': [3, 4] }), ids: { 'p1~A': 'p1~A', 'p2~A': 'p2~A' } }],
  };
  expect(applyDashboardBaseline(schedule, 'b3').activities.map(({ baselineStart }) => baselineStart)).toEqual([1, 3]);
  expect(baselineChoices(schedule)[1].coverage).toBe(1);
});

// For a KPI the metric decides, for a progress curve the kind alone. A key figures table needs a
// baseline if any row computes such a metric, not just the first; the typed text "late" does not
// count. Gauges and cards do not need one even with the same metrics.
it.each<[boolean, Partial<Widget>]>([
  [true, { kind: 'kpi', metric: 'spi' }],
  [false, { kind: 'kpi', metric: 'cpi' }],
  [false, { kind: 'gauge', metric: 'spi' }],
  [true, { kind: 'pscurve' }],
  [
    true,
    {
      kind: 'info',
      rows: [
        { label: '', metric: null, value: '' },
        { label: '', metric: 'late', value: '' },
      ],
    },
  ],
  [false, { kind: 'info', rows: [{ label: '', metric: null, value: 'late' }] }],
  [false, { kind: 'cards', rows: [{ label: '', metric: 'late', value: '' }] }],
])('needs a baseline: %s, %o', (needs, widget) => {
  expect(needsBaseline(widget as Widget)).toBe(needs);
});
