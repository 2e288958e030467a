/*
 * Checks earned value, the S-curve and the resource histogram on small projects whose figures can
 * be worked out by hand. One builder gives each activity the same budget and the same hours, and
 * the tests vary dates, progress, baselines and WBS techniques around it. Unless a test says
 * otherwise, the data date is day 5 of a plan that runs from day 0 to day 10, so half of it is
 * due.
 */
import { expect, test } from 'vitest';
import { dayMs } from '../../basics/time';
import { standardCalendar, twentyFourHourCalendar } from '../calendar/calendar';
import { at, exampleProject } from '../schedule/example-project.fixture';
import type { Schedule, WbsNode } from '../schedule/schedule';
import { plannedBy, projectEvMetrics, wbsEarnedFraction, wbsEvTable } from './earned-value';
import { type HistogramBucket, resourceHistogram } from './histogram';
import { sCurveSeries } from './s-curve';

const day = (days: number) => at('2026-03-01') + days * dayMs;
const crew = { id: 'r', code: '', name: '', type: 'labor', unit: 'h', pricePerUnit: 0 } as const;

type Activities = Parameters<typeof exampleProject>[0];

/** Activities that each have a budget of 100 and what is given of it as spent. Every day is a working day. */
function project(activities: Activities, actualCost = 0, rest: Partial<Schedule> = {}): Schedule {
  // The assignments are made from the keys, so even a summary or a milestone gets a budget of 100
  // and 10 hours, 4 of them worked.
  const assignments = Object.keys(activities).map((code) => ({
    id: code,
    activityId: `id-${code}`,
    resourceId: 'r',
    budgetQty: 10,
    actualQty: 4,
    remainingQty: 6,
    budgetCost: 100,
    actualCost,
    remainingCost: 100 - actualCost,
  }));
  const calendars = [twentyFourHourCalendar('std')];
  // What a test passes as the rest comes last, so it can replace the data date, the calendars or
  // the assignments.
  return exampleProject(activities, [], { dataDate: day(5), calendars, resources: [crew], assignments, ...rest });
}

/**
 * The 30 percent differ on purpose from the half of the duration that is over, so that earned
 * value cannot be mistaken for planned value.
 */
const started = {
  status: 'in-progress',
  actualStart: day(0),
  start: day(0),
  finish: day(10),
  hours: 240,
  remainingDurationHours: 120,
  percentComplete: 30,
} as const;
const baseline = { baselineStart: day(0), baselineFinish: day(10) };

test('plan, progress and cost at the data date', () => {
  // Half of 100 is planned, 30 is earned and 40 is spent with 60 to go. The summary has an
  // assignment too, but adds nothing to the budget of 100.
  const metrics = projectEvMetrics(project({ A: { ...started, ...baseline }, S: { type: 'wbs-summary' } }, 40));
  const ratios = { spi: 0.6, cpi: 0.75, plannedPct: 0.5, earnedPct: 0.3, tcpi: 70 / 60 };
  expect(metrics).toMatchObject({ bac: 100, pv: 50, ev: 30, ac: 40, sv: -20, cv: -10, eac: 100, ...ratios });
  // At a CPI of 0.75, a budget of 100 takes 100 / 0.75.
  expect(metrics.eacCpi).toBeCloseTo(133.33, 2);
  expect(projectEvMetrics(project({ A: started }), 'hours')).toMatchObject({ bac: 10, ac: 4, etc: 6 });
  // Nothing is planned or spent yet, so no ratio has a divisor.
  expect(projectEvMetrics(project({ A: {} }))).toMatchObject({ spi: null, cpi: null, eacCpi: null });
  // With the whole budget spent, TCPI would divide by 100 - 100.
  expect(projectEvMetrics(project({ A: {} }, 100)).tcpi).toBeNull();
});

test('an overrun raises no budget that was agreed on; all else counts as it is planned now', () => {
  const agreed = { ...started, ...baseline, baselineBudget: { cost: 80 } };
  const schedule = project({ A: agreed, added: {} }, 40);
  // The agreed 80 and the 100 of the added activity make 180. Of the 80, half is planned and 30%
  // earned. Both activities have spent 40 and still need 60, which makes 200.
  expect(projectEvMetrics(schedule)).toMatchObject({ bac: 180, pv: 40, ev: 24, cpi: 0.3, eac: 200, vac: -20 });
  // The baseline names no hours, so both activities count their present 10, and 30% of the first
  // 10 is earned.
  expect(projectEvMetrics(schedule, 'hours')).toMatchObject({ bac: 20, ev: 3 });
  // Without assignments the agreed budget still counts, though nothing is spent or needed.
  expect(projectEvMetrics(project({ A: agreed }, 0, { assignments: [] }))).toMatchObject({ bac: 80, ev: 24, eac: 0 });
});

test.each([
  ['before, during and after its dates', baseline, [0, 30, 100]],
  ['with dates that end before they begin, at once', { baselineStart: day(10), baselineFinish: day(3) }, [0, 0, 100]],
  ['without dates, never', { baselineStart: day(0) }, [0, 0, 0]],
])('work is planned %s', (_when, dates, planned) => {
  const schedule = project({ A: dates });
  // Day 3 is three tenths into the baseline, and also the finish of the reversed dates, which
  // still plan nothing there.
  const times = [day(-1), day(3), day(11)];
  expect(times.map((time) => plannedBy(schedule, schedule.activities[0], 100, time))).toEqual(planned);
});

test('work that is exactly on plan has an SPI of 1.00 on Friday, over the weekend, and with the milestone that ends it', () => {
  const [start, finish] = [at('2026-03-09 08:00'), at('2026-03-13 17:00')];
  const done = { status: 'complete', percentComplete: 100, baselineStart: start, baselineFinish: finish } as const;
  const next = { baselineStart: at('2026-03-16 08:00'), baselineFinish: at('2026-03-20 17:00') };
  // The milestone begins and ends at the moment the work finishes, so it must count as planned at
  // that very moment.
  const handover = { ...done, type: 'finish-milestone', baselineStart: finish } as const;
  for (const dataDate of [finish, at('2026-03-15')]) {
    const schedule = project({ A: done, handover, B: next }, 0, { dataDate, calendars: [standardCalendar()] });
    // The work and its milestone give 100 each. The activity of the next week must add nothing to
    // the plan before Monday.
    expect(projectEvMetrics(schedule)).toMatchObject({ pv: 200, ev: 200, spi: 1 });
  }
});

test('activities earn by the technique of the nearest WBS element that has one, and all above them is a sum', () => {
  const node = (id: string, parentId: string | null, special: Partial<WbsNode> = {}): WbsNode => ({
    id,
    parentId,
    code: id,
    name: '',
    seq: 0,
    ...special,
  });
  const milestone = (weight: number, done: boolean) => ({ id: '', name: '', weight, done });
  // The negative weight counts as 0, so 2 of 4 is done.
  const milestones = [milestone(2, true), milestone(-1, true), milestone(2, false)];
  const wbs = [
    node('top', null),
    node('half', 'top', { evTechnique: '50-50' }),
    node('marks', 'half', { evTechnique: 'wbs-milestones', milestones }),
    node('custom', 'half', { evTechnique: 'custom', evCustomStartPct: 20 }),
    node('empty', 'top'),
  ];
  // The first activity earns the 20 of its custom start instead of its 30 percent. The second is
  // complete, yet earns the 50 of its node's milestones.
  const activities = {
    A: { ...started, wbsId: 'custom' },
    B: { status: 'complete', percentComplete: 100, wbsId: 'marks' },
  } as const;
  const schedule = project(activities, 0, { wbs });
  // The 50-50 technique of the middle node reaches neither activity, as both have a nearer one, so
  // that node only sums 50 and 20. The empty node has no budget or costs and gets no row.
  expect(wbsEvTable(schedule).map(({ wbs: { id }, metrics }) => [id, metrics.ev])).toEqual([
    ['top', 70],
    ['half', 70],
    ['marks', 50],
    ['custom', 20],
  ]);
  // 70 of the two budgets of 100 is 0.35, and an unknown node has earned 0.
  expect([wbsEarnedFraction(schedule, 'half'), wbsEarnedFraction(schedule, 'gone')]).toEqual([0.35, 0]);
});

test('the S-curve runs to the end of the project, and progress to the data date', () => {
  const curve = sCurveSeries(
    project({ A: { ...started, ...baseline }, B: { start: day(6), finish: day(9) } }, 40),
    'cost',
    2,
  );
  const daysOf = (points: typeof curve) => points.map(({ t }) => (t - day(0)) / dayMs);
  // The data date on day 5 gets a point of its own between the steps of two days.
  expect(daysOf(curve)).toEqual([0, 2, 4, 5, 6, 8, 10]);
  expect(curve.map(({ ev }) => ev)).toEqual([0, 12, 24, 30, null, null, null]);
  const round = (values: number[]) => values.map((value) => Math.round(value));
  // On day 8 the first activity has 80 planned and the second two thirds of its 100.
  expect(round(curve.map(({ pv }) => pv))).toEqual([0, 20, 40, 50, 60, 147, 200]);
  // The second activity has spent 40 before its start on day 6, so that amount joins at the data
  // date: 40 + 40 = 80. After it, the first activity adds 12 a day and the second 20 a day from
  // day 6 to day 9.
  expect(round(curve.map(({ forecast }) => forecast))).toEqual([0, 16, 32, 80, 92, 156, 200]);

  const onStep = sCurveSeries(project({ A: baseline }, 0, { dataDate: day(7) + dayMs / 2 }));
  // The step on day 7 gives way to the data date half a day later.
  expect(daysOf(onStep)).toEqual([0, 7.5, 10]);
  // The finish lies before the data date, so the remaining 120 hours run on from day 5 to day 10.
  // Two of those five days add 24 of the remaining 60.
  const overdue = sCurveSeries(project({ A: { ...started, finish: day(4) } }, 40));
  expect(daysOf(overdue)).toEqual([0, 5, 7, 10]);
  expect(overdue.map(({ forecast }) => forecast)).toEqual([0, 40, 64, 100]);

  const handover = { type: 'finish-milestone', start: day(10), finish: day(10) } as const;
  // A milestone on the last day has no duration to spread over, so its whole 100 must be in the
  // last point.
  expect(sCurveSeries(project({ A: { ...started, ...baseline }, handover }, 40)).at(-1)).toMatchObject({
    pv: 200,
    forecast: 200,
  });
});

test('a mistyped year leaves the curve and the histogram as they are', () => {
  const mistyped = at('4637-11-24');
  const activities = { A: { ...started, ...baseline }, B: { start: day(6), finish: day(9) }, C: { finish: day(9) } };
  const times = (list: { t: number }[]) => list.map(({ t }) => t);
  const drawn = (own: Activities, rest?: Partial<Schedule>) =>
    [sCurveSeries(project(own, 40, rest)), resourceHistogram(project(own, 40, rest)).bars].map(times);
  const asTyped = drawn(activities);
  // The stray date is a baseline finish here, and an ordinary finish in the next check.
  expect(drawn({ ...activities, B: { ...activities.B, baselineFinish: mistyped } })).toEqual(asTyped);
  expect(drawn({ ...activities, C: { finish: mistyped } })).toEqual(asTyped);
  // A mistyped data date gets no point, and only the steps and the end remain.
  expect(drawn(activities, { dataDate: mistyped })[0]).toEqual([day(0), day(7), day(10)]);
});

test('the histogram shows what was used and is still needed, or the plan', () => {
  const schedule = project({ A: { ...started, ...baseline } });
  const { bars, resources } = resourceHistogram(schedule, { stepDays: 5 });
  const quantities = ({ byResource }: HistogramBucket) => [...byResource.values()];
  // The 4 hours used fall before the data date and the 6 still needed after it.
  expect([bars.map(quantities), resources]).toEqual([[[4], [6]], [crew]]);
  // The plan spreads all 10 hours evenly over both bars.
  expect(resourceHistogram(schedule, { stepDays: 5, baseline: true }).bars.map(quantities)).toEqual([[5], [5]]);
  // Only 4 of the 10 hours of labour were agreed on, so each bar shrinks from 5 to 2.
  const overrun = project({ A: { ...started, ...baseline, baselineBudget: { work: 8, labor: 4 } } });
  expect(resourceHistogram(overrun, { stepDays: 5, baseline: true }).bars.map(quantities)).toEqual([[2], [2]]);
  // An empty list selects no resource, whereas leaving the option out selects them all.
  expect(resourceHistogram(schedule, { resourceIds: [] }).bars).toEqual([]);
});
