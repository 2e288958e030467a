/*
 * Checks that one schedule tells the same totals of money through budget summaries, cost accounts,
 * table columns, earned value, usage, spending plan and S-curve. sumsOf collects them in three
 * groups, and the first test holds each figure of a group against the first one. The schedules
 * build on one another: opened adds an expense to the sample, monthLater progresses that by 31
 * days, and replanned edits monthLater, tested once directly and once through an XER export and
 * back. The last test pins the amounts themselves.
 */
import { expect, test } from 'vitest';
import { sum } from '../../basics/numbers';
import { dayMs } from '../../basics/time';
import { withPriceOverride, withQuantity, withRateSource } from '../../core/cost/assignment-costs';
import { spendingPlanRows, wbsBudgetSummary } from '../../core/cost/budget';
import { costAccountRollup } from '../../core/cost/cost-accounts';
import { projectEvMetrics } from '../../core/cost/earned-value';
import { setAssignmentBuckets } from '../../core/cost/period-plan';
import { sCurveSeries } from '../../core/cost/s-curve';
import { topDownEstimate } from '../../core/cost/top-down';
import { usageByPeriod } from '../../core/cost/usage';
import { withDataDate } from '../../core/edits/data-date';
import { progressToDataDate } from '../../core/edits/progress-as-planned';
import { scheduleProject } from '../../core/engine/schedule-project';
import { columnContext } from '../../core/fields/column-context';
import type { Schedule } from '../../core/schedule/schedule';
import { openXerFile, readXerSchedule } from '../xer/read-schedule';
import { exportXer } from '../xer/write-schedule';
import { buildSampleProject } from './registry';

/** The same money as each place that shows it has it. */
function sumsOf(schedule: Schedule): Record<string, number[]> {
  // Only the roots of the WBS: their sums are expected to make up the whole project, so nested
  // elements would count money twice.
  const top = schedule.wbs.filter(({ parentId }) => parentId === null);
  const accounts = costAccountRollup(schedule).filter(({ depth }) => depth === 0);
  const cells = [...columnContext(schedule).cost.values()];
  const usage = (by: 'resource' | 'activity', step: 'month' | 'week') =>
    sum(usageByPeriod(schedule, { by, step, measure: 'cost' }).totals);
  return {
    budget: [
      wbsBudgetSummary(schedule, null).plannedCost,
      sum(top.map(({ id }) => wbsBudgetSummary(schedule, id).plannedCost)),
      sum(accounts.map(({ budget }) => budget)),
      sum(cells.map(({ budget }) => budget)),
    ],
    // What assignments leave over on complete activities counts in these two only.
    actualAndRemaining: [
      sum(accounts.map(({ actual, remaining }) => actual + remaining)),
      sum(cells.map(({ actual, remaining }) => actual + remaining)),
    ],
    atCompletion: [
      projectEvMetrics(schedule).eac,
      usage('resource', 'month'),
      usage('activity', 'week'),
      spendingPlanRows(schedule, null).at(-1)!.cumPlanned,
      sCurveSeries(schedule).at(-1)!.forecast,
    ],
  };
}

const { activities, ...sample } = buildSampleProject('gis').schedule!;
/**
 * Text in several styles, which each calculation has to read alike. Actual and remaining make
 * 1,000 + 4,000.25 = 5,000.25, a quarter less than the budget, so mixing up the two would exceed
 * the tolerance.
 */
const amounts = { 'Budgeted Cost': '$5,000.50', 'Actual Cost': '1k', 'Remaining Cost': '4,000.25' };
const opened: Schedule = {
  ...sample,
  activities,
  costAccounts: [{ id: '1', parentId: null, code: '100', name: 'Fees' }],
  registers: { expenses: [{ id: '1', activityId: activities[5].id, values: { ...amounts, 'Cost Account': '100' } }] },
};
const monthLater = scheduleProject(
  progressToDataDate(withDataDate(opened, opened.dataDate! + 31 * dayMs)).schedule,
).schedule;

function replanned(schedule: Schedule): Schedule {
  const [first, second, ...others] = schedule.assignments;
  const edited = [
    withQuantity(schedule, first, 'remaining', 33.33),
    withPriceOverride(schedule, withRateSource(schedule, second, 'override'), 9.99),
    ...others,
  ];
  const start = schedule.dataDate!;
  // Two periods, from day 30 to 60 and from day 60 to 90 after the data date, with 1/3 and 2/3 of
  // a unit, so that the quantities have no exact decimals.
  const buckets = [1, 2].map((n) => ({
    start: start + n * 30 * dayMs,
    finish: start + (n + 1) * 30 * dayMs,
    qty: n / 3,
  }));
  // The edited assignments go in first, so the buckets are set on a schedule that already has
  // them. With three or more assignments, the last is neither of the two edited above.
  const planned = setAssignmentBuckets({ ...schedule, assignments: edited }, others.at(-1)!.id, buckets);
  const weights = Object.fromEntries(schedule.wbs.map(({ id }, place) => [id, place]));
  return topDownEstimate(planned, { resourceId: schedule.resources[0].id, weights, totalUnits: 1000.07 }).schedule;
}

test.each<[string, Schedule]>([
  ['as it opens', opened],
  ['a month later', monthLater],
  ['with other units, prices, periods and an estimate', replanned(monthLater)],
  ['after an XER export', readXerSchedule(openXerFile(exportXer(replanned(monthLater)).bytes))],
])('one sum of money is the same wherever it stands: %s', (_, schedule) => {
  for (const [name, sums] of Object.entries(sumsOf(schedule))) {
    // A precision of 2 accepts a difference below 0.005.
    for (const one of sums) expect(one, name).toBeCloseTo(sums[0], 2);
  }
});

test('the sample has the money that its plan says', () => {
  const { budget, actualAndRemaining, atCompletion } = sumsOf(opened);
  // Figures that agree could still be wrong together, hence exact values. The forecast lies
  // 116,582,185.85 − 116,048,024.5 = 534,161.35 above the budget.
  expect([budget[0], actualAndRemaining[0], atCompletion[0]]).toEqual([116048024.5, 116582185.85, 116582185.85]);
});
