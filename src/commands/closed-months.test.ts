/*
 * Checks that what was earned and spent by a closed date stays as reported when the project is
 * changed later, and that corrections fall into the time after it. Each test opens the same small
 * project, closes months by bringing progress up to a date and storing it, then edits the schedule
 * in the store. The results are read from the S-curve or the usage sheet, in several tests also
 * after a merge with an empty project, which must not alter them.
 */
import { beforeEach, expect, test } from 'vitest';
import { timeToDateInput } from '../basics/time';
import { projectEvMetrics } from '../core/cost/earned-value';
import { sCurveSeries } from '../core/cost/s-curve';
import { usageByPeriod } from '../core/cost/usage';
import { deleteActivities } from '../core/edits/activity-sets';
import { reassignResource } from '../core/edits/assignments';
import { editPeriodActuals, storePeriodPerformance } from '../core/edits/periods';
import { notBegun } from '../core/edits/progress';
import { removeProgress } from '../core/edits/removed-progress';
import { mergeProjects } from '../core/merged-projects/merge';
import { applySlices } from '../core/reports/progress/slices';
import { at, exampleAssignment, exampleProject, exampleResource } from '../core/schedule/example-project.fixture';
import type { PeriodActuals, Schedule, WbsNode } from '../core/schedule/schedule';
import { projectStore } from '../state/project-store';
import { runSchedule } from './run-schedule';
import { updateProgress } from './update-progress';

/*
 * Fitters work on a site from 1 June to 30 September 2026, 704 hours at 50. By 1 July a quarter is done, and a survey for 1,000.
 */

const state = projectStore.getState;
/**
 * 704 hours at 50 come to 35,200. June to September have 22, 23, 21 and 22 working days of eight
 * hours, which gives 8,800, 9,200 and 8,400 for the first three months.
 */
const work = { budgetQty: 704, remainingQty: 704, budgetCost: 35_200, remainingCost: 35_200 };
/**
 * With a budget but no actual cost, the survey adds 1,000 to what is earned and nothing to what is
 * spent.
 */
const bill = { 'Budgeted Cost': '1000', 'Actual Cost': '0', 'Remaining Cost': '1000' };

function open(node: Partial<WbsNode>): void {
  const project = exampleProject({ Site: { hours: 704, wbsId: 'w' }, Survey: {} }, [], {
    dataDate: at('2026-06-01 08:00'),
    wbs: [{ id: 'w', parentId: null, code: 'W', name: 'Works', seq: 0, ...node }],
    resources: ['fitters', 'others'].map((id) => exampleResource(id, { pricePerUnit: 50 })),
    assignments: [exampleAssignment('Site', 'fitters', work)],
    registers: { expenses: [{ id: 'bill', activityId: 'id-Survey', values: bill }] },
  });
  state().setSchedule(project);
  runSchedule();
}

/**
 * Lays the given fields over the schedule as it is now, so edits build on each other. A field
 * replaces the old one as a whole: `registers: {}` drops every expense.
 */
const edit = (change: (schedule: Schedule) => Partial<Schedule>) =>
  state().commit({ ...state().schedule!, ...change(state().schedule!) }, 'Edit');

function closeMonth(date: string): void {
  // Has to come before the storing, which keeps the progress that the schedule has at that moment.
  updateProgress(at(date), undefined, () => {});
  edit((schedule) => storePeriodPerformance(schedule, at(date)).schedule);
}

/** What the S-curve says was earned by a date. */
function earnedBy(date: string, basis: 'cost' | 'hours' = 'cost'): number {
  const points = sCurveSeries(state().schedule!, basis, 1);
  // Needs a point of the curve at exactly that time; without one this throws.
  return Math.round(points.find(({ t }) => t === at(date))!.ev!);
}

beforeEach(() => projectStore.setState({ inProjectLayout: false }));

/**
 * One of two equal weights is done, which makes half of the budget, 17,600, at whatever date.
 */
const milestones = [true, false].map((done) => ({ id: `${done}`, name: '', weight: 1, done }));

test.each<[string, Partial<WbsNode>, number, number]>([
  ['by its percentage', {}, 8800, 176],
  ['half with its start', { evTechnique: '50-50' }, 17_600, 352],
  ['all with its finish', { evTechnique: '0-100' }, 0, 0],
  ['with milestones of the WBS', { evTechnique: 'wbs-milestones', milestones }, 17_600, 352],
])('what work that earns %s had earned in a closed month stays what was reported', (_how, node, cost, hours) => {
  const expectReported = () => {
    expect([earnedBy('2026-07-01'), earnedBy('2026-07-01', 'hours')]).toEqual([cost + 1000, hours]);
  };
  open(node);
  closeMonth('2026-07-01');
  expectReported();
  closeMonth('2026-08-01');
  expectReported();
  // Half as much budget again: worked out anew, the 25% of June would earn 13,200 in place of the
  // 8,800 reported.
  const more = { budgetQty: 1056, remainingQty: 704, budgetCost: 52_800, remainingCost: 35_200 };
  edit(({ assignments: [one] }) => ({ assignments: [{ ...one, ...more }] }));
  closeMonth('2026-10-01');
  expectReported();
  const asOne = [state().schedule!, exampleProject({})].map((schedule) => ({ schedule, copies: [] }));
  state().setSchedule(mergeProjects(asOne));
  expectReported();
});

test('from a closed month, the curve goes on to what is earned now, also downwards', () => {
  open({});
  closeMonth('2026-07-01');
  // The survey is not to be paid for, and the site has half its budget.
  edit(({ assignments: [one] }) => ({ assignments: [{ ...one, budgetCost: 17_600 }], registers: {} }));
  updateProgress(at('2026-07-15'), undefined, () => {});
  const now = Math.round(projectEvMetrics(state().schedule!).ev);
  // The site alone had earned 8,800 by 1 July, so a figure below that makes the curve fall from
  // the 9,800 of the closing.
  expect(now).toBeLessThan(8800);
  expect(['2026-07-01', '2026-07-15'].map((date) => earnedBy(date))).toEqual([9800, now]);
});

// The last percentage typed is set against the 25% stored: 12.5 gives half of 17,600, while 80
// would give 56,320 and stops at the budget of 35,200. Those typed before it must leave no trace,
// or 25 could not bring back 17,600 after a 0.
test.each<[string, Partial<WbsNode>, number[], number]>([
  ['in proportion', { evTechnique: '50-50' }, [0, 1, 12.5], 8800],
  ['up to its budget', { evTechnique: '50-50' }, [80], 35_200],
  ['in proportion to nothing', { evTechnique: '0-100' }, [80], 0],
  ['and all is earned by what is complete', { evTechnique: '0-100' }, [1, 100], 35_200],
  ['back to what was stored', { evTechnique: '50-50' }, [100, 0, 25], 17_600],
])('what was earned in a closed month goes along with its corrected percentage, %s', (_how, node, typed, cost) => {
  open(node);
  closeMonth('2026-07-01');
  closeMonth('2026-08-01');
  const { id } = state().schedule!.periods![0];
  for (const pct of typed) edit((schedule) => editPeriodActuals(schedule, id, 'id-Site', { pct }));
  expect([earnedBy('2026-07-01'), earnedBy('2026-07-01', 'hours')]).toEqual([cost + 1000, cost / 50]);
});

test('work that turns out to have begun in a closed month had earned by its technique', () => {
  open({ evTechnique: '50-50' });
  // Stored without bringing progress up to date, so this closing knows of no work begun. The 10%
  // typed below has no stored percentage to be set against, and earns the half that comes with a
  // start.
  edit((schedule) => storePeriodPerformance(schedule, at('2026-06-15')).schedule);
  closeMonth('2026-07-01');
  const { id } = state().schedule!.periods![0];
  edit((schedule) => editPeriodActuals(schedule, id, 'id-Site', { pct: 10 }));
  expect(earnedBy('2026-06-15')).toBe(17_600);
});

test('while the data date is that of the closing, the curve goes straight to what is earned now', () => {
  open({});
  closeMonth('2026-07-01');
  state().updateActivity('id-Site', { percentComplete: 10 });
  // 10% earns 3,520. Of the 22 working days of June, 10 are over before the 15th and 20 before the
  // 29th, so a straight line passes 1,600 and 3,200; the 8,800 of the closing no longer bend it.
  expect(['2026-06-15', '2026-06-29', '2026-07-01'].map((date) => earnedBy(date) - 1000)).toEqual([1600, 3200, 3520]);
});

test('progress that is taken back was earned when it was reported, and is lost in the time since', () => {
  open({});
  closeMonth('2026-07-01');
  updateProgress(at('2026-08-01'), undefined, () => {});
  state().updateActivity('id-Site', notBegun(state().schedule!.activities[0]));
  runSchedule();
  const dates = ['2026-06-15', '2026-06-29', '2026-07-01', '2026-07-13', '2026-08-01'];
  // The line rises to the reported 8,800, with 4,000 after 10 of 22 working days, and falls to 0
  // over the 23 of July: after 8 of them 8,800 × 15 / 23 = 5,739 are left.
  expect(dates.map((date) => earnedBy(date) - 1000)).toEqual([4000, 8000, 8800, 5739, 0]);
});

test('the curve has a point at each closed date up to the data date, of all projects that are open', () => {
  open({});
  for (const date of ['2026-07-01', '2026-08-01', '2026-09-01']) closeMonth(date);
  // Moves the data date back, so that the closing of 1 September lies after it and must give no
  // point.
  edit(() => ({ dataDate: at('2026-08-12') }));
  const asOne = [exampleProject({}), state().schedule!].map((schedule) => ({ schedule, copies: [] }));
  for (const schedule of [state().schedule!, mergeProjects(asOne)]) {
    const days = sCurveSeries(schedule, 'hours').map(({ t }) => timeToDateInput(t));
    const beside = ['2026-07-01', '2026-08-01', '2026-08-12', '2026-09-01'].filter((day) => days.includes(day));
    expect(beside).toEqual(['2026-07-01', '2026-08-01', '2026-08-12']);
  }
});

test('where an earlier build has stored a month, what was earned follows from the percentage', () => {
  open({ evTechnique: '50-50' });
  closeMonth('2026-07-01');
  closeMonth('2026-08-01');
  const asBefore = ({ earned: _unknown, ...then }: PeriodActuals) => then;
  edit(({ periods = [] }) => ({
    periods: periods.map((period) => ({
      ...period,
      actuals: Object.fromEntries(Object.entries(period.actuals).map(([id, then]) => [id, asBefore(then)])),
    })),
  }));
  // The 17,600 earned by 1 August are scaled by the two percentages, which stand as 176 to 360
  // hours: 8,604, and 1,000 for the survey.
  expect(earnedBy('2026-07-01')).toBe(9604);
});

const bills = (pumps: string, valves: string) => ({
  expenses: [
    { id: 'pumps', activityId: 'id-Site', values: { 'Expense Item': 'Pumps', 'Actual Cost': pumps } },
    { id: 'valves', activityId: 'id-Site', values: { 'Expense Item': 'Valves', 'Actual Cost': valves } },
  ],
});

// The number is what August shows, the month still open, which takes every correction. Its own
// work is 8,400; a credit for the pumps takes off 12,000. Where the work goes, August has none and
// loses the 18,000 of June and July, or 30,000 when the pumps go with it.
test.each<[string, number, (schedule: Schedule) => Partial<Schedule>]>([
  ['nothing is corrected', 8400, () => ({})],
  ['an invoice turns out to be for something else', 8400, () => ({ registers: bills('2000', '10000') })],
  ['an invoice is credited', -3600, () => ({ registers: bills('0', '0') })],
  [
    'an invoice is credited, and what was done had been corrected',
    -3600,
    (schedule) => ({
      ...editPeriodActuals(schedule, schedule.periods![1].id, 'id-Site', { pct: 45 }),
      registers: bills('0', '0'),
    }),
  ],
  [
    'the work turns out to have begun earlier',
    8400,
    ({ activities: [site, ...others] }) => {
      const actualStart = at('2026-05-18 08:00');
      return { activities: [{ ...site, actualStart, start: actualStart }, ...others] };
    },
  ],
  [
    'somebody takes over work of which nothing is done after all',
    -18_000,
    (schedule) => {
      const undone = removeProgress(schedule, ['id-Site']).schedule;
      return reassignResource(undone, undone.assignments[0].id, 'others');
    },
  ],
  ['an expense is deleted', -3600, () => ({ registers: { expenses: bills('', '').expenses.slice(1) } })],
  ['work is deleted', -18_000, () => ({ assignments: [] })],
  ['an activity is deleted', -30_000, (schedule) => deleteActivities(schedule, ['id-Site'])],
  [
    'an activity becomes inactive',
    -30_000,
    ({ activities }) => ({ activities: activities.map((one) => ({ ...one, inactive: true })) }),
  ],
])('months that were closed stay as they were reported where %s', (_what, august, correct) => {
  open({});
  edit(() => ({ registers: bills('12000', '') }));
  for (const date of ['2026-07-01', '2026-08-01']) closeMonth(date);
  updateProgress(at('2026-09-01'), undefined, () => {});
  edit(correct);
  const expected = [20_800, 9200, august];
  const asOne = [exampleProject({}), state().schedule!].map((schedule) => ({ schedule, copies: [] }));
  for (const schedule of [state().schedule!, mergeProjects(asOne)]) {
    const spent = ['2026-07-01', '2026-08-01', '2026-09-01'].map((date) => spentBy(schedule, date));
    // The curve adds up from the start, so a month is the difference to the date before; June has
    // none before it and counts from 0.
    expect(spent.map((sum, place) => sum - (spent[place - 1] ?? 0))).toEqual(expected);
    expect(byMonth(schedule, 'cost')).toEqual(expected);
  }
});

/** What the S-curve says was spent by a date. */
function spentBy(schedule: Schedule, date: string): number {
  return Math.round(sCurveSeries(schedule, 'cost', 1).find(({ t }) => t === at(date))!.ac!);
}

/** What the usage sheet says of June, July and August. */
function byMonth(schedule: Schedule, measure: 'units' | 'cost'): number[] {
  const { totals } = usageByPeriod(schedule, { by: 'resource', step: 'month', measure });
  // Holds only while June is the first month of the sheet; a sheet that ends sooner gives fewer
  // than three.
  return totals.slice(0, 3).map(Math.round);
}

test('what is credited or deleted on the first day after a closing comes off on that day', () => {
  const paid = (cost: string) => ({
    expenses: [{ id: 'bill', activityId: 'id-Survey', values: { 'Actual Cost': cost } }],
  });
  for (const registers of [paid('0'), {}]) {
    open({});
    edit(() => ({ registers: paid('1000') }));
    closeMonth('2026-07-01 17:00');
    updateProgress(at('2026-07-02 17:00'), undefined, () => {});
    edit(() => ({ registers }));
    const spent = ['2026-07-01 17:00', '2026-07-02 17:00'].map((date) => spentBy(state().schedule!, date));
    // 23 working days up to the closing make 9,200, beside the bill. The next day adds 400 of work
    // and loses the 1,000.
    expect(spent).toEqual([9200 + 1000, 9600]);
  }
});

test('an inactive activity comes off in the month in which it became so, and comes back later', () => {
  open({});
  closeMonth('2026-07-01');
  updateProgress(at('2026-08-01'), undefined, () => {});
  const setInactive = (inactive?: true) => state().updateActivity('id-Site', { inactive });
  setInactive(true);
  closeMonth('2026-08-01');
  updateProgress(at('2026-09-01'), undefined, () => {});
  expect(byMonth(state().schedule!, 'cost')).toEqual([8800, -8800, 0]);
  setInactive();
  // All that was done by 1 August, 8,800 and 9,200, comes back in August. That month adds no work
  // of its own, as the site was inactive when progress was brought up to September.
  expect(byMonth(state().schedule!, 'cost')).toEqual([8800, -8800, 18_000]);
});

test('closed months keep the hours of people and equipment that were taken off the project', () => {
  open({});
  const crane = exampleResource('crane', { type: 'equipment' });
  const steel = exampleResource('steel', { type: 'material' });
  edit(({ resources, assignments }) => ({
    resources: [...resources, crane, steel],
    assignments: [...assignments, ...['crane', 'steel'].map((id) => exampleAssignment('Site', id, work))],
  }));
  closeMonth('2026-07-01');
  updateProgress(at('2026-08-01'), undefined, () => {});
  edit(() => ({ assignments: [] }));
  // Fitters and crane have 176 hours each in June; steel is a material and does not count. July
  // takes back all 352 and shows no work of its own.
  expect(byMonth(state().schedule!, 'units')).toEqual([352, -352]);
});

test('what a filter leaves out of a project has not been removed from it', () => {
  open({});
  edit(({ activities }) => ({ activities: activities.map((one) => ({ ...one, codes: { Name: one.code } })) }));
  closeMonth('2026-07-01');
  updateProgress(at('2026-08-01'), undefined, () => {});
  edit(() => ({ assignments: [] }));
  const spentOn = (name: string) =>
    spentBy(applySlices(state().schedule!, [{ dimension: 'code:Name', values: [name] }]), '2026-07-01');
  // The part with only the survey lacks the site, whose 8,800 must not turn up there as the cost
  // of something deleted.
  expect(['Site', 'Survey'].map(spentOn)).toEqual([8800, 0]);
});
