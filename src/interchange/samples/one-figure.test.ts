/*
 * Checks that a figure of a project is the same in each view compared here, from table columns and
 * statistics to the workbook and the web site. The first test schedules each of several projects,
 * lets figuresOf gather the answers by name, and compares them with the first of their list and
 * with the rendered texts. Another one follows budget, baseline and cost through an overrun and an
 * added activity. The last group merges a sample with a copy of itself moved into the past, and
 * expects ratios to stay and counts to double.
 */
import { Workbook } from 'exceljs';
import { describe, expect, test } from 'vitest';
import { roundTo, sum } from '../../basics/numbers';
import { resultOf } from '../../basics/steps';
import { dayMs } from '../../basics/time';
import { summarizeProject } from '../../core/company/tracking/summarize-project';
import { spendingPlanRows, wbsBudgetSummary } from '../../core/cost/budget';
import { projectEvMetrics, wbsEvTable } from '../../core/cost/earned-value';
import { sCurveSeries } from '../../core/cost/s-curve';
import { usageByPeriod } from '../../core/cost/usage';
import { setBaseline } from '../../core/edits/baselines';
import { withDataDate } from '../../core/edits/data-date';
import { progressToDataDate } from '../../core/edits/progress-as-planned';
import { withSettledProgress } from '../../core/edits/settled-progress';
import { scheduleProject } from '../../core/engine/schedule-project';
import { activityColumnCatalogue } from '../../core/fields/catalogue';
import type { ColumnDef } from '../../core/fields/column';
import { columnContext } from '../../core/fields/column-context';
import { formatDate, formatMoney } from '../../core/fields/display';
import { type ActivityFilter, matchesFilter } from '../../core/fields/filters';
import { mergeProjects } from '../../core/merged-projects/merge';
import { plannedEarnedAt } from '../../core/model/playback/planned-earned';
import { dashboardTemplates } from '../../core/reports/dashboard/templates';
import { countPassing } from '../../core/reports/lists/activity-tests';
import { lookaheadWeeks } from '../../core/reports/lists/look-ahead';
import { metricValue } from '../../core/reports/metrics/metric-value';
import { groupProgress } from '../../core/reports/progress/group-progress';
import { formatPercent, reportDay } from '../../core/reports/texts';
import { at, exampleAssignment, exampleProject, exampleResource } from '../../core/schedule/example-project.fixture';
import type { RegisterRow, Schedule } from '../../core/schedule/schedule';
import { applyTaskCellEdit } from '../../core/tasks/cells/cell-edits';
import { computeProjectStatistics } from '../../core/tasks/project/statistics';
import { columnByKey } from '../../core/tasks/sheet/columns';
import { buildSheetContext } from '../../core/tasks/sheet/sheet-context';
import { sheetOptions } from '../../core/tasks/sheet/sheet-options.fixture';
import { buildSheetRows } from '../../core/tasks/sheet/sheet-rows';
import { summaryFigures, taskRowsUnder } from '../../core/tasks/sheet/task-rows';
import { resourceUsageRows } from '../../core/tasks/usage/resource-usage';
import { hoursOfWork } from '../../core/tasks/usage/usage-rows';
import { buildWorkbook } from '../sheets/report-workbook';
import { buildWebSite } from '../website/web-site';
import { buildSampleProject } from './registry';

/**
 * The price fits the assignments of work: 40 hours at 50 make their 2,000.
 */
const crew = { resources: [exampleResource('Crew', { pricePerUnit: 50 })] };
/**
 * The given amounts are spread last, so they replace the defaults; with halfOf, 20 hours and 1,000
 * are spent and as much remains.
 */
const work = (code: string, amounts = {}) =>
  exampleAssignment(code, 'Crew', {
    budgetQty: 40,
    remainingQty: 40,
    budgetCost: 2000,
    remainingCost: 2000,
    ...amounts,
  });
const halfOf = { actualQty: 20, remainingQty: 20, actualCost: 1000, remainingCost: 1000 };
const complete = {
  status: 'complete',
  percentComplete: 100,
  remainingDurationHours: 0,
  actualStart: at('2026-03-02 08:00'),
  actualFinish: at('2026-03-03 17:00'),
} as const;
const underWay = { status: 'in-progress', percentComplete: 50, actualStart: at('2026-03-02 08:00') } as const;

/**
 * What remains is the budget less the actual, so an expense ends at its budget: 1,000,000 with
 * 400,000 spent leaves 600,000. A credit of -5,000 with nothing spent leaves -5,000.
 */
function expense(code: string, budget: number, actual: number): RegisterRow {
  const values = { 'Budgeted Cost': `${budget}`, 'Actual Cost': `${actual}`, 'Remaining Cost': `${budget - actual}` };
  return { id: code, activityId: `id-${code}`, values };
}

const gis = buildSampleProject('gis').schedule!;
/**
 * The data date has to move first, because progress is filled in up to it. The result is then
 * settled against the untouched sample, which is why gis is passed as well.
 */
const laterGis = withSettledProgress(gis, progressToDataDate(withDataDate(gis, gis.dataDate! + 31 * dayMs)).schedule);

/** Projects in which one layout knows something that the others could overlook. */
const projects: Record<string, Schedule> = {
  'a sample, a month later': laterGis,
  // With a bill that is still to come, a down payment, a credit, and what belongs to nobody.
  'expenses only': exampleProject(
    { Done: complete, A: { ...underWay, remainingDurationHours: 20 }, B: {}, Handover: { type: 'finish-milestone' } },
    ['A FS B', 'B FS Handover'],
    {
      dataDate: at('2026-03-04 08:00'),
      registers: {
        expenses: [
          ...[expense('Done', 90_000, 20_000), expense('A', 1_000_000, 400_000), expense('B', 500_000.5, 70_000)],
          ...[expense('Handover', 30_000, 10_000), expense('B', -5_000, 0), expense('nobody', 7, 7)],
        ],
      },
    },
  ),
  'an inactive task': exampleProject(
    { A: { hours: 80 }, B: {}, D: { hours: 400, inactive: true }, E: {} },
    ['A FS B', 'B FS D', 'B FS E'],
    {
      ...crew,
      assignments: ['A', 'B', 'D', 'E'].map((code) => work(code)),
      registers: { expenses: [expense('D', 9, 3)] },
    },
  ),
  'each type of percent complete': exampleProject(
    {
      A: { ...underWay, pctType: 'duration', remainingDurationHours: 20 },
      B: { ...underWay, pctType: 'physical', remainingDurationHours: 30 },
      C: { ...underWay, pctType: 'units', remainingDurationHours: 10 },
    },
    [],
    { ...crew, assignments: ['A', 'B', 'C'].map((code) => work(code, halfOf)) },
  ),
  'a manual task': exampleProject(
    { A: {}, M: { taskMode: 'manual', start: at('2026-06-01 08:00'), finish: at('2026-06-05 17:00') }, Z: {} },
    ['A FS M', 'M FS Z'],
    { ...crew, assignments: [work('M')] },
  ),
};

/** What the workbook of a dashboard says in its summary, by the name of the figure. */
async function workbookSummary(schedule: Schedule): Promise<Map<unknown, unknown>> {
  const parts: Uint8Array[] = [];
  // The parts are complete only when resultOf returns, so the workbook is loaded after that.
  resultOf(buildWorkbook(schedule, { dashboard: dashboardTemplates[0].make(null) }, (part) => parts.push(part)));
  const workbook = new Workbook();
  await workbook.xlsx.load(Buffer.concat(parts).buffer as ArrayBuffer);
  const found = new Map<unknown, unknown>();
  // Column one has the name and column two the value. If a name came twice, the later row would
  // win.
  workbook.getWorksheet('Summary')!.eachRow((row) => found.set(row.getCell(1).value, row.getCell(2).value));
  return found;
}

/** The same of the web site. */
function webSiteOverview(schedule: Schedule): Map<string, string> {
  const page = buildWebSite(schedule, { title: '', description: '', topics: [], theme: 'light' } as never).get(
    'index.html',
  )!;
  // The page puts the value before its name, so each pair is turned round to be looked up by name.
  return new Map([...page.matchAll(/<b>([^<]*)<\/b><span>([^<]*)</g)].map(([, value, name]) => [name, value]));
}

const column = (id: string): ColumnDef => activityColumnCatalogue.find((one) => one.id === id)!;

/** Every place that tells a figure of the whole project, by the name under which it does so. */
async function figuresOf(schedule: Schedule): Promise<Record<string, (number | null)[]>> {
  const context = columnContext(schedule);
  // Inactive work is no part of the totals that the other views tell. In the project with the
  // inactive D, the assignments of A, B and E count, 3 × 2,000 = 6,000, and that of D does not.
  const counted = schedule.activities.filter(({ inactive }) => !inactive);
  // An empty array in flatMap drops a cell that is null. Left in, null would count as 0 in
  // Math.max and Math.min and could pass for a real figure.
  const cells = (id: string) =>
    counted.flatMap((activity) => (column(id).get(activity, context) as number | null) ?? []);
  const values = projectEvMetrics(schedule);
  const tracking = summarizeProject(schedule);
  const sheet = summaryFigures(schedule).project;
  const statistics = computeProjectStatistics(schedule);
  const metric = (id: string) => metricValue(schedule, id, { measure: 'cost' }).raw!;
  const spent = usageByPeriod(schedule, { by: 'resource', step: 'month', measure: 'cost' });
  const curve = sCurveSeries(schedule);
  // Finished work is left out before the least float is taken, as the figure from tracking is
  // expected to concern open work only.
  const open = counted.filter(({ status }) => status !== 'complete');
  // The first entry of each list is the one that the others are compared with. Units are brought
  // into line here: shares between 0 and 1 are multiplied by 100 where another view tells percent,
  // and the sheet's percentage is rounded to match the whole number of the statistics. On the
  // S-curve, the actual cost is taken from the last point that has one, or 0 if none has, while
  // the forecast comes from the very last point.
  return {
    finish: [Math.max(...cells('finish')), tracking.finish, sheet.finish, statistics.current.finish, metric('finish')],
    'percent complete by cost': [values.earnedPct * 100, tracking.earnedPct, metric('percentComplete') * 100],
    'percent complete by duration': [statistics.percentComplete, Math.round(sheet.pct)],
    'budgeted cost': [
      ...[sum(cells('budgetCost')), wbsBudgetSummary(schedule, null).plannedCost, values.bac, tracking.bac],
      ...[sheet.baselineCost, statistics.cost.baseline, metric('bac')],
    ],
    'actual cost': [
      ...[sum(cells('actualCost')), values.ac, tracking.ac],
      ...[sheet.actualCost, statistics.cost.actual, metric('ac'), curve.findLast(({ ac }) => ac !== null)?.ac ?? 0],
    ],
    'estimate at completion': [
      ...[values.eac, tracking.eac, metric('eac'), sum(spent.totals), curve.at(-1)!.forecast],
      spendingPlanRows(schedule, null).at(-1)!.cumPlanned,
      ...[sum(cells('atCompletionCost')), sheet.cost, statistics.cost.current],
    ],
    'least float': [
      Math.min(...open.flatMap((activity) => (column('tf').get(activity, context) as number | null) ?? [])),
      tracking.minFloatDays,
    ],
  };
}

test.each(Object.entries(projects))('one figure wherever it stands: %s', async (_, unscheduled) => {
  // The views read dates and floats from the schedule, so these must be calculated before any
  // figure is taken.
  const { schedule } = scheduleProject(unscheduled);
  const figures = await figuresOf(schedule);
  for (const [name, told] of Object.entries(figures)) {
    for (const one of told) expect(one, name).toBeCloseTo(told[0]!, 2);
  }

  // From here on the rendered texts are checked. They need not look alike, so the reference figure
  // goes through the formatter that belongs to each place.
  const [workbook, site] = [await workbookSummary(schedule), webSiteOverview(schedule)];
  const [finish] = figures.finish;
  expect([workbook.get('Forecast finish'), site.get('Finish')]).toEqual([reportDay(finish), formatDate(finish)]);
  // figuresOf has multiplied the share by 100 and formatPercent wants the share, so it is divided
  // again: 42.5 goes in as 0.425.
  const percent = formatPercent(figures['percent complete by cost'][0]! / 100, 1);
  expect([workbook.get('% complete'), site.get('Performance % complete')]).toEqual([percent, percent]);
  expect(site.get('Budget at completion')).toBe(formatMoney(figures['budgeted cost'][0]!));
  expect(site.get('Actual cost')).toBe(formatMoney(figures['actual cost'][0]!));

  const context = buildSheetContext(schedule);
  for (const row of [null, ...schedule.wbs.map(({ id }) => id)].flatMap((id) => taskRowsUnder(schedule, id, 0))) {
    const float = column('tf').get(row.a, columnContext(schedule));
    // The text is empty where the column has null. Otherwise parseFloat reads the leading number
    // and ignores the unit behind it, so a text that starts with 1.46 is held against a float of
    // 1.5.
    const slack = columnByKey('totalSlack')!.text(row, context);
    // Both in days, one with a decimal more than the other.
    expect(slack === '' ? null : roundTo(Number.parseFloat(slack), 1), row.a.code).toBe(float);
  }

  const groups = buildSheetRows(context, { ...sheetOptions, group: 'resource' }).filter(({ kind }) => kind === 'group');
  // Keyed by name, because that is what the groups of the sheet and the labels of the usage rows
  // have in common.
  const workOf = new Map(groups.map(({ name, fig }) => [name, fig.work]));
  for (const { kind, label, total, unit } of resourceUsageRows(schedule)) {
    // Rows in another unit than hours are skipped, as their totals cannot be compared with work. A
    // resource that has no group in the sheet passes only if its total is 0.
    if (kind === 'resource' && unit === hoursOfWork) expect(workOf.get(label) ?? 0, label).toBeCloseTo(total, 6);
  }
});

test('an overrun is a variance from the baseline, and no larger budget; what was added since has a budget and no baseline', () => {
  // The baseline is saved before anything changes, so the three schedules below share it: as
  // agreed, with one activity stretched to 60 days, and with an activity added on top.
  const agreed = setBaseline(buildSampleProject('rc').schedule!, null);
  const late = agreed.activities.find(({ code }) => code === 'ST-210')!;
  const longer = applyTaskCellEdit(agreed, late.id, 'duration', '60d');
  const { wbsId, start, finish } = late;
  // The fixture serves only to make a complete activity; the rest of that small project is
  // dropped. It takes the WBS element and dates of the late one, so it falls within a period that
  // the plan already has.
  const added = exampleProject({ added: { wbsId, start, finish } }).activities;
  const assignments = [...longer.assignments, work('added')];
  const more = { ...longer, activities: [...longer.activities, ...added], assignments };

  const told = [agreed, longer, more].map((schedule) => {
    const { bac, cpi } = projectEvMetrics(schedule);
    const { project } = summaryFigures(schedule);
    const { cost } = computeProjectStatistics(schedule);
    // The last point of the curve has all the planned value, which should equal the budget.
    const curve = sCurveSeries(schedule).at(-1)!.pv;
    const budgets = [bac, project.bac, summarizeProject(schedule).bac, curve].map(Math.round);
    // Four equal budgets collapse into a Set with one member, so comparing it with a Set of one
    // number checks that they agree and what they are.
    return { budgets: new Set(budgets), baseline: [project.baselineCost, cost.baseline], cpi, cost: cost.current };
  });
  const [before, after, grown] = told;
  expect(before).toMatchObject({ budgets: new Set([500_360]), baseline: [500_360, 500_360] });
  // Budgets, baseline and CPI must be untouched by the overrun; only the current cost may differ,
  // and the next line says by how much at least.
  expect(after).toEqual({ ...before, cost: expect.any(Number) });
  expect(after.cost).toBeGreaterThan(before.cost + 200_000);
  // The new assignment adds its 2,000 to the budget, 500,360 + 2,000 = 502,360, and to the current
  // cost. The baseline stays at 500,360, since the activity was not there when it was saved.
  expect(grown).toEqual({ ...after, budgets: new Set([502_360]), cost: after.cost + 2000 });
});

describe('two projects that are open together, of which one was reported eleven years before the other', () => {
  // Both days are Mondays, 4,018 days or exactly 574 weeks apart, so the moved dates keep their
  // weekdays and still fit the working days of the calendars.
  const apart = at('2026-10-19') - at('2015-10-19');
  // Tells times from other numbers by size alone: in milliseconds, dates after early 1973 exceed
  // 1e11, while hours, quantities and money such as 116,048,024.5 stay far below and are left as
  // they are.
  const earlier = (_: string, value: unknown) => (typeof value === 'number' && value > 1e11 ? value - apart : value);
  // The round trip through JSON makes a deep copy, so gis itself keeps its dates; the reviver sees
  // each value on the way back.
  const older: Schedule = JSON.parse(JSON.stringify(gis), earlier);
  const both = mergeProjects([{ schedule: older }, { schedule: gis }]);

  test('stand as each does by itself', () => {
    const ids = [
      ...['spi', 'cpi', 'percentComplete', 'actualPct', 'blPlanPct', 'estPlanPct', 'sai', 'blUtm', 'estUtm', 'estFtm'],
      ...['actFtm', 'bei', 'cpli', 'spiT', 'startsOnTime', 'esFinish'],
    ];
    const shares = (schedule: Schedule) => {
      const { plan, forecast } = groupProgress(schedule, { dimension: 'wbs1', basis: 'cost' }).total;
      const { bcws, bcwp } = summaryFigures(schedule).project;
      // Three shares follow those named in ids, so a failure in one of them has no name in its
      // message.
      return [...ids.map((id) => metricValue(schedule, id).raw!), plan, forecast, bcwp / bcws];
    };
    const alone = shares(gis);
    // Doubling both sides of a ratio leaves it as it was: 50 earned of 60 planned becomes 100 of
    // 120. A view that measured both projects at one data date would break this, as the older one
    // would be long overdue.
    for (const [place, share] of shares(both).entries()) expect(share, ids[place]).toBeCloseTo(alone[place], 6);
    const spiOf = (schedule: Schedule) => wbsEvTable(schedule)[0].metrics.spi;
    expect(spiOf(both)).toBeCloseTo(projectEvMetrics(gis).spi!, 6);
  });

  test('have twice as much that is due, ahead or told wrongly', () => {
    const soon: ActivityFilter = {
      id: '',
      name: '',
      match: 'all',
      rules: [{ field: 'start', op: 'ge', value: 'DD+7' }],
    };
    const columns = new Map([['start', column('start')]]);
    const counts = (schedule: Schedule) => [
      ...(['due', 'missed', 'dueLately', 'startingSoon', 'finishingSoon', 'invalidDates'] as const).map((test) =>
        countPassing(schedule, test, 60),
      ),
      sum(lookaheadWeeks(schedule).map(({ rows }) => rows.length)),
      schedule.activities.filter((one) => matchesFilter(soon, one, columns, columnContext(schedule))).length,
    ];
    expect(counts(both)).toEqual(counts(gis).map((count) => 2 * count));
    const weeks = lookaheadWeeks(gis).map(({ from }) => from);
    // Each project has its own weeks, those of the older one first, instead of one window that
    // would miss one of them.
    expect(lookaheadWeeks(both).map(({ from }) => from)).toEqual([...weeks.map((from) => from - apart), ...weeks]);
  });

  test('are held against one time where that is chosen, and are drawn over time', () => {
    const { bac, pv } = projectEvMetrics(gis);
    // With a date given, both projects are measured at that moment. The older one should have been
    // finished long before, so its whole budget is planned, and the other adds what it has planned
    // by then.
    expect(projectEvMetrics(both, 'cost', gis.dataDate!).pv).toBeCloseTo(bac + pv, 2);
    expect(sCurveSeries(both).findLast(({ ev }) => ev !== null)!.pv).toBeCloseTo(bac + pv, 2);
    const { planned, earned } = plannedEarnedAt(gis, gis.activities, gis.dataDate!);
    // The two projects weigh the same, so the merged share is the mean of 1 and the single share:
    // 0.4 for the sample alone becomes (1 + 0.4) / 2 = 0.7.
    const played = plannedEarnedAt(both, both.activities, gis.dataDate!);
    // By then, all of the older project was planned, and scheduled to be done.
    expect([played.planned, played.earned]).toEqual(
      [planned, earned].map((share) => expect.closeTo((1 + share) / 2, 6)),
    );
  });
});
