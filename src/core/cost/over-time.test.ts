/*
 * Checks in which month the units or cost of one assignment fall, and that spreading them loses
 * none. Most tests build a schedule with project, let overTime split it into done and left uses,
 * and add both up per calendar month in byMonth, so a case compares plain rows of monthly numbers.
 * The plan is eight-hour days from June to September, which makes an expected row checkable by
 * counting workdays. The last test adds up the uses directly, as its work may lie outside these
 * months.
 */
import { expect, test } from 'vitest';
import { sum } from '../../basics/numbers';
import { dayMs } from '../../basics/time';
import { standardCalendar, type WorkCalendar } from '../calendar/calendar';
import type { Activity } from '../schedule/activity';
import { at, exampleAssignment, exampleProject, exampleResource } from '../schedule/example-project.fixture';
import type { Assignment } from '../schedule/resources';
import type { PeriodActuals, Schedule, StoredPeriod } from '../schedule/schedule';
import { calendarPeriods } from './financial-periods';
import { type Measure, overTime } from './over-time';
import { addParts } from './uses';

/** 88 days from June to September 2026, of 176, 184, 168 and 176 hours. */
type Special = Partial<Activity> & { hours?: number };
const site: Special = { hours: 704, start: at('2026-06-01 08:00'), finish: at('2026-09-30 17:00') };
/**
 * Six months, two more than the plan lasts, so that work pushed later by a closure or a moved plan
 * still has a place to show up.
 */
const months = calendarPeriods('month', at('2026-06-01'), at('2026-12-01'));

/**
 * Costs follow from the quantities at 50 an hour unless a case gives its own. Both spreads come
 * last for that reason: work overrides the derived amounts, and rest replaces whole lists, so
 * resources given there must again be called Fitters.
 */
function project(activity: Special, work: Partial<Assignment>, rest: Partial<Schedule> = {}): Schedule {
  const cost = (hours: number) => hours * 50;
  const { actualQty = 0, remainingQty = 704 } = work;
  const amounts = { budgetQty: 704, remainingQty, remainingCost: cost(remainingQty), actualCost: cost(actualQty) };
  return exampleProject({ A: { ...site, ...activity } }, [], {
    dataDate: at('2026-06-01 08:00'),
    resources: [exampleResource('Fitters', { pricePerUnit: 50 })],
    assignments: [exampleAssignment('A', 'Fitters', { ...amounts, ...work })],
    ...rest,
  });
}

function byMonth(schedule: Schedule, measure: Measure = 'units'): number[] {
  const amounts = months.map(() => 0);
  const { done, left } = overTime(schedule, schedule.activities[0], schedule.assignments[0], measure);
  for (const use of [...done, ...left]) addParts(amounts, use, months);
  // Rounded only after done and left are added, so a month that holds some of both is rounded
  // once.
  return amounts.map(Math.round);
}

const fromAugust = [{ from: at('2026-08-01'), pricePerUnit: 100 }];
const dearer = { resources: [exampleResource('Fitters', { pricePerUnit: 50, rates: fromAugust })] };
/**
 * 704 hours less 528 leaves 176 done, which is exactly June.
 */
const underWay: Partial<Activity> = { status: 'in-progress', actualStart: site.start!, remainingDurationHours: 528 };
const dueAtEnd = { resources: [exampleResource('Fitters', { accrueAt: 'end' })] };
const inJuly = { dataDate: at('2026-07-01') };
const closed = {
  ...standardCalendar(),
  holidays: Array.from({ length: 31 }, (_, day) => at('2026-07-01') + day * dayMs),
};
const period = (month: number, qty: number) => ({ start: months[month].start, finish: months[month].end, qty });
/**
 * These add up to 704, the quantity left, so each period keeps its own number when the rest is
 * shared out in proportion.
 */
const buckets = [period(0, 400), period(1, 204), period(2, 50), period(3, 50)];

// Rows list the months from June on. Twice as fast: 352 units are done by July 1, all in June, and
// the other 352 spread over the 528 hours after it, so July gets 352 * 184 / 528, about 123.
test.each<[string, number[], Special, Partial<Assignment>, Partial<Schedule>?]>([
  ['as it is worked on', [176, 184, 168, 176], {}, {}],
  [
    'not while the site is closed',
    [176, 0, 168, 176, 176, 8],
    { finish: at('2026-11-02 17:00') },
    {},
    { calendars: [closed] },
  ],
  ['along its curve', [56, 145, 208, 295], {}, { curveId: 'std-back' }],
  ['as planned by period', [400, 204, 50, 50], {}, { buckets }],
  [
    'with its plan moved along',
    [0, 0, 400, 204, 50, 50],
    { start: at('2026-08-03 08:00'), finish: at('2026-12-02 17:00') },
    { buckets, bucketsFrom: site.start! },
  ],
  ['done apart from what is left', [176, 184, 168, 176], underWay, { actualQty: 176, remainingQty: 528 }, inJuly],
  [
    'done ahead of the status date',
    [176, 184, 168, 176],
    { ...underWay, remainingDurationHours: 344 },
    { actualQty: 360, remainingQty: 344 },
    { ...inJuly, noStatusDate: false },
  ],
  [
    'done twice as fast, then as planned',
    [352, 123, 112, 117],
    underWay,
    { actualQty: 352, remainingQty: 352 },
    inJuly,
  ],
  [
    'not in a pause',
    [176, 0, 168, 16],
    { hours: 360, splits: [{ at: 176, gap: 184 }], finish: at('2026-09-02 17:00') },
    { remainingQty: 360 },
  ],
])('work falls into the months in which it is done: %s', (_what, units, activity, work, rest) => {
  // Months that a row leaves out must be zero, so work that strays past its end fails too.
  expect(byMonth(project(activity, work, rest))).toEqual([...units, ...months.slice(units.length).map(() => 0)]);
});

// Prices by day count only if they explain the cost: 8800 + 9200 + 168 * 100 + 176 * 100 is
// 52,400. A cost of 40,000 is too far from that and is spread by hours, 40,000 * 176 / 704 being
// 10,000 for June.
test.each<[string, number[], Special, Partial<Assignment>, Partial<Schedule>?]>([
  ['as the work', [8800, 9200, 8400, 8800], {}, {}],
  ['at the price of each day', [8800, 9200, 16_800, 17_600], {}, { remainingCost: 52_400 }, dearer],
  [
    'as the work, where these prices are not paid',
    [10_000, 10_455, 9545, 10_000],
    {},
    { remainingCost: 40_000 },
    dearer,
  ],
  ['with the end of the work', [0, 0, 0, 35_200], {}, {}, dueAtEnd],
  [
    'with the end of what is done, and of what is left',
    [8800, 0, 0, 26_400],
    underWay,
    { actualQty: 176, remainingQty: 528 },
    { ...dueAtEnd, dataDate: at('2026-07-01 08:00') },
  ],
])('costs fall into the months %s', (_how, costs, activity, work, rest) => {
  expect(byMonth(project(activity, work, rest), 'cost').slice(0, 4)).toEqual(costs);
});

// Of the 704 hours 344 remain, so the 360 done cover June and July. Without a closed month, 216
// units split by hours: 216 * 176 / 360 is about 106 in June.
test('what was done in a closed month stays there, and only what came since is dealt out over the time since', () => {
  const inAugust = { dataDate: at('2026-08-01') };
  const stored = (actualUnits: number, more: Partial<PeriodActuals> = {}) => {
    const actuals = { 'id-A': { pct: 25, actualCost: actualUnits * 50, actualUnits, ...more } };
    return [{ id: 'p', name: 'Jun', date: at('2026-07-01'), actuals }];
  };
  const done = (actualQty: number, periods: StoredPeriod[] = []) => {
    const work = { actualQty, remainingQty: 0 };
    return byMonth(project({ ...underWay, remainingDurationHours: 344 }, work, { ...inAugust, periods })).slice(0, 3);
  };
  expect(done(216)).toEqual([106, 110, 0]);
  expect(done(216, stored(176))).toEqual([176, 40, 0]);
  // Less is recorded now than was then: it comes off now, where the month knows the work itself.
  expect(done(100, stored(176))).toEqual([100, 0, 0]);
  // The id comes from a throwaway project, so the fixture must give the same one each time.
  const [{ id }] = project({}, {}).assignments;
  const known = stored(176, { assignments: { [id]: { units: 176, cost: 8800 } } });
  expect(done(100, known)).toEqual([176, -76, 0]);
  // Nothing is done now, yet the closed month must still be reported and taken back in July.
  expect(done(0, known)).toEqual([176, -176, 0]);
});

// The stored finish of June 30 keeps the 176 in June, although the period closes on August 1 and
// the activity no longer has a finish. The correction, 140 - 176, falls between that close and the
// data date, in August. The 36 left come from September on, outside the three months compared.
test('what was complete when a quarter was closed stays in its months once some of it turns out to be left', () => {
  const [{ id }] = project({}, {}).assignments;
  const done = { actualStart: site.start!, actualFinish: at('2026-06-30 17:00') };
  const known = {
    pct: 100,
    actualCost: 8800,
    actualUnits: 176,
    ...done,
    assignments: { [id]: { units: 176, cost: 8800 } },
  };
  const periods = [{ id: 'p', name: 'Q2', date: at('2026-08-01'), actuals: { 'id-A': known } }];
  const work = { actualQty: 140, remainingQty: 36 };
  const inSeptember = { dataDate: at('2026-09-01'), periods };
  expect(byMonth(project(underWay, work, inSeptember)).slice(0, 3)).toEqual([176, 0, -36]);
});

/**
 * Four working hours in total, far fewer than the work needs, so the calendar runs out.
 */
const oneDay: WorkCalendar = {
  ...standardCalendar(),
  week: [],
  workdays: [{ date: at('2026-06-10'), spans: [[8, 12]] }],
};

test.each<[string, Special, Partial<Assignment>, Partial<Schedule>?]>([
  ['nobody works but on one day', underWay, {}, { calendars: [oneDay], noStatusDate: true }],
  ['a year is mistyped', { ...underWay, actualStart: at('0202-06-01') }, { doneBefore: { hours: 8, qty: 0, cost: 0 } }],
])('no work is lost where %s', (_where, activity, work, rest) => {
  const schedule = project(activity, { actualQty: 176, remainingQty: 528, ...work }, rest);
  const { done, left } = overTime(schedule, schedule.activities[0], schedule.assignments[0], 'units');
  // Compared unrounded, so even a small remainder lost between the parts would fail.
  expect(sum([...done, ...left].map(({ amount }) => amount))).toBe(704);
});
